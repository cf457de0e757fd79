/*
 * Plays visits to room 6130, also entered as 6131, and checks where they end, what is said and
 * what the saved state keeps.
 */
#include <gtest/gtest.h>

#include "tests/support/second_game.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using Spoken = Common::Array<Common::String>;

TEST(VelmoraRoom6130, OnlyTheFirstVisitFromTheMapLeadsOnToDidir) {
  const struct {
    uint16 entered;
    uint8 didirMet;
    uint16 endsIn;
  } cases[] = {{6130, 0, 6090}, {6130, 1, 6130}, {6131, 0, 6131}};
  for (const auto &c : cases) {
    SecondGame game;
    game.enter(c.entered, [&](VelmoraSaveState &state) { state.town.didirMet = c.didirMet; });
    game.settle();
    EXPECT_EQ(game.room(), c.endsIn);
    // Entering as 6130 leaves the flag at 1, whether newly set or kept; entering as 6131 leaves it
    // at 0.
    EXPECT_EQ(game.records().town.didirMet, c.entered == 6130);
  }
}

TEST(VelmoraRoom6130, ThePartIsLookedAtBeforeItIsTaken) {
  SecondGame game;
  game.enter(6131);
  // The place is noted first, because the hotspot is gone once the part is taken.
  const Common::Point part = game.find(4);
  game.use(4);
  game.settle();
  EXPECT_EQ(game.spoken, (Spoken{"Line 5/0", "Line 6/0", "Line 6/1"}));
  EXPECT_TRUE(game.inventory().contains(TownItem::kUnfinishedPart));
  EXPECT_EQ(game.scene().hotspotAt(part), 0);
}

}  // namespace
}  // namespace Kestravel::Velmora
