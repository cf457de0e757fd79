// The windmill's machine room. With Dr. Mosca's part the machine starts, and runs from then on.
#include <algorithm>

#include "chapter3/forest.h"
#include "scene/clip_backdrop.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene3030 final : PlayableScene {
  explicit Scene3030(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  const RouteRule *routeRule(const RouteStretch &stretch) const override;

  void arrive();
  void leave();
  void startMachine();
  void fitPart();
};

enum : uint8 { kMachineLayer, kPartLayer, kDuzLayer };
enum : uint8 { kGapSpot = 2, kMachineSpot = 3, kPartSpot = 7 };
constexpr uint8 kGapPatch = 7, kPartFittedPatch = 8;
constexpr uint16 kMachineText = 4;

constexpr uint8 kDuzFrames[] = {10, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 0, 0, 0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 6, .frames = 12, .loopMillis = 150, .loopsWhen = {kMachineRuns}},
    {.stratum = SceneAnimationStratum::kActorLevel, .chunk = 9, .frames = 25, .visible = false},
    {.stratum = SceneAnimationStratum::kActorLevel, .chunk = 10, .frames = 12, .map = kDuzFrames, .visible = false},
};
constexpr uint8 kLiveLayers[] = {kMachineLayer};

constexpr ForegroundPiece kForeground[] = {{.chunk = 5}};

constexpr AmbientSound kAmbientSounds[] = {{.channel = 0, .firstSample = 14, .volume = 30, .when = {kMachineRuns}}};

constexpr SceneEntry kEntries[] = {
    {.state = kMachineRoom, .from = {272, 394, kRight}, .then = script<&Scene3030::arrive>()},
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene3030::leave>(301),
    saysEach(302, 304, 1),
    saysBy(305, kMachineText, {kMachineRuns}),
    saysEach(307, 311, 6),
    runs<&Scene3030::startMachine>(312),
};
// clang-format on

PlayableSceneConfig scene3030Config() {
  return {
      .sceneId = 3030,
      .layout = {11, 5, 10},
      .viewport = 96,
      .startPose = {272, 394, kRight},
      .steps = kZuzsSteps,
      .walkableRegions = regionsUpTo(20),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .foreground = kForeground,
      .ambientSounds = kAmbientSounds,
  };
}

Scene3030::Scene3030(KestravelEngine &engine) : PlayableScene(engine, scene3030Config()) {}

void Scene3030::buildLook(SceneLook &look) {
  layers().setLayerVisible(kMachineLayer, flag(kMachineRuns));
  if (flag(kMachineStarted))
    look.patch(kPartFittedPatch).removeItem(kGapSpot).turnItem(kPartSpot, kMachineSpot);
  else
    look.patch(kGapPatch).turnItem(kPartSpot, kGapSpot);
}

const RouteRule *Scene3030::routeRule(const RouteStretch &stretch) const {
  static constexpr RouteRule kFromBelow = {.facing = kUpRight};

  const uint8 cameFrom = stretch.before ? stretch.before : actorRegion();
  return stretch.stretch == RouteRule::kLast && stretch.from == 4 && cameFrom <= 3 ? &kFromBelow : nullptr;
}

void Scene3030::arrive() {
  const HiddenActor notThereYet(*this);
  const ClipBackdrop backdrop(*this);
  playSceneClip({.chunk = 12, .frames = 32, .layersUnder = kLiveLayers});
}

void Scene3030::leave() {
  const ClipBackdrop backdrop(*this);
  playSceneClip({.chunk = 11, .frames = 21, .layersUnder = kLiveLayers});
  leaveTo(kMaceRoomFromMachineRoom);
}

void Scene3030::startMachine() {
  if (flag(kMachineStarted)) return say(kMachineText, 1);
  if (!hasInventoryItem(DuzItem::kMachinePart)) return say(kMachineText);

  say(11);
  fitPart();
  removeInventoryItem(DuzItem::kMachinePart);
  giveItem(DuzItem::kSecondCard);
  say(11, 1);
}

// Duz holds still from the step at which the part begins to move until the machine has caught.
void Scene3030::fitPart() {
  constexpr int kPartMoves = 15, kMachineCatches = 19;
  const auto show = [this](int step) {
    const int held = std::clamp(step - kPartMoves, 0, kMachineCatches - kPartMoves);
    layers().showLayerAtFrame(kDuzLayer, std::min<int>(step - held, std::size(kDuzFrames) - 1));
    layers().showLayerAtFrame(kPartLayer, std::max(0, step - kPartMoves + 1));
  };

  AnimationFrameRange steps(1, 38, 75);
  steps.unskippable().resourcePatchAt(kPartMoves, kPartFittedPatch).soundAt(kPartMoves, 29);
  steps.commitAt(kMachineCatches, kMachineStarted).commitAt(kMachineCatches, kMachineRuns);
  steps.layerFrameAt(kMachineCatches, kMachineLayer, 1);

  layers().setLayerVisible(kMachineLayer, true);
  playAnimationFrames(show, steps);
  applySceneStateToHotspotsAndPatches();
  layers().setLayerVisible(kPartLayer, false);
  layers().setLayerVisible(kDuzLayer, false);
}

}  // namespace

std::unique_ptr<GameScene> createScene3030(KestravelEngine &engine) { return std::make_unique<Scene3030>(engine); }

}  // namespace Kestravel
