/*
 * Turns key presses into requests to skip. A poll reads events until a key counts, the engine
 * unwinds or the queue is empty. The skip and Escape latches outlast a poll, while a request to
 * advance lasts only until the next one.
 */
#include "scene/animation/skip_keys.h"

#include "core/engine.h"

namespace Kestravel {

SkipKey skipKeyOf(const Common::Event &event) {
  if (event.type != Common::EventType::kKeyDown) return SkipKey::kNone;
  switch (event.key) {
  case Common::kKeyEscape: return SkipKey::kEscape;
  case Common::kKeyReturn:
  case Common::kKeypadEnter:
  case Common::kKeySpace: return event.kbdRepeat ? SkipKey::kNone : SkipKey::kAdvance;
  default: return SkipKey::kNone;
  }
}

bool SkipKeys::poll(KestravelEngine &engine, MainMenu menu, bool skippable, const std::function<void()> &menuClosed) {
  _stepAdvance = false;
  for (Common::Event event;;) {
    const InputResult input = engine.nextInput(event, menu);
    if (input == InputResult::kEmpty) return false;
    if (input == InputResult::kUnwind) return true;
    if (input == InputResult::kMenuClosed && menuClosed) menuClosed();
    if (input != InputResult::kEvent || !skippable) continue;
    // Without a menu this drops a repeated Escape too. With one, a held Escape still skips, since
    // skipKeyOf filters repeats only for the advancing keys.
    if (event.kbdRepeat && menu == MainMenu::kNone) continue;

    const SkipKey key = skipKeyOf(event);
    if (key == SkipKey::kNone) continue;
    _skipped = true;
    (key == SkipKey::kEscape ? _escaped : _stepAdvance) = true;
    return true;
  }
}

bool SkipKeys::consumeStepAdvanceRequest() {
  if (!_stepAdvance) return false;
  // The general skip latch goes with the request, so the same key press does not skip what
  // follows; an Escape latch stays.
  _stepAdvance = _skipped = false;
  return true;
}

}  // namespace Kestravel
