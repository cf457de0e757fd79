// The safe and the boiler, and the rooms around them: map, town's end and saloon.
#include "tests/support/room_cases.h"
#include "velmora/chapter4/boiler.h"
#include "velmora/chapter4/dial.h"
#include "velmora/chapter4/town_films.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;
using Dial::Turn;
using testing::ElementsAre;

TEST(TownDial, CountsNumbersOnlyInTheirOrderAndDirection) {
  using enum Dial::Result;
  using enum Turn;
  // clang-format off
  const struct {
    const char *name;
    uint8 position, found;
    bool listening, opened;
    Turn turn;
    Dial::Result result;
    int newPosition, newFound;
  } cases[] = {
      {"down past zero",           0, 0, true,  false, kDown, kTurned,      99, 0},
      {"up past zero",            99, 1, true,  false, kUp,   kTurned,       0, 1},
      {"first number",            48, 0, true,  false, kDown, kNumberFound, 47, 1},
      {"first from below",        46, 0, true,  false, kUp,   kTurned,      47, 0},
      {"second before the first", 13, 0, true,  false, kDown, kTurned,      12, 0},
      {"second number",           11, 1, true,  false, kUp,   kNumberFound, 12, 2},
      {"third number",            69, 2, true,  false, kDown, kNumberFound, 68, 3},
      {"keeps the first",         47, 1, true,  false, kDown, kRefused,     47, 1},
      {"keeps the second",        12, 2, true,  false, kUp,   kRefused,     12, 2},
      {"by hand, unknown",        48, 0, false, false, kDown, kTurned,      47, 0},
      {"by hand, known",          48, 0, false, true,  kDown, kNumberFound, 47, 1},
      {"by hand, spoiled",        46, 2, false, true,  kUp,   kTurned,      47, 0},
      {"complete",                68, 3, false, true,  kUp,   kNothing,     68, 3},
  };
  // clang-format on
  for (const auto &c : cases) {
    SCOPED_TRACE(c.name);
    VelmoraSaveState::Town town;
    town.dialPosition = c.position;
    town.dialProgress = c.found;
    town.safeOpened = c.opened;
    EXPECT_EQ(Dial::step(town, c.turn, c.listening), c.result);
    EXPECT_EQ(town.dialPosition, c.newPosition);
    EXPECT_EQ(town.dialProgress, c.newFound);
  }
}

TEST(TownBoiler, NeedsFuelWaterFireAndValveInThisOrder) {
  using namespace Boiler;
  using enum Pouring;
  using enum Lighting;
  using enum Valve;
  using enum Lever;
  // clang-format off
  const struct {
    uint8 state, water, blast;
    Pouring pouring;
    Lighting lighting;
    Valve valve;
    Lever lever;
  } cases[] = {
      {kEmpty,      0, kNoBlastYet,    kFirstBucket,   kNoFuel,         kNoSteam,       kCold},
      {kEmpty,      5, kNoBlastYet,    kTankFull,      kNoFuel,         kNoSteam,       kCold},
      {kFuelled,    0, kNoBlastYet,    kFirstBucket,   kNoWater,        kNoSteam,       kCold},
      {kFuelled,    4, kNoBlastYet,    kAnotherBucket, kTooLittleWater, kNoSteam,       kCold},
      {kFuelled,    5, kNoBlastYet,    kTankFull,      kCatches,        kNoSteam,       kCold},
      {kBurning,    5, kNoBlastYet,    kTankFull,      kBurnsAlready,   kPressureRises, kTooWeak},
      {kAtPressure, 5, kNoBlastYet,    kTankFull,      kBurnsAlready,   kOpenAlready,   kBlast},
      {kAtPressure, 5, kFindUncovered, kTankFull,      kBurnsAlready,   kOpenAlready,   kBlastOver},
  };
  // clang-format on
  for (const auto &c : cases) {
    SCOPED_TRACE(&c - cases);
    Town town;
    town.boilerState = c.state;
    town.boilerWaterLevel = c.water;
    town.steamBlastStage = c.blast;
    EXPECT_EQ(pouring(town, true), c.pouring);
    EXPECT_EQ(pouring(town, false), kBucketEmpty);
    EXPECT_EQ(lighting(town), c.lighting);
    EXPECT_EQ(valve(town), c.valve);
    EXPECT_EQ(lever(town), c.lever);
  }
}

TEST(TownFilms6350, TheSecondCutShowsEveryFrameOnceAndInOrder) {
  for (const auto &[film, frames] : {std::pair(&TownFilms::kFirst, 2249), std::pair(&TownFilms::kSecond, 2556)}) {
    int next = 0;
    for (const FilmRow &row : cutFilm(*film, true)) {
      if (row.op != FilmOp::kPlay && row.op != FilmOp::kStill) continue;
      EXPECT_EQ(row.a, next);
      next = (row.op == FilmOp::kPlay ? row.b : row.a) + 1;
    }
    EXPECT_EQ(next, frames);
  }
}

// clang-format off
const RoomCase kCases[] = {
    {.room = 6031, .name = "ATalkComesBackToTheTownsEnd", .entering = true, .says = "Line 3/0", .leavesTo = 6081},
    {.room = 6080, .name = "SomethingInTheSafeIsStillNeeded", .given = [](Story &s) { s.town.scene6082Seen = 1; },
     .items = {kFirstFindAtJoshuas, kSecondFindAtJoshuas}, .steps = "u5", .says = "Line 9/1"},
    {.room = 6080, .name = "SomethingAtJoshuasIsStillNeeded", .given = [](Story &s) { s.town.scene6082Seen = 1; },
     .items = {kSafeFind, kFirstFindAtJoshuas}, .steps = "u5", .says = "Line 9/2"},
    {.room = 6240, .name = "TheCornerIsWorthASearch", .steps = "l5, l5",
     .sets = [](Story &s) { s.town.searchState = kExamined; }, .says = "Line 7/0, Line 7/1, Line 7/2, Line 7/3"},
    {.room = 6240, .name = "TheCornerHidesTwoThings", .given = [](Story &s) { s.town.didirItemState = 1; },
     .steps = "u5, u5", .sets = [](Story &s) { s.town.searchState = kTaken; s.town.item27Taken = 1; },
     .gains = {kStrapTool, kHalfOfDidirsGift},
     .says = "Line 7/0, Line 7/1, Line 7/2, Line 8/0, Line 8/1, Line 8/2, Line 8/3, Line 8/4"},
    {.room = 6390, .name = "ATryByHandMakesTheAidFindable", .entering = true, .steps = "u1*22",
     .sets = [](Story &s) { s.town.dialVisited = s.town.item7Findable = 1; s.town.dialPosition = 47; },
     .says = "Line 8/0"},
    {.room = 6390, .name = "AWrongCombinationStartsOver", .given = [](Story &s) { s.town.safeOpened = 1; },
     .steps = "u1*22, u2*64, u1*43, u0", .sets = [](Story &s) { s.town.dialPosition = 68; }, .says = "",
     .leavesTo = 6251},
    {.room = 6391, .name = "AFoundNumberIsNotSpoiled", .steps = "u1*23",
     .sets = [](Story &s) { s.town.dialPosition = 47; s.town.dialProgress = 1; }, .says = "Line 9/2, Line 9/5"},
    {.room = 6252, .name = "TheSafeNeedsThreeNumbers", .given = [](Story &s) { s.town.dialProgress = 2; },
     .entering = true, .says = "Line 9/7"},
    {.room = 6251, .name = "TheSafeIsEmptyNow",
     .given = [](Story &s) { s.town.safeOpened = 1; s.town.dialProgress = 3; s.town.dialPosition = 68; },
     .entering = true, .sets = [](Story &s) { s.town.dialProgress = 0; s.town.dialPosition = 69; },
     .says = "Line 8/5, Line 9/12"},
    {.room = 6260, .name = "TheBucketIsEmpty", .items = {kBucket}, .steps = "23>4", .says = "Line 12/0"},
    {.room = 6263, .name = "TheBoilerNeedsWaterBeforeTheFire", .items = {kFuel, kLighter}, .steps = "14>2, 15>2, u4, u3",
     .sets = [](Story &s) { s.town.boilerState = s.town.valveState = s.town.steamLeverIdentified = 1; },
     .loses = {kFuel}, .says = "Line 29/0, Line 33/1, Line 27/0, Line 28/0, Line 25/0, Line 26/0"},
};
// clang-format on
PLAY_ROOM_CASES(SafeAndBoiler, kCases);

struct SafeAndBoilerRooms : RoomTest {
  void mouse(Common::EventType type, Common::Point point) {
    Common::EventManager &events = bench.system.getEventManager();
    events.pushEvent({.type = type, .mouse = point});
    for (Common::Event event; events.pollEvent(event);) {
    }
  }

  void holdDown(uint8 control) {
    const Common::Point point = bench.pointOn(control).value();
    mouse(Common::EventType::kLeftButtonDown, point);
    bench.scene().click(point, VelmoraVerb::kUse, 0);
  }

  int dial() { return bench.records().town.dialPosition; }
};

TEST_F(SafeAndBoilerRooms, AHeldButtonOf6390RepeatsAndStopsAtTheNumber) {
  arrive(6391);
  holdDown(1);
  bench.play(340);
  EXPECT_EQ(dial(), 68);
  bench.play(140);
  EXPECT_EQ(dial(), 66);
  bench.play(20'000);
  EXPECT_EQ(dial(), 47);
}

TEST_F(SafeAndBoilerRooms, TheSliderOf6390TurnsTheDialToItsNumber) {
  const struct {
    int x;
    const char32_t *caption;
    int stopsAt;
  } drags[] = {{471, U"Turn left to 99", 99},
               {472, U"Leave the dial as it is", 99},
               {72, U"Turn left to 0", 0},
               {552 + 4 * 30, U"Turn right to 30", 47}};
  arrive(6391);
  for (const auto &drag : drags) {
    holdDown(3);
    mouse(Common::EventType::kMouseMove, {drag.x, 200});
    bench.frame();
    EXPECT_EQ(bench.scene().actionCaption(0, VelmoraVerb::kUse, 0), drag.caption);
    mouse(Common::EventType::kLeftButtonUp, {drag.x, 200});
    bench.settle();
    EXPECT_EQ(dial(), drag.stopsAt);
  }
}

TEST_F(SafeAndBoilerRooms, TheKeyOf6260IsWalkedToForTheFirstLookAndForTaking) {
  const Common::Point entry{123, 469}, atKey{413, 485};
  bench.state.town.street6260Introduced = 1;
  bench.state.town.steamBlastStage = Boiler::kFindUncovered;
  arrive(6260);
  look(5);
  EXPECT_EQ(pose().first, atKey);
  arrive(6260);
  look(5);
  EXPECT_EQ(pose().first, entry);
  EXPECT_THAT(use(5), ElementsAre("Line 9/0"));
  EXPECT_EQ(pose().first, atKey);
}

TEST_F(SafeAndBoilerRooms, TheRoarOf6263BeginsWithTheFireAndStaysBelow) {
  const VelmoraAudio::Loop roar{53, 178};
  bench.state.town.boilerState = Boiler::kFuelled;
  bench.state.town.boilerWaterLevel = Boiler::kFullTank;
  bench.state.items = {kLighter};
  arrive(6263);
  EXPECT_FALSE(bench.audio.loopOn(1).cue);
  use(2, kLighter);
  EXPECT_FALSE(bench.audio.loopOn(0).cue);
  EXPECT_EQ(bench.audio.loopOn(1), roar);
  bench.keepState();
  arrive(6261);
  EXPECT_FALSE(bench.audio.loopOn(1).cue);
  bench.resume(6263);
  EXPECT_EQ(bench.audio.loopOn(1), roar);
}

}  // namespace
}  // namespace Kestravel::Velmora
