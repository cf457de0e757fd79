// The words in which a test says how the story stands.
#pragma once

#include <map>

#include "core/gameplay_state.h"
#include "core/items.h"

namespace Kestravel {

// The Spanish demo is the one for DOS, which has voices.
enum class Edition : uint8 { kFull, kFirst, kDemo, kSpanishDemo, kItalianDemo };

// {flag} is set, {flag, value} has that value; the others come from the functions below.
struct Fact {
  enum Kind : uint8 { kFlag, kWordValue, kItem, kCharacter, kDestination, kSolvedMural, kChance, kMusic, kRestored };
  static constexpr uint8 kWhoeverPlays = 255;

  StoryFlag flag;
  uint16 value = 1;
  Kind kind = kFlag;
  uint8 item = 0, owner = kWhoeverPlays;
};

constexpr Fact with(uint8 item, uint8 owner = Fact::kWhoeverPlays) { return {kNoFlag, 1, Fact::kItem, item, owner}; }
constexpr Fact without(uint8 item, uint8 owner = Fact::kWhoeverPlays) { return {kNoFlag, 0, Fact::kItem, item, owner}; }
constexpr Fact playedAs(uint8 owner) { return {kNoFlag, owner, Fact::kCharacter}; }

constexpr Fact element(StoryArray array, unsigned index, uint16 value) {
  if (array.kind == kWord) return {StoryFlag(array.first + 2 * index), value, Fact::kWordValue};
  return {StoryFlag(array.first + index), value};
}
constexpr Fact money(uint16 amount) { return element(kMoney, 0, amount); }
constexpr Fact knowsTheWay(TravelDestination destination) { return {kNoFlag, destination, Fact::kDestination}; }
constexpr Fact solvedMural() { return {kNoFlag, 1, Fact::kSolvedMural}; }

// Only as an outcome: any value will do.
constexpr Fact byChance(StoryFlag flag) { return {flag, 1, Fact::kChance}; }
constexpr Fact byChance(StoryArray array) {
  return {StoryFlag(array.first), uint16(array.kind == kWord ? 2 * array.count : array.count), Fact::kChance};
}

// Only as a premise.
constexpr Fact duringMusic(uint8 cue) { return {kNoFlag, cue, Fact::kMusic}; }
constexpr Fact restoredContent(bool on) { return {kNoFlag, on, Fact::kRestored}; }

void establish(const Common::Array<Fact> &facts, GameplayState &state);

// What differs between two records, by name, with its value in the second.
using StoryValues = std::map<Common::String, int>;
StoryValues storyChanges(const GameplayState &from, const GameplayState &to);

// Fails the test for every flag, array element or item of either character that is not as `then` makes it of `before`.
void expectStory(const GameplayState &before, const Common::Array<Fact> &then, const GameplayState &after);

}  // namespace Kestravel
