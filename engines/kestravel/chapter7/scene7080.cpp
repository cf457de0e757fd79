// The small room behind the corridor's exit door, with one thing to take.
#include "chapter7/mansion.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene7080 final : PlayableScene {
  explicit Scene7080(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;

  void leave();
};

enum : uint8 { kFindSurroundings = 4, kFindSpot = 6 };
constexpr SceneActorPose kAtTheDoor = {475, 258, kRight};

constexpr SceneEntry kEntries[] = {{.sound = kDoorShutsSound, .from = kAtTheDoor, .firstVisit = kSideRoomSeen}};

constexpr ForegroundPiece kForeground[] = {{.chunk = 5, .level = ForegroundPiece::kOverAll}};

constexpr uint8 kTakingFrames[] = {0, 6, 7, 8, 9, 10, 1, 2, 3, 3, 4, 5, 0};
constexpr Pickup kFindPickup = {
    .flag = kSideRoomFindPresent,
    .value = 0,
    .changesAt = 3,
    .gives = ZuzItem::kSideRoomFind,
    .chunk = 7,
    .frames = 11,
    .map = kTakingFrames,
    .before = kZuzGotIt,
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene7080::leave>(301),
    saysEach(302, 306, 1),
    picksUp(307, kFindPickup),
    saysEach(308, 311, 6),
};
// clang-format on

PlayableSceneConfig scene7080Config() {
  return {
      .sceneId = 7080,
      .layout = {9, 5, 8},
      .viewport = 104,
      .startPose = kAtTheDoor,
      .walkableRegions = regions(1),
      .entries = kEntries,
      .actions = kActions,
      .foreground = kForeground,
      .ambience = createLoopingAmbientAudioProfile(50),
  };
}

Scene7080::Scene7080(KestravelEngine &engine) : PlayableScene(engine, scene7080Config()) {}

void Scene7080::buildLook(SceneLook &look) {
  if (!flag(kSideRoomFindPresent)) look.patch(8).turnItem(kFindSpot, kFindSurroundings);
}

void Scene7080::leave() {
  sequence().actorReplacement(ActionOverlaySpec(6, 4, 75)).sound(kDoorOpensSound).leaveTo(kCorridorFromSideRoom);
}

}  // namespace

std::unique_ptr<GameScene> createScene7080(KestravelEngine &engine) { return std::make_unique<Scene7080>(engine); }

}  // namespace Kestravel
