/*
 * Sends mouse clicks to a loaded room and checks where the actor ends up, what he says and which
 * items count as clicked or used. The room's look ties verbs on one hotspot to handlers, and the
 * action table turns those handlers into spoken lines. A click may only start a walk, so scene
 * time has to pass before pose and speech are read.
 */
#include <gmock/gmock.h>

#include "tests/scene/table_room.h"

using namespace Kestravel;

namespace {

constexpr uint8 kSpot = 4;
constexpr SceneActorPose kStart = {400, 400, kRight};
constexpr SceneAction kActions[] = {saysEach(301, 310, 1)};

PlayableSceneConfig clickableRoom() {
  PlayableSceneConfig config = TableRoom::plain();
  config.actions = kActions;
  config.walkArea = {.minX = 300, .maxX = 500};
  return config;
}

// Screen x is scene x less 104, the x of the plain room's view, so scene x 360 becomes screen x
// 256. A point left of 104 would wrap round in the unsigned cast.
GameplayLoopCursorState clickAt(Common::Point point, uint8 verb, uint8 heldItem = 0) {
  return {.screenX = uint16(point.x - 104),
          .screenY = uint16(point.y),
          .sceneX = uint16(point.x),
          .sceneY = uint16(point.y),
          .strip = verb,
          .relationMode = relationModeOf(verb),
          .relationItem = heldItem};
}

// Returns at once when he is not walking, so rows without a walk can use it too.
void letHimArrive(TableRoom &room) {
  while (room.actor().walking()) room.waitSceneMillis(60);
}

TEST(SceneClicks, TheActorGoesWhereTheRecordSaysAndThenActs) {
  constexpr SceneActorPose kOnSpot = {360, 400, kDown};
  const Common::Point spot = TableRoom::pointOn(kSpot), floor = {900, 400};
  // From 400, 400 the look point lies 10 to the right and 300 up, so turning to it gives kUp. The
  // walk point lies 40 to the left, so a bare walk ends in kLeft unless the target's own kDown is
  // applied. The floor click at x 900 ends at 500, the edge of the walk area.
  const struct {
    const char *name;
    GameplayLoopCursorState click;
    uint8 movement;
    SceneActorPose pose;
    Texts said;
    bool walksOnClicks = true;
    SceneActorPose start = kStart;
  } cases[] = {
      {"turns to the look point", clickAt(spot, kLook), kTurnsOnly, {400, 400, kUp}, {"Line 1/0"}},
      {"stays as he is on the spot", clickAt(spot, kLook), kTurnsOnly, kOnSpot, {"Line 1/0"}, true, kOnSpot},
      {"walks and turns", clickAt(spot, kLook), kWalksAndTurns, {360, 400, kDown}, {"Line 1/0"}},
      {"walks only", clickAt(spot, kLook), kWalksOnly, {360, 400, kLeft}, {"Line 1/0"}},
      {"stays in mid-stride", clickAt(spot, kLook), kWalksOn, {360, 400, kLeft}, {"Line 1/0"}},
      {"a relation always turns", clickAt(spot, kGive, 9), kWalksOnly, {360, 400, kDown}, {"Line 2/0"}},
      {"no handler", clickAt(spot, kOpen), kWalksAndTurns, kStart, {}},
      {"floor, within the walk area", clickAt(floor, kWalk), 0, {500, 400, kRight}, {}},
      {"floor with another verb", clickAt(floor, kLook), 0, kStart, {}},
      {"a room without walking", clickAt(spot, kLook), kWalksAndTurns, kStart, {"Line 1/0"}, false},
      {"its floor", clickAt(floor, kWalk), 0, kStart, {}, false},
  };
  FirstGame game;
  for (const auto &test : cases) {
    SCOPED_TRACE(test.name);
    PlayableSceneConfig config = clickableRoom();
    config.startPose = test.start;
    config.walksOnClicks = test.walksOnClicks;
    TableRoom room(game, config);
    room.look = [&](SceneLook &look) {
      // Handler 0 leaves kOpen without an action, and such a click must not move him either.
      look.target(kSpot, {360, 400}, {410, 100}, kDown).verb(kSpot, kLook, 301, test.movement).handler(kSpot, kOpen, 0);
      look.relationHandler(kGive, 9, kSpot, 302).relationMovement(kGive, 9, kSpot, test.movement);
    };
    ASSERT_TRUE(room.load());

    room.handleLeftClick(test.click);
    letHimArrive(room);
    EXPECT_EQ(room.actorPose(), test.pose);
    // Only kWalksOn may leave him on a walking cel; in the other rows he comes to rest on cel 0.
    EXPECT_EQ(room.actor().pose.cel != 0, test.movement == kWalksOn);
    EXPECT_EQ(room.said, test.said);
    EXPECT_EQ(room.clickedItem(), test.said.empty() ? 0 : kSpot);
    EXPECT_EQ(room.usedItem(), test.click.relationItem);
  }
}

TEST(SceneClicks, ANewClickOrAnInventoryActionDropsThePendingAction) {
  FirstGame game;
  TableRoom room(game, clickableRoom());
  room.look = [](SceneLook &look) { look.handler(kSpot, kLook, 301).handler(kSpot, kTake, 302); };
  ASSERT_TRUE(room.load());

  room.handleLeftClick(clickAt(TableRoom::pointOn(kSpot), kLook));
  room.waitSceneMillis(400);
  ASSERT_TRUE(room.beginInventoryAction());
  EXPECT_FALSE(room.actor().walking());
  EXPECT_EQ(room.actor().pose.cel, 0);
  room.handleInventoryItemClick({.item = 9, .handler = 303, .fromInventory = true});
  EXPECT_EQ(room.usedItem(), 9);

  room.handleLeftClick(clickAt(TableRoom::pointOn(kSpot), kLook));
  EXPECT_EQ(room.usedItem(), 0);
  room.waitSceneMillis(100);
  room.handleLeftClick(clickAt(TableRoom::pointOn(kSpot), kTake));
  letHimArrive(room);
  EXPECT_THAT(room.said, testing::ElementsAre("Line 3/0", "Line 2/0"));
}

TEST(SceneClicks, AreIgnoredWhileTheActorIsBusy) {
  const std::function<void(TableRoom &)> businesses[] = {
      [](TableRoom &room) { room.startRealtimeSecondarySpeechLine(1); },
      [](TableRoom &room) { room.overlay().beginActorReplacement(6, 4); },
      [](TableRoom &room) { room.actor().hidden = true; },
      [](TableRoom &room) {
        // The room starts this walk itself, so playerDirected() has to stay false although he is
        // on his way.
        room.startConcurrentActorPath({500, 400});
      },
  };
  FirstGame game;
  for (const auto &makeBusy : businesses) {
    SCOPED_TRACE(&makeBusy - businesses);
    TableRoom room(game, clickableRoom());
    ASSERT_TRUE(room.load());
    makeBusy(room);

    room.handleLeftClick(clickAt(TableRoom::pointOn(kSpot), kLook));
    EXPECT_FALSE(room.actor().playerDirected());
    EXPECT_FALSE(room.beginInventoryAction());
  }
}

}  // namespace
