#include "interface/dialogue_menu.h"

#include <algorithm>

#include "core/engine.h"
#include "interface/controls.h"
#include "interface/slice_clock.h"
#include "interface/style.h"
#include "resources/cursor.h"
#include "resources/font.h"

namespace Kestravel {
namespace {

constexpr size_t kMaxLines = 10;
constexpr size_t kMaxLineLength = 100;
constexpr uint32 kGlideMillisPerPixel = 40;
constexpr uint32 kPauseAfterGlideMillis = 1000;

// As much of the text as fits a line; whole words where it has any.
std::string_view firstLine(const KestravelFont &font, std::string_view text) {
  const size_t fitting = fitText(font, text.substr(0, kMaxLineLength), Layout::kDialogueLineWidth).text.size();
  if (fitting == text.size()) return text;
  return text.substr(0, std::min(text.rfind(' ', fitting), std::max<size_t>(fitting, 1)));
}

}  // namespace

uint8 DialogueMenuState::choiceForLine(uint8 line) const {
  return line < lines.size() && lines[line].selectable ? lines[line].choice : kNoChoice;
}

uint8 DialogueMenu::choose(uint8 group, std::span<const DialogueChoiceRecord> records, uint8 level, uint8 menu) {
  if (level >= DialogueChoiceRecord::kLevels || menu >= DialogueChoiceRecord::kMenus) return kNoChoice;

  _state = {};
  const size_t first = DialogueChoiceRecord::index(level, menu, 0);
  for (uint8 choice = 0; choice < DialogueChoiceRecord::kChoices && first + choice < records.size(); ++choice) {
    const DialogueChoiceRecord &record = records[first + choice];
    if (record.enabled) addLines(_scene.dialogueMenuText(group, record.playerLine), choice, record.selectable);
  }

  const auto opensChoice = [](const DialogueMenuLine &line) { return line.firstOfChoice && line.selectable; };
  const auto &lines = _state.lines;
  const auto firstChoice = std::find_if(lines.begin(), lines.end(), opensChoice);
  if (firstChoice == lines.end() || _engine.shouldUnwind()) return kNoChoice;
  if (std::none_of(firstChoice + 1, lines.end(), opensChoice)) return firstChoice->choice;

  const InteractiveCursor cursor(_engine);
  SliceClock clock;
  const uint8 picked = awaitPick(clock);
  if (picked == kNoChoice) return kNoChoice;
  const uint8 wanted = _scene.redirectDialogueMenuChoice(level, menu, picked);
  return wanted == picked ? picked : redirect(clock, picked, wanted);
}

uint8 DialogueMenu::choose(std::span<const Common::String> lines) {
  _state = {};
  for (const Common::String &line : lines) _state.lines.push_back({line, uint8(_state.lines.size()), true});
  const InteractiveCursor cursor(_engine);
  SliceClock clock;
  return awaitPick(clock);
}

void DialogueMenu::addLines(const Common::String &text, uint8 choice, bool selectable) {
  std::string_view rest = trimSpaces(text);
  for (bool first = true; !rest.empty() && _state.lines.size() < kMaxLines; first = false) {
    const std::string_view line = firstLine(_engine.font(), rest);
    _state.lines.push_back({Common::String(trimSpaces(line)), choice, first, selectable});
    rest = trimSpaces(rest.substr(line.size()));
  }
}

uint8 DialogueMenu::awaitPick(SliceClock &clock) {
  _engine.system().getEventManager().awaitCalm();
  while (!_engine.shouldUnwind()) {
    show();
    if (const std::optional<uint8> pick = readPick()) return *pick;
    advance(clock);
  }
  return kNoChoice;
}

std::optional<uint8> DialogueMenu::readPick() {
  Common::Event event;
  while (nextEvent(_engine, event, MainMenu::kLoads)) {
    if (isEscape(event)) return kNoChoice;
    if (!isPick(event)) continue;
    hover();
    if (_state.hoveredLine != DialogueMenuState::kNoLine) return _state.choiceForLine(_state.hoveredLine);
  }
  return {};
}

// Someone else makes up the player's mind: the cursor creeps to the other line, and no input counts.
uint8 DialogueMenu::redirect(SliceClock &clock, uint8 picked, uint8 wanted) {
  const auto &lines = _state.lines;
  const auto line = std::find_if(lines.begin(), lines.end(), [&](const auto &each) { return each.choice == wanted; });
  if (line == lines.end()) return picked;

  const int goal = Layout::dialogueLine(line - lines.begin(), lines.size()).center().y;
  Common::Point pointer = _engine.cursor().position();
  while (pointer.y != goal) {
    pointer.y += pointer.y < goal ? 1 : -1;
    if (!holdPointer(clock, pointer, kGlideMillisPerPixel)) return kNoChoice;
  }
  return holdPointer(clock, pointer, kPauseAfterGlideMillis) ? wanted : kNoChoice;
}

bool DialogueMenu::holdPointer(SliceClock &clock, Common::Point pointer, uint32 ms) {
  for (uint32 waited = 0; waited < ms; waited += advance(clock)) {
    for (Common::Event event; nextEvent(_engine, event, MainMenu::kLoads);) {
    }
    if (_engine.shouldUnwind()) return false;
    if (_engine.cursor().position() != pointer) warpCursor(_engine, pointer);
    show();
  }
  return true;
}

void DialogueMenu::hover() {
  const int y = _engine.cursor().position().y, lines = _state.lines.size();
  _state.hoveredLine = DialogueMenuState::kNoLine;
  for (int line = 0; line < lines; ++line) {
    const Common::Rect box = Layout::dialogueLine(line, lines);
    if (y >= box.top && y < box.bottom && _state.lines[line].selectable) _state.hoveredLine = line;
  }
}

void DialogueMenu::show() {
  hover();
  _scene.drawDialogueMenuFrame();
  _scene.presentDialogueMenuFrame(_state);
}

uint32 DialogueMenu::advance(SliceClock &clock) {
  const uint32 elapsed = clock.nextPass();
  _scene.advanceDialogueMenu(elapsed);
  _engine.cursor().advance(elapsed);
  return elapsed;
}

}  // namespace Kestravel
