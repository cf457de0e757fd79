#include "tests/support/room_cases.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

// clang-format off
const RoomCase kCases[] = {
    {.room = 6130, .name = "TheFirstVisitFromTheMapLeadsOnToDidir", .entering = true,
     .sets = [](Story &s) { s.town.didirMet = 1; }, .leavesTo = 6090},
    {.room = 6130, .name = "ALaterVisitFromTheMapStaysInTheStreet", .given = [](Story &s) { s.town.didirMet = 1; }, .entering = true},
    {.room = 6131, .name = "ComingFromDidirHeStaysInTheStreet", .entering = true},
    {.room = 6131, .name = "ThisPartIsNotFinishedYet", .steps = "u4",
     .sets = [](Story &s) { s.town.item29State = kTaken; }, .gains = {kUnfinishedPart},
     .says = "Line 5/0, Line 6/0, Line 6/1"},
};
// clang-format on

PLAY_ROOM_CASES(Room6130, kCases);

using VelmoraRoom6130 = RoomTest;

TEST_F(VelmoraRoom6130, ThePartIsGoneOnceItIsTaken) {
  arrive(6131);
  use(4);
  EXPECT_EQ(shownAs(4), 0);
}

}  // namespace
}  // namespace Kestravel::Velmora
