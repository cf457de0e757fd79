// The finale's streets, Didir's door and the gangsters.
#include <gmock/gmock.h>

#include "tests/support/room_bench.h"
#include "velmora/chapter6/gangsters.h"
#include "velmora/inventory/finale_items.h"

namespace Kestravel::Velmora {
namespace {

using enum VelmoraVerb;
using testing::ElementsAre;
using testing::IsEmpty;
using Spoken = Common::Array<Common::String>;
using Finale = VelmoraSaveState::Finale;

void playUntilLeft(RoomBench &bench) {
  bench.drawEvery = 4;
  for (int frames = 0; frames < 2000 && !bench.left(); ++frames) bench.frame(100);
}

TEST(FinaleStreets, TheMainStreetSendsThePlayerWhereTheStoryNeedsHim) {
  using namespace Place;
  const struct {
    Id entered;
    Finale finale;
    uint16 leadsTo;
  } cases[] = {
      {kFinaleMainStreet, {.seanceSeen = 1}, kOffice},
      {kFinaleMainStreet, {.seanceSeen = 1, .sushiDeskGreeted = 1}, 0},
      {kFinaleMainStreetFromSaloon, {.seanceSeen = 1}, 0},
      {kFinaleMainStreetFromHotel, {.deskReturnPending = 1}, kOfficeForRecorder},
      {kFinaleMainStreetFromHotel, {.deskReturnPending = 1, .recorderOnDesk = 1}, kOfficeForPhoneCall},
      {kFinaleMainStreetFromHotel, {.recorderOnDesk = 2}, 0},
      {kFinaleMainStreetFromHotel, {.recorderOnDesk = 1, .finalMeetingCalled = 1}, kEnding},
      {kFinaleMainStreetForCar, {}, kFinaleHotelUpstairsFromCar},
  };
  for (const auto &c : cases) {
    RoomBench bench;
    bench.state.finale = c.finale;
    bench.enter(c.entered);
    bench.settle();
    EXPECT_EQ(bench.scene().transition().room, c.leadsTo) << "case " << &c - cases;
  }
}

TEST(FinaleStreets, TheFarewellPlaysInBothCutsAndEndsInSilence) {
  for (const bool secondCut : {false, true}) {
    RoomBench bench;
    if (secondCut) bench.data->set("DATAVC00.000", {});
    bench.state.finale = {.gangstersInTown = 1, .finalMeetingCalled = 1};
    bench.enter(Place::kFinaleMainStreetFromHotel);
    playUntilLeft(bench);
    EXPECT_THAT(bench.takeSpoken(),
                ElementsAre("Line 14/9", "1: Line 14/10", "Line 14/11", "1: Line 14/12", "Line 14/13", "1: Line 14/14",
                            "Line 40/0", "Line 40/1", "Line 40/2", "1: Line 40/3"));
    EXPECT_EQ(bench.scene().transition().room, Place::kEnding);
    EXPECT_FALSE(bench.audio.musicPlaying() || bench.audio.effectPlaying(2));
    EXPECT_THAT(bench.system.warnings, IsEmpty());
  }
}

TEST(FinaleStreets, TheArrivalPlaysToItsEndWithTheSoundsOfTheChapterBefore) {
  RoomBench bench;
  bench.enter(Place::kFinaleDidirsPlaceForArrival);
  EXPECT_EQ(bench.audio.chapter(), Chapter::kHopi);
  playUntilLeft(bench);
  EXPECT_THAT(bench.takeSpoken(), testing::Contains(testing::StartsWith("Line 0/")));
  EXPECT_EQ(bench.scene().transition().room, Place::kDoritasHouse);
  EXPECT_THAT(bench.system.warnings, IsEmpty());
}

TEST(FinaleStreets, AVisitToGinaFollowsTheStory) {
  const struct {
    Finale finale;
    uint16 leadsTo;
    Spoken spoken = {};
  } cases[] = {
      {{.mediumTestsPassed = 2}, Place::kGinasRoom},
      {{.mediumTestsPassed = 3}, 0, {"Line 40/0"}},
      {{.mediumTestsPassed = 3, .trailerLead = 1}, 0, {"Line 40/3"}},
      {{.mediumTestsPassed = 3, .trailerLead = 1, .ginaReportsGiven = 4}, 0, {"Line 40/0"}},
      {{.mediumTestsPassed = 3, .recorderReceived = 1, .recordings = 2}, Place::kGinasRoomForNightmare},
      {{.mediumTestsPassed = 3, .recorderReceived = 1, .recordings = 1}, 0, {"Line 41/0"}},
      {{.mediumTestsPassed = 3, .recorderReceived = 1, .recordings = 3}, 0, {"Line 41/1"}},
  };
  for (const auto &c : cases) {
    SCOPED_TRACE(&c - cases);
    RoomBench bench;
    bench.state.finale = c.finale;
    bench.state.finale.gangstersInTown = 1;
    bench.enter(Place::kFinaleDidirsPlace);
    bench.settle();
    bench.act(2, kUse);
    bench.settle();
    EXPECT_EQ(bench.scene().transition().room, c.leadsTo);
    EXPECT_EQ(bench.takeSpoken(), c.spoken);
  }
}

TEST(FinaleStreets, TheGangstersAreMetAndRecordedOnce) {
  RoomBench bench;
  bench.drawEvery = 4;
  bench.state.finale = {.gangstersInTown = 1, .recordings = 1};
  bench.enter(Place::kFinaleBackDoorRoom);
  bench.settle();
  EXPECT_EQ(bench.takeSpoken().size(), 11u);
  EXPECT_TRUE(bench.records().finale.gangstersMet);

  bench.act(8, kUse, FinaleItem::kRecorder);
  bench.settle();
  EXPECT_THAT(bench.takeSpoken(),
              ElementsAre("Line 24/0", "Line 24/1", "1: Line 15/0", "2: Line 16/1", "1: Line 15/3", "2: Line 16/4",
                          "1: Line 15/5", "2: Line 16/5", "Line 24/2", "Line 24/3"));
  EXPECT_EQ(bench.records().finale.recordings, 3);

  bench.act(8, kUse, FinaleItem::kRecorder);
  bench.settle();
  EXPECT_THAT(bench.takeSpoken(), ElementsAre("Line 24/4"));
  EXPECT_THAT(bench.system.warnings, IsEmpty());
}

TEST(FinaleStreets, AGangsterRepeatsNoTauntRepliesOnlyToTheOthersAndKeepsQuietWhenDisturbed) {
  RoomBench bench;
  Common::RandomSource random("test");
  uint8 lastTaunt[] = {Gangsters::kReply, Gangsters::kReply};
  bool mayReply[] = {true, false};
  unsigned taunts = 0, replies = 0;
  Gangsters gangsters(random, bench.audio, [&](unsigned gangster, uint8 line) {
    const bool allowed = std::exchange(mayReply[gangster], false);
    if (line == Gangsters::kReply) {
      EXPECT_TRUE(allowed);
      ++replies;
    } else {
      EXPECT_NE(std::exchange(lastTaunt[gangster], line), line);
      mayReply[1 - gangster] = true;
      ++taunts;
    }
    return true;
  });
  gangsters.letReply(0);

  constexpr uint32 kWhile = 1'200'000;
  uint32 now = 0;
  for (; now < kWhile; now += 80) gangsters.update(now, {false, false, false});
  EXPECT_EQ(taunts + replies, 0u);
  for (; now < 2 * kWhile; now += 80) gangsters.update(now, {true, false, false});
  EXPECT_GT(taunts, 10u);
  EXPECT_GT(replies, 5u);
}

}  // namespace
}  // namespace Kestravel::Velmora
