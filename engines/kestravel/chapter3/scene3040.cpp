// The top of the windmill, where Duz cannot walk. The right tool uncovers a hidden object.
#include "chapter3/forest.h"
#include "interface/inventory_handlers.h"
#include "scene/blinking_idle.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene3040 final : PlayableScene {
  explicit Scene3040(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;

  void revealObject();
  void climbDown();
};

constexpr uint8 kDuzLayer = 0, kDuz = 0, kHiddenObjectSpot = 3;

constexpr uint8 kDuzFrames[] = {0, 1, 2, 1, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 0, 14, 15, 16, 17, 18, 19};
constexpr SceneLayerSpec kLayers[] = {
    {.stratum = SceneAnimationStratum::kActorLevel, .chunk = 5, .frames = 20, .map = kDuzFrames},
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 6, .frames = 8, .loopMillis = 125},
};

constexpr IdleFigure kIdles[] = {{.layer = kDuzLayer, .millis = 150, .states = kBlinkingIdle}};

constexpr Speaker kSpeakers[] = {{.anchor = {528, 123}, .colour = {}, .layer = kDuzLayer, .millis = 150}};

constexpr SceneEntry kEntries[] = {
    {.state = kWindmillTop, .from = {528, 313, kRight}, .to = {528, 313}, .firstVisit = kHiddenObjectRoomSeen},
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene3040::revealObject>(InventoryHandler::kRevealHiddenObject),
    says(301, 1),
    runs<&Scene3040::climbDown>(302),
    saysEach(303, 305, 2),
    runs<&Scene3040::revealObject>(306),
};
// clang-format on

PlayableSceneConfig scene3040Config() {
  return {
      .sceneId = 3040,
      .layout = {8, 5, 7},
      .viewport = 96,
      .startPose = {528, 313, kRight},
      .steps = kZuzsSteps,
      .walkableRegions = regionsUpTo(20),
      .drawsActiveActor = false,
      .walksOnClicks = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
  };
}

Scene3040::Scene3040(KestravelEngine &engine) : PlayableScene(engine, scene3040Config()) {}

void Scene3040::initializeCustomPreviewState() { actorSpeaksAs(kDuz); }

void Scene3040::buildLook(SceneLook &look) {
  if (flag(kHiddenObjectRevealed))
    look.patch(7);
  else
    look.removeItem(kHiddenObjectSpot);
}

void Scene3040::revealObject() {
  if (usedItem() != DuzItem::kRevealingTool) return say(kRefusal);
  say(1, 5);
  idle(kDuzLayer).hold();
  playAnimationFrames(kDuzLayer, AnimationFrameRange(4, 14, 75).commitAndShowAt(11, kHiddenObjectRevealed));
  idle(kDuzLayer).resume();
  sequence().takeItem(DuzItem::kRevealingTool).commitAndShow(kHiddenObjectRevealed).sound(kInventorySound);
}

void Scene3040::climbDown() {
  idle(kDuzLayer).hold();
  sequence().layerFrames(kDuzLayer, AnimationFrameRange(14, 20, 75)).leaveTo(kForestPathFromWindmill);
}

}  // namespace

std::unique_ptr<GameScene> createScene3040(KestravelEngine &engine) { return std::make_unique<Scene3040>(engine); }

}  // namespace Kestravel
