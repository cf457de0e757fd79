// The museum's rooms, off the path of the walk-through, and as the demo has them.
#include "velmora/chapter2/museum.h"

#include "tests/support/room_cases.h"
#include "velmora/chapter2/lab_gauges.h"
#include "velmora/inventory/museum_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace MuseumItem;

constexpr VelmoraGameType kDemo = VelmoraGameType::kMuseumDemo;

// clang-format off
const RoomCase kCases[] = {
    {.room = 4050, .name = "TheSwapIsMade", .items = {kLeftInSwap}, .steps = "7>2",
     .sets = [](Story &s) { s.museum.swapState = s.museum.swapSpotSeen = 1; }, .gains = {kTakenInSwap},
     .loses = {kLeftInSwap}, .says = "Line 2/0, Line 22/0, Line 22/1"},
    {.room = 4050, .name = "TheFindWaitsForTheComputer", .items = {kCabinetFind}, .steps = "5>3", .says = "Remark 1"},
    {.room = 4050, .name = "TheDemoHasItsOwnAnswers", .edition = kDemo, .items = {kLeftInSwap},
     .steps = "u3, u8, 7>10, 7>2, l12, u12, u12, u1",
     .sets = [](Story &s) { s.roomState.varnishTaken = s.museum.briefcaseSeen = s.upperFloor = 1; }, .gains = {kVarnish},
     .says = "Line 22/2, Line 18/0, Line 19/0, Line 19/1, Line 19/2", .leavesTo = 4060},
    {.room = 4060, .name = "ALureBeforeTheVarnishLeavesTheKeypadClean",
     .given = [](Story &s) { s.upperFloor = s.museum.zavurCalledAway = 1; }, .items = {kLureForZavur, kVarnish},
     .steps = "u10, 9>8, u10",
     .sets = [](Story &s) { s.museum.lureFilmSeen = s.museum.zavurAway = 1, s.museum.zavurCalledAway = kCalledByLure; },
     .says = "Line 15/1, Line 15/4, Line 15/5, Line 28/0, Line 15/7"},
    {.room = 4060, .name = "TheCoffeeMustBeWanted", .given = [](Story &s) { s.upperFloor = 1; }, .steps = "u5, l5, u5",
     .sets = [](Story &s) { s.museum.coffeeSpotSeen = 1; }, .says = "Line 7/0, Line 6/0, Line 6/1, Line 7/1"},
    {.room = 4070, .name = "AQuestionChangesTheWayBack", .given = [](Story &s) { s.museum.zavurState = kZavurKnown; },
     .entering = true, .steps = "c6, c13, c14, c22, c11, c23, c24, c12", .leavesTo = 4064},
    {.room = 4070, .name = "ThePartIsATopic",
     .given = [](Story &s) { s.museum.zavurState = kZavurKnown, s.museumItems.findShownToDivor = 1; },
     .items = {kChamberPart}, .entering = true, .steps = "c7, c18, c25, c19, c12",
     .sets = [](Story &s) { s.museum.zavurTopicRaised = 1; }, .leavesTo = 4064},
    {.room = 4090, .name = "NoBowlWithoutAUse", .steps = "u4", .says = "Line 6/0"},
    {.room = 4090, .name = "ALookTakesTheBowl",
     .given = [](Story &s) { s.museum.divorState = kDivorAtLaser, s.museum.giftSpotSeen = 1; }, .steps = "l4, l4",
     .sets = [](Story &s) { s.museum.bowlTaken = 1; }, .gains = {kMayanBowl}, .says = "Line 6/1, Line 6/2, Line 5/2"},
    {.room = 4100, .name = "ThePartIsDippedInTheTank", .items = {kChamberPart, kTankTool}, .steps = "18>7, 6+18, 18>7",
     .sets = [](Story &s) { s.museumItems.partTreated = 1; },
     .says = "Line 23/0, Remark 116, Line 23/1, Line 23/2, Line 23/3"},
    {.room = 4100, .name = "LeavingStopsTheChamber",
     .given = [](Story &s) { s.upperFloor = s.museum.chamberRunning = 1, s.museum.chamberTimer = 30'000; }, .steps = "u1",
     .sets = [](Story &s) { s.museum.chamberTimer = s.museum.chamberRunning = 0; }, .leavesTo = 4062},
    {.room = 4140, .name = "AWrongCodeIsRefused", .given = [](Story &s) { s.museum.keypadState = kKeypadReadable; },
     .steps = "u9, u4, u1, u11, u12", .says = ""},
    {.room = 4140, .name = "TheCodeIsRefusedBeforeItCanBeKnown", .steps = "u9, u4, u1, u6, u12", .says = ""},
    {.room = 4140, .name = "AFifthDigitIsLeftOut", .given = [](Story &s) { s.museum.keypadState = kKeypadReadable; },
     .steps = "u2, u10, u9, u4, u16, u1, u6, u7, u12", .sets = [](Story &s) { s.museum.keypadState = kKeypadAccepted; },
     .says = "Line 4/0, Line 3/3", .leavesTo = 4063},
    {.room = 4140, .name = "ANumberLeftInTheDemoStaysInBounds", .edition = kDemo,
     .given = [](Story &s) { s.museum.keypadNumber = 9999; }, .steps = "u1",
     .sets = [](Story &s) { s.museum.keypadNumber = 9991, s.roomState.digitsTyped = 1; }},
};
// clang-format on
PLAY_ROOM_CASES(Museum, kCases);

using Museum = RoomTest;

TEST_F(Museum, RestoredContentGivesDivorOneMoreAnswerIn4050) {
  for (const bool restored : {false, true}) {
    bench.system.config().setForThisRun("restored_content", restored ? "true" : "false");
    arrive(4050);
    follow("c5, c11");
    EXPECT_EQ(placeOfAnswer(bench.scene(), 14).has_value(), restored);
  }
}

TEST_F(Museum, DivorWalksToHerLaserOnlyWhileThePlayerIsNearTheDoorOf4050) {
  bench.state.museum.divorMet = 1;
  arrive(4050);
  look(7);
  bench.play(60'000);
  EXPECT_FALSE(bench.scene().busy() || bench.records().museum.divorWalkSeen);

  arrive(4050);
  bench.play(21'000);
  bench.settle();
  EXPECT_TRUE(bench.records().museum.divorWalkSeen);
}

TEST_F(Museum, DivorMuttersAtHerLaserIn4050WithoutHoldingThePlayerUp) {
  bench.state.museum.divorMet = 1;
  bench.state.museum.divorState = kDivorAtLaser;
  arrive(4050);
  bench.act(10, VelmoraVerb::kLook);  // brings her into view
  bench.settle();
  for (int frames = 0; frames < 10'000 && bench.scene().subtitle().empty(); ++frames) bench.frame(80);
  EXPECT_TRUE(bench.scene().subtitle().starts_with(U"Line 33/"));
  EXPECT_TRUE(bench.scene().canSave());
}

TEST_F(Museum, TheChamberOf4100ClosesWhenItsTimeIsUp) {
  bench.state.museum.chamberRunning = 1;
  bench.state.museum.chamberTimer = 30'000;
  bench.resume(4100);
  bench.play(29'000);
  EXPECT_FALSE(bench.scene().busy());
  bench.play(5'000);
  EXPECT_FALSE(bench.records().museum.chamberRunning);
}

TEST(LabGauge, RisesToItsLastFrameAndFallsBack) {
  Common::RandomSource random("test");
  for (LabGauge gauge : {LabGauge::first(), LabGauge::second()}) {
    for (int ticks = 0; ticks < 600; ++ticks) gauge.tick(true, random);
    EXPECT_EQ(gauge.frame(), gauge.clip().frames - 1u);
    for (int ticks = 0; ticks < 600; ++ticks) gauge.tick(false, random);
    EXPECT_LE(gauge.frame(), 2u);
  }
}

TEST(MuseumDemo, KeepsOneTuneAndRefusesACodeWithoutASoundIn4140) {
  for (const VelmoraGameType edition : {VelmoraGameType::kFull, kDemo}) {
    RoomPlayer player(edition);
    RoomBench &bench = player.bench;
    player.arrive(4140);
    EXPECT_EQ(bench.audio.musicCue(), edition == kDemo ? 11 : 12);
    bench.scene().click(*bench.pointOn(12), VelmoraVerb::kUse, 0);
    EXPECT_EQ(bench.audio.effectPlaying(0), edition != kDemo);
    EXPECT_FALSE(bench.scene().canSave());
    bench.play(600);
    EXPECT_TRUE(bench.scene().canSave());
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
