/*
 * Turns the text of a walk-through into lines, words and facts about the game's state. A line
 * keeps its place for error messages, and its words are sorted into a form and numbers by which a
 * reader can choose what to do. A fact is built on such words: the first one settles its kind, and
 * the numbers are what it checks in the state or writes there.
 */
#include "tests/support/story_notation.h"

#include "host/common/text.h"

using namespace Kestravel;
using Common::String;

namespace {

constexpr struct {
  const char *name;
  StoryFlag flag;
} kFlagNames[] = {
#define X(name, ...) {#name, name},
#include "core/story_flags.def"
#undef X
};

}  // namespace

// Blank lines and remarks are counted though they are dropped, so the number in a place fits the
// text as written.
Common::Array<StoryLine> storyLines(const String &text, const String &file) {
  Common::Array<StoryLine> lines;
  unsigned number = 0;
  for (const String &line : Common::splitLines(Common::Array<byte>(text.begin(), text.end()))) {
    ++number;
    const String step = Common::trim(line.substr(0, line.find('#')));
    if (!step.empty()) lines.push_back({Common::format("%s, line %u", file.c_str(), number), step});
  }
  return lines;
}

// "do 309 on 8 x2" gives first "do", rest "309 on 8", form "do N on N", numbers 309 and 8, and
// times 2. The count is taken off before the loop, so it appears in none of the others.
StoryWords::StoryWords(const String &text) {
  Common::Array<String> words = Common::splitWords(text);
  if (words.empty()) throw std::invalid_argument("a word is missing");
  if (const auto count = Common::parseInt(words.back().substr(1)); count && words.back()[0] == 'x') {
    times = *count;
    words.pop_back();
  }
  for (const String &word : words) {
    const auto value = Common::parseInt(word);
    if (value) numbers.push_back(*value);
    form += (form.empty() ? "" : " ") + (value ? "N" : word);
    if (first.empty())
      first = word;
    else
      rest += (rest.empty() ? "" : " ") + word;
  }
}

// True as well when nothing follows the first word.
bool StoryWords::hasOnlyNumbers() const {
  return std::ranges::all_of(Common::splitWords(rest),
                             [](const String &word) { return Common::parseInt(word).has_value(); });
}

StoryFact::StoryFact(const String &text) {
  const StoryWords words(text);
  _numbers = words.numbers;
  if (words.form[0] == 'N' || words.first == "got") {
    _kind = kHeld;
  } else if (words.first == "lost") {
    _kind = kGone;
  } else if (words.first == "destination") {
    _kind = kOnTheMap;
    // Converted once here, so that checking and bringing about both work with destinations.
    for (uint16 &chapter : _numbers) chapter = destinationOfChapter(chapter);
  } else if (words.first == "money") {
    _kind = kMoney;
  } else {
    _kind = kFlag;
    _flag = storyFlagNamed(words.first);
    // A bare flag name means the value 1. This must come before the test below, which refuses a
    // fact without numbers.
    if (_numbers.empty()) _numbers = {1};
  }
  if (_numbers.empty() || !words.hasOnlyNumbers()) throw std::invalid_argument("this is no fact");
}

// All numbers must hold together, so a flag or money given two different values is not so.
bool StoryFact::holds(const GameplayState &state) const {
  return std::ranges::all_of(_numbers, [&](uint16 number) {
    switch (_kind) {
    case kHeld: return state.hasInventoryItem(state.inventoryOwner(), number);
    case kGone: return !state.hasInventoryItem(state.inventoryOwner(), number);
    case kOnTheMap: return state.hasTravelScreenDestination(number);
    case kMoney: return state.word(Kestravel::kMoney) == number;
    case kFlag: return state.flag(_flag) == number;
    }
    return false;
  });
}

// Items and destinations add up, while of several values for money or a flag the last one stays.
void StoryFact::bringAbout(GameplayState &state) const {
  for (const uint16 number : _numbers) {
    switch (_kind) {
    case kHeld: state.addInventoryItem(state.inventoryOwner(), number); break;
    case kGone: state.removeInventoryItem(state.inventoryOwner(), number); break;
    case kOnTheMap: state.unlockTravelScreenDestination(number); break;
    case kMoney: state.setWord(Kestravel::kMoney, number); break;
    case kFlag: state.flag(_flag) = number; break;
    }
  }
}

StoryFlag storyFlagNamed(const String &name) {
  for (const auto &row : kFlagNames)
    if (name == row.name) return row.flag;
  throw std::invalid_argument("there is no flag " + name);
}

// Chapters 1 to 6 become 0 to 5, and 8 has a constant of its own; 0, 7 and anything above 8 are
// refused.
uint8 destinationOfChapter(uint16 chapter) {
  if (chapter == 8) return kTravelToPier;
  if (chapter < 1 || chapter > 6) throw std::invalid_argument("no journey leads to this chapter");
  return chapter - 1;
}
