// Visits each row of the scene registry on the sample data.
#include <gtest/gtest.h>

#include "core/boot.h"
#include "scene/playable_scene.h"
#include "tests/support/first_game.h"
#include "tests/support/sample_room.h"

namespace Kestravel {
namespace {

TEST(SceneRegistry, RowsAscendAndOwnTheirStates) {
  uint16 previous = 0;
  for (const SceneDefinition &row : sceneDefinitions()) {
    SCOPED_TRACE(row.firstState);
    EXPECT_GT(row.firstState, previous);
    EXPECT_EQ(gameplaySceneNumberForState(row.lastState), row.firstState);
    EXPECT_TRUE(isGameplayStateInScene(row.firstState, gameplayStateForBootParam(row.firstState)));
    EXPECT_FALSE(isGameplayStateInScene(row.firstState, row.lastState + 1));
    previous = row.lastState;
  }
  EXPECT_FALSE(isGameplayStateInScene(255, 255));
}

TEST(SceneRegistry, ArchivesAreNamedByChapterAndScene) {
  EXPECT_EQ(sceneArchiveName(3070), "RESOURCE.C07");
  EXPECT_EQ(sceneArchiveName(9101), "RESOURCE.I10");
}

// Clicks the floor on the side of the screen that is farther from the actor.
void walkByOneClick(FirstGame &game, PlayableScene &room) {
  const SceneActorPose from = room.actorPose();
  const int x = from.x - room.viewportXOffset() < 320 ? 480 : 160;
  game.script().click(x, SampleRoom::kWalkRow).wait(1000).call([&room, from] {
    const WalkArea &area = room.config().walkArea;
    const bool canWalk = room.config().walksOnClicks && (area.minX != area.maxX || area.minY != area.maxY);
    const SceneActorPose to = room.actorPose();
    EXPECT_TRUE(!canWalk || to.x != from.x || to.y != from.y) << "the actor stays at " << to.x << ", " << to.y;
  });
}

class EveryScene : public testing::TestWithParam<SceneDefinition> {};

// A scene that never hands the player the cursor must end by itself, and name the next one.
TEST_P(EveryScene, EntersIsWalkedAndLeavesOnQuit) {
  const SceneDefinition &row = GetParam();
  FirstGame game;
  game.beginAs(row.firstState / 1000 == 7 ? kOwnerZuz : kOwnerDuz);
  prepareGameplayStateForBootParam(game.state(), row.firstState, false);
  const std::unique_ptr<GameScene> scene = row.create(game.prepare());

  game.script().skipping(true);
  game.untilIdle().skipping(false);
  if (auto *room = dynamic_cast<PlayableScene *>(scene.get())) {
    game.script().call([&game, room] { walkByOneClick(game, *room); });
  }
  game.script().quit();

  ASSERT_TRUE(game.play(*scene));
  EXPECT_NE(Engine::shouldQuit(), !isGameplayStateInScene(row.firstState, game.state().mainFlowState));
}

INSTANTIATE_TEST_SUITE_P(, EveryScene, testing::ValuesIn(sceneDefinitions().begin(), sceneDefinitions().end()),
                         [](const auto &info) { return std::to_string(info.param.firstState); });

}  // namespace
}  // namespace Kestravel
