// The stories of the rooms 2060 and 4030.
#include <gmock/gmock.h>

#include "tests/support/room_bench.h"
#include "velmora/inventory/hospital_items.h"
#include "velmora/inventory/museum_items.h"

namespace Kestravel::Velmora {
namespace {

using enum VelmoraVerb;
using Spoken = Common::Array<Common::String>;
using testing::ElementsAre;

// The sample rooms have sixteen boxes side by side.
Common::Point box(uint8 hotspot) { return {hotspot * 64 - 32, 200}; }

// Settling first lets the whole answer be spoken. takeSpoken() hands over only what was said since
// the last call, so each click is compared with its own lines.
Spoken click(RoomBench &bench, uint8 hotspot, VelmoraVerb verb, uint8 item = 0) {
  bench.scene().click(box(hotspot), verb, item);
  bench.settle();
  return bench.takeSpoken();
}

Spoken arrive(RoomBench &bench, uint16 room) {
  bench.enter(room);
  bench.settle();
  return bench.takeSpoken();
}

TEST(VelmoraRoom2060, GivesEachThingOnceAndLeadsBackToTheWard) {
  RoomBench bench;
  // Arriving with the full glass plays the opening line and leaves the glass used.
  bench.state.hospitalItems.water = HospitalItem::kGlassFull;
  EXPECT_THAT(arrive(bench, 2060), ElementsAre("Line 0/0"));
  EXPECT_EQ(bench.inventory.hospital().water, HospitalItem::kGlassUsed);

  // The rows are played in one visit, so their order counts: the second click on box 3 gets a
  // different line because the first has already taken what was there. `thenShows` is the hotspot
  // found at the same spot afterwards, 0 for none.
  const struct {
    uint8 box;
    Spoken said;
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
    EXPECT_EQ(click(bench, c.box, kUse), c.said);
    EXPECT_EQ(bench.scene().hotspotAt(box(c.box)), c.thenShows);
  }
  // Writes the visit into `bench.state`, which the list below is read from and the second arrival
  // starts from.
  bench.keepState();
  EXPECT_THAT(bench.state.items, ElementsAre(15, 18, 19, 16, 17, 14));

  // On the second arrival the opening line is not repeated.
  EXPECT_THAT(arrive(bench, 2060), ElementsAre());
  EXPECT_THAT(click(bench, 8, kUse, HospitalItem::kClue), ElementsAre("Remark 2"));
  click(bench, 1, kUse);
  EXPECT_EQ(bench.scene().transition().room, 2022);
  EXPECT_THAT(bench.system.warnings, ElementsAre());
}

TEST(VelmoraRoom4030, TheCabinetBehindTheBooksMustBeShutAgain) {
  constexpr uint8 kWayOut = 1, kBooks = 2, kLock = 3, kFind = 6;
  for (const VelmoraGameType type : {VelmoraGameType::kFull, VelmoraGameType::kMuseumDemo}) {
    const bool full = type == VelmoraGameType::kFull;
    RoomBench bench(type);
    EXPECT_EQ(arrive(bench, 4030), full ? Spoken{"Line 0/0"} : Spoken());
    // Until the books have been used, the place of the lock still belongs to them, and nothing can
    // be hit where the find will be.
    EXPECT_EQ(bench.scene().hotspotAt(box(kLock)), kBooks);
    EXPECT_EQ(bench.scene().hotspotAt(box(kFind)), 0);
    EXPECT_THAT(click(bench, kBooks, kLook), ElementsAre("Line 1/0"));
    EXPECT_THAT(click(bench, kBooks, kLook), ElementsAre("Remark 111"));
    EXPECT_THAT(click(bench, kBooks, kUse), ElementsAre("Line 2/0", "Line 2/1", "Line 2/2"));

    EXPECT_THAT(click(bench, kLock, kUse, MuseumItem::kAnthropologyBook), ElementsAre("Line 19/0"));
    EXPECT_THAT(click(bench, kLock, kUse, MuseumItem::kKey), ElementsAre("Line 20/0", "Line 20/1"));
    EXPECT_THAT(click(bench, kFind, kUse), ElementsAre("Line 9/0", "Line 10/0", "Line 10/1"));
    // The clicks name the book and the key directly, and the test adds neither to the inventory.
    EXPECT_THAT(bench.inventory.items(), ElementsAre(MuseumItem::kAnthropologyBook, MuseumItem::kCabinetFind));
    EXPECT_EQ(bench.scene().hotspotAt(box(kFind)), 4);
    // While the cabinet stands open, the way out only answers with a line.
    EXPECT_THAT(click(bench, kWayOut, kUse), ElementsAre("Line 21/0"));

    // The second use of the key shuts the cabinet without a word; only then does the same way out
    // lead to 4060.
    EXPECT_THAT(click(bench, kLock, kUse, MuseumItem::kKey), ElementsAre());
    // What the shut cabinet leaves at this place depends on the edition: hotspot 8 in the full
    // game, nothing in the demo.
    EXPECT_EQ(bench.scene().hotspotAt(box(kFind)), full ? 8 : 0);
    click(bench, kWayOut, kUse);
    EXPECT_EQ(bench.scene().transition().room, 4060);
    EXPECT_TRUE(bench.records().upperFloor);
    EXPECT_EQ(bench.scene().cameraX(), 0);
    EXPECT_THAT(bench.system.warnings, ElementsAre());
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
