// The room between the forest path and the machine room, where Duz finds the mace.
#include "chapter3/forest.h"
#include "interface/inventory_handlers.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene3020 final : PlayableScene {
  explicit Scene3020(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;

  void arriveFromMachineRoom();
};

constexpr uint8 kMaceSpot = 2;

constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 7, .frames = 30, .loopMillis = 150, .loopsWhen = {kMachineRuns}},
};

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 5, .level = ForegroundPiece::kOverAll, .minY = 293},
    {.chunk = 6, .level = ForegroundPiece::kOverAll, .maxY = 292, .when = {kMaceTaken}},
    {.chunk = 10, .level = ForegroundPiece::kOverAll, .maxY = 292, .when = clear(kMaceTaken)},
};

constexpr AmbientSound kAmbientSounds[] = {
    {.channel = 0, .firstSample = 11, .volume = 30, .when = {kMachineRuns}},
};

constexpr RouteRule kRouteRules[] = {
    {.stretch = RouteRule::kLast, .from = 3, .facing = kUpRight},
};

constexpr SceneEntry kEntries[] = {
    {.state = kMaceRoomFromForestPath, .from = {255, 265, kLeft}, .to = {207, 338}},
    {.state = kMaceRoomFromMachineRoom, .from = {317, 312, kLeft}, .then = script<&Scene3020::arriveFromMachineRoom>()},
};

constexpr Pickup kMacePickup = {
    .flag = kMaceTaken,
    .changesAt = 7,
    .gives = DuzItem::kMace,
    .chunk = 9,
    .frames = 14,
    .extra = Extra::kHoldFirst,
    .done = cue(1),
};

// clang-format off
constexpr SceneAction kActions[] = {
    says(InventoryHandler::kMaceRemark, staticCue(133)),
    leavesTo(301, kForestPathFromWindmill),
    says(302, 0),
    picksUp(303, kMacePickup),
    leavesTo(304, kMachineRoom),
    saysEach(305, 314, 1),
};
// clang-format on

PlayableSceneConfig scene3020Config() {
  return {
      .sceneId = 3020,
      .layout = {11, 5, 10},
      .viewport = 100,
      .startPose = {207, 338, kLeft},
      .steps = kZuzsSteps,
      .walkableRegions = regionsBut(2, 3),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .foreground = kForeground,
      .routeRules = kRouteRules,
      .ambientSounds = kAmbientSounds,
  };
}

Scene3020::Scene3020(KestravelEngine &engine) : PlayableScene(engine, scene3020Config()) {}

void Scene3020::buildLook(SceneLook &look) {
  if (flag(kMaceTaken)) look.patch(8).removeItem(kMaceSpot);
}

void Scene3020::arriveFromMachineRoom() {
  playStripClip(12, 67, 75);  // its frames show the actor coming in
}

}  // namespace

std::unique_ptr<GameScene> createScene3020(KestravelEngine &engine) { return std::make_unique<Scene3020>(engine); }

}  // namespace Kestravel
