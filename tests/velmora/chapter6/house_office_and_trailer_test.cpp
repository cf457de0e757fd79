// The stories of Dorita, Gina, Sushi's office and the trailer.
#include "tests/support/room_cases.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/chapter6/sushi_at_desk.h"
#include "velmora/inventory/finale_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;
using testing::ElementsAre;

// clang-format off
const RoomCase kCases[] = {
    {.room = 8100, .name = "DoritaLeadsToGinaBeforeTheTests", .entering = true, .steps = "c7",
     .sets = [](Story &s) { s.finale.doritaVisited = 1; }, .leavesTo = 8420},
    {.room = 8100, .name = "DoritaLeadsToTheNightmareWhileGinaIsNotRecorded",
     .given = [](Story &s) {
       // Assigning the whole struct also resets the finale fields not named here. With the tests
       // passed and the recorder received, the recordings decide: the gangsters alone lead to
       // 8422, whereas Gina's recording in the next case leads to 8091 with Dorita following.
       s.finale = {.doritaVisited = 1, .mediumTestsPassed = 3, .recorderReceived = 1, .recordings = kGangstersRecorded};
     },
     .entering = true, .steps = "c7", .says = "Line 80/3, 1: Line 90/3, Line 80/7, 1: Line 90/7", .leavesTo = 8422},
    {.room = 8101, .name = "DoritaFollowsOutOnceGinaIsRecorded",
     .given = [](Story &s) {
       s.finale = {.doritaVisited = 1, .mediumTestsPassed = 3, .recorderReceived = 1, .recordings = kGinaRecorded};
     },
     .entering = true, .steps = "c9, c7", .sets = [](Story &s) { s.finale.doritaFollows = 1; }, .leavesTo = 8091},
    {.room = 8102, .name = "ATestNeverLowersTheCount", .given = [](Story &s) { s.finale.mediumTestsPassed = 3; },
     .entering = true, .sets = [](Story &s) { s.finale.mediumTestAsked = 1; }},
    {.room = 8103, .name = "AVerseCanBeAskedForAgainAndAgain", .entering = true, .steps = "c31, c32, c31, c33, c31, c34",
     .sets = [](Story &s) {
       // The expectation replaces the whole struct, so finale fields not named here are expected
       // at their defaults. Choice 31 is taken three times, before 32, 33 and 34, and the room is
       // left for 8421 after the last.
       s.finale = {.doritaVisited = 1, .mediumTestAsked = 1, .mediumTestsPassed = 3, .seanceSeen = 1, .seanceStage = 1};
     },
     .leavesTo = 8421},

    {.room = 8380, .name = "SushiHearsOfTheSeance",
     .given = [](Story &s) { s.finale.seanceSeen = s.finale.sushiDeskGreeted = 1; }, .entering = true,
     .sets = [](Story &s) { s.finale.sushiSeanceTalk = 1; }},
    {.room = 8380, .name = "SushiNeedsTimeForTheBelonging",
     .given = [](Story &s) { s.finale.item13WithSushi = kJustHandedOver; }, .steps = "u3, c4, c5"},
    {.room = 8380, .name = "AWrongIdeaLeadsBackToTheTopics", .given = [](Story &s) { s.finale.item13Discussed = 1; },
     .steps = "u3, c30, c17, c19, c1, c5", .sets = [](Story &s) { s.finale.sushiTopicTaken = 1; }},
    {.room = 8380, .name = "OneRecordingIsNotEnough", .given = [](Story &s) { s.finale.recordings = kGangstersRecorded; },
     .items = {kRecorder}, .steps = "u3", .says = "Line 83/0, 1: Line 93/0, Line 83/1, 1: Line 93/1, Line 83/2"},
    {.room = 8380, .name = "SushiWarnsOnceHeHasTheHabit",
     .given = [](Story &s) { s.finale.deskItemState = kFindingsTold; s.finale.habitState = kTaken; },
     .steps = "u3", .sets = [](Story &s) { s.finale.sushiWarningHeard = 1; }},

    {.room = 8400, .name = "TheLockedDoorIsRemembered", .items = {kPipeFilling}, .steps = "l3, u3, l3, 9>3",
     .sets = [](Story &s) { s.finale.trailerDoorTried = 1; }, .says = "Line 4/0, Line 5/0, Line 4/1, Line 11/0"},
    {.room = 8400, .name = "TheFindIsTakenOnce",
     .given = [](Story &s) { s.finale.trailerDoorOpen = s.finale.item14Taken = 1; }, .steps = "u4",
     .says = "Line 7/3, Line 7/4"},
    {.room = 8403, .name = "TheLastTalkIsFollowedByTheSecond", .given = [](Story &s) { s.finale.trailerTalkSet = 2; },
     .entering = true, .sets = [](Story &s) { s.finale.trailerTalkSet = 1; },
     .says = "Line 0/1, 1: Line 0/10, 2: Line 0/11, 1: Line 0/12, Line 0/13", .leavesTo = 8350},

    {.room = 8410, .name = "TheHabitStaysUntilSushisFindings", .steps = "u2, l2",
     .sets = [](Story &s) { s.finale.habitState = kExamined; }, .says = "Line 2/0, Line 3/0, Line 2/1"},
    {.room = 8410, .name = "ALookAtTheHabitIsOneAlsoAfterTheFindings",
     .given = [](Story &s) { s.finale.deskItemState = kFindingsTold; }, .steps = "l2, u2",
     .sets = [](Story &s) { s.finale.habitState = kTaken; }, .gains = {kHabit}, .says = "Line 2/2, Line 3/1, Line 3/2"},
    {.room = 8410, .name = "NobodyComesOnceTheGangstersAreInTown",
     .given = [](Story &s) { s.finale.habitState = kTaken; s.finale.gangstersInTown = 1; }, .steps = "u1",
     .leavesTo = 8401},

    {.room = 8420, .name = "GinaSendsHimBackToAskDorita", .entering = true, .steps = "c14, c18, c20",
     .sets = [](Story &s) { s.finale.ginaFirstTalkDone = 1; }, .leavesTo = 8101},
    {.room = 8420, .name = "GinaAsksAfterTheTests",
     .given = [](Story &s) { s.finale.ginaFirstTalkDone = s.finale.mediumTestAsked = 1; }, .entering = true,
     .steps = "c17, c19", .sets = [](Story &s) { s.finale.ginaTestTalkDone = 1; },
     .says = "Line 40/11, 1: Line 50/11, 1: Line 50/12, Line 40/12, Line 40/17, 1: Line 50/17, Line 40/19, "
             "1: Line 50/19",
     .leavesTo = 8091},
};
// clang-format on
PLAY_ROOM_CASES(HouseOfficeAndTrailer, kCases);

struct HouseOfficeAndTrailerRooms : RoomTest {
  // Unlike the player's actions, this watches films to their end.
  Said watch() {
    // The callers look at lines and state, not at pictures, so few frames need drawing. The
    // setting stays for the rest of the test.
    bench.drawEvery = 16;
    // Each frame advances the time by 100, so up to 20,000 * 100 = 2,000,000 can pass. Reaching
    // the limit is not reported here; the caller's checks on lines, records or destination have to
    // show it.
    for (int frames = 0; frames < 20'000 && !bench.resting(); ++frames) bench.frame(100);
    return bench.takeSpoken();
  }
};

TEST_F(HouseOfficeAndTrailerRooms, In8092NothingIsMarkedWhileTheArrivalPlaysLikeAFilm) {
  // Uses enter() and a short play() rather than arrive(), which would let the arrival run on past
  // the moment to be examined.
  bench.enter(8092);
  bench.play(1000);
  EXPECT_EQ(bench.scene().sight(), VelmoraScene::Sight::kOtherPicture);
}

TEST_F(HouseOfficeAndTrailerRooms, In8100NoChoiceIsOfferedUntilTheFirstTestIsOver) {
  arrive(8100);
  follow("c5, c11");
  // The answer is looked up by its number but chosen by its place in the list; value() fails the
  // test if 15 is not on offer. Choosing it directly leaves it to watch() to follow the test to
  // its end, which takes four lines and raises the count to 1.
  bench.scene().chooseDialogue(placeOfAnswer(bench.scene(), 15).value());
  EXPECT_THAT(watch(), ElementsAre("Line 80/15", "1: Line 90/15", "Line 90/16", "1: Line 90/17"));
  EXPECT_EQ(bench.records().finale.mediumTestsPassed, 1);
}

TEST_F(HouseOfficeAndTrailerRooms, In8422TheNightmareEndsThoughItsVoicesHaveNoRecordings) {
  bench.state.finale.recordings = kGangstersRecorded;
  bench.enter(8422);
  watch();
  EXPECT_EQ(leftTo(), 8091);
  // Gina's flag joins the one set at the start, so an earlier recording must survive the
  // nightmare.
  EXPECT_EQ(bench.records().finale.recordings, kGangstersRecorded | kGinaRecorded);
}

TEST_F(HouseOfficeAndTrailerRooms, In8380SushiTurnsByWayOfHerComputerAndTalksOnlyWhenTurned) {
  // Sushi is driven without a room, by the test's own clock and with a fixed seed that makes each
  // run alike.
  Common::RandomSource random("test");
  SushiAtDesk sushi(random, bench.audio);
  uint32 now = 0;
  // Counts the updates a turn takes. The first update uses the unchanged time, lets the requested
  // turn begin and is not counted; each further one adds 80. The clock runs on from turn to turn:
  // the first, of 50 steps, ends at 4000 and the second, of 62, at 8960. The limit of 1000 stops
  // the count if a turn never finishes.
  const auto stepsOfTurn = [&] {
    int steps = 0;
    for (sushi.update(now); sushi.moving() && steps < 1000; ++steps) sushi.update(now += 80);
    return steps;
  };
  EXPECT_EQ(sushi.frame(3), 10u);
  sushi.turnToPlayer();
  EXPECT_EQ(stepsOfTurn(), 27 + 23);
  // The same argument gave 10 before the turn, so the frame depends on where she is turned as
  // well.
  EXPECT_EQ(sushi.frame(3), 61u);
  sushi.turnToPhone();
  // The sums keep the parts of a turn apart. From the player to the phone there are three, 62
  // steps in all, while the way back has two, 42 in all. Both turns towards the player contain the
  // same part of 23.
  EXPECT_EQ(stepsOfTurn(), 15 + 27 + 20);
  EXPECT_EQ(sushi.frame(11), 171u);
  sushi.turnToPlayer();
  EXPECT_EQ(stepsOfTurn(), 19 + 23);
}

}  // namespace
}  // namespace Kestravel::Velmora
