// The branch of the mine with the hut, a shovel and an aviator's cap.
#include "chapter5/mine.h"
#include "chapter5/mine_cart.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene5070 final : PlayableScene {
  explicit Scene5070(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void drawCustomForegroundComposite() override;

  void arrive();
  void leave();
  void examineCap();
};

constexpr uint8 kCartLayer = 0;
enum : uint8 { kShovelSpot = 2, kCapSpot = 6, kKnownCapName };
enum : uint8 { kCapTaken, kCapUnknown, kCapExamined };  // kAviatorCap
constexpr Remark kCapRemark = cue(3);
constexpr Common::Point kCartStop = {939, 479};

constexpr SceneLayerSpec kLayers[] = {cartLayer(9, 48)};

constexpr uint8 kCartSlowness[] = {1, 1, 1, 1, 1, 1, 1, 1, 1, 2, 2, 2, 3,  3,  3,  3,  4,  4,  4,  5,  5,  5,  6, 6,
                                   6, 6, 7, 7, 7, 8, 8, 8, 9, 9, 9, 9, 10, 10, 10, 11, 11, 11, 11, 12, 12, 12, 12};
constexpr CartArrival kRide = {.layer = kCartLayer, .brakeFrame = 35, .millis = 125, .slowness = kCartSlowness};

constexpr SceneEntry kEntries[] = {{.from = poseAt(kCartStop, kLeft), .then = script<&Scene5070::arrive>()}};

constexpr RouteRule kRouteRules[] = {
    {.from = 2, .to = 1, .facing = kUpLeft}, slope(4, 5, kLeft, kShortestSteps),  slope(5, 6, kLeft, kShortestSteps),
    slope(6, 7, kLeft, kShortestSteps),      slope(7, 8, kLeft, kShortestSteps),  slope(8, 7, kRight, kShortestSteps),
    slope(7, 6, kRight, kShortestSteps),     slope(6, 5, kRight, kShortestSteps), slope(5, 4, kRight, kShortestSteps),
};

constexpr Pickup kShovelPickup = {
    .flag = kShovelTaken,
    .changesAt = 6,
    .gives = DuzItem::kShovel,
    .chunk = 8,
    .frames = 13,
    .extra = Extra::kHoldFirst,
    .holdsLastFrame = false,
    .done = cue(0),
};

constexpr Pickup kCapPickup = {
    .flag = kAviatorCap,
    .value = kCapTaken,
    .gives = DuzItem::kAviatorCap,
    .chunk = 7,
    .frames = 12,
    .extra = Extra::kHoldFirst,
    .holdsLastFrame = false,
    .done = kCapRemark,
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene5070::leave>(301),
    picksUp(302, kShovelPickup),
    saysEach(303, 305, 0),
    picksUp(306, kCapPickup),
    runs<&Scene5070::examineCap>(307),
};
// clang-format on

PlayableSceneConfig scene5070Config() {
  return {
      .sceneId = 5070,
      .layout = {5, 5, 11},
      .viewport = {160, 160, 200},
      .startPose = {739, 470, kUpLeft},
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .routeRules = kRouteRules,
      .walkArea = {.gapFrom = 230, .gapTo = 392},
      .ambience = createMineAmbientAudioProfile(),
      .ambientSounds = kTunnelSounds,
      .exit = {.fadeToBlack = true},
  };
}

Scene5070::Scene5070(KestravelEngine &engine) : PlayableScene(engine, scene5070Config()) {}

void Scene5070::buildLook(SceneLook &look) {
  if (isTaken(kShovelPickup)) look.patch(6).removeItem(kShovelSpot);
  if (isTaken(kCapPickup))
    look.patch(5).removeItem(kCapSpot);
  else if (flag(kAviatorCap) == kCapExamined)
    look.name(kCapSpot, kKnownCapName).movement(kCapSpot, kLook, kTurnsOnly);
}

// The cart passes behind the place where the cap is.
void Scene5070::drawCustomForegroundComposite() {
  if (layers().layerVisible(kCartLayer)) drawBlocks(isTaken(kCapPickup) ? 11 : 10);
}

void Scene5070::arrive() {
  arriveByCart(*this, kRide);
  walkActiveActorTo({739, 470, kUpLeft});
}

void Scene5070::leave() { leaveByCart(*this, kCartStop); }

void Scene5070::examineCap() {
  if (flag(kAviatorCap) == kCapUnknown) sequence().say(kCapRemark).commitAndShow(kAviatorCap, kCapExamined);
}

}  // namespace

std::unique_ptr<GameScene> createScene5070(KestravelEngine &engine) { return std::make_unique<Scene5070>(engine); }

}  // namespace Kestravel
