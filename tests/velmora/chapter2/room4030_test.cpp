/*
 * Plays room 4030 in one go in both editions: taking the books bares the lock, the key opens the
 * cabinet, the find is taken, and the way out stays refused until the key has shut the cabinet
 * again.
 */
#include "tests/support/room_cases.h"
#include "velmora/inventory/museum_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace MuseumItem;
using Said = RoomPlayer::Said;
using testing::ElementsAre;

TEST(VelmoraRoom4030, TheCabinetBehindTheBooksMustBeShutAgain) {
  constexpr uint8 kWayOut = 1, kBooks = 2, kLock = 3, kFind = 6;
  for (const VelmoraGameType type : {VelmoraGameType::kFull, VelmoraGameType::kMuseumDemo}) {
    const bool full = type == VelmoraGameType::kFull;
    RoomPlayer player(type);
    player.bench.state.items = {kKey};
    EXPECT_EQ(player.arrive(4030), full ? Said{"Line 0/0"} : Said());
    // Until the books are taken, the place of the lock answers as the books, and the find has no
    // box to show, hence 0.
    EXPECT_EQ(player.shownAs(kLock), kBooks);
    EXPECT_EQ(player.shownAs(kFind), 0);
    EXPECT_THAT(player.look(kBooks), ElementsAre("Line 1/0"));
    EXPECT_THAT(player.look(kBooks), ElementsAre("Remark 111"));
    EXPECT_THAT(player.use(kBooks), ElementsAre("Line 2/0", "Line 2/1", "Line 2/2"));

    EXPECT_THAT(player.use(kLock, kAnthropologyBook), ElementsAre("Line 19/0"));
    EXPECT_THAT(player.use(kLock, kKey), ElementsAre("Line 20/0", "Line 20/1"));
    EXPECT_THAT(player.use(kFind), ElementsAre("Line 9/0", "Line 10/0", "Line 10/1"));
    EXPECT_THAT(player.bench.inventory.items(), ElementsAre(kKey, kAnthropologyBook, kCabinetFind));
    EXPECT_EQ(player.shownAs(kFind), 4);
    EXPECT_THAT(player.use(kWayOut), ElementsAre("Line 21/0"));

    // The same key on the same lock now shuts the cabinet, without a word. Only then does the way
    // out, refused just above, lead to 4060.
    EXPECT_THAT(player.use(kLock, kKey), ElementsAre());
    EXPECT_EQ(player.shownAs(kFind), full ? 8 : 0);
    player.use(kWayOut);
    EXPECT_EQ(player.leftTo(), 4060);
    EXPECT_TRUE(player.bench.records().upperFloor);
    EXPECT_EQ(player.bench.scene().cameraX(), 0);
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
