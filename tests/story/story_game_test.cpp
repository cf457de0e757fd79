// The fixture's own means, where no scene's test would notice that they fail.
#include "tests/story/story_game.h"

#include <gtest/gtest-spi.h>

namespace Kestravel {
namespace {

TEST(StoryGame, AnActionComesWithItsItemsAndLeavesTheSpotsAlone) {
  constexpr uint16 kLastRemark = 311;
  StoryGame game(7080);
  game.arrive();
  for (const auto &[clicked, used] : {std::pair{7, 0}, {3, 5}, {0, 2}}) {
    game.act(kLastRemark, clicked, used);
    game.watch().call([&game, clicked = clicked, used = used] {
      EXPECT_EQ(game.room().clickedItem(), clicked);
      EXPECT_EQ(game.room().usedItem(), used);
      EXPECT_EQ(game.itemOn(1), 1);
    });
  }
  game.visit();
  EXPECT_EQ(game.said, "9/0 9/0 9/0");
}

TEST(StoryGame, PlaysEveryEdition) {
  for (Edition edition : {Edition::kFull, Edition::kFirst, Edition::kDemo, Edition::kSpanishDemo}) {
    StoryGame game(1012, edition);
    game.watch();
    game.visit();
    EXPECT_EQ(game.said, "0/0");
    EXPECT_EQ(game.engine().isFirstEdition(), edition == Edition::kFirst);
    EXPECT_EQ(game.engine().hasSpeechData(), edition != Edition::kDemo);
    EXPECT_EQ(game.room().hasInventoryItem(DuzItem::kSuitcase), edition >= Edition::kDemo);
  }
}

TEST(StoryFacts, EveryChangeMustBeExpected) {
  const struct {
    Fact change;
    const char *reported;
    Fact excuse = change;
  } cases[] = {
      {money(1100), "(\"kMoney[0]\", 1100)"},
      {knowsTheWay(kTravelToPier), "(\"kTravelSlots[2]\", 6)"},
      {element(kMineDestinations, 8, 5100), "(\"kMineDestinations[8]\", 5100)", byChance(kMineDestinations)},
      {solvedMural(), "(\"kMuralTiles[1]\", 1)", byChance(kMuralTiles)},
      {with(20, kOwnerZuz), "(\"Zuz's item 20\", 1)"},
      {{kGuardAnswer1, 2}, "(\"kGuardAnswer1\", 2)", byChance(kGuardAnswer1)},
  };
  const GameplayState before;
  for (const auto &c : cases) {
    GameplayState after;
    establish({c.change}, after);
    expectStory(before, {c.excuse}, after);
    EXPECT_NONFATAL_FAILURE(expectStory(before, {}, after), c.reported);
  }
}

}  // namespace
}  // namespace Kestravel
