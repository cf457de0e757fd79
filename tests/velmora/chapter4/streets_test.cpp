// The branches of the town's streets and the jail that the walk-through does not take.
#include <gmock/gmock.h>

#include "tests/support/room_bench.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;
using enum VelmoraVerb;
using testing::ElementsAre;
using Spoken = Common::Array<Common::String>;

// Enters the room, lets it settle, keeps the resulting state in bench.state and takes the lines
// spoken. Taking them here means that a following act() returns its own lines only.
Spoken arrive(RoomBench &bench, Place::Id room) {
  bench.enter(room);
  bench.settle();
  bench.keepState();
  return bench.takeSpoken();
}

Spoken act(RoomBench &bench, uint8 hotspot, VelmoraVerb verb, uint8 item = 0) {
  bench.act(hotspot, verb, item);
  bench.settle();
  bench.keepState();
  return bench.takeSpoken();
}

TEST(TownStreets, ThePotIsThrownOnlyAfterTheWrenchWasSeenAndBringsItDown) {
  RoomBench bench;
  bench.state.items = {kPot};
  bench.state.town.saloonStreetObjectState = 1;
  arrive(bench, Place::kWorkshopFront);
  EXPECT_THAT(act(bench, 4, kUse, kPot), ElementsAre("Line 23/0"));
  EXPECT_THAT(arrive(bench, Place::kSaloonStreetFromSaloon), ElementsAre("Line 0/1", "Line 0/2"));
  arrive(bench, Place::kWorkshopFront);
  // The same throw now works because the visit in between showed the wrench: 23/0 becomes 23/1 and
  // 23/2. By the end the pot is gone and the wrench is the sole item.
  EXPECT_THAT(act(bench, 4, kUse, kPot), ElementsAre("Line 23/1", "Line 23/2"));
  EXPECT_THAT(arrive(bench, Place::kSaloonStreetFromSaloon), ElementsAre("Line 0/3", "Line 0/4"));
  EXPECT_THAT(arrive(bench, Place::kSaloonStreetFromSaloon), ElementsAre());
  EXPECT_THAT(bench.state.items, ElementsAre(kWrench));
}

// A catapult state of 0 leaves the visit state at 1; states 1 and 3 leave it at 2, even when it
// was 1 before. With state 1, an earlier visit silences the entry lines. Of the states tried, only
// 3 opens the hole to the basement; a room of 0 means that using it led nowhere.
TEST(TownStreets, TheUpperStreetNotesWhetherItWasSeenAfterAShot) {
  const struct {
    uint8 catapult, visitBefore, visitAfter;
    Spoken spoken;
    uint16 holeLeadsTo;
  } cases[] = {
      {0, 0, 1, {"Line 0/0", "Line 0/1"}, 0},
      {1, 0, 2, {"Line 0/0", "Line 0/1"}, 0},
      {1, 1, 2, {}, 0},
      {3, 0, 2, {"Line 0/2"}, Place::kBasement},
  };
  for (const auto &c : cases) {
    RoomBench bench;
    bench.state.town.catapultState = c.catapult;
    bench.state.town.room6190VisitState = c.visitBefore;
    EXPECT_EQ(arrive(bench, Place::kUpperStreet), c.spoken);
    EXPECT_EQ(bench.state.town.room6190VisitState, c.visitAfter);
    act(bench, 2, kUse);
    EXPECT_EQ(bench.scene().transition().room, c.holeLeadsTo);
  }
}

TEST(TownStreets, TheJailGivesEachThingOnceItIsNeededAndOnlyOnce) {
  const struct {
    uint8 aidNeeded, giftWanted;
    Common::Array<uint8> found;
  } cases[] = {
      {0, 0, {}}, {1, 0, {kDialAid}}, {0, 1, {kOtherHalfOfDidirsGift}}, {1, 1, {kDialAid, kOtherHalfOfDidirsGift}}};
  for (const auto &c : cases) {
    RoomBench bench;
    bench.state.town.item7Findable = c.aidNeeded;
    bench.state.town.didirItemState = c.giftWanted;
    arrive(bench, Place::kJail);
    act(bench, 3, kUse);
    EXPECT_EQ(bench.state.items, c.found);
    // The second search says the same in all four rows, including the one where the first found
    // nothing.
    EXPECT_THAT(act(bench, 3, kUse), ElementsAre("Line 3/1", "Line 3/2"));
  }
}

TEST(TownStreets, TheJailsRefusalsBeginAnewWithEachVisit) {
  RoomBench bench;
  arrive(bench, Place::kJail);
  EXPECT_THAT(act(bench, 5, kUse), ElementsAre("Line 6/0", "Line 6/1", "Line 7/0"));
  EXPECT_THAT(act(bench, 5, kUse), ElementsAre("Line 7/1"));
  EXPECT_THAT(act(bench, 6, kUse), ElementsAre(testing::AnyOf("Line 7/2", "Line 7/3")));
  arrive(bench, Place::kJail);
  EXPECT_THAT(act(bench, 7, kUse), ElementsAre("Line 7/0"));
}

}  // namespace
}  // namespace Kestravel::Velmora
