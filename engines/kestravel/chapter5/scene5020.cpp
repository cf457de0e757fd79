// A damaged tunnel, in which a plank lies.
#include "chapter5/mine.h"
#include "chapter5/mine_cart.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Brings Duz in by cart, lets him take the plank, and sends him off from the same stop. The single
// entry has no state condition and hands over to arrive(). What he has done here is kept in flags,
// from which buildLook() makes the picture and the hotspots anew.
struct Scene5020 final : PlayableScene {
  explicit Scene5020(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;

  void arrive();
  void leave();
};

enum : uint8 { kPlankSpot = 4, kExaminedSpot = 7, kExaminedName };
constexpr Common::Point kCartStop = {840, 390};

constexpr SceneLayerSpec kLayers[] = {cartLayer(9, 56)};

// The 55 values are one fewer than the 56 frames of the cart layer. The first eleven are 1; from
// there the value goes up by one after every four entries and ends at 12, so the cart rolls to its
// stop more and more slowly.
constexpr uint8 kCartSlowness[] = {1, 1, 1, 1, 1, 1,  1,  1,  1,  1,  1,  2,  2,  2,  2,  3,  3, 3, 3,
                                   4, 4, 4, 4, 5, 5,  5,  5,  6,  6,  6,  6,  7,  7,  7,  7,  8, 8, 8,
                                   8, 9, 9, 9, 9, 10, 10, 10, 10, 11, 11, 11, 11, 12, 12, 12, 12};
constexpr CartArrival kRide = {.brakeFrame = 50, .slowness = kCartSlowness, .rumble = CartArrival::kOnce};

constexpr SceneEntry kEntries[] = {{.from = poseAt(kCartStop, kLeft), .then = script<&Scene5020::arrive>()}};

// In regions 3 and 4 the two limits meet without a gap: at y 372 chunk 6 is drawn, at 373 chunk 7.
// The other regions have one piece whatever the y.
constexpr ForegroundPiece kForeground[] = {
    {.chunk = 5, .inRegions = regions(1, 2)},
    {.chunk = 6, .maxY = 372, .inRegions = regions(3, 4)},
    {.chunk = 7, .minY = 373, .inRegions = regions(3, 4)},
    {.chunk = 7, .inRegions = regions(5, 6, 7, 8)},
};

// Each slope has a row for both directions, since the facing differs: left on the way from 4 to 8,
// up and right on the way back.
constexpr RouteRule kRouteRules[] = {
    slope(4, 5, kLeft, kShortestSteps),    slope(5, 6, kLeft, kShortestSteps),    slope(6, 7, kLeft, kShortestSteps),
    slope(7, 8, kLeft, kShortestSteps),    slope(8, 7, kUpRight, kShortestSteps), slope(7, 6, kUpRight, kShortestSteps),
    slope(6, 5, kUpRight, kShortestSteps), slope(5, 4, kUpRight, kShortestSteps),
};

constexpr Pickup kPlankPickup = {
    .flag = kPlankTaken,
    .gives = DuzItem::kPlank,
    .chunk = 10,
    .frames = 13,
    .extra = Extra::kHoldFirst,
    .done = cue(0),
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene5020::leave>(301),
    picksUp(302, kPlankPickup),
    saysEach(303, 306, 0),
    saysFirst(307, 4, kTunnelSpotExamined),
    says(308, 5),
};
// clang-format on

PlayableSceneConfig scene5020Config() {
  return {
      .sceneId = 5020,
      .layout = {5, 5, 10},
      .viewport = {72, 0, 72},
      .startPose = {637, 364, kLeft},
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .foreground = kForeground,
      .routeRules = kRouteRules,
      .walkArea = {.minX = 80},
      .ambience = createMineAmbientAudioProfile(),
      .ambientSounds = kTunnelSounds,
      .exit = {.fadeToBlack = true},
  };
}

Scene5020::Scene5020(KestravelEngine &engine) : PlayableScene(engine, scene5020Config()) {}

// Once the spot has been examined it bears another name, and looking at it no longer makes Duz
// walk there. A taken plank loses its hotspot along with its picture, so it cannot be picked up
// again.
void Scene5020::buildLook(SceneLook &look) {
  if (flag(kTunnelSpotExamined)) look.name(kExaminedSpot, kExaminedName).movement(kExaminedSpot, kLook, kTurnsOnly);
  if (isTaken(kPlankPickup)) look.patch(8).removeItem(kPlankSpot);
}

// The cart must have come to rest before the walk, which starts from the very point where it
// stops.
void Scene5020::arrive() {
  arriveByCart(*this, kRide);
  runEntryPath(poseAt(kCartStop, kLeft), {637, 364});
}

void Scene5020::leave() { leaveByCart(*this, kCartStop); }

}  // namespace

std::unique_ptr<GameScene> createScene5020(KestravelEngine &engine) { return std::make_unique<Scene5020>(engine); }

}  // namespace Kestravel
