/*
 * Single scenes are played in an engine set up on sample data, while steps queued in the script
 * beforehand act as the player. Both forms of play() prepare the engine themselves if that has not
 * been done. A failed expectation is recorded and the test goes on.
 */
#include "tests/support/first_game.h"

#include <gtest/gtest.h>

#include "core/action_tables.h"

using namespace Kestravel;

FirstGame::FirstGame(const ADGameDescription &edition, SampleGame::Look look)
    : _data(SampleGame::first(look)), _system(_data), _runner(_system, _metaEngine, edition) {}

FirstGame::~FirstGame() {
  for (const Common::String &text : _system.warnings) ADD_FAILURE() << "Unexpected warning: " << text;
}

KestravelEngine &FirstGame::prepare() {
  // The flag is set before the attempt, so the engine is prepared at most once, even if that
  // fails.
  if (!std::exchange(_prepared, true)) {
    EXPECT_TRUE(engine().prepare());
  }
  return engine();
}

void FirstGame::beginAs(uint8 owner) {
  state().activeCharacter = owner;
  state().initializeItemResourcePages(owner);
  if (owner == kOwnerZuz) {
    state().initializeZuzInventoryItems();
  } else {
    state().initializeDuzInventoryItems(false);
  }
  EXPECT_TRUE(loadInventoryActionTables(state(), owner));
}

bool FirstGame::play(uint16 stateWord) {
  const SceneDefinition *definition = findSceneDefinition(stateWord);
  if (!definition) return false;
  state().mainFlowState = stateWord;
  return play(*definition->create(prepare()));
}

bool FirstGame::play(GameScene &scene) {
  const bool played = prepare().playScene(scene);
  // This is done whatever playScene() answered, so the answer is kept until afterwards.
  engine().adoptPendingState();
  return played;
}

HostScript &FirstGame::untilIdle() {
  // The condition is checked while the script runs, not when the step is added.
  return script().until([this] { return engine().cursor().isInteractiveMode(); });
}

HostScript &FirstGame::stop() {
  return script().call([this] { engine().requestSceneRestart(); });
}
