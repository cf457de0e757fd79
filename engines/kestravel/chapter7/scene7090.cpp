// The second room behind the corridor's exit door, with an object that Zuz opens only after Vavizuzu's hint.
#include "chapter7/mansion.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene7090 final : PlayableScene {
  explicit Scene7090(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void drawCustomBackgroundComposite() override {
    if (_opening) drawBlocks(7);
  }

  void lookAround();
  void leave();
  void openObject();

  bool _opening = false;  // a part of the open object shows behind her already
};

// The object moves when it opens. In either place it covers a part of its neighbour and some bare wall.
enum : uint8 { kNeighbourSpot = 2, kObjectSpot = 8, kOpenOnNeighbour, kClosedOnNeighbour, kOpenOnWall, kClosedOnWall };
constexpr SceneActorPose kAtTheDoor = {477, 257, kRight}, kTurnedRound = {477, 257, kLeft};

constexpr SceneEntry kEntries[] = {
    {.when = clear(kGatedRoomSeen),
     .sound = kDoorShutsSound,
     .from = kAtTheDoor,
     .then = script<&Scene7090::lookAround>()},
    {.sound = kDoorShutsSound, .from = kAtTheDoor},
};

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 5, .level = ForegroundPiece::kOverAll, .maxY = 305},
    {.chunk = 6, .level = ForegroundPiece::kOverAll},
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene7090::leave>(301),
    saysEach(302, 310, 1),
    runs<&Scene7090::openObject>(311),
};
// clang-format on

PlayableSceneConfig scene7090Config() {
  return {
      .sceneId = 7090,
      .layout = {11, 5, 10},
      .viewport = 104,
      .startPose = kAtTheDoor,
      .entries = kEntries,
      .actions = kActions,
      .foreground = kForeground,
      .ambience = createLoopingAmbientAudioProfile(50),
  };
}

Scene7090::Scene7090(KestravelEngine &engine) : PlayableScene(engine, scene7090Config()) {}

// In this room's light Zuz loses a quarter of her green and blue.
void Scene7090::initializeCustomPreviewState() {
  SceneSurfaceState::ActorColours &colours = surfaces().actorColours();
  for (size_t i = 0; i < colours.size(); ++i)
    if (i % 3 != 0) colours[i] -= colours[i] / 4;
  relightActorColours();
}

void Scene7090::buildLook(SceneLook &look) {
  if (flag(kGatedObjectOpened)) {
    look.patch(7).patch(8).turnItem(kOpenOnNeighbour, kObjectSpot).turnItem(kOpenOnWall, kObjectSpot);
    look.turnItem(kClosedOnNeighbour, kNeighbourSpot).removeItem(kClosedOnWall);
    look.points(kObjectSpot, {508, 272}, {570, 150}).movement(kObjectSpot, kUse, kTurnsOnly);
  } else {
    look.turnItem(kClosedOnNeighbour, kObjectSpot).turnItem(kClosedOnWall, kObjectSpot);
    look.turnItem(kOpenOnNeighbour, kNeighbourSpot).removeItem(kOpenOnWall);
    look.points(kObjectSpot, {581, 287}, {648, 168});
  }
}

void Scene7090::lookAround() {
  presentAnimationFrame();
  sequence().actorPath(kTurnedRound).actorPose(kAtTheDoor).say(0).actorPose(kTurnedRound);
  setFlag(kGatedRoomSeen);
}

void Scene7090::leave() {
  sequence().actorReplacement(ActionOverlaySpec(9, 4, 75)).sound(kDoorOpensSound).leaveTo(kCorridorFromSideRoom);
}

void Scene7090::openObject() {
  if (flag(kGatedObjectOpened)) return say(10, 3);
  if (!flag(kVavizuzuHintHeard)) return say(10, 0);

  sequence().say(10, 1).actorPath({718, 283, kUpLeft});
  _opening = true;
  runActorReplacement(ActionOverlaySpec(10, 22, 75).soundAt(3, 27).stopSoundAt(18));
  stopSound();
  _opening = false;
  sequence()
      .commit(kGatedObjectOpened)
      .commitAndShow(kVavizuzuEvidence, kFullEvidence)
      .actorPath({641, 269, kUpLeft})
      .say(10, 2);
}

}  // namespace

std::unique_ptr<GameScene> createScene7090(KestravelEngine &engine) { return std::make_unique<Scene7090>(engine); }

}  // namespace Kestravel
