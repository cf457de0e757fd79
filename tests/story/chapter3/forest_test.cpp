// The title card 3000, the windmill (3010, 3030, 3040), and the rooms by the crossing (3080 to 3100).
#include "chapter3/note_puzzle.h"
#include "interface/inventory_handlers.h"
#include "tests/story/presentation_case.h"
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace DuzItem;

// The length is written as its three parts, 440 on either side of 18540, which makes 19420 in all.
// Keep the parts apart so that a change to one of them stays visible.
constexpr PresentationCase kCard = {3000, 3010, "RESOURCE.C00", "scene 3000", 6, 440 + 18540 + 440};
PRESENTATION_CASE(Scene3000, kCard);

// clang-format off
const StoryCase kPathCases[] = {
    {.name = "OffToTheCrossing", .state = 3011, .handler = 307, .leadsTo = 3080, .said = "6/0"},
    {.name = "NoRideUntilTheMachineHasStarted", .state = 3011, .handler = 311, .said = "10/2"},
    {.name = "Travels", .state = 3011, .handler = 312, .then = {{kTravelOrigin, 3}}, .leadsTo = kTravelScreenState},
};
// The part is used up and both kMachineRuns and kMachineStarted are set; the laboratory's revival
// later asks for kMachineStarted. The card needs its DuzItem qualifier because a flag has the same
// plain name.
const StoryCase kMachineCases[] = {
    {.name = "NoStartWithoutTheMachinePart", .state = 3030, .handler = 312, .spots = {{2, 2}, {7, 2}}, .said = "4/0"},
    {.name = "TheMachineStarts", .state = 3030, .given = {with(kMachinePart)}, .handler = 312,
     .then = {{kMachineRuns}, {kMachineStarted}, without(kMachinePart), with(DuzItem::kSecondCard)},
     .spots = {{2, 0}, {7, 3}}, .said = "11/0 11/1"},
};
// The .used item tells an inventory handler what was applied to the spot. The right tool is
// consumed and spot 3 goes from 0 to 3; another item draws the general answer s218 and leaves the
// spot empty.
const StoryCase kTopCases[] = {
    {.name = "SomethingIsHiddenHere", .state = 3040, .then = {{kHiddenObjectRoomSeen}}, .spots = {{3, 0}},
     .said = "0/0"},
    {.name = "TheHiddenObjectIsRevealed", .state = 3040, .given = {with(kRevealingTool)},
     .handler = InventoryHandler::kRevealHiddenObject, .used = kRevealingTool,
     .then = {{kHiddenObjectRevealed}, without(kRevealingTool)}, .spots = {{3, 3}}, .said = "1/5"},
    {.name = "OtherItemsRevealNothing", .state = 3040, .given = {with(kMachinePart)}, .handler = 306, .used = kMachinePart,
     .spots = {{3, 0}}, .said = "s218"},
};
// kDiaryAvailable, which the solved note puzzle sets, puts the diary on spot 5. Taking it clears
// that flag and sets kDiaryTaken, so the spot is empty again and the diary can't be taken twice.
const StoryCase kCrossingCases[] = {
    {.name = "NoDiaryYet", .state = 3081, .handler = 308, .spots = {{5, 0}, {6, 0}}, .said = "6/0"},
    {.name = "DiaryIsThere", .state = 3082, .given = {{kDiaryAvailable}}, .spots = {{5, 5}}},
    {.name = "DiaryIsTaken", .state = 3082, .given = {{kDiaryAvailable}}, .handler = 308,
     .then = {{kDiaryAvailable, 0}, {kDiaryTaken}, with(kDiary)}, .spots = {{5, 0}}, .said = "5/0"},
    {.name = "FlyerIsCoated", .state = 3081, .given = {with(kFlyer)}, .handler = 316,
     .then = {without(kFlyer), with(kCoatedFlyer)}},
};
// Brackets in .said list the entries on offer; when .picks runs out, the last entry is taken,
// which ends the talk. kCabinSeen adds entry 4 and kTalkersRoomSeen adds entry 6. Entry 22 goes
// once used and raises kRodSwap from 0 to 1, but a swap already at 2 must not fall back. The
// saxophone leaves kNotePuzzleSteps to chance, so no fixed value is expected there.
const StoryCase kBlindManCases[] = {
    {.name = "TalkOfTheNotesOpensAQuestion", .state = 3090, .handler = 303, .picks = {3, 8},
     .then = {{kBlindManMet}, {kNotePuzzle, kNotesSpokenOf}},
     .said = "98/0 99/1 [2 3 5 22 7] 98/3 99/4 [8 9 11] 98/8 99/9 [9 10 11] 98/7 99/8"},
    {.name = "HeWantsHisRodSwappedForKarls", .state = 3090, .given = {{kBlindManMet}}, .handler = 303, .picks = {22},
     .then = {{kRodSwap, 1}}, .said = "98/1 99/2 [2 3 5 22 7] 98/22 99/23 [2 3 5 7] 98/7 99/8"},
    {.name = "GossipAboutTheCoffeeAtTheStudio", .state = 3090, .given = {{kBlindManMet}, {kCabinSeen}}, .handler = 303,
     .picks = {4, 13}, .then = {{kBlindManGossipHeard}},
     .said = "98/1 99/2 [2 3 4 5 22 7] 98/4 99/5 [12 13 14] 98/13 99/14 [12 14] 98/7 99/8"},
    {.name = "LaterTalkKeepsTheSwappedRod", .state = 3090,
     .given = {{kBlindManMet}, {kCabinSeen}, {kTalkersRoomSeen}, {kRodSwap, 2}}, .handler = 303,
     .picks = {22, 7}, .said = "98/1 99/2 [2 3 4 5 6 22 7] 98/22 99/23 [2 3 4 5 6 7] 98/7 99/8"},
    {.name = "TheSmokeOpensTheWindow", .state = 3090, .given = {with(kStraw)}, .handler = 315,
     .then = {without(kStraw), {kWindowAndFire, kWindowOpen}, {kBlindMansWindowOpen}, {kWindowOpenOutside}},
     .spots = {{1, 1}, {8, 0}}, .said = "10/0 10/1"},
    {.name = "TheBlindManPlaysTheSaxophone", .state = 3090, .given = {with(kSaxophone)}, .handler = 316,
     .then = {without(kSaxophone), {kSaxophoneGiven}, byChance(kNotePuzzleSteps)}, .said = "11/0 11/1 11/2"},
    {.name = "NoSaxophoneToGive", .state = 3090, .handler = 316, .said = "s12"},
};
// Asking by entry 5 is counted: two tries bring kCabinAnswerCount to 2, and their answers differ,
// 99/5 and then 99/11. With the count at 9, one more try gives in and lays the find on spot 3.
// Taking it clears kCabinFindPresent, so 305 then has nothing left to take.
const StoryCase kCabinCases[] = {
    {.name = "RefusalsDiffer", .state = 3100, .handler = 303, .picks = {5, 5, 6},
     .then = {{kCabinTalk, 1}, {kCabinAnswerCount, 2}},
     .said = "98/0 99/0 98/1 99/1 [3 4 5 6] 98/5 99/5 [3 4 5 6] 98/5 99/11 [3 4 5 6] 98/6 99/6"},
    {.name = "NowTheFindCanBeTaken", .state = 3100, .given = {{kCabinTalk, 1}, {kCabinAnswerCount, 9}}, .handler = 303,
     .picks = {5}, .then = {{kCabinTalk, 2}, {kCabinFindPresent}}, .spots = {{2, 0}, {3, 3}},
     .said = "98/2 99/2 [3 4 5 6] 98/5 99/19 98/11 98/12"},
    {.name = "TheFindIsTaken", .state = 3100, .given = {{kCabinTalk, 2}, {kCabinFindPresent}}, .handler = 305,
     .then = {{kCabinFindPresent, 0}, {kCabinFindTaken}, with(kCabinFind)}, .spots = {{3, 0}}, .said = "3/0"},
    {.name = "NothingToTakeYet", .state = 3100, .handler = 305, .spots = {{3, 0}}, .said = "2/0"},
};
// clang-format on
STORY_CASES(Scene3010, kPathCases);
STORY_CASES(Scene3030, kMachineCases);
STORY_CASES(Scene3040, kTopCases);
STORY_CASES(Scene3080, kCrossingCases);
STORY_CASES(Scene3090, kBlindManCases);
STORY_CASES(Scene3100, kCabinCases);

// With the machine running, 311 leads to 3040 instead of the refusal 10/2 in the table, but Duz
// has to wait for the right moment of the animation.
TEST(Scene3010, DuzWaitsForASail) {
  StoryGame game(3011);
  game.given({{kMachineRuns}, {kMachineStarted}});
  game.arrive();
  game.act(311).until([&] { return game.room().overlay().layer.frame() == 7; });
  // The remainder accepts the same place in whichever round of 15 frames it is reached: 9, 24, 39
  // and so on.
  game.script().call([&] { EXPECT_EQ(game.frame(0) % 15, 9); });
  game.millisToPlay();
  EXPECT_EQ(game.state().mainFlowState, 3040);
}

TEST(Scene3090, TheMusicPausesForATalk) {
  StoryGame game(3090);
  const auto music = [&] { return game.engine().gameplayMusic().isPlaying(); };
  game.arrive().until(music);
  // The wait lets the menu stand for a while, so the check finds a lasting silence and not the
  // instant of a change.
  game.act(303).until([&] { return game.room().dialogueMenuOnScreen(); }).wait(1000);
  game.script().call([&] { EXPECT_FALSE(music()); });
  game.watch().until(music).call([&] { EXPECT_GE(game.frame(3), 8); });
  game.visit();
}

// While the steps count up, the position is three times their number: 0 steps become 1 at position
// 3, and 8 become 9 at 27. Without the saxophone nothing advances. At 9 steps the window decides:
// shut, the note stays at 27; open, it moves on to 41 and solves the puzzle. The row with 8 steps
// has the window open too, yet needs a further note.
TEST(Scene3090, WhatATopNoteMoves) {
  const struct {
    uint8 saxophone, steps, window;
    int ticks, position, stepsAfter;
    bool solved = false;
  } notes[] = {
      {0, 0, kWindowOpen, 3, 0, 0},  {1, 0, kWindowShut, 3, 3, 1},   {1, 8, kWindowOpen, 3, 27, 9},
      {1, 9, kWindowShut, 3, 27, 9}, {1, 9, kStrawBurns, 99, 27, 9}, {1, 9, kWindowOpen, 15, 41, 9, true},
  };
  for (const auto &note : notes) {
    // The subtraction gives the row's index for the failure message. It works because note is a
    // reference into the array; a copy would have an unrelated address.
    SCOPED_TRACE(&note - notes);
    GameplayState state;
    // The flags are set before the puzzle is built on this state, so it can't start from empty
    // ones.
    establish({{kSaxophoneGiven, note.saxophone}, {kNotePuzzleSteps, note.steps}, {kWindowAndFire, note.window}},
              state);
    NotePuzzle puzzle(state);
    int ticks = 0;
    // The cap ends the loop for burning straw, where the note is still moving; the 99 in that row
    // is this cap and not a duration.
    for (puzzle.hearTopNote(); puzzle.moving() && ticks < 99; ++ticks) puzzle.tick();

    EXPECT_EQ(ticks, note.ticks);
    EXPECT_EQ(puzzle.position(), note.position);
    EXPECT_EQ(state.flag(kNotePuzzleSteps), note.stepsAfter);
    EXPECT_EQ(state.flag(kNotePuzzle) == kNotesSolved, note.solved);
    // The bool compares as 0 or 1, so the diary must appear in the solving row and stay away in
    // the others.
    EXPECT_EQ(state.flag(kDiaryAvailable), note.solved);
  }
}

}  // namespace
}  // namespace Kestravel
