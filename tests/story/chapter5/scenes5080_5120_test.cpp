// The lower mine and the hotel above it.
#include <cstring>
#include <set>

#include "chapter5/hotel.h"
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"
#include "tests/support/walkthrough.h"

namespace Kestravel {
namespace {

using DuzItem::kBook, DuzItem::kFilm, DuzItem::kMagneticPillbox, DuzItem::kPillbox;

// Part of the outcome of each arrival case in 5080 and 5100 below. It gives no figure for
// kMineVisits, while a fact such as {kBarStage, 2} names the value to expect.
constexpr Fact kVisited = byChance(kMineVisits);

// clang-format off
const StoryCase kPassageCases[] = {
    {.name = "ALockedPassageIsInTheWay", .state = 5080, .then = {{kMinePassageSeen}, kVisited},
     .spots = {{2, 0}, {8, 8}, {9, 0}}, .pose = {{696, 392, kUpLeft}}, .said = "0/0"},
    {.name = "VisitBeginsOnTheFarSide", .state = 5080, .given = {{kPassageUnlocked}, {kPassageSide}},
     .then = {kVisited}, .spots = {{1, 0}, {8, 0}, {9, 7}, {10, 2}}, .pose = {{358, 214, kLeft}}, .said = ""},
    {.name = "LockedPassage", .state = 5080, .handler = 310, .said = "8/0"},
    {.name = "LockedDoorIsTried", .state = 5080, .handler = 312, .then = {{kStairDoorBarrierTried}}, .said = "10/0"},
    {.name = "LockedDoorIsExamined", .state = 5080, .handler = 313, .then = {{kStairDoorExamined}}, .said = "11/0"},
    {.name = "OpenDoorIsExamined", .state = 5080, .given = {{kPassageUnlocked}}, .handler = 313, .said = "11/1"},
    {.name = "KeyLeadsAcross", .state = 5080, .given = {restoredContent(true)}, .handler = 316,
     .then = {{kPassageUnlocked}, {kPassageSide}}, .spots = {{10, 2}}, .said = "s53/0"},
    {.name = "KeyTurnsOnlyOnce", .state = 5080, .given = {{kPassageUnlocked}}, .handler = 316, .said = "s8/0"},
    {.name = "BookIsTaken", .state = 5080, .given = {{kPassageUnlocked}, {kPassageSide}}, .handler = 302,
     .then = {with(kBook), {kBookTaken}}, .spots = {{2, 4}, {10, 0}}, .said = "s20"},
    {.name = "BooksPlaceIsNotSeenThroughTheWall", .state = 5080, .given = {{kMinePassageSeen}, {kBookTaken}},
     .then = {kVisited}, .spots = {{2, 0}, {4, 0}}},
};
// kPassageUnlocked and kPassageSide together decide where a visit begins: with neither, Duz stands
// at 696, 392, with both at 358, 214. Handler 316 sets both at once; if the passage is already
// unlocked it only says s8/0.
STORY_CASES(Scene5080, kPassageCases);

const StoryCase kWaterfallCases[] = {
    {.name = "TheBowlIsFilled", .state = 5090, .given = {with(DuzItem::kBowl)}, .handler = 304,
     .then = {without(DuzItem::kBowl), with(DuzItem::kFullBowl)}, .said = "3/0"},
};
STORY_CASES(Scene5090, kWaterfallCases);

// Both buttons set kMineElevatorUsed, but only handler 304 leads on, to 5110. Handler 305 belongs
// to the floor Duz is already on, so its case names no next state.
const StoryCase kElevatorCases[] = {
    {.name = "TheElevatorLeadsToTheBarAndTheSalon", .state = 5100, .then = {{kMineElevatorSeen}, kVisited},
     .said = "0/0"},
    {.name = "UpToTheSalon", .state = 5101, .handler = 304, .then = {{kMineElevatorUsed}}, .leadsTo = 5110},
    {.name = "ButtonOfThisFloor", .state = 5101, .handler = 305, .then = {{kMineElevatorUsed}}},
};
STORY_CASES(Scene5100, kElevatorCases);

// In said, a bracket holds the choices that a menu offers. Without kBarSeen they are [2 3 4 5 7];
// with it choice 6 appears too, and once picked it is gone from the next menu. Choice 6 sets
// kProjectorPermission and handler 319 raises it from 1 to 2; asking again at 2 must not bring it
// down.
const StoryCase kSalonCases[] = {
    {.name = "TheWerewolfGreetsDuz", .state = 5110, .then = {{kWerewolfMet}}, .spots = {{17, 6}},
     .said = "0/0 0/1 0/2"},
    {.name = "NobodyGreetsAfterTheFilm", .state = 5111, .given = {{kBarStage, 2}}, .spots = {{7, 0}, {16, 0}}, .said = ""},
    {.name = "NoProjectorBeforeTheBarIsSeen", .state = 5111, .handler = 309, .picks = {7},
     .said = "98/1 99/1 [2 3 4 5 7] 98/7 99/7"},
    {.name = "TheWerewolfLendsHisProjector", .state = 5111, .given = {{kBarSeen}}, .handler = 309, .picks = {6},
     .then = {{kProjectorPermission}}, .said = "98/1 99/1 [2 3 4 5 6 7] 98/6 99/6 [2 3 4 5 7] 98/7 99/7"},
    {.name = "PermissionIsNotLowered", .state = 5111, .given = {{kBarSeen}, {kProjectorPermission, 2}}, .handler = 309,
     .picks = {6, 7}},
    {.name = "JacuzziAfterThePermission", .state = 5111, .given = {{kProjectorPermission, 1}}, .handler = 319,
     .then = {{kProjectorPermission, 2}}, .said = "14/0 14/1"},
    {.name = "OnlyTheWerewolfAnswersForHisGuests", .state = 5111, .given = {{kBarStage, 2}}, .handler = 311,
     .said = "6/0 6/1"},
    {.name = "BottleIsWatched", .state = 5111, .handler = 307, .said = "3/0"},
    {.name = "MirrorIsWatched", .state = 5111, .handler = 317, .said = "12/0"},
    {.name = "BottleIsTaken", .state = 5111, .given = {{kBarStage, 2}}, .handler = 307,
     .then = {with(DuzItem::kSalonBottle), {kSalonBottle, 2}}, .spots = {{17, 0}}, .said = "4/0 3/1"},
    {.name = "ButtonOfThisFloor", .state = 5111, .handler = 303, .then = {{kSalonElevatorUsed}}},
};
STORY_CASES(Scene5110, kSalonCases);

// The projector checks the permission before the film: without the first the line is s1, without
// the second 12/0. Only both together use up the film and raise kBarStage to 2, the value that the
// salon cases start from. Filling the pillbox moves kCocktail from 2 to 3 and leaves the magnetic
// one, also held, alone.
const StoryCase kBarCases[] = {
    {.name = "TheBarIsNotOpenYet", .state = 5120, .then = {{kBarSeen}}, .spots = {{7, 0}, {14, 0}, {16, 0}},
     .said = "0/0"},
    {.name = "GreetingAfterTheInterlude", .state = 5120, .given = {{kBarSeen}, {kBarStage, 3}, {kProgressRemarks, 1}},
     .then = {{kBarStage, 4}, {kProgressRemarks, 2}}, .said = "0/1 0/2 21/1 21/2 s212/1"},
    {.name = "ProjectorIsForbidden", .state = 5121, .given = {with(kFilm)}, .handler = 332, .said = "s1"},
    {.name = "NoFilm", .state = 5121, .given = {{kProjectorPermission, 1}}, .handler = 332, .said = "12/0"},
    {.name = "FilmOpensTheBar", .state = 5121, .given = {with(kFilm), {kProjectorPermission, 1}}, .handler = 332,
     .then = {without(kFilm), {kBarStage, 2}}, .spots = {{16, 14}}, .said = "26/0 26/1 26/2"},
    {.name = "ShakerNeedsTheHint", .state = 5121, .handler = 310, .said = "4/9"},
    {.name = "OneRightCocktailIsEnough", .state = 5121, .given = {{kShakerHintHeard}, {kCocktail, 2}}, .handler = 310,
     .spots = {{7, 7}}, .said = "4/8"},
    {.name = "PillsAreInTheWay", .state = 5121, .given = {with(kPillbox), {kPillsInBox}}, .handler = 331, .said = "25/3"},
    {.name = "NoContainer", .state = 5121, .handler = 331, .said = "25/2"},
    {.name = "ThePillboxIsFilledWithTheCocktail", .state = 5121,
     .given = {with(kPillbox), with(kMagneticPillbox), {kCocktail, 2}}, .handler = 331, .clicked = 7, .used = kPillbox,
     .then = {without(kPillbox), with(DuzItem::kPillboxWithDrink), {kCocktail, 3}}, .said = "25/0 25/1"},
    {.name = "TongsAreTaken", .state = 5121, .given = {restoredContent(false)}, .handler = 324,
     .then = {with(DuzItem::kTongs), {kTongsTaken}}, .spots = {{13, 0}}, .said = "s20"},
};
STORY_CASES(Scene5120, kBarCases);
// clang-format on

TEST(Scene5090, TheLagoonRipplesInItsDimmedColours) {
  // The test's own palette gives the sixteen rippling colours distinct reds, 20 to 35. The check
  // waits until colour 128 has shown three of them, since a ripple that stands still could pass it
  // otherwise.
  Bytes palette(kPaletteBytes);
  for (int n = 0; n < 16; ++n) palette[3 * (128 + n)] = 20 + n;
  StoryGame game(5090);
  game.data().setChunk("RESOURCE.E09", 1, palette);
  std::set<int> seen;
  game.arrive().until([&] {
    seen.insert(ScreenProbe::red(128));
    return seen.size() == 3;
  });
  game.script().call([&] {
    // The reds are expected 8 lower than loaded, 12 to 27, and turned as a ring. If colour 128
    // shows 14, colour 141 shows 12 + (2 + 13) % 16 = 27 and colour 142 starts again at 12.
    for (int n = 0; n < 16; ++n) EXPECT_EQ(ScreenProbe::red(128 + n), 12 + (ScreenProbe::red(128) - 12 + n) % 16);
  });
  game.visit();
}

TEST(Scene5090, TheClipOfTheArrivalDrawsNothingAsAStrip) {
  constexpr uint8 kCartColour = 77;
  Frames frames(12, Graphics::ManagedSurface(kScreenWidth, 200, Graphics::PixelFormat::createFormatCLUT8()));
  for (int n = 0; n < 12; ++n) frames[n].fillRect({200 + 20 * n, 50, 260 + 20 * n, 150}, kCartColour);
  const Bytes clip = deltaClip(frames);

  StoryGame game(5090);
  game.data().setChunk("RESOURCE.E09", 5, clip);
  // The block's colour has to be seen on the screen at some time, or a clip that never showed
  // would satisfy the comparison below as well.
  game.script().until([] { return !ScreenProbe::boxOf(kCartColour).isEmpty(); });
  game.arrive();
  int passes = 0, painted = 0;
  // Each pass compares the whole scene surface with the background, until the flow state has left
  // 5090. The counters are captured by reference and hold their results only after play(); more
  // than 19 passes are demanded there, as painted == 0 would mean little after a loop that hardly
  // ran.
  game.act(301).until([&] { return game.room().actor().hidden; }).wait(20).until([&] {
    SceneSurfaceState &surfaces = game.room().surfaces();
    painted += std::memcmp(surfaces.scene().getBasePtr(0, 0), surfaces.background().getBasePtr(0, 0), kSceneBytes) != 0;
    ++passes;
    return game.state().mainFlowState != 5090;
  });
  EXPECT_TRUE(game.play());
  EXPECT_GT(passes, 19);
  EXPECT_EQ(painted, 0);
}

// kUse comes first and moves the button's walk target to x 355. kLook must then set it back to
// 342, or a look after a use would still walk into the cabin.
TEST(Scene5100, OnlyUsingAButtonLeadsIntoTheCabin) {
  constexpr uint8 kButton = 5;
  StoryGame game(5101);
  game.arrive().call([&] {
    for (const Verb verb : {kUse, kLook}) {
      game.room().handleLeftClick({.strip = verb});
      EXPECT_EQ(game.room().hotspots().actionTarget(kButton).walk.x, verb == kUse ? 355 : 342);
    }
  });
  game.visit();
}

TEST(Scene5110, TheWerewolfDoesNotTurnAwayInAConversation) {
  constexpr uint8 kWerewolfLayer = 2;
  StoryGame game(5111);
  game.arrive();
  std::set<int> positions;
  // The count of 2000 passes begins only when the menu is up. The frames are compared as a whole
  // set, so a third frame fails, and so does a werewolf who stays in one of the two.
  game.act(309).until([&] { return game.room().dialogueMenuOnScreen() != nullptr; }).until([&, passes = 0]() mutable {
    positions.insert(game.frame(kWerewolfLayer));
    return ++passes == 2000;
  });
  game.visit();
  EXPECT_EQ(positions, (std::set{6, 10}));
}

TEST(Mine, CanBePlayedWithOtherDealtTables) {
  for (const char *way : {"leg06", "mine_side_trips"}) {
    std::set<Bytes> tables;
    for (const char *seed : {"2", "3"}) {
      FirstGame game;
      game.config().setForThisRun("random_seed", seed);
      EXPECT_NO_THROW(Walkthrough::play(game, {Walkthrough(way)})) << way << ", seed " << seed;
      const std::span<const uint8> table = game.state().bytes(kMineDestinations);
      // The span looks into a state that ends with this pass of the loop, so the bytes are copied.
      // Two equal tables would fold into one entry, and the second seed would have tested nothing
      // new.
      tables.emplace(table.begin(), table.end());
    }
    EXPECT_EQ(tables.size(), 2u);
  }
}

}  // namespace
}  // namespace Kestravel
