// The sphinx and the rooms under it.
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

using namespace DuzItem;

// clang-format off
const StoryCase kSphinx[] = {
    {.name = "UntouchedLook", .state = 2040, .spots = {{2, 8}, {3, 0}, {4, 8}, {5, 0}, {6, 0}}},
    {.name = "AHoleForASeedIsDug", .state = 2040, .handler = 315, .then = {{kSphinxStage, 1}},
     .spots = {{3, 3}, {4, 4}}, .said = "7/0"},
    {.name = "OneHoleIsEnough", .state = 2040, .given = {{kSphinxStage, 2}}, .handler = 315, .said = "7/1"},
    {.name = "TheSeedIsSownAndNeedsWater", .state = 2040, .given = {{kSphinxStage, 1}, with(kSeed)}, .handler = 314,
     .then = {{kSphinxStage, 2}, without(kSeed)}, .said = "10/0 10/1"},
    {.name = "TheSeedMustComeBeforeTheWater", .state = 2040, .given = {{kSphinxStage, 1}, with(kFullBowl)},
     .handler = 313, .said = "9/0"},
    {.name = "WaterMakesTheSeedGrow", .state = 2040, .given = {{kSphinxStage, 2}, with(kFullBowl)}, .handler = 313,
     .then = {{kSphinxStage, 3}, {kFlowerReady}, without(kFullBowl), with(kBowl)},
     .spots = {{3, 0}, {5, 5}, {6, 6}}, .said = "9/1"},
    {.name = "TheTigerToothOpensTheBase", .state = 2040, .given = {{kSphinxEntry, 2}, with(kTigerTooth)},
     .handler = 312, .then = {{kSphinxBaseOpen}, {kSphinxEntry, 3}, without(kTigerTooth)},
     .spots = {{2, 2}, {4, 2}, {8, 0}}, .said = "8/0 8/1 8/2"},
    {.name = "OnlyTheMummyCanAllowTheWayIn", .state = 2040, .given = {{kSphinxBaseOpen}, {kSphinxEntry, 1}},
     .handler = 302, .said = "11/0"},
    {.name = "TheMummyHasAllowedTheWayIn", .state = 2041, .given = {{kSphinxBaseOpen}, {kSphinxEntry, 2}},
     .handler = 302, .then = {{kSphinxEntry, 3}}, .leadsTo = 2050, .said = "8/2"},
};

// Handler 307 has four outcomes here. Without the lamp it answers 5/0, and with an unfilled one
// 5/1. Once kLabyrinthEntered is set it goes down to 2062 and replaces the resting value 255 of
// kLabyrinthCell by 42. With kSealState 2 as well it skips the labyrinth and leads to 2070.
// BackFromTheLabyrinth names no handler, so its remarks come from the arrival alone.
const StoryCase kMuralRoom[] = {
    {.name = "TooDarkToGoDownWithoutALamp", .state = 2051, .handler = 307, .said = "5/0"},
    {.name = "TheLampMustBeFilledFromABottle", .state = 2051, .given = {with(kLamp)}, .handler = 307, .said = "5/1"},
    {.name = "DownAgain", .state = 2051, .given = {{kLabyrinthEntered}, {kLabyrinthCell, 255}}, .handler = 307,
     .then = {{kLabyrinthCell, 42}}, .leadsTo = 2062, .said = ""},
    {.name = "ShortCut", .state = 2051, .given = {{kLabyrinthEntered}, {kSealState, 2}}, .handler = 307,
     .leadsTo = 2070},
    {.name = "BackFromTheLabyrinth", .state = 2051, .given = {{kSealState, 2}}, .then = {{kSphinxInteriorRemarks, 2}},
     .said = "11/0 10/0"},
};

// A spot paired with 0 has nothing on it, which is how a closed passage shows. Leaving through 303
// must put 255 back into kLabyrinthCell, because DownAgain starts from that value.
const StoryCase kLabyrinth[] = {
    {.name = "ClosedPassagesHaveNoSpot", .state = 2062, .spots = {{1, 1}, {2, 0}, {3, 3}, {4, 0}, {5, 0}, {6, 6}}},
    {.name = "BackOut", .state = 2062, .handler = 303, .then = {{kLabyrinthCell, 255}}, .leadsTo = 2051},
};

// The two arrivals are mirror images. At 2070 without the seal, spots 8 and 9 answer and 6 and 7
// are empty; at 2071 with the chamber passage open it is the other way round. Going back by 301
// enters the labyrinth at 2063, not at the 2062 used from above.
const StoryCase kLabyrinthExit[] = {
    {.name = "TheSealInTheMuralRoomMustBeFoundFirst", .state = 2070, .then = {{kLabyrinthExitRemarks}},
     .spots = {{6, 0}, {7, 0}, {8, 5}, {9, 4}}, .said = "1/0 0/0"},
    {.name = "BackIntoTheLabyrinth", .state = 2070, .handler = 301, .leadsTo = 2063},
    {.name = "FirstReturn", .state = 2071, .given = {{kChamberPassageOpen}, {kMultiToolPresent}},
     .then = {{kLabyrinthExitRemarks, 2}}, .spots = {{6, 6}, {7, 7}, {8, 0}, {9, 0}}, .pose = {{695, 319, kLeft}},
     .said = "s208/0"},
};

// Each kGuardAnswer holds the offset of the right entry within its question. With kGuardAnswer1 at
// 2, the right pick in [9 10 11 12 6] is 9 + 2 = 11; with kGuardAnswer2 at 0 it is 13 in [13 14 15
// 16 6], so 14 fails. In RightAnswers the offsets 0 and 2 give 9 and 15. The hint talk raises
// kSarcophagusStage to 1, without which 313 yields no hair; taking the hair makes it 2, so it is
// found once.
const StoryCase kChamber[] = {
    {.name = "AGuardWhoIsGoneSaysNothing", .state = 2080, .given = {{kSarcophagusGuard, 0}},
     .then = {{kChamberPassageOpen}}, .spots = {{2, 0}, {3, 3}, {9, 6}}, .said = ""},
    {.name = "TheGuardHintsAtTheRightAnswers", .state = 2081, .given = {{kSarcophagusGuard, 1}}, .handler = 303,
     .picks = {3, 2}, .then = {{kSarcophagusGuard, 2}, {kSarcophagusStage}, {kGuardHintHeard}},
     .said = "98/0 99/0 [3 5 6] 98/3 99/3 98/7 99/7 [2 5 6] 98/2 99/2 [4 5 6] 98/6 99/6"},
    {.name = "WrongSecondAnswer", .state = 2081,
     .given = {{kSarcophagusStage, 2}, {kGuardHintHeard}, {kGuardAnswer1, 2}, {kGuardAnswer2, 0}}, .handler = 303,
     .picks = {3, 4, 11, 14},
     .said = "98/1 99/1 [2 3 4 5 6] 98/3 99/3 98/7 99/7 [2 4 5 6] 98/4 99/4 [9 10 11 12 6] 98/11 99/9 [13 14 15 16 6] 98/14 99/10"},
    {.name = "RightAnswers", .state = 2081,
     .given = {{kGuardHintHeard}, {kGuardAnswer1, 0}, {kGuardAnswer2, 2}, {kGuardAnswer3, 1}}, .handler = 303,
     .picks = {4, 9, 15, 19}, .then = {{kSarcophagusGuard, 0}, {kChamberPassageOpen}, {kMultiToolPresent}},
     .spots = {{2, 0}}},
    {.name = "NoWayBackPastTheGuard", .state = 2081, .handler = 301, .said = "1/0"},
    {.name = "NobodyHasToldOfTheHairYet", .state = 2081, .handler = 313, .said = "11/0"},
    {.name = "TheSarcophagusHoldsTheHair", .state = 2081, .given = {{kSarcophagusStage}}, .handler = 313,
     .then = {{kSarcophagusStage, 2}, with(kHair)}, .said = "11/1 11/2 11/3"},
    {.name = "TheHairIsFoundAlready", .state = 2081, .given = {{kSarcophagusStage, 2}}, .handler = 313, .said = "11/4"},
};

// The refusal tells which thing is lacking: 4/2 for both, 4/0 for the hair, 4/1 for the flower.
// Handlers 306 and 136 share these rules, so the cases are spread over both. The full ceremony is
// followed here as far as its change to 2021; the loss of the items is tested from 2091 below.
const StoryCase kAltar[] = {
    {.name = "TheCeremonyNeedsHairAndAFlower", .state = 2090, .handler = 306, .said = "4/2"},
    {.name = "TheCeremonyAlsoNeedsHair", .state = 2090, .given = {with(kFlower)}, .handler = 306, .said = "4/0"},
    {.name = "TheCeremonyAlsoNeedsAFlower", .state = 2090, .given = {with(kHair)}, .handler = 136, .said = "4/1"},
    {.name = "Ceremony", .state = 2090, .given = {with(kHair), with(kFlower)}, .handler = 136, .leadsTo = 2021,
     .said = "4/3 4/4 4/5 4/6 4/7 4/8"},
};
// clang-format on
STORY_CASES(Scene2040, kSphinx);
STORY_CASES(Scene2050, kMuralRoom);
STORY_CASES(Scene2060, kLabyrinth);
STORY_CASES(Scene2070, kLabyrinthExit);
STORY_CASES(Scene2080, kChamber);
STORY_CASES(Scene2090, kAltar);

// Plays the chapter's way from the sphinx to the altar in one run, so that each room gets its
// flags from the room before and not from a table. The wait for kLabyrinthCell 255 stands before
// the entry to 2070 because that value marks the labyrinth as left.
TEST(Scene2040, TheConsoleGivesAllThatLeadsToTheAltar) {
  StoryGame game(2040);
  game.untilIdle().console("get karnak");
  game.player.follow(R"(
      enter 2040
      use 38 for 312
      do 302
      enter 2050
      combine 60 67
      do 310
      mural
      expect kMuralState 2
      do 307
      enter 2062
      passages 1 4 1 4 5 5 6 4 1 1 4 5 6 5 3 6 4 6 4 4
      wait kLabyrinthCell 255
      enter 2070
      expect kSealState 2
      do 307
      enter 2080
      do 303
      answer 1 3
      use 90 for 313
      do 305
      enter 2090
      got 44 46)");
  // The steps above are laid down first and carried out during this call, so a step added after it
  // would come too late.
  game.boot();
}

// A start directly at 2070 brings its own flags. Handler 301 therefore leads to the mural room at
// 2051 here, while the table's case without them goes to 2063.
TEST(Scene2070, BootsWithTheSealToRemember) {
  StoryGame game(2070);
  game.player.follow("enter 2070\n expect kSealMemorySeen\n do 301\n enter 2051");
  game.boot();
}

// Walks a full circle, 2090, 2081, 2071, 2080 and 2090 again. The step from 2081 by 301 is the one
// that the guard refuses with 1/0 in the table, so it also shows that he is gone.
TEST(Scene2090, BootsWithTheWayBackOpen) {
  StoryGame game(2090);
  game.player.follow(
      "enter 2090\n do 304\n enter 2081\n do 301\n enter 2071\n do 307\n enter 2080\n do 305\n enter 2090");
  game.boot();
}

TEST(Scene2080, BootsWithoutItsGuard) {
  StoryGame game(2080);
  game.player.follow("enter 2080\n do 301\n enter 2071");
  game.boot();
}

// Starts at 2091, after the ceremony itself. The checks are queued behind watch(), so they look at
// the room when the scene has played but before the visit is over.
TEST(Scene2090, TheCeremonyUsesUpItsThings) {
  StoryGame game(2091);
  game.given({with(kSecondCeremonyObject), with(kFlower), with(kHair)});
  game.watch().call([&] {
    EXPECT_EQ(game.state().mainFlowState, 2090);
    EXPECT_FALSE(game.room().layers().layerVisible(0));
    for (const uint8 item : {kSecondCeremonyObject, kFlower, kHair}) EXPECT_FALSE(game.room().hasInventoryItem(item));
  });
  game.visit();
  EXPECT_EQ(game.said, "4/9");
}

}  // namespace
}  // namespace Kestravel
