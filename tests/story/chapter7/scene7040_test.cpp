// Joseph's hall.
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

using namespace ZuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "JosephGreetsZuz", .state = 7040, .then = {{kJosephGreetingDone}}, .said = "98/6 99/6 98/7 99/7"},
    {.name = "NoSecondGreeting", .state = 7040, .given = {{kJosephGreetingDone}}, .said = ""},
    {.name = "NobodyAnswersTheFirstTry", .state = 7041, .handler = 303, .then = {{kHallDoorTries, 1}}, .said = "2/0"},
    {.name = "NobodyAnswersTheSecondTryEither", .state = 7041, .given = {{kHallDoorTries, 1}}, .handler = 303,
     .then = {{kHallDoorTries, 2}}, .said = "2/1"},
    {.name = "ThirdTryBringsTheVisitors", .state = 7041, .given = {{kHallDoorTries, 2}}, .handler = 303,
     .then = {{kHallDoorTries, 3}, {kDogInGarden}}, .pose = {{269, 292, kLeft}},
     .said = "3/0 3/1 3/2 3/3 3/4 3/5 3/6 3/7 3/8 3/9 3/10"},
    {.name = "TheVisitorsAreGoneAndADogIsInTheGarden", .state = 7041, .given = {{kHallDoorTries, 3}, {kDogInGarden}},
     .handler = 303, .said = "2/2"},
    {.name = "TheDoorCannotBeTriedWhileJosephIsAway", .state = 7041, .given = {{kHallDoorTries, 3}, {kJosephAway}},
     .handler = 303, .said = "3/11"},
    {.name = "JosephOnlyMindsHisList", .state = 7041, .handler = 313, .picks = {3},
     .said = "98/0 99/0 [3 5] 98/3 99/3 98/5 99/5"},
    {.name = "TalkAfterOneTry", .state = 7041, .given = {{kHallDoorTries, 1}}, .handler = 313,
     .said = "98/0 99/0 [1 3 5] 98/5 99/5"},
    {.name = "OnlyTheDogWouldMakeJosephLeave", .state = 7041, .given = {{kHallDoorTries, 3}}, .handler = 313,
     .picks = {2, 1, 4},
     .said = "98/0 99/0 [1 2 3 4 5] 98/2 99/2 [1 3 4 5] 98/1 99/1 [3 4 5] 98/4 99/4 [3 5] 98/5 99/5"},
    {.name = "TalkWithBothFindsJoined", .state = 7041,
     .given = {{kHallDoorTries, 3}, {kHallFindStage, 2}, with(kJoinedFinds)}, .handler = 313,
     .said = "98/0 99/0 [1 3 5] 98/5 99/5"},
    {.name = "NobodyToTalkTo", .state = 7041, .given = {{kJosephAway}}, .handler = 313, .said = "11/2"},
    {.name = "NothingToLookAtBeforeTheVisitorsCome", .state = 7041, .given = {{kHallDoorTries, 2}}, .handler = 312,
     .said = "s45"},
    {.name = "TheVisitorsLeftThisThing", .state = 7041, .given = {{kHallDoorTries, 3}}, .handler = 312, .said = "10/0"},
    {.name = "NothingIsLeftWhereTheThingWas", .state = 7041, .given = {{kHallDoorTries, 3}, {kHallFindStage, 2}},
     .handler = 312, .said = "10/1"},
    {.name = "NothingToTakeUnlessVisitorsLeaveIt", .state = 7041, .given = {{kHallDoorTries, 2}}, .handler = 310,
     .said = "9/0"},
    {.name = "NotWhileJosephWatches", .state = 7041, .given = {{kHallDoorTries, 3}}, .handler = 310, .said = "8/0"},
    {.name = "TheThingIsTakenAndJosephReturns", .state = 7042, .given = {{kHallDoorTries, 3}, {kJosephAway}},
     .handler = 310, .then = {with(kHallFind), {kHallFindStage, 2}, {kCloakroomPassageUsed}, {kJosephAway, 0}},
     .leadsTo = 7050, .said = "8/1 8/2"},
    {.name = "FindIsTakenOnce", .state = 7041, .given = {{kHallDoorTries, 3}, {kHallFindStage, 2}}, .handler = 310,
     .said = "9/0"},
    {.name = "JosephStaysAwayUntilThen", .state = 7041, .given = {{kHallDoorTries, 3}, {kJosephAway}},
     .handler = 307, .then = {{kCloakroomPassageUsed}}, .leadsTo = 7050},
    {.name = "BowlFindIsHadHereToo", .state = 7041, .handler = 315, .then = {with(kBowlFind)}},
};
// clang-format on
STORY_CASES(Scene7040, kCases);

TEST(Scene7040, HasASecondLookWhileHeIsAway) {
  for (bool away : {false, true}) {
    SCOPED_TRACE(away);
    StoryGame game(7041);
    game.putSpotInRegion(1, 7);
    // A palette of 256 colours with 3 bytes apiece, all 33, makes this chunk easy to recognise:
    // red 33 in colour 0 means that it is in use.
    game.data().setChunk("RESOURCE.G04", 19, Bytes(768, 33));
    // The flag is set before visit() runs the script, so the scene already finds it when it is
    // entered.
    game.state().flag(kJosephAway) = away;
    game.untilIdle().wait(20).call([&] {
      // The comparison with away checks both directions at once: the marked palette must be in use
      // while he is away and must not be in use while he is here.
      EXPECT_EQ(ScreenProbe::red(0) == 33, away);
      EXPECT_EQ(game.isFloor(1), !away);
      // Item 8 moves from spot 8 to spots 9 and 10 when he leaves. Spot 8 then has no item, and
      // spot 9 gives up the item 2 that it has while he is here.
      EXPECT_EQ((std::array{game.itemOn(8), game.itemOn(9), game.itemOn(10)}),
                (away ? std::array{0, 8, 8} : std::array{8, 2, 0}));
      EXPECT_EQ(game.room().hotspots().actionTarget(8).walk == Common::Point(242, 326), away);
      // Layers 0 and 1 must show just while he is away, and layer 3 just while he is here. For
      // layer 3 the right side is false, so the expected visibility is the opposite of away.
      for (int layer : {0, 1, 3}) EXPECT_EQ(game.room().layers().layerVisible(layer), away == (layer != 3));
    });
    // Layer 1 is checked after layer 0 has left its frame 0, and must then stand on frame 27.
    if (away) game.script().until([&] { return game.frame(0) != 0; }).call([&] { EXPECT_EQ(game.frame(1), 27); });
    game.visit();
  }
}

TEST(Scene7040, ZuzHidesBehindJosephAndTheVisitorsLeaveNoTrace) {
  constexpr Common::Point kPlace = {500, 10};
  // The strip for chunk 11 starts its colours at 100, so that a pixel of it can be told by its
  // value from lower colours in the picture.
  constexpr uint8 kJosephsColours = 100, kJosephsFrames = 31;
  StoryGame game(7041);
  game.data().setChunk("RESOURCE.G04", 11, ScreenProbe::countingStrip(kJosephsFrames, kPlace, kJosephsColours));
  game.data().setChunk("RESOURCE.G04", 13, ScreenProbe::countingStrip(28, kPlace));
  // Two tries are already counted, so the next use of handler 303 is the third one, which brings
  // the visitors.
  game.state().flag(kHallDoorTries) = 2;

  // Early in the sequence the actor must be replaced by a strip. The probe at x 300, which is 200
  // less than the place given to the strip, has to find a colour of 100 or more, as chunk 11
  // supplies.
  game.act(303).wait(200).call([&] {
    EXPECT_TRUE(game.room().actorReplaced());
    EXPECT_GE(ScreenProbe::pixel(kPlace.x - 200, kPlace.y), kJosephsColours);
  });
  // The find's stage turns to 1 while the sequence is still running, which gives the script a
  // moment at which Zuz must be hidden.
  game.script().until([&] { return game.state().flag(kHallFindStage) == 1; }).call([&] {
    EXPECT_TRUE(game.room().actor().hidden);
  });
  // Once the room is idle, the actor must be visible again in the same pose that the case for the
  // third try expects, and layers 2, 4 and 5 must have gone.
  game.untilIdle().call([&] {
    EXPECT_EQ(game.room().actorPose(), (SceneActorPose{269, 292, kLeft}));
    EXPECT_FALSE(game.room().actor().hidden);
    for (int layer : {2, 4, 5}) EXPECT_FALSE(game.room().layers().layerVisible(layer));
  });
  // Layer 3 is the one that the test above expects while he is here. Waiting for its frame 6 shows
  // that the layer is moving again, not just visible.
  game.script().until([&] { return game.frame(3) == 6; });  // Joseph idles again
  game.visit();
}

}  // namespace
}  // namespace Kestravel
