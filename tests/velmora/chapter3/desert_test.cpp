// The branches of the desert's story that the walk-through does not take.
#include "tests/support/room_cases.h"
#include "tests/support/velmora_formats.h"
#include "velmora/chapter3/stud_provocation.h"
#include "velmora/inventory/desert_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;
using testing::ElementsAre;
using testing::StartsWith;

constexpr int kHangarVisit = 6;

// clang-format off
const RoomCase kCases[] = {
    {.room = 5020, .name = "TheWorkpieceIsTaken", .steps = "u7",
     .sets = [](Story &s) { s.desert.workpieceTaken = 1; }, .gains = {kWorkpiece}, .says = "Line 12/0"},
    {.room = 5050, .name = "GreaseNeedsALookAndTheToolNeedsGrease",
     .given = [](Story &s) { s.desertItems.greaseToolStage = 2; }, .items = {kGrease, kGreaseTool},
     .steps = "12>4, 14>4", .says = "Remark 1, Line 17/2"},
    {.room = 5050, .name = "GreaseAloneIsNotEnoughHere", .given = [](Story &s) { s.desert.greaseSpotSeen = 1; },
     .items = {kGrease}, .steps = "12>4", .sets = [](Story &s) { s.desert.greaseState = 1; },
     .says = "Line 14/0, Line 14/1, Line 14/3"},
    {.room = 5050, .name = "TheGreasingIsDone",
     .given = [](Story &s) { s.desertItems.greaseToolStage = 2, s.desert.greaseState = 1; }, .items = {kGreaseTool},
     .steps = "14>4", .sets = [](Story &s) { s.desert.greaseState = 2, s.desertItems.greasingDone = 1; },
     .loses = {kGreaseTool}, .says = "Line 17/3, Line 17/4"},
    {.room = 5050, .name = "AnUnfinishedToolDoesNothing",
     .given = [](Story &s) { s.desertItems.greaseToolStage = s.desert.greaseState = 1; }, .items = {kGreaseTool},
     .steps = "14>4", .says = "Line 17/1"},
    {.room = 5050, .name = "TheLastTaskLeadsToZive",
     .given = [](Story &s) {
       s.desertItems.greaseToolStage = 2;
       s.desert.greaseState = s.desertItems.siteTaskDone = s.desertItems.hangarTaskDone = 1;
     }, .items = {kGreaseTool}, .steps = "14>4",
     .sets = [](Story &s) { s.desert.greaseState = 2; s.desertItems.greasingDone = 1; }, .loses = {kGreaseTool},
     .leavesTo = 5062},
    {.room = 5060, .name = "TheKeeperWantsAFavourForTheGrease", .items = {kFavourTool}, .steps = "20>9, u6",
     .sets = [](Story &s) { s.desert.greaseSourceState = kExamined; },
     .says = "Line 16/0, Line 7/0, Line 8/0, 1: Line 9/0"},
    {.room = 5060, .name = "TheToolMustBeReadiedFirst", .items = {kFavourTool}, .steps = "20>9", .says = "Line 16/0"},
    {.room = 5060, .name = "TheKeeperOwesHimSomeGreaseNow",
     .given = [](Story &s) { s.desertItems.favourToolState = kFavourToolReady; }, .items = {kFavourTool},
     .steps = "20>9", .sets = [](Story &s) { s.desert.favourDone = 1, s.desertItems.favourToolState = kFavourToolUsed; },
     .says = "Line 16/1, Line 16/2"},
    {.room = 5060, .name = "TheGiftWaitsForTheFailedTrick", .given = [](Story &s) { s.desertItems.giftStage = 2; },
     .items = {kGiftForZive}, .steps = "15>2", .says = "Line 17/7"},
    {.room = 5060, .name = "TheGiftMustBeFinished",
     .given = [](Story &s) { s.desertItems.giftStage = s.desert.studTrickTried = 1; },
     .items = {kGiftForZive}, .steps = "15>2", .says = "Line 17/8"},
    {.room = 5060, .name = "ZiveHearsOfTheStudOnce", .given = [](Story &s) { s.desert.studTrickTried = 1; },
     .steps = "u2, u2", .sets = [](Story &s) { s.desert.ziveStudTalk = 1; },
     .says = "Line 20/0, Line 20/6, 2: Line 21/4, Line 20/7, 2: Line 21/8, Line 20/13, 2: Line 21/9, Line 20/8, "
             "Line 20/0, Line 20/6, 2: Line 21/4, Line 20/7, 2: Line 21/5, Line 20/8"},
    {.room = 5060, .name = "ZiveTriesAgain", .given = [](Story &s) { s.desert.ziveWonOver = 1; }, .steps = "u2",
     .leavesTo = 5101},
    {.room = 5060, .name = "ZiveStaysOnceTheStudIsGone",
     .given = [](Story &s) { s.desert.ziveWonOver = 1; s.desert.studState = 2; }, .steps = "u2", .says = "Line 20/12"},
    {.room = 5070, .name = "TheToolIsReadyForTheKeepersFavour", .items = {kFavourTool}, .steps = "20>7",
     .sets = [](Story &s) { s.desertItems.favourToolState = kFavourToolReady; }, .says = "Line 13/0, Line 13/1"},
    {.room = 5070, .name = "TheAntsFindDoesItsTask", .items = {kAntsFind}, .steps = "5>4",
     .sets = [](Story &s) { s.desert.antsFindUsed = s.desertItems.siteTaskDone = 1; }, .loses = {kAntsFind},
     .says = "Line 7/0, Line 7/1"},
    {.room = 5080, .name = "TheAntsFollowTheHelmet",
     .given = [](Story &s) { s.desertItems.antsHintHeard = 1, s.desertItems.helmetState = kHelmetStirred; },
     .items = {kHelmet}, .steps = "6>3",
     .sets = [](Story &s) { s.desert.antsCrossed = s.desert.antsFindState = 1, s.desertItems.helmetState = kHelmetEmptied; },
     .says = "Line 21/0, Line 21/1, Line 21/2, Line 21/3, Line 21/4"},
    {.room = 5080, .name = "TheAntsNeedTheHint", .given = [](Story &s) { s.desertItems.helmetState = kHelmetStirred; },
     .items = {kHelmet}, .steps = "6>3", .says = "Remark 3"},
    {.room = 5080, .name = "TheAntsNeedTheStirredHelmet",
     .given = [](Story &s) { s.desertItems.antsHintHeard = 1; s.desertItems.helmetState = kHelmetFilled; },
     .items = {kHelmet}, .steps = "6>4", .says = "Remark 17"},
    {.room = 5101, .name = "ThePlayerMayGiveUp", .entering = true, .steps = "u14",
     .sets = [](Story &s) { s.desert.visited[kHangarVisit] = s.desert.studProvokedOnce = 1; }},
    {.room = 5101, .name = "TheWayToTheMapEndsTheProvocation", .entering = true, .steps = "u1",
     .sets = [](Story &s) { s.desert.visited[kHangarVisit] = s.desert.studProvokedOnce = 1; }, .leavesTo = 5010},
    {.room = 5110, .name = "TheWorkpieceIsPlacedWorkedAndTakenBack", .items = {kWorkpiece, kJoinedOddments},
     .steps = "25>5, 17>5, 25>5, u8, 17>5, u8, 25>5",
     .sets = [](Story &s) {
       s.desert.workSpotTried = s.desertItems.workpieceReclaimed = 1;
       s.desert.workSpotState = 2;
       s.desert.workpieceState = 3;
     }, .says = "Line 21/0, Line 17/0, Line 21/1, Line 20/0, Line 17/1, Line 17/2, Line 20/1, Line 17/3"},
    {.room = 5160, .name = "VuvozMustTalkOfTheTrickFirst", .items = {kTrickTool}, .steps = "22>5", .says = "Line 18/0"},
    {.room = 5160, .name = "ThisTrickIsForTheStud", .given = [](Story &s) { s.desert.trickDiscussed = 1; },
     .items = {kTrickTool}, .steps = "22>5", .sets = [](Story &s) { s.desert.studTrickGiven = s.desertItems.studTrickReceived = 1; },
     .gains = {kStudTrick}, .says = "Line 18/1, Line 18/2, Line 18/3"},
    {.room = 5160, .name = "TheFittingBelongsOnTheHelmet", .items = {kFittingTool}, .steps = "26>2",
     .sets = [](Story &s) { s.desert.fittingGiven = 1; }, .gains = {kHelmetFitting},
     .says = "Line 17/0, Line 17/1, Line 17/2, Line 17/3"},
    {.room = 5160, .name = "ALookOpensTheTalkAboutTheFitting", .steps = "l2, u3, c3, c12, c13, c5",
     .sets = [](Story &s) { s.desert.fittingSpotSeen = 1; }},
    {.room = 5160, .name = "ThereIsOneFitting", .given = [](Story &s) { s.desert.fittingGiven = 1; },
     .items = {kFittingTool}, .steps = "26>2", .says = "Line 17/4"},
    {.room = 5170, .name = "TheFirstLipstickMustBeUsedFirst", .steps = "u3, u3",
     .sets = [](Story &s) { s.desert.lipstickState = 2; }, .gains = {kLipstick}, .says = "Line 5/0, Line 5/1, Line 5/2"},
    {.room = 5170, .name = "TheDoorToZiveIsClosed", .given = [](Story &s) { s.desert.mechanismState = 2; },
     .steps = "u4, u1, u4", .sets = [](Story &s) { s.desert.doorState = 2; }, .says = "Line 7/1, Line 2/0"},
};
// clang-format on
PLAY_ROOM_CASES(Desert, kCases);

using Desert = RoomTest;

TEST_F(Desert, TheMap5010NamesAPlaceOnceItIsVisited) {
  arrive(5010);
  EXPECT_EQ(bench.scene().hotspotName(3), U"distant building");
  EXPECT_TRUE(look(3).empty());
  bench.state.desert.visited[kHangarVisit] = 1;
  arrive(5010);
  EXPECT_EQ(bench.scene().hotspotName(3), U"hangar");
}

TEST_F(Desert, TheFindOf5080IsThereOnlyBetweenTheAntsAndItsTaking) {
  constexpr uint8 kTarget = 3, kFindSpot = 5;
  for (const auto &[state, shown] : {std::pair{0, kTarget}, {1, kFindSpot}, {2, kTarget}}) {
    bench.state.desert.antsFindState = state;
    bench.state.desert.antsCrossed = state > 0;
    arrive(5080);
    EXPECT_EQ(shownAs(kFindSpot), shown) << state;
  }
}

TEST_F(Desert, TheTrickSpotOf5100IsFreeForThreeSecondsOfTheStudsLoop) {
  arrive(5100);
  unsigned free = 0;
  for (int frame = 0; frame < 260; ++frame) {
    bench.frame(80);
    free += shownAs(12) == 12;
  }
  EXPECT_EQ(free, 38u);
}

TEST_F(Desert, AfterFourTauntsThePlayerRetreatsFrom5100AndMaySaveAgain) {
  arrive(5101);
  EXPECT_FALSE(bench.scene().canSave());
  for (int frames = 0; frames < 1000 && !bench.scene().busy(); ++frames) bench.frame(80);
  bench.settle();
  EXPECT_THAT(bench.takeSpoken(), ElementsAre(StartsWith("Line 94/"), StartsWith("Line 95/"), StartsWith("Line 94/"),
                                              StartsWith("Line 95/"), "Line 13/2"));
  EXPECT_FALSE(bench.records().desert.insideHangar);
  EXPECT_TRUE(bench.scene().canSave());
}

// Each clip is a white pixel at a place of its own, in view from the hangar's inside and from its entrance.
TEST_F(Desert, In5101TheStudAndZiveAreThereUntilThePlayerIsOutside) {
  constexpr int kFirstPixel = 900;
  constexpr Clip kRestingStud{9, 151};
  const VelmoraRoom &room = *findVelmoraRoom(5100);
  Graphics::ManagedSurface pixel(1, 1, kVelmoraPixelFormat);
  pixel.fillRect(pixel.bounds(), 0xFFFF);
  for (const Clip &clip : room.clips)
    bench.data->setChunk(room.archiveName(), clip.chunk,
                         spanAnimation({pixel}, Common::Array<int>(clip.frames), {kFirstPixel + clip.chunk, 0}));

  bench.state.items = {kStudTrick};
  for (const bool tricked : {false, true}) {
    bench.enter(5101);
    while (bench.records().desert.insideHangar) {
      if (tricked && bench.resting()) bench.act(12, VelmoraVerb::kUse, kStudTrick);
      const Graphics::ManagedSurface picture = bench.scene().picture();
      const auto shown = [&](Clip clip) {
        const int x = kFirstPixel + clip.chunk - bench.scene().cameraX();
        return picture.getPixel(x, kVelmoraViewport.top) == 0xFFFF;
      };
      const int both = shown(Hangar::kSquaringUp) + shown(Hangar::kMovesClip);
      ASSERT_EQ(shown(kRestingStud) + both, 1) << Common::toUtf8(bench.scene().subtitle());
      ASSERT_EQ(shown(Hangar::kZiveClip) + both, 1) << Common::toUtf8(bench.scene().subtitle());
      bench.scene().skipSpeech();
      bench.frame(80);
    }
  }
}

TEST(Stud, NeverMakesTheSameMoveTwiceInARow) {
  Common::RandomSource random("test");
  Stud stud;
  stud.provoke();
  int last = -1;
  for (int moves = 0; moves < 50; ++moves) {
    stud.advance(0, random);
    const FrameRun move = stud.takeRestOfMove();
    EXPECT_NE(move.first, last);
    last = move.first;
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
