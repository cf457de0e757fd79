/*
 * Checks that the player gets out of a travel panel and an inventory picture both when watching
 * and when escaping, and that he gives up on a wait without end.
 */
#include "tests/core/random_player.h"

#include "interface/inventory_media.h"
#include "interface/travel_screen.h"
#include "tests/scene/table_room.h"

namespace Kestravel {
namespace {

TEST(RandomPlayer, LeavesEveryLoopThatCanBeLeft) {
  FirstGame game;
  TableRoom room(game, TableRoom::plain());
  ASSERT_TRUE(room.load());
  RandomPlayer player(game);

  for (bool escapes : {false, true}) {
    player.begin(1, escapes);
    uint16 selected = 0;
    TravelScreen(game.engine()).runSelection(1, selected);
    EXPECT_TRUE(player.workedAPanel());
    EXPECT_FALSE(player.gaveUp());

    player.begin(1, escapes);
    EXPECT_TRUE(room.showInventoryMedia(kDiaryStill));
    EXPECT_FALSE(player.gaveUp());
  }

  // Nothing in the room ends this loop. It stops when the player's restart request makes the wait
  // answer true.
  player.begin(1, false);
  while (!room.waitSceneMillis(1000, false)) continue;
  EXPECT_TRUE(player.gaveUp());
}

}  // namespace
}  // namespace Kestravel
