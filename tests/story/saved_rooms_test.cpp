// Saving and loading from the host's menu in every room of the registry, under the engine's own run().
#include "core/boot.h"
#include "tests/story/story_game.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_room.h"

namespace Kestravel {
namespace {

Common::Array<uint16> roomsWithActions() {
  Common::Array<uint16> rooms;
  for (const SceneDefinition &row : sceneDefinitions()) {
    const std::optional<PlayableSceneConfig> config = FirstSample::playableConfig(row.firstState);
    if (config && !config->actions.empty()) rooms.push_back(row.firstState);
  }
  return rooms;
}

// Some entries send the actor on at once, and some do so in a new game only.
std::optional<uint16> stateToStayIn(uint16 room) {
  const SceneDefinition &row = *findSceneDefinition(room);
  // Each try plays a new game up to the arrival in this state. It counts if the play succeeds and
  // the flow state still belongs to the room.
  const auto stays = [&](uint16 state) {
    StoryGame game(state);
    prepareGameplayStateForBootParam(game.state(), room, false);
    game.arrive();
    game.stop();
    return game.play() && isGameplayStateInScene(room, game.state().mainFlowState);
  };
  if (stays(row.initialState)) return room;
  for (uint16 state = row.firstState + 1; state <= row.lastState; ++state)
    if (stays(state)) return state;
  return std::nullopt;
}

HostScript &walk(StoryGame &game) {
  game.player.untilTurn().call([&] {
    // The click goes to the other half of the screen, to 480 for an actor left of 320 and to 160
    // otherwise, so that he has some way to go. Callers get the script at his next turn and can
    // add steps there.
    const bool onTheLeft = game.place().x - game.room().viewportXOffset() < 320;
    game.script().click(onTheLeft ? 480 : 160, SampleRoom::kWalkRow);
  });
  return game.player.untilTurn();
}

class SavedRoom : public testing::TestWithParam<uint16> {};

TEST_P(SavedRoom, ComesBackAsItWasAndGoesOn) {
  const std::optional<uint16> state = stateToStayIn(GetParam());
  if (!state) GTEST_SKIP() << "in a new game the player gets no turn here";

  StoryGame game(*state);
  game.arrive();
  walk(game);
  game.save();

  SceneActorPose afterNextWalk;
  walk(game).call([&] {
    afterNextWalk = game.room().actorPose();
    // These changes come after the save, so that loading has something to undo.
    game.room().addInventoryItem(kLastInventoryItem);
    game.state().flag(kTravelOpen) ^= 1;
  });
  game.loadAndCompare();
  // The same walk from the restored place must end in the same pose.
  walk(game).call([&] { EXPECT_EQ(game.room().actorPose(), afterNextWalk); });
  // The steps above are only queued; they run in here, while the locals they refer to still live.
  game.boot();
}

INSTANTIATE_TEST_SUITE_P(, SavedRoom, testing::ValuesIn(roomsWithActions()), testing::PrintToStringParamName());

}  // namespace
}  // namespace Kestravel
