// The lines, words and facts of which a walk-through is written. A mistake in them throws std::invalid_argument.
#pragma once

#include "core/gameplay_state.h"

struct StoryLine {
  Common::String place, text;  // "leg01, line 12"; without its remark
};
Common::Array<StoryLine> storyLines(const Common::String &text, const Common::String &file = "Steps");

// "use 11 for 307 x2" has the form "use N for N", two numbers, and is done twice.
struct StoryWords {
  explicit StoryWords(const Common::String &text);

  uint16 number(size_t index) const { return index < numbers.size() ? numbers[index] : 0; }
  bool hasOnlyNumbers() const;  // after the first word

  Common::String first, rest, form;
  Common::Array<uint16> numbers;
  int times = 1;
};

// Something that is so in a game, or not.
class StoryFact {
public:
  explicit StoryFact(const Common::String &text);

  bool holds(const Kestravel::GameplayState &state) const;
  void bringAbout(Kestravel::GameplayState &state) const;

private:
  enum Kind : uint8 { kHeld, kGone, kOnTheMap, kMoney, kFlag };

  Kind _kind = kHeld;
  Kestravel::StoryFlag _flag = Kestravel::kNoFlag;
  Common::Array<uint16> _numbers;
};

Kestravel::StoryFlag storyFlagNamed(const Common::String &name);
uint8 destinationOfChapter(uint16 chapter);
