// The hall with the punch bowl.
#include <set>

#include "interface/inventory_handlers.h"
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

using namespace ZuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "LostFindIsBackInTheBowl", .state = 7031, .given = {{kBowlFindStage, 0}}, .then = {{kBowlFindStage, 2}}},
    {.name = "NotWhileSheHasTheFind", .state = 7030, .given = {{kBowlFindStage, 0}, with(kBowlFind)}},
    {.name = "NotWhileSheHasThePunch", .state = 7030, .given = {{kBowlFindStage, 0}, with(kPunch)}},
    {.name = "NotOnceSheHasTheKey", .state = 7030, .given = {{kBowlFindStage, 0}, with(kKey)}},
    {.name = "TheFloorBeforeTheTableOpens", .state = 7030, .handler = 306, .then = {{kBowlHallFloor, 2}},
     .said = "4/0"},
    {.name = "FloorIsOpenAlready", .state = 7030, .given = {{kBowlHallFloor, 2}}, .handler = 306, .said = "4/1"},
    {.name = "SomethingLiesInTheBowl", .state = 7030, .handler = 309, .then = {{kBowlFindStage, 2}}, .said = "7/0"},
    {.name = "FindIsNoticedAndTaken", .state = 7030, .handler = 315, .then = {{kBowlFindStage, 0}, with(kBowlFind)},
     .said = "7/0"},
    {.name = "NoticedFindIsTakenInSilence", .state = 7030, .given = {{kBowlFindStage, 2}}, .handler = 315,
     .then = {{kBowlFindStage, 0}, with(kBowlFind)}, .spots = {{5, 0}, {6, 6}}, .said = ""},
    {.name = "TheThingFromTheBowlDrawsPunch", .state = 7030, .given = {with(kBowlFind)}, .handler = 313,
     .then = {without(kBowlFind), with(kPunch)}, .said = "10/0"},
    {.name = "NoBoneBeforeTheDancerRestsForAWhile", .state = 7030, .given = {duringMusic(14)}, .handler = 314,
     .said = "5/3"},
    {.name = "WhileTheDancerRestsTheBoneIsHers", .state = 7030, .given = {duringMusic(15), {kHallBoneTaken}}, .handler = 314,
     .then = {with(kBone)}, .said = "5/0 5/1"},
    {.name = "OneBoneIsEnough", .state = 7030, .given = {duringMusic(15), with(kBone)}, .handler = 314, .said = "5/2"},
    {.name = "InventoryActionsWorkHere", .state = 7030, .given = {with(kCorridorFind), with(kHallFind)},
     .handler = InventoryHandler::kJoinForGarden,
     .then = {without(kCorridorFind), without(kHallFind), with(kJoinedFinds)}},
};
// clang-format on
STORY_CASES(Scene7030, kCases);

TEST(Scene7030, TheDancerSitsOutTheMainTuneWhileTheGuestsChat) {
  StoryGame game(7030);
  game.data().set("RESOURCE.M07", soundBank(20, Bytes(100'000)));  // tunes of some seconds
  // The dancer's frames are sorted by whether music cue 15 is on at the moment of the poll. All
  // three sets are filled inside the predicate below, so they must outlive visit(), which runs the
  // script.
  std::set<int> duringMainTune, otherwise, guests;
  game.untilIdle().until([&] {
    (game.state().musicCue == 15 ? duringMainTune : otherwise).insert(game.frame(4));
    // Guest and frame are packed into one number, so guest 2 on frame 9 is stored as 209.
    for (int guest = 0; guest < 4; ++guest) guests.insert(100 * guest + game.frame(guest));
    // Sampling stops after 16 different guest values, at least 12 different dancer frames outside
    // the main tune, and her frame 24. Polling may therefore miss some of her frames without
    // failing the test.
    return otherwise.size() >= 12 && guests.size() == 16 && otherwise.contains(24);
  });
  game.visit();
  // An empty set would fail here too, so the main tune must really have been heard while the
  // script ran.
  EXPECT_EQ(duringMainTune, std::set{0});
  EXPECT_EQ(*otherwise.begin(), 1);
  EXPECT_EQ(*otherwise.rbegin(), 24);
  // Guest n keeps to the four frames from 4n to 4n + 3. For 209, 9 / 4 gives 2, which is the guest
  // in 209 / 100.
  for (int seen : guests) EXPECT_EQ(seen % 100 / 4, seen / 100);
}

TEST(Scene7030, ALoadedGameGoesOnWithItsTune) {
  constexpr uint8 kMainTune = 15;
  StoryGame game(7030);
  game.data().set("RESOURCE.M07", soundBank(20, Bytes(100'000)));
  game.arrive().call([&] { game.room().ambience().playMusic(kMainTune); });
  // The music is stopped after saving, so that the tune can come back only through the load.
  game.save().call([&] { game.room().ambience().stopMusic(); });
  game.loadAndCompare().wait(500);
  // Handler 314 shows which tune the game believes in: the cases above get "5/0 5/1" with cue 15,
  // but "5/3" with cue 14.
  game.act(314);
  game.watch().call([&] { EXPECT_EQ(game.said, "5/0 5/1"); });
  game.boot();
}

TEST(Scene7030, FloorAndBowlChangeAtOnce) {
  StoryGame game(7030);
  game.putSpotInRegion(1, 7);
  // The step runs later, after this lambda has returned, so both expected values are captured by
  // copy and only the game by reference.
  const auto expect = [&](bool floor, int bowlItem) {
    game.untilIdle().call([=, &game] {
      EXPECT_EQ(game.isFloor(1), floor);
      EXPECT_EQ(game.itemOn(5), bowlItem);
    });
  };
  // Floor and bowl change one after the other within a single visit. Handler 306 must open the
  // floor and leave the bowl's item 5 alone, then 315 must clear that item and leave the floor
  // open.
  expect(false, 5);
  game.act(306).wait(200);
  expect(true, 5);
  game.act(315).wait(200);
  expect(true, 0);
  game.visit();
}

}  // namespace
}  // namespace Kestravel
