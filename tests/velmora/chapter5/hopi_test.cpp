// The Hopi rooms, off the path of the walk-through.
#include "tests/support/room_cases.h"
#include "velmora/chapter5/ledges.h"
#include "velmora/inventory/hopi_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace HopiItem;
using namespace Ledges;

// clang-format off
const RoomCase kCases[] = {
    {.room = 7010, .name = "TheLongBoneComesFirst", .steps = "u2, l2, l2",
     .sets = [](Story &s) { s.hopi.boneSpotExamined = 1; }, .says = "Line 4/0, Line 3/0, Line 3/1, Line 3/2"},
    {.room = 7010, .name = "OneBoneDoesNotReachTheAnchor", .items = {kLongBone, kClimbingGear}, .steps = "15>6, 6>6",
     .says = "Line 13/0, Remark 1"},
    {.room = 7020, .name = "ThePartIsOutOfReachFromTheGround", .items = {kKnockingTool}, .steps = "11>4",
     .says = "Line 14/0"},
    {.room = 7020, .name = "TheSplintNeedsItsPart", .given = [](Story &s) { s.hopi.cryptFilmStarted = 1; },
     .items = {kSplint}, .steps = "13>1", .says = "Line 16/0"},
    {.room = 7020, .name = "ThePartNeedsItsSplint", .given = [](Story &s) { s.hopi.cryptFilmStarted = 1; },
     .items = {kSplintPart}, .steps = "12>1", .says = "Line 18/0"},
    {.room = 7020, .name = "TheSplintWaitsForTheCrypt", .items = {kSplint, kSplintPart}, .steps = "13>1, 12>1",
     .says = "Line 16/13, Line 16/13"},
    {.room = 7020, .name = "ThePartDoesAsWellAsTheSplint", .given = [](Story &s) { s.hopi.cryptFilmStarted = 1; },
     .items = {kSplint, kSplintPart}, .steps = "12>1", .sets = [](Story &s) { s.hopi.splintApplied = 1; },
     .leavesTo = 8092},
    {.room = 7030, .name = "ALaterVisitStaysAbove", .given = [](Story &s) { s.hopi.descentWalked = 1; },
     .entering = true, .steps = "l2, u2", .says = "Line 2/0", .leavesTo = 7040},
    {.room = 7031, .name = "FromTheCryptHeStandsBelow", .entering = true, .steps = "l2", .says = "Line 2/1"},
    {.room = 7040, .name = "ThePartIsWantedOnlyAfterTheKey", .items = {kCryptKey}, .steps = "u5, l5, 4>2, 4>2, u5, u5",
     .sets = [](Story &s) { s.hopi.cryptItemFourTried = s.hopi.cryptHotspotFiveSeen = 1; }, .gains = {kCryptDoorPart},
     .says = "Line 9/0, Line 8/0, Line 11/0, Line 11/1, Line 11/5, Line 9/1, Line 9/2, Line 9/3"},
    {.room = 7040, .name = "TheDoorShutsForGood", .given = [](Story &s) { s.hopi.cryptDoorStage = 2; },
     .items = {kCryptKey}, .steps = "u4, l2", .sets = [](Story &s) { s.hopi.cryptFilmStarted = 1, s.hopi.cryptDoorStage = 3; },
     .gains = {kCryptFind}, .loses = {kCryptKey}},
    {.room = 7050, .name = "ThePairIsCompared", .steps = "l4, l4, l5, l5, l4",
     .sets = [](Story &s) { s.hopi.sideRoomHotspotFourSeen = s.hopi.sideRoomHotspotFiveSeen = 1; },
     .says = "Line 7/0, Line 7/0, Line 7/1, Line 7/2, Line 7/2"},
};
// clang-format on
PLAY_ROOM_CASES(Hopi, kCases);

using Hopi = RoomTest;

// Each row resumes at its starting level, so a way can be tried without first climbing there.
// Ledges need not be passed one by one: 14 leads from the second ledge, and 5 and 7 from the top,
// straight to the ground, whereas 9 leaves him on the first. None of these ways may yield the
// splint part.
TEST_F(Hopi, EachWayOf7020LeadsToItsLevel) {
  const struct {
    Level from;
    uint8 hotspot;
    Level to;
  } kWays[] = {{kFirstLedge, 9, kFirstLedge},   {kFirstLedge, 10, kGround},      {kSecondLedge, 14, kGround},
               {kSecondLedge, 15, kFirstLedge}, {kThirdLedge, 16, kSecondLedge}, {kTopLedge, 5, kGround},
               {kTopLedge, 7, kGround}};
  for (const auto &way : kWays) {
    // Has to be set before resume(), which starts him at this level; the outcome is read from the
    // records afterwards.
    bench.state.hopi.climbLevel = way.from;
    bench.resume(7020);
    use(way.hotspot);
    // A uint8 would be printed as a character, hence the conversion to int.
    EXPECT_EQ(bench.records().hopi.climbLevel, way.to) << "hotspot " << int(way.hotspot);
    EXPECT_FALSE(bench.inventory.contains(kSplintPart));
  }
}

TEST_F(Hopi, OnALedgeOf7020TheGroundIsOutOfReach) {
  bench.state.hopi.ginaMet = 1;
  arrive(7020);
  use(8);
  const auto onLedge = pose();
  bench.scene().click({500, 650}, VelmoraVerb::kUse, 0);
  // Gives him time to start walking in case the click was accepted; comparing the pose at once
  // would prove nothing. Hotspot 8, which brought him up, must no longer be offered either.
  bench.play(2000);
  EXPECT_EQ(pose(), onLedge);
  EXPECT_EQ(shownAs(8), kNoHotspot);
}

TEST_F(Hopi, TheViewOf7030PansByItselfAndDoesNotJumpBetweenThePaths) {
  // Uses enter() instead of arrive(), which would let the pan run before it could be watched.
  bench.enter(7030);
  int leftmost = bench.scene().cameraX(), longestStep = 0;
  // Follows the camera frame by frame until the room is left. If that never happens, the cap of
  // 5000 frames ends the loop and the check of the destination fails.
  for (int frames = 0; frames < 5000 && !bench.left(); ++frames) {
    const int before = bench.scene().cameraX();
    bench.frame();
    // The absolute value counts moves in either direction. A longest step of exactly 1 therefore
    // proves both that the view moved and that it never jumped, although it has to touch 0 and
    // finish at 496.
    longestStep = std::max(longestStep, std::abs(bench.scene().cameraX() - before));
    leftmost = std::min(leftmost, bench.scene().cameraX());
  }
  EXPECT_EQ(leftTo(), 7040);
  EXPECT_EQ(longestStep, 1);
  EXPECT_EQ(leftmost, 0);
  EXPECT_EQ(bench.scene().cameraX(), 496);
}

}  // namespace
}  // namespace Kestravel::Velmora
