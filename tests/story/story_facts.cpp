/*
 * Turns the difference between two gameplay states into named values, and writes a list of facts
 * into a state. expectStory() joins the two: it applies the facts to a copy of the state before
 * and compares the changes that lead there with those that really happened. So a change that no
 * fact mentions fails the test, and so does a fact that did not come true.
 */
#include "tests/story/story_facts.h"

#include <gtest/gtest.h>

namespace Kestravel {
namespace {

// Each entry of the list becomes a flag with its own name as text; further arguments are dropped.
constexpr std::pair<StoryFlag, const char *> kFlagNames[] = {
#define X(name, ...) {name, #name},
#include "core/story_flags.def"
#undef X
};

// Written by hand: a change in an array that is missing here goes unnoticed.
constexpr std::pair<StoryArray, const char *> kArrayNames[] = {
    {kMoney, "kMoney"},           {kTravelSlots, "kTravelSlots"},           {kGlobePresses, "kGlobePresses"},
    {kMuralTiles, "kMuralTiles"}, {kMummyChoicesUsed, "kMummyChoicesUsed"}, {kMineDestinations, "kMineDestinations"},
    {kMineVisits, "kMineVisits"},
};

int elementOf(const GameplayState &state, StoryArray array, unsigned index) {
  return array.kind == kWord ? state.word(array, index) : state.bytes(array)[index];
}

}  // namespace

StoryValues storyChanges(const GameplayState &from, const GameplayState &to) {
  StoryValues changed;
  for (const auto &[flag, name] : kFlagNames) {
    const bool bookkeeping = flag == kInventoryChanged || flag == kInventoryTablesLoaded;
    if (!bookkeeping && from.flag(flag) != to.flag(flag)) changed[name] = to.flag(flag);
  }
  for (const auto &[array, name] : kArrayNames) {
    for (unsigned index = 0; index < array.count; ++index) {
      const int value = elementOf(to, array, index);
      if (value != elementOf(from, array, index)) changed[Common::format("%s[%u]", name, index)] = value;
    }
  }
  for (const auto &[owner, name] : {std::pair{kOwnerDuz, "Duz"}, {kOwnerZuz, "Zuz"}}) {
    for (uint8 item = 1; item <= kLastInventoryItem; ++item) {
      const bool held = to.hasInventoryItem(owner, item);
      if (held != from.hasInventoryItem(owner, item)) changed[Common::format("%s's item %u", name, item)] = held;
    }
  }
  if (from.activeCharacter != to.activeCharacter) changed["played as"] = to.activeCharacter;
  return changed;
}

void establish(const Common::Array<Fact> &facts, GameplayState &state) {
  // Read once, so a change of character among the facts does not hand the items of later facts to
  // the new one.
  const uint8 player = state.inventoryOwner();
  for (const Fact &fact : facts) {
    const uint8 owner = fact.owner == Fact::kWhoeverPlays ? player : fact.owner;
    switch (fact.kind) {
    case Fact::kFlag: state.flag(fact.flag) = fact.value; break;
    // Treats the word at fact.flag as an array of one.
    case Fact::kWordValue: state.setWord({fact.flag, 1, kWord}, fact.value); break;
    case Fact::kItem:
      fact.value ? state.addInventoryItem(owner, fact.item) : state.removeInventoryItem(owner, fact.item);
      break;
    case Fact::kCharacter: state.activeCharacter = fact.value; break;
    case Fact::kDestination: state.unlockTravelScreenDestination(fact.value); break;
    case Fact::kSolvedMural: state.arrangeSolvedMural(); break;
    case Fact::kChance:
    case Fact::kMusic:
    case Fact::kRestored: break;  // nothing that a record holds
    }
  }
}

void expectStory(const GameplayState &before, const Common::Array<Fact> &then, const GameplayState &after) {
  GameplayState expected = before;
  establish(then, expected);
  for (const Fact &fact : then) {
    // A chance fact covers fact.value bytes from fact.flag on. Taking them from the outcome lets
    // any result of chance agree.
    if (fact.kind == Fact::kChance) std::copy_n(&after.storyBytes[fact.flag], fact.value, &expected.flag(fact.flag));
  }
  EXPECT_EQ(storyChanges(before, after), storyChanges(before, expected));
}

}  // namespace Kestravel
