// The title card, the way from Hecker's room up to the ledge, the corridor and the bridge.
#include <gmock/gmock.h>

#include <set>

#include "resources/chunk_archive.h"
#include "tests/story/presentation_case.h"
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace DuzItem;
using enum Edition;

// Follows the story from the title card in state 4000 to the bridge in 4110. Each StoryCase table
// describes one scene: a row gives a state, perhaps an edition, flags, items and a handler, then
// the outcome, and STORY_CASES turns the rows into tests. The TESTs after the tables drive a
// StoryGame directly where sound, frames, palette or damaged data matter. They add steps to its
// script first and then run it with visit() or play(), so an expectation inside call() sees the
// game at that moment, while one after the run sees the final state.
constexpr PresentationCase kCard = {4000, 4010, "RESOURCE.D00", "scene 4000", 4, 440 + 17000 + 440};
PRESENTATION_CASE(Scene4000, kCard);

// clang-format off
const StoryCase kHeckersRoom[] = {
    {.name = "HeckerWelcomesDuz", .state = 4010, .then = {{kHeckerGreetingHeard}}, .pose = {{282, 397, kUpRight}},
     .said = "97/0 96/0 97/1 96/1 97/2 96/2 97/3"},
    {.name = "NoGreetingWithOpenBridge", .state = 4010, .given = {{kBridgeOpen}}, .said = ""},
    {.name = "SpanishDemoRemarksOnArrival", .state = 4010, .edition = kSpanishDemo, .said = "0/0"},
    {.name = "ItalianDemoRemarksOnArrival", .state = 4010, .edition = kItalianDemo, .then = {{kHeckerGreetingHeard}},
     .said = "0/0"},
    {.name = "ItalianDemoRemarksOnlyOnce", .state = 4010, .edition = kItalianDemo, .given = {{kHeckerGreetingHeard}},
     .said = ""},
    {.name = "HeckerIsGone", .state = 4011, .given = {{kBridgeOpen}}, .then = {{kHeckerAcquaintance, 2}},
     .said = "s208/0 1/10"},
    {.name = "DemoWalksStraightIn", .state = 4011, .edition = kDemo, .said = ""},
    {.name = "DeepestTalk", .state = 4012, .handler = 309, .picks = {2, 7, 11, 6}, .then = {{kHeckerAcquaintance}},
     .said = "98/0 99/0 [2 3 4 5 6] 98/2 99/2 [7 8 9 10 11] 98/7 99/7 98/12 99/12 98/13 99/13 [8 9 10 11] 98/11 99/11 "
             "[3 4 5 6] 98/6 99/6"},
    {.name = "HeDaresToClimbDownAtTheThirdTry", .state = 4012, .given = {{kHeckerExitAttempts, 1}}, .handler = 307,
     .then = {{kHeckerExitAttempts, 2}}, .said = "6/1"},
    {.name = "HeDaresIt", .state = 4012, .given = {{kHeckerExitAttempts, 2}}, .handler = 307,
     .then = {{kHeckerExitAttempts, 3}}, .leadsTo = 4020, .said = "6/2"},
    {.name = "HeClimbsDownAgain", .state = 4012, .given = {{kHeckerExitAttempts, 3}}, .handler = 307, .leadsTo = 4020,
     .said = "6/3"},
    {.name = "NobodyHasHintedAtTheMineYet", .state = 4012, .handler = 316, .said = "15/0"},
    {.name = "TheWayToTheMineIsFound", .state = 4012, .given = {{kMineHintHeard}}, .handler = 316,
     .then = {{kWayToMineKnown}, knowsTheWay(kTravelToMine)}, .said = "15/1"},
    {.name = "WayToMineKnownAlready", .state = 4012, .given = {{kMineHintHeard}, knowsTheWay(kTravelToMine)},
     .handler = 316, .then = {{kWayToMineKnown}}, .said = "14/0"},
    {.name = "NoMagnetYet", .state = 4012, .handler = 313, .spots = {{5, 0}, {7, 0}, {9, 0}, {10, 4}}, .said = ""},
    {.name = "TheMagnetIsTaken", .state = 4012, .given = {{kBridgeOpen}, {kMagnetStage, 2}}, .handler = 313,
     .then = {{kMagnetStage, 3}, with(kMagnet)}, .spots = {{4, 0}, {5, 4}, {9, 4}}, .said = "12/0"},
    {.name = "DemoThrowsTheLever", .state = 4012, .edition = kDemo, .handler = 317,
     .then = {{kThrownItem, 2}, with(kLever)}, .spots = {{7, 0}, {11, 0}}},
};
STORY_CASES(Scene4010, kHeckersRoom);

const StoryCase kGrateCell[] = {
    {.name = "TheGrateNeedsASkullcracker", .state = 4021, .handler = 306, .said = "5/0"},
    {.name = "TheSkullcrackerOpensTheGrate", .state = 4021, .given = {with(kSkullcracker)}, .handler = 308,
     .then = {without(kSkullcracker), {kGrateCellOpen}}, .said = "6/0"},
    {.name = "NoSkullcracker", .state = 4021, .handler = 308, .said = "5/0"},
};
STORY_CASES(Scene4020, kGrateCell);

// The two iron maiden rows make a round trip through handler 323: with the lever installed it
// takes kIronMaidenClosed to 0, and from 0 it sets the flag again. The second row starts with
// kIronMaidenRemarkMade, so it expects silence where the first expects 19/0.
const StoryCase kDungeon[] = {
    {.name = "NoLeverToPull", .state = 4030, .handler = 323, .spots = {{9, 3}, {11, 0}, {12, 3}}, .said = "s2/0"},
    {.name = "TheLeverIsInstalled", .state = 4030, .given = {with(kLever)}, .handler = 327,
     .then = {without(kLever), {kLeverInstalled}}, .said = "22/0"},
    {.name = "TheIronMaidenOpens", .state = 4030, .given = {{kLeverInstalled}}, .handler = 323,
     .then = {{kIronMaidenClosed, 0}, {kIronMaidenRemarkMade}}, .spots = {{9, 9}, {12, 0}}, .said = "19/0"},
    {.name = "MaidenCloses", .state = 4030, .given = {{kLeverInstalled}, {kIronMaidenClosed, 0}, {kIronMaidenRemarkMade}},
     .handler = 323, .then = {{kIronMaidenClosed}}, .spots = {{9, 3}}, .said = ""},
    {.name = "RopeIsGoneOnceTaken", .state = 4030, .given = {{kIronMaidenClosed, 0}}, .handler = 319,
     .then = {{kRopeTaken}, with(kRope)}, .spots = {{9, 3}}},
    {.name = "HiddenBoneStays", .state = 4030, .handler = 325, .said = "21/0"},
    {.name = "SkeletonDropsBone", .state = 4030, .handler = 324, .then = {{kDungeonBone}}, .spots = {{11, 11}},
     .said = "20/0 20/1"},
    {.name = "BoneIsGoneOnceTaken", .state = 4030, .given = {{kDungeonBone}}, .handler = 325,
     .then = {{kDungeonBone, 2}, with(kBone)}, .spots = {{11, 0}}},
    {.name = "DemoClimbsToHeckersRoom", .state = 4030, .edition = kDemo, .handler = 313, .leadsTo = 4012},
};
STORY_CASES(Scene4030, kDungeon);

// Handler 310 sets kLampTaken in both rows, but the item gained depends on the edition: the lamp
// by default, the cord in the Spanish demo.
const StoryCase kStairway[] = {
    {.name = "TheLampIsTaken", .state = 4041, .handler = 310, .then = {{kLampTaken}, with(kLamp)}, .spots = {{8, 0}},
     .said = "8/0"},
    {.name = "SpanishDemoHasTheCord", .state = 4041, .edition = kSpanishDemo, .handler = 310,
     .then = {{kLampTaken}, with(kCord)}},
    {.name = "DownTheStairs", .state = 4040, .handler = 303, .leadsTo = 4031},
};
STORY_CASES(Scene4040, kStairway);

const StoryCase kLedge[] = {
    {.name = "OnlyALongRopeReachesDown", .state = 4050, .handler = 310, .spots = {{3, 0}, {5, 0}, {6, 4}},
     .said = "8/0"},
    {.name = "TheRopeIsTied", .state = 4050, .given = {with(kLongRope)}, .handler = 310,
     .then = {without(kLongRope), {kLedgeRope}}, .spots = {{3, 3}}, .said = "8/1 8/2"},
    {.name = "DownTheRope", .state = 4050, .given = {{kLedgeRope}}, .handler = 307, .then = {{kLedgeRope, 2}},
     .leadsTo = 4060, .said = "6/1"},
    {.name = "OneClimbIsEnough", .state = 4050, .given = {{kLedgeRope, 2}}, .handler = 307,
     .spots = {{3, 0}, {5, 3}, {6, 3}}, .said = "6/2"},
    {.name = "Cutaway", .state = 4051, .leadsTo = 4091, .said = ""},
};
STORY_CASES(Scene4050, kLedge);

const StoryCase kCorridor[] = {
    {.name = "SpanishDemoKeepsDoorShut", .state = 4102, .edition = kSpanishDemo, .handler = 302, .said = "7/0 7/1 7/2"},
    {.name = "DemoHidesOneSpot", .state = 4102, .edition = kDemo, .given = {restoredContent(false)}, .handler = 313,
     .spots = {{7, 0}}, .said = "s6/0"},
};
STORY_CASES(Scene4100, kCorridor);

const StoryCase kBridge[] = {
    {.name = "ShutBridgeHoldsHimBack", .state = 4110, .handler = 301, .said = "0/0"},
    {.name = "TheBridgeOpens", .state = 4110, .handler = 314,
     .then = {{kBridgeOpen}, {kBridgeOpenedHere}, {kMagnetStage}}, .pose = {{486, 284, kUpLeft}}},
    {.name = "TheStrawIsTaken", .state = 4110, .handler = 305, .then = {{kStrawTaken}, with(kStraw)}, .said = "3/0"},
    {.name = "OnlyOneStraw", .state = 4110, .given = {{kStrawTaken}}, .handler = 305, .said = "3/1"},
};
STORY_CASES(Scene4110, kBridge);
// clang-format on

TEST(Scene4010, HeckerMovesHisMouthInHisGreeting) {
  StoryGame game(4010);
  game.script().until([&] { return game.room().isPrimarySpeaking(); });
  // The wait ends on whichever comes first, the end of the line or a frame above 31. The next step
  // demands that he is still speaking, so a greeting without mouth movement fails there.
  game.script().until([&] { return !game.room().isPrimarySpeaking() || game.frame(0) > 31; });
  game.script().call([&] { EXPECT_TRUE(game.room().isPrimarySpeaking()); });
  game.visit();
}

TEST(Scene4010, HeckersGestureFallsSilentWhenHeIsSpokenTo) {
  StoryGame game(4012);
  constexpr uint8 kGestureSound = 23;
  const auto sounds = [&] { return game.room().ambience().noise(kGestureSound).isPlaying(); };
  // The gesture has to be audible before the talk starts. Otherwise the silence expected below
  // could just mean that the sound had not begun yet.
  game.arrive().until(sounds);
  game.escapes = true;
  game.act(309);
  game.watch().call([&] { EXPECT_FALSE(sounds()); });
  game.visit();
}

TEST(Scene4010, TheColoursTurnFasterInTheFirstEdition) {
  constexpr uint8 kFirstColour = 128;
  // Both editions get the same wait of 1500, in which the full one must turn the colours by 5
  // steps and the first one by 15, three times as fast.
  for (const auto &[edition, steps] : {std::pair(kFull, 5), std::pair(kFirst, 15)}) {
    StoryGame game(4012, edition);
    Bytes palette(kPaletteBytes);
    // Gives colours 128 to 159 a red ramp from 31 down to 0, so that the red of a single colour
    // tells how far the range has turned.
    for (int n = 0; n < 32; ++n) palette[3 * (kFirstColour + n)] = 31 - n;
    game.data().setChunk(sceneArchiveName(4010), 1, palette);

    int before = 0;
    game.arrive().wait(50).call([&] { before = ScreenProbe::red(kFirstColour); });
    // The mask takes the difference modulo 32, because the ramp wraps. From red 31, five steps
    // lead to 4, and (4 - 31) & 31 is 5. Both expected counts are below 32, so a whole turn cannot
    // be mistaken for none.
    game.script().wait(1500).call([&] { EXPECT_EQ((ScreenProbe::red(kFirstColour) - before) & 31, steps); });
    game.visit();
  }
}

TEST(TowerAndStairs, AClipEndsAtADamagedFrame) {
  // A damaged frame may cut the clip short but must not stop the story: handler 301 in 4030 still
  // has to reach 4040, though its clip breaks at frame 20 of 179. Frame 0 covers a clip that fails
  // before showing anything.
  const struct {
    uint16 state, handler;
    uint8 chunk, frames, damaged;
    const char *clip;
    uint16 stateAfter;
  } cases[] = {
      {4031, kArrival, 6, 177, 0, "tower transition", 4031},
      {4030, 301, 5, 179, 20, "tower transition", 4040},
      {4040, kArrival, 10, 62, 0, "stair clip", 4040},
      {4040, kArrival, 10, 62, 20, "stair clip", 4040},
      {4041, 303, 9, 62, 1, "stair clip", 4041},
      {4041, 303, 9, 62, 20, "stair clip", 4041},
  };
  for (const auto &row : cases) {
    const Common::String warning =
        Common::format(" failed to decode %s chunk %u frame %u", row.clip, row.chunk, row.damaged);
    SCOPED_TRACE(warning);
    StoryGame game(row.state);
    // The buffer has four bytes for each frame and five more, 253 bytes for 62 frames. The entry
    // of frame n starts at byte 4 * n.
    Bytes clip(4 * row.frames + 5);
    clip[4 * row.damaged] = 0xFF;  // its offset leads past the end
    game.data().setChunk(sceneArchiveName(row.state), row.chunk, clip);

    // Rows with kArrival have their clip on entering the room, so they must not wait for the
    // arrival to finish: the clock below would then start after the clip.
    if (row.handler != kArrival) {
      game.arrive();
      game.act(row.handler);
    }
    uint32 began = 0;
    game.script().call([&] { began = game.system().millis(); });
    game.script().until([&] { return !game.system().warnings.empty(); }).call([&] {
      // Frames last 75 ms, so damage at frame 20 should be reported about 1500 ms after the start
      // and damage at frame 0 almost at once. This shows that the good frames before it were
      // played.
      EXPECT_NEAR(game.system().millis() - began, 75 * row.damaged, 300);
    });
    // Once the game is idle again the screen must be lit and Duz visible, even though the clip
    // never reached its end.
    game.untilIdle().call([&] { EXPECT_FALSE(ScreenProbe::isDark() || game.room().actor().hidden); });
    game.stop();
    EXPECT_TRUE(game.play());
    EXPECT_EQ(game.state().mainFlowState, row.stateAfter);
    EXPECT_THAT(game.takeWarnings(), testing::ElementsAre(testing::EndsWith(warning)));
  }
}

TEST(Scene4040, TheProwlerRestsOnlyBetweenStridesAndComesBack) {
  StoryGame game(4041);
  std::set<int> rests;
  int last = 0, still = 0, returns = 0;
  game.arrive();
  for (int tick = 0; tick < 2000; ++tick) {
    game.script().wait(75).call([&] {
      // Counts how many samples in a row repeat the previous frame; a change sets it back to 0.
      still = game.frame(0) == last ? still + 1 : 0;
      // A step from frame 24 or above to one below 24 counts as a return: 30 followed by 5 adds
      // one.
      returns += last >= 24 && game.frame(0) < 24;
      last = game.frame(0);
      // Three repeats mean four equal samples, a hold of at least 225 ms, which separates a rest
      // from a frame that merely lasts a little longer.
      if (still == 3) rests.insert(last);
    });
  }
  game.visit();
  EXPECT_GT(returns, 0);
  EXPECT_GT(rests.size(), 3u);
  for (const int inMidStride : {1, 3, 6, 8, 11, 13}) EXPECT_FALSE(rests.contains(inMidStride)) << inMidStride;
}

}  // namespace
}  // namespace Kestravel
