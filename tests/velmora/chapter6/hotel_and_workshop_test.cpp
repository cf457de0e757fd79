// The stories of the hotel, the workshop and Joshua's place in the finale.
#include "tests/support/room_cases.h"
#include "velmora/inventory/finale_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;
using Common::Point;
using testing::ElementsAre;

// clang-format off
const RoomCase kCases[] = {
    {.room = 8300, .name = "SaturnTellsOfTheTrailerAfterTheTests",
     .given = [](Story &s) { s.finale.mediumTestsPassed = 3; s.finale.saturnMet = 1; }, .steps = "u13, c6, c7, c10",
     .sets = [](Story &s) { s.finale.trailerLead = 1; },
     .says = "Line 80/0, 1: Line 90/0, Line 81/6, 1: Line 91/6, Line 81/7, 1: Line 91/7, Line 81/8, 1: Line 91/8, "
             "Line 81/9, 1: Line 91/9, Line 81/10, 1: Line 91/10"},
    {.room = 8300, .name = "SaturnCanBeAddressedAgainWhileSheTurnsAway", .steps = "u13, c10, u13, c10",
     .sets = [](Story &s) { s.finale.saturnMet = 1; }},
    {.room = 8300, .name = "SeedsOnTheToolGetNoAnswer", .items = {kSeeds}, .steps = "10>11", .says = ""},

    {.room = 8370, .name = "SushisFindingsBringHerToTheDoorAgain",
     .given = [](Story &s) { s.finale.sushiLetIn = 1; s.finale.deskItemState = 2; }, .entering = true,
     .says = "1: Line 0/2, Line 0/3", .leavesTo = 8384},
    {.room = 8370, .name = "TheFifthKnockIsAnswered", .steps = "u7*5", .sets = [](Story &s) { s.finale.knockCount = 1; }},
    {.room = 8370, .name = "TheFindMustBeTriedOnTheSeedHolderFirst", .items = {kJailFind, kSeedHolder},
     .steps = "19>4, 19+20, 19>4",
     .sets = [](Story &s) { s.finaleItems.item19And20Tried = s.finaleItems.item19State = 1; },
     .says = "Line 19/0, Remark 313, Line 19/1, Line 19/2, Line 19/3, Line 19/4"},
    {.room = 8373, .name = "TheUpperObjectIsFetchedForDidir", .entering = true,
     .sets = [](Story &s) { s.finale.upperObjectState = kTaken; s.upperFloor = 1; }, .says = "Line 31/1",
     .leavesTo = 8093},
};
// clang-format on
PLAY_ROOM_CASES(HotelAndWorkshop, kCases);

using HotelAndWorkshopRooms = RoomTest;

// Arriving is enough to leave for 8350. Pose and camera are checked as well, because leaving
// without the walk could give the same destination, but not his place at x 1739 with the view at
// 716.
TEST_F(HotelAndWorkshopRooms, In8290ThePlayerWalksOutBeforeHeLeaves) {
  arrive(8290);
  EXPECT_EQ(leftTo(), 8350);
  EXPECT_EQ(pose().first, Point(1739, 451));
  EXPECT_EQ(bench.state.cameraX, 716);
}

TEST_F(HotelAndWorkshopRooms, In8370TheUpperFloorSurvivesALoadAndLeadsDown) {
  // Upstairs, hotspots 1 and 6 report as 10, the way down, while 9 and 10 report as themselves.
  // Downstairs 1 is itself again and the other three report 0.
  const auto hotspots = [&] { return Common::Array<int>{shownAs(1), shownAs(6), shownAs(9), shownAs(10)}; };
  bench.state.finale.item21Taken = 1;
  arrive(8372);
  // The load starts from what is kept here, so the hotspots checked next come from the restored
  // room and not from the arrival.
  bench.keepState();
  bench.resume(8372);
  EXPECT_THAT(hotspots(), ElementsAre(10, 10, 9, 10));
  // One use changes the floor, and all that depends on it must follow together: the hotspots, his
  // place at (1150, 648) and the vertical camera position of 200.
  use(10);
  EXPECT_THAT(hotspots(), ElementsAre(1, 0, 0, 0));
  EXPECT_EQ(pose().first, Point(1150, 648));
  EXPECT_EQ(bench.state.cameraY, 200);
}

}  // namespace
}  // namespace Kestravel::Velmora
