/*
 * Plays room 2060 from the arrival to the exit into 2022, checking what is said, which box is then
 * shown and which items are held; the steps share one bench, so later ones rely on earlier ones.
 */
#include "tests/support/room_cases.h"
#include "velmora/inventory/hospital_items.h"

namespace Kestravel::Velmora {
namespace {

using testing::ElementsAre;
using VelmoraRoom2060 = RoomTest;

TEST_F(VelmoraRoom2060, GivesEachThingOnceAndLeadsBackToTheWard) {
  bench.state.hospitalItems.water = HospitalItem::kGlassFull;
  EXPECT_THAT(arrive(2060), ElementsAre("Line 0/0"));
  EXPECT_EQ(bench.inventory.hospital().water, HospitalItem::kGlassUsed);

  const struct {
    uint8 box;
    Said said;
    uint8 thenShows;
  } cases[] = {
      {3, {"Line 3/2", "Remark 64"}, 3},
      {3, {"Line 3/3"}, 3},
      {4, {"Remark 18"}, 0},
      {5, {"Remark 18"}, 11},
      {6, {"Remark 65"}, 8},
      {16, {"Line 7/3", "Remark 66"}, 0},
      {7, {"Line 7/4"}, 7},
      {15, {"Line 15/1", "Remark 63"}, 0},
  };
  for (const auto &c : cases) {
    EXPECT_EQ(use(shownAs(c.box)), c.said);
    EXPECT_EQ(shownAs(c.box), c.thenShows);
  }
  bench.keepState();
  EXPECT_THAT(bench.state.items, ElementsAre(15, 18, 19, 16, 17, 14));

  EXPECT_THAT(arrive(2060), ElementsAre());
  EXPECT_THAT(use(8, HospitalItem::kClue), ElementsAre("Remark 2"));
  use(1);
  EXPECT_EQ(leftTo(), 2022);
}

}  // namespace
}  // namespace Kestravel::Velmora
