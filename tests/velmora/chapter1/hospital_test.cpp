// The ward and the bathroom, off the path of the walk-through.
#include "tests/support/room_cases.h"
#include "tests/support/second_game.h"
#include "velmora/chapter1/ward_films.h"
#include "velmora/inventory/hospital_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace HospitalItem;
using testing::ElementsAre;

// clang-format off
const RoomCase kCases[] = {
    {.room = 2020, .name = "TheWayOutOfTheHospitalMustBeFound", .entering = true,
     .says = "Line 0/0, Line 0/1, Line 0/2, Line 0/3"},
    {.room = 2020, .name = "TheHintOfAWayOutMustBeLookedAtFirst", .steps = "u8", .says = "Line 28/0"},
    {.room = 2020, .name = "TheHintOnlyNeedsALook", .steps = "u18", .says = "Line 27/0"},
    {.room = 2020, .name = "TheHintShowsAWayToTheStoreroom", .steps = "l18",
     .sets = [](Story &s) { s.hospital.wayOutNoticed = 1; }, .says = "Line 26/0, Line 26/1"},
    {.room = 2020, .name = "TheWayToTheStoreroomCanBeUsedNow",
     .given = [](Story &s) { s.hospital.wayOutNoticed = 1; }, .steps = "l18", .says = "Line 26/1"},
    {.room = 2020, .name = "ThisWayLeadsToTheStoreroom", .given = [](Story &s) { s.hospital.wayOutNoticed = 1; },
     .steps = "u8", .sets = [](Story &s) { s.hospital.wayOutUses = 1; }, .says = "Line 28/1", .leavesTo = 2060},
    {.room = 2020, .name = "TheCorridorIsWatched", .steps = "l23", .says = "Line 42/3, Line 42/4"},
    {.room = 2020, .name = "AFakeCouldHangInPlaceOfThisChart", .steps = "l9", .says = "Line 11/0"},
    {.room = 2020, .name = "ThisChartIsMissedUnlessAFakeHangsThere", .steps = "u9", .says = "Line 12/0"},
    {.room = 2020, .name = "TheBlankChartMustBeWrittenFirst", .items = {kBlankChart}, .steps = "16>9",
     .says = "Line 34/0"},
    {.room = 2020, .name = "TheChartsAreSwapped", .given = [](Story &s) { s.hospitalItems.chartWritten = 1; },
     .items = {kBlankChart}, .steps = "16>9", .sets = [](Story &s) { s.hospital.chartFaked = 1; },
     .gains = {kPatientsChart}, .loses = {kBlankChart}, .says = "Line 35/0"},
    {.room = 2020, .name = "TheHolderCouldTakeAnotherChart", .steps = "l10", .says = "Line 13/0"},
    {.room = 2020, .name = "TheDecoyMustLieInTheBedFirst", .items = {kPatientsChart}, .steps = "6>10",
     .says = "Line 31/0"},
    {.room = 2020, .name = "NowTheVisitComesWhileHeIsInTheBathroom",
     .given = [](Story &s) { s.hospital.decoyInBed = 1; }, .items = {kPatientsChart}, .steps = "6>10",
     .sets = [](Story &s) { s.hospital.chartMoved = 1; }, .loses = {kPatientsChart}, .says = "Line 31/1"},
    {.room = 2020, .name = "ADecoyCouldLieInTheBed", .steps = "l19", .says = "Line 39/0"},
    {.room = 2020, .name = "TheBedIsForTheDecoy", .steps = "u19", .says = "Line 40/0"},
    {.room = 2020, .name = "TheDecoyNeedsAHead", .items = {kSecondDecoyPart}, .steps = "14>19", .says = "Line 36/5"},
    {.room = 2020, .name = "TheHeadNeedsTheWig", .items = {kHead}, .steps = "17>19", .says = "Line 36/2"},
    {.room = 2020, .name = "TheDecoyNeedsAHeadWithAWig", .items = {kHead, kSecondDecoyPart}, .steps = "14>19",
     .says = "Line 36/6"},
    {.room = 2020, .name = "TheSecondDecoyPartIsMissing", .given = [](Story &s) { s.hospitalItems.headWig = 1; },
     .items = {kHead, kDecoyPart}, .steps = "17>19", .says = "Line 36/0"},
    {.room = 2020, .name = "TheDecoyPartFromTheWardIsMissing", .given = [](Story &s) { s.hospitalItems.headWig = 1; },
     .items = {kHead, kSecondDecoyPart}, .steps = "17>19", .says = "Line 36/1"},
    {.room = 2020, .name = "TheDecoyLacksOnlyAChart", .given = [](Story &s) { s.hospitalItems.headWig = 1; },
     .items = {kHead, kSecondDecoyPart, kDecoyPart}, .steps = "17>19",
     .sets = [](Story &s) { s.hospital.decoyInBed = 1; }, .loses = {kHead, kSecondDecoyPart, kDecoyPart},
     .says = "Line 36/3, Line 36/4"},
    {.room = 2020, .name = "TheDecoyWaitsForTheVisit", .given = [](Story &s) { s.hospital.decoyInBed = 1; },
     .steps = "l11", .says = "Line 15/0"},
    {.room = 2023, .name = "AfterTheVisitALookAtTheClueSolvesIt", .entering = true, .says = "Line 81/5, Line 81/6"},
    {.room = 2020, .name = "TheEscapeWillBeginHere", .steps = "l12", .says = "Line 17/0"},
    {.room = 2020, .name = "TheEscapeNeedsTheFilledSyringe", .steps = "u12", .says = "Line 18/0"},
    {.room = 2020, .name = "NoEscapeBeforeTheClueIsSolved", .given = [](Story &s) { s.hospital.visitSeen = 1; },
     .items = {kSyringeFilling, kFilledSyringe}, .steps = "18>12", .says = "Line 37/1"},
    {.room = 2020, .name = "TheSyringeMustBeFilledFirst",
     .given = [](Story &s) { s.hospital.visitSeen = s.hospital.clueSolved = 1; },
     .items = {kSyringeFilling}, .steps = "18>12", .says = "Line 37/0"},
    {.room = 2020, .name = "TheRestOfTheFillingGoesThereFirst",
     .given = [](Story &s) { s.hospital.visitSeen = s.hospital.clueSolved = 1; },
     .items = {kSyringeFilling, kFilledSyringe}, .steps = "9>12", .says = "Line 38/0"},
    {.room = 2020, .name = "TheEscapeSucceeds",
     .given = [](Story &s) { s.hospital.visitSeen = s.hospital.clueSolved = 1; },
     .items = {kSyringeFilling, kFilledSyringe}, .steps = "18>12", .says = "Line 37/2", .endsChapter = true},
    {.room = 2021, .name = "TheGlassDoesNotStayFullIn2020", .given = [](Story &s) { s.hospitalItems.water = kGlassFull; },
     .entering = true, .sets = [](Story &s) { s.hospitalItems.water = kGlassUsed; }},
    {.room = 2060, .name = "TheStoreroomHoldsThingsForTheEscape",
     .given = [](Story &s) { s.hospitalItems.water = kGlassFull; }, .entering = true,
     .sets = [](Story &s) { s.hospital.storeroomEntered = 1, s.hospitalItems.water = kGlassUsed; }, .says = "Line 0/0"},
    {.room = 2060, .name = "TheBoxIsFullOfSyringes", .steps = "l3",
     .sets = [](Story &s) { s.hospital.syringeBoxSeen = 1; }, .says = "Line 3/0"},
    {.room = 2060, .name = "ASyringeWillBeNeeded", .steps = "u3", .gains = {kSyringe}, .says = "Line 3/2, Remark 64"},
    {.room = 2060, .name = "OneSyringeIsEnough", .items = {kSyringe}, .steps = "u3", .says = "Line 3/3"},
    {.room = 2060, .name = "TheSyringeFillingIsTaken", .steps = "u4",
     .sets = [](Story &s) { s.hospital.fillingTaken = 1; }, .gains = {kSyringeFilling}, .says = "Remark 18"},
    {.room = 2060, .name = "NothingElseLiesWhereTheClueWas", .steps = "u5, l11",
     .sets = [](Story &s) { s.hospital.clueState = kTaken; }, .gains = {kClue}, .says = "Remark 18, Line 11/0"},
    {.room = 2060, .name = "NothingElseLiesWhereTheChartWas", .steps = "u6, l8",
     .sets = [](Story &s) { s.hospital.chartState = kTaken; }, .gains = {kBlankChart}, .says = "Remark 65, Line 8/0"},
    {.room = 2060, .name = "ADecoyNeedsAHead", .steps = "u7", .sets = [](Story &s) { s.hospital.headTaken = 1; },
     .gains = {kHead}, .says = "Line 7/3, Remark 66"},
    {.room = 2060, .name = "OneHeadIsEnough", .given = [](Story &s) { s.hospital.headTaken = 1; }, .steps = "u7",
     .says = "Line 7/4"},
    {.room = 2060, .name = "ADecoyNeedsThisToo", .steps = "u15",
     .sets = [](Story &s) { s.hospital.secondDecoyPartTaken = 1; }, .gains = {kSecondDecoyPart},
     .says = "Line 15/1, Remark 63"},
    {.room = 2060, .name = "TheDoorLeadsBackToTheWard", .steps = "u1", .says = "", .leavesTo = 2022},
    {.room = 2080, .name = "ThereIsAPenInTheCabinet", .steps = "u1",
     .sets = [](Story &s) { s.hospital.cabinetOpened = 1; }, .gains = {kChartPen}, .says = "Line 1/3, Line 1/1"},
    {.room = 2080, .name = "TheCabinetIsEmpty", .given = [](Story &s) { s.hospital.cabinetOpened = 1; }, .steps = "u1",
     .says = "Line 1/2"},
    {.room = 2080, .name = "TheGlassIsFullOfWater", .items = {kGlass}, .steps = "13>2",
     .sets = [](Story &s) { s.hospitalItems.water = kGlassFull; }, .says = "Line 4/0"},
    {.room = 2080, .name = "TheGlassIsFullAlready", .given = [](Story &s) { s.hospitalItems.water = kGlassFull; },
     .items = {kGlass}, .steps = "13>2", .says = "Line 4/1"},
    {.room = 2080, .name = "NoVisitForTheDecoyAlone", .given = [](Story &s) { s.hospital.decoyInBed = 1; },
     .entering = true},
};
// clang-format on
PLAY_ROOM_CASES(Hospital, kCases);

using Hospital = RoomTest;

// The cases for 2060 check that taking a thing changes the story. This test goes the other way: it
// starts with a story in which the things are gone and checks what the room offers in their
// places.
TEST_F(Hospital, ThingsTakenFrom2060LeaveTheirPlaces) {
  auto &story = bench.state.hospital;
  // The filling, the head and the second decoy part are plain flags, where 1 means taken.
  story.fillingTaken = story.headTaken = story.secondDecoyPartTaken = 1;
  // The clue and the chart have a state instead of a flag, so they need kTaken here, as in the
  // cases that take them.
  story.clueState = story.chartState = kTaken;
  // Must come after the changes to the story, because the room is to be entered with the things
  // already gone.
  arrive(2060);
  constexpr std::pair<int, int> kShown[] = {{4, 0}, {5, 11}, {6, 8}, {7, 7}, {15, 0}, {16, 0}};  // by place
  // The place is added to the message, as the two numbers alone would not tell which pair failed.
  // A failure does not stop the loop.
  for (const auto &[place, hotspot] : kShown) EXPECT_EQ(shownAs(place), hotspot) << place;
}

// Follows a new game from its first moment, in two halves: what holds while the opening film
// plays, and what happens once it is skipped. It needs a whole SecondGame, because the room cases
// begin inside a room and do not show how the game gets there.
TEST(VelmoraRoom2020, ANewGameBeginsWithTheFilmAndThePlayersFirstWords) {
  SecondGame game;
  game.start();
  EXPECT_EQ(game.room(), 2020);
  // Checked before the skip below, which would prove nothing if no film were playing.
  EXPECT_TRUE(game.scene().playingVideo());
  // ElementsAre compares the order as well, so the four starting items must be in the inventory as
  // 1, 2, 3, 4.
  EXPECT_THAT(game.inventory().items(), ElementsAre(1, 2, 3, 4));
  // The starting items must not be reported as newly gained, so there is none to take and the
  // answer is 0.
  EXPECT_EQ(game.inventory().takeNewItem(), 0);

  // Ends the film at once, so that the test does not have to sit through it.
  game.scene().skipVideo();
  // Drops whatever was collected up to here, so that the list below holds just the words that
  // follow the film.
  game.spoken.clear();
  // Lets the game run on until it is at rest; the words and the actor's place are checked after
  // that.
  game.settle();
  // The same four lines that the first case of the table expects on entering 2020, here reached by
  // way of the film.
  EXPECT_THAT(game.spoken, ElementsAre("Line 0/0", "Line 0/1", "Line 0/2", "Line 0/3"));
  // The place where he stands when the words are over, not the one where he was put at the start.
  EXPECT_EQ(game.actor(), Common::Point(1075, 599));
}

// Walks through the rows of the film as a player would and notes which file is loaded when a range
// of film 2 is played. A range that is paired with the wrong file would show other pictures, and
// the rows alone do not make that visible.
TEST(VelmoraRoom2020, TheSecondCutOfTheEscapeFindsEachRangeInItsOwnFile) {
  // The rows of other films are left out, so the list stays short enough to write down in full.
  Common::Array<std::array<int, 3>> ranges;  // of film 2: part, first and last frame
  // Starts as zeros, so a play row before the first load has film 0 and is not counted.
  FilmRow loaded{};
  // The order of the rows matters, as a load holds for all play rows up to the next load.
  for (const FilmRow &row : cutFilm(WardFilm::kEscape, true)) {
    // In a load row, `a` is the film and `b` the part; in a play row the same fields are the first
    // and the last frame.
    if (row.op == FilmOp::kLoad) loaded = row;
    // Part 0 is counted as part 1: a load of film 2 with part 0, followed by a play of 0 to 100,
    // gives {1, 0, 100}. The <int> is there so that both arguments of max have one type.
    if (row.op == FilmOp::kPlay && loaded.a == 2) ranges.push_back({std::max<int>(loaded.b, 1), row.a, row.b});
  }
  // Frame numbers start again at 0 in parts 3 and 4, so a range does not tell its file by itself:
  // 0 to 100 is in part 1 and 0 to 200 in part 3. Part 3 is played in two pieces, split after
  // frame 200, and then once more as a whole. Part 2 does not occur in this cut.
  const decltype(ranges) expected{{1, 0, 100}, {1, 101, 199}, {3, 0, 200}, {3, 201, 519}, {3, 0, 519}, {4, 0, 99}};
  // Compares the whole list, so a missing, repeated or misplaced range fails as well as a wrong
  // number.
  EXPECT_EQ(ranges, expected);
}

}  // namespace
}  // namespace Kestravel::Velmora
