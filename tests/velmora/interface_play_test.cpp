// The interface and the closing rooms under the real engine, by mouse and keys.
#include <gtest/gtest.h>

#include "tests/support/second_game.h"
#include "velmora/interface/layout.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

TEST(VelmoraInterfacePlay, TwoItemsAreCombinedAndTheResultIsHandedOver) {
  SecondGame game;
  game.enter(6090, [](VelmoraSaveState &state) {
    state.town.didirGreeted = 1;
    state.items = {8, TownItem::kHalfOfDidirsGift};
  });
  game.settle();
  game.click(layout::itemPlace(0, 2).center());
  game.click(layout::itemPlace(1, 2).center());
  EXPECT_TRUE(game.scene().speaking());
  game.click(layout::itemPlace(0, 1).center());
  EXPECT_FALSE(game.scene().speaking());
  EXPECT_EQ(game.inventory().selected(), 0) << "the click that skips a line does nothing else";

  game.click(layout::itemPlace(0, 1).center());
  EXPECT_EQ(game.inventory().selected(), TownItem::kGiftForDidir);
  game.click(game.find(4));
  game.settle();
  EXPECT_TRUE(game.inventory().items().empty());
  EXPECT_EQ(game.records().town.didirItemState, 2);
}

TEST(VelmoraInterfacePlay, EscapeLeadsThroughTheClosingRoomsOneAtATime) {
  SecondGame game;
  game.enter(9020);
  for (const uint16 next : {9010, 9030}) {
    game.key(Common::kKeyEscape);
    game.play(100);
    EXPECT_EQ(game.room(), next);
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
