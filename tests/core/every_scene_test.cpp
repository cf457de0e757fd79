// Visits each row of the scene registry on the sample data.
#include <gtest/gtest.h>

#include <set>

#include "core/boot.h"
#include "scene/playable_scene.h"
#include "tests/support/first_game.h"
#include "tests/support/sample_room.h"

namespace Kestravel {
namespace {

// A row covers the states from its first to its last. Each row must begin above the last state of
// the one before, so no state can belong to two scenes.
TEST(SceneRegistry, RowsAscendAndOwnTheirStates) {
  uint16 previous = 0;
  for (const SceneDefinition &row : sceneDefinitions()) {
    SCOPED_TRACE(row.firstState);
    EXPECT_GT(row.firstState, previous);
    EXPECT_EQ(gameplaySceneNumberForState(row.lastState), row.firstState);
    EXPECT_TRUE(isGameplayStateInScene(row.firstState, gameplayStateForBootParam(row.firstState)));
    // One past the end must not count, even where the next row begins right there.
    EXPECT_FALSE(isGameplayStateInScene(row.firstState, row.lastState + 1));
    previous = row.lastState;
  }
  // 255 is a scene of the opening and has no gameplay row, so it does not belong even to itself.
  EXPECT_FALSE(isGameplayStateInScene(255, 255));
}

TEST(SceneRegistry, ArchivesAreNamedByChapterAndScene) {
  // The thousands pick the letter, 3 giving C and 9 giving I, and the next two digits the number.
  // The last digit is dropped, so 9101 ends in I10.
  EXPECT_EQ(sceneArchiveName(3070), "RESOURCE.C07");
  EXPECT_EQ(sceneArchiveName(9101), "RESOURCE.I10");
}

// Clicks the floor on the side of the screen that is farther from the actor.
void walkByOneClick(FirstGame &game, PlayableScene &room) {
  // The pose is in room coordinates and the click in screen coordinates. An actor at x 700 in a
  // view scrolled by 400 stands at 300 on the screen, so the click goes to 480.
  const SceneActorPose from = room.actorPose();
  const int x = from.x - room.viewportXOffset() < 320 ? 480 : 160;
  // The check runs later from the script, when this function has returned. The old pose is
  // therefore copied, and the room, held by reference, must live until the script is done.
  game.script().click(x, SampleRoom::kWalkRow).wait(1000).call([&room, from] {
    const WalkArea &area = room.config().walkArea;
    // Rooms that ignore clicks are excused, and so are those whose walk area is a single point.
    // Elsewhere a change in either coordinate is enough.
    const bool canWalk = room.config().walksOnClicks && (area.minX != area.maxX || area.minY != area.maxY);
    const SceneActorPose to = room.actorPose();
    EXPECT_TRUE(!canWalk || to.x != from.x || to.y != from.y) << "the actor stays at " << to.x << ", " << to.y;
  });
}

// A menu of the entry is cancelled.
void skipEntryAndWalk(FirstGame &game, PlayableScene *room) {
  // Skips until the room is idle, then looks at what holds it up. A menu is answered with Escape
  // and the whole step is queued again, so several menus in a row are handled too. A scene that is
  // not a room has nothing to walk in.
  game.script().skipping(true);
  game.untilIdle().skipping(false).call([&game, room] {
    if (!room) return;
    if (!room->dialogueMenuOnScreen()) return walkByOneClick(game, *room);
    game.script().key(Common::kKeyEscape);
    skipEntryAndWalk(game, room);
  });
}

class EveryScene : public testing::TestWithParam<SceneDefinition> {};

// A scene that never hands the player the cursor must end by itself, and name the next one.
TEST_P(EveryScene, EntersIsWalkedAndLeavesOnQuit) {
  const SceneDefinition &row = GetParam();
  FirstGame game;
  // The scenes numbered 7000 to 7999 are played as Zuz, the others as Duz.
  game.beginAs(row.firstState / 1000 == 7 ? kOwnerZuz : kOwnerDuz);
  // The flags and items are put in place before the scene is created, so it finds them from the
  // start.
  prepareGameplayStateForBootParam(game.state(), row.firstState, false);
  const std::unique_ptr<GameScene> scene = row.create(game.prepare());

  skipEntryAndWalk(game, dynamic_cast<PlayableScene *>(scene.get()));
  game.script().quit();

  ASSERT_TRUE(game.play(*scene));
  // Exactly one of two endings is accepted: the script's quit came while the state still belonged
  // to the scene, or the scene ended without it and left a state outside its own range.
  EXPECT_NE(Engine::shouldQuit(), !isGameplayStateInScene(row.firstState, game.state().mainFlowState));
}

// The resources warn of what does not fit.
void checkSprite(PlayableScene &room, uint8 chunk, uint16 frames, std::span<const uint8> map) {
  // No frames means that there is no sprite to load.
  if (frames == 0) return;
  // The maximum of an empty range is undefined, so an empty map passes 0. A map of 0, 4, 2 passes
  // 4.
  room.resources().sprite(chunk, frames, map.empty() ? 0 : std::ranges::max(map));
}

void checkActions(PlayableScene &room) {
  std::set<uint16> handlers;
  for (const SceneAction &action : room.config().actions) {
    EXPECT_LE(action.first, action.last);
    // Goes through every number of the range, so overlaps are found as well as equal rows: 10 to
    // 12 and 12 to 14 clash at 12.
    for (uint16 handler = action.first; handler <= action.last; ++handler)
      EXPECT_TRUE(handlers.insert(handler).second) << "handler " << handler << " stands twice";
    if (const Pickup *pickup = action.pickup) checkSprite(room, pickup->chunk, pickup->frames, pickup->map);
  }
}

void checkEntries(const PlayableSceneConfig &config, const SceneDefinition &row) {
  const auto expectInside = [](int x, int y) {
    // The far edges are allowed, so a pose may lie exactly at the width or height.
    EXPECT_TRUE(x >= 0 && x <= kSceneWidth && y >= 0 && y <= kSceneHeight) << x << ", " << y << " is off the picture";
  };
  expectInside(config.startPose.x, config.startPose.y);
  std::set<uint16> taken;  // by a row without a condition
  for (const SceneEntry &entry : config.entries) {
    SCOPED_TRACE(testing::Message() << "entry for state " << entry.state);
    expectInside(entry.from.x, entry.from.y);
    expectInside(entry.to.x, entry.to.y);
    EXPECT_TRUE(entry.state == kAnyState || isGameplayStateInScene(entry.state, row.firstState));
    // Rows are tried in order, so one without a condition hides all later rows for its state, and
    // one for any state hides everything after it. The check comes before the insert, or a row
    // would clash with itself.
    EXPECT_FALSE(taken.contains(kAnyState) || taken.contains(entry.state)) << "an earlier row always fits";
    if (entry.when.flag == kNoFlag) taken.insert(entry.state);
  }
}

void checkFigures(PlayableScene &room) {
  for (const Speaker &speaker : room.config().speakers)
    if (speaker.layer != Speaker().layer) room.layers().expectLayer(speaker.layer);

  for (const IdleFigure &figure : room.config().idles) {
    // A missing layer must not be fetched below, so the figure is passed over.
    if (!room.layers().expectLayer(figure.layer)) continue;
    const ResourceSpriteLayer &layer = room.layers().layer(figure.layer);
    const bool shows = layer.visible && room.holds(figure.when);  // else the layer may get other sprites first
    for (const IdleState &state : figure.states) {
      SCOPED_TRACE(testing::Message() << "layer " << +figure.layer << ", idle state " << &state - &figure.states[0]);
      // `next` is an index into the same figure's states, for the plain step and for the chances
      // alike.
      EXPECT_LT(state.next, figure.states.size());
      for (const IdleChance &chance : state.chances) EXPECT_LT(chance.next, figure.states.size());
      // A state may run backwards, with `first` above `last`, so the larger of the two is tested.
      // Frames count from 0: a layer with 8 frames allows up to 7.
      EXPECT_TRUE(!shows || std::max(state.first, state.last) < layer.availableFrames()) << "beyond the layer's frames";
    }
  }
}

TEST_P(EveryScene, TablesFitTogether) {
  FirstGame game;
  // The state is set before the scene is created and loaded, since conditions such as those of the
  // idle figures are judged by it.
  game.state().mainFlowState = GetParam().initialState;
  const std::unique_ptr<GameScene> scene = GetParam().create(game.prepare());
  auto *room = dynamic_cast<PlayableScene *>(scene.get());
  if (!room) return;  // only rooms have tables
  // The checks below ask for layers and resources, so the room has to be loaded first.
  ASSERT_TRUE(room->load());

  const PlayableSceneConfig &config = room->config();
  for (const SceneLayerSpec &layer : config.layers) checkSprite(*room, layer.chunk, layer.frames, layer.map);
  for (const ForegroundPiece &piece : config.foreground) room->resources().blocks(piece.chunk);
  checkActions(*room);
  checkEntries(config, GetParam());
  checkFigures(*room);
}

// Each test is named after the first state of its row. Test names must be unique, which holds as
// long as the rows ascend.
INSTANTIATE_TEST_SUITE_P(, EveryScene, testing::ValuesIn(sceneDefinitions().begin(), sceneDefinitions().end()),
                         [](const auto &info) { return std::to_string(info.param.firstState); });

}  // namespace
}  // namespace Kestravel
