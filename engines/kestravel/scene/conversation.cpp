/*
 * Walks the player through a tree of rows, addressed by level, menu and choice. Each round builds
 * the menu from the rows still open, speaks the chosen line and its reply, runs the row's effect
 * and then moves to the next menu. The scene's stop state is checked between these stages, so that
 * a quit or a loaded game ends the talk at once.
 */
#include "scene/conversation.h"

#include "interface/dialogue_menu.h"
#include "scene/playable_scene.h"

namespace Kestravel {

static uint8 levelAfter(uint8 level, Move move) {
  if (move == Move::kDeeper) return level + 1;
  const int back = move == Move::kBack ? 1 : move == Move::kBackTwo ? 2 : 4;
  // Going back ends at the top level: from level 1, kBackTwo gives 0 and not -1. The subtraction
  // is done in int, so it cannot wrap around.
  return std::max(level - back, 0);
}

Conversation::Conversation(PlayableScene &scene, std::span<const DialogueRow> rows, uint8 speaker, uint16 menuText,
                           uint16 replyText)
    : _scene(scene), _rows(rows.begin(), rows.end()), _speaker(speaker), _menuText(menuText), _replyText(replyText) {}

void Conversation::open(uint8 level, uint8 menu, uint8 choice, bool listed) {
  if (DialogueRow *row = find(level, menu, choice)) row->open = listed;
}

void Conversation::exchange(uint8 line, uint8 reply) { speak(line, reply, nullptr); }

void Conversation::greet(StoryFlag met) {
  const bool again = _scene.flag(met);
  // The flag serves as the variant number: false gives line and reply 0, true gives 1.
  exchange(again, again);
  if (!again) _scene.setFlag(met);
}

Conversation::End Conversation::run() {
  // An abort during the last line or effect takes precedence over the result the conversation
  // would otherwise have.
  const auto end = [this](End how) { return _scene.animationPlaybackShouldStop() ? kStopped : how; };
  uint8 level = 0, menu = 0;
  while (!_scene.animationPlaybackShouldStop()) {
    DialogueRow *row = choose(level, menu);
    if (!row) {
      sayFarewell();
      return end(kCancelled);
    }

    _lastRow = *row;
    if (row->once) row->open = false;
    speak(row->line, row->reply, row);
    if (_scene.animationPlaybackShouldStop()) break;
    // A row without an effect, or a conversation without a handler, goes on as if the handler had
    // agreed.
    const bool goesOn = !row->effect || !onEffect || onEffect(*row);
    if (!goesOn || row->move == Move::kEnd) return end(kFinished);

    if (row->move == Move::kStay) continue;
    level = levelAfter(level, row->move);
    menu = row->nextMenu;
  }
  return kStopped;
}

void Conversation::sayFarewell() {
  const auto isFarewell = [](const DialogueRow &row) { return row.level == 0 && row.move == Move::kEnd; };
  // Searches from the back for the last such row, whether or not it is still listed. Without one,
  // the conversation ends silently.
  const auto farewell = std::find_if(_rows.rbegin(), _rows.rend(), isFarewell);
  if (farewell != _rows.rend()) exchange(farewell->line, farewell->reply);
}

DialogueRow *Conversation::find(uint8 level, uint8 menu, uint8 choice) {
  for (DialogueRow &row : _rows)
    if (row.level == level && row.menu == menu && row.choice == choice) return &row;
  return nullptr;
}

DialogueRow *Conversation::choose(uint8 level, uint8 menu) {
  std::array<DialogueChoiceRecord, DialogueChoiceRecord::kTreeSize> tree;
  for (const DialogueRow &row : _rows)
    tree.at(DialogueChoiceRecord::index(row.level, row.menu, row.choice)) = {.enabled = row.open,
                                                                             .playerLine = row.line};
  // An answer that matches no row becomes null, which run() treats as a cancelled menu.
  return find(level, menu, DialogueMenu(_scene.engine(), _scene).choose(_menuText, tree, level, menu));
}

void Conversation::speak(uint8 line, uint8 reply, const DialogueRow *row) {
  _scene.say(_menuText, line);
  if (reply == kNoReply || _scene.animationPlaybackShouldStop()) return;
  if (onReply)
    onReply(reply, row);
  else
    _scene.sayAs(_speaker, _replyText, reply);
}

}  // namespace Kestravel
