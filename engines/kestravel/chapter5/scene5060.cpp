// The gas pocket, where the first ride ends. Duz fills his balloon here and finds a rock.
#include "chapter5/mine.h"
#include "chapter5/mine_cart.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene5060 final : PlayableScene {
  explicit Scene5060(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  bool adjustCustomWalkTargetToFloorMask(int &x, int &y) const override;

  void arrive();
  void leave();
  void lookAtGas();
  void holdIntoGas();
  void fillBalloon();
};

enum : uint8 { kCartLayer, kFillingLayer };
constexpr uint8 kFillingDuz = 0;
constexpr uint8 kRockSpot = 4;
constexpr Remark kGasRemark = cue(1);
constexpr Common::Point kCartStop = {729, 411};

constexpr uint8 kFillingFrames[] = {0,  0,  1,  2,  3,  4,  4,  5,  6,  7,  25, 24, 23, 22, 21, 19,
                                    18, 8,  9,  10, 11, 11, 12, 12, 13, 13, 14, 14, 15, 15, 16, 16,
                                    17, 17, 18, 19, 20, 21, 22, 23, 24, 25, 4,  3,  2,  1,  0};
constexpr SceneLayerSpec kLayers[] = {
    cartLayer(5, 99),
    hiddenInFront(6, 26, kFillingFrames),
};

constexpr Speaker kSpeakers[] = {
    {.anchor = {340, 202}, .colour = kDuzColour, .layer = kFillingLayer, .restFrame = 6, .frames = 4, .millis = 125},
};

constexpr CartArrival kRide = {
    .layer = kCartLayer, .brakeFrame = 60, .millis = 40, .fadesIn = false, .firstFrame = 1, .skippable = true};

constexpr SceneEntry kEntries[] = {
    {.from = poseAt(kCartStop, kLeft), .fadesIn = true, .then = script<&Scene5060::arrive>()},
};

constexpr RouteRule kRouteRules[] = {
    slope(3, 4, kUp, kShortSteps),   slope(4, 5, kUp, kShortSteps),   slope(5, 6, kUp, kShortSteps),
    slope(6, 7, kUp, kShortSteps),   slope(7, 8, kUp, kShortSteps),   slope(7, 6, kDown, kShortSteps),
    slope(6, 5, kDown, kShortSteps), slope(5, 4, kDown, kShortSteps), slope(4, 3, kDown, kShortSteps),
    slope(3, 1, kDown, kShortSteps),
};

constexpr DepthRule kDepthRules[] = {
    {.entry = 2, .regions = regionsBut(1, 2, 3, 4, 5), .inside = kAlwaysInFront, .outside = 0}};

constexpr AmbientSound kAmbientSounds[] = {{.channel = 1, .firstSample = 27, .volume = 2}};

constexpr Pickup kRockPickup = {
    .flag = kRockTaken,
    .changesAt = 5,
    .gives = DuzItem::kRock,
    .chunk = 7,
    .frames = 14,
    .holdsLastFrame = false,
    .done = cue(2),
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene5060::leave>(301),
    runs<&Scene5060::lookAtGas>(302),
    picksUp(303, kRockPickup),
    says(304, 2),
    runs<&Scene5060::holdIntoGas>(305),
    saysEach(306, 307, 4),
};
// clang-format on

PlayableSceneConfig scene5060Config() {
  return {
      .sceneId = 5060,
      .layout = {5, 5, 8},
      .viewport = 0,
      .startPose = {510, 380, kLeft},
      .walkableRegions = regionsBut(3, 4, 5, 6, 7),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .routeRules = kRouteRules,
      .depthRules = kDepthRules,
      .ambience = createMineAmbientAudioProfile(),
      .ambientSounds = kAmbientSounds,
      .exit = {.fadeToBlack = true},
  };
}

Scene5060::Scene5060(KestravelEngine &engine) : PlayableScene(engine, scene5060Config()) {}

void Scene5060::buildLook(SceneLook &look) {
  if (isTaken(kRockPickup)) look.patch(8).removeItem(kRockSpot);
}

bool Scene5060::adjustCustomWalkTargetToFloorMask(int &x, int &y) const {
  const bool upTheStairs = actorRegion() > 2;
  return moveToFloor(upTheStairs ? WalkArea{.minX = 212} : WalkArea{.minX = 139, .maxX = 450}, x, y);
}

void Scene5060::arrive() {
  arriveByCart(*this, kRide);
  walkActiveActorTo({510, 380, kLeft});
  sayOnce(kGasPocketSeen, cue(0));
}

void Scene5060::leave() { leaveByCart(*this, kCartStop); }

void Scene5060::lookAtGas() { sequence().say(kGasRemark).commit(kGasExamined); }

// Without an item in his hand he thinks of the balloon.
void Scene5060::holdIntoGas() {
  sayOnce(kGasExamined, kGasRemark);
  const uint8 item = usedItem() ? usedItem() : uint8(DuzItem::kBalloon);
  if (item == DuzItem::kBalloon && hasInventoryItem(item)) return fillBalloon();
  say(item == DuzItem::kGasBalloon ? 4 : 5);
}

void Scene5060::fillBalloon() {
  const HiddenActor inTheFrames(*this);
  layers().showLayerAtFrame(kFillingLayer, 1);
  sequence()
      .layerFrames(kFillingLayer, AnimationFrameRange(1, 6, 75).sayAsAt(5, kFillingDuz, 3).noFinalFrameDelay())
      .layerFrames(kFillingLayer, AnimationFrameRange(10, 46, 75).noFinalFrameDelay())
      .takeItem(DuzItem::kBalloon)
      .giveItem(DuzItem::kGasBalloon);
  layers().setLayerVisible(kFillingLayer, false);
}

}  // namespace

std::unique_ptr<GameScene> createScene5060(KestravelEngine &engine) { return std::make_unique<Scene5060>(engine); }

}  // namespace Kestravel
