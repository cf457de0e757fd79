// The room with the trophy box, behind Karl's gallery. The cart cannot stop here, and takes Duz back at once.
#include "chapter5/mine.h"
#include "chapter5/mine_cart.h"
#include "scene/part_reward.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene5050 final : PlayableScene {
  explicit Scene5050(KestravelEngine &engine);

  void rideInAndBack();
  void openTrophyBox();
};

constexpr uint8 kBoxLayer = 0, kBox = 0;
constexpr SceneLayerSpec kLayers[] = {partRewardLayer(SceneAnimationStratum::kForeground, 8)};
constexpr Speaker kSpeakers[] = {partRewardSpeaker({669, 296}, kBoxLayer, 75)};

constexpr PartReward kReward = {
    .given = kTrophyBoxPartGiven,
    .layer = kBoxLayer,
    .speaker = kBox,
    .millis = 125,
    .after = {691, 442, kDown},
    .walks = true,
    .brisk = true,
};

constexpr SceneEntry kEntries[] = {
    {.state = kTrophyBoxByCart,
     .from = {105, 343, kRight},
     .fadesIn = true,
     .then = script<&Scene5050::rideInAndBack>()},
    {.from = {105, 343, kRight}, .to = {308, 402}, .facing = kRight, .fadesIn = true, .firstVisit = kTrophyBoxRoomSeen},
};

constexpr ForegroundPiece kForeground[] = {{.chunk = 5}, {.chunk = 6}};

constexpr RouteRule kRouteRules[] = {
    slope(2, 3, kRight, kShortSteps),  slope(3, 4, kRight, kShortSteps),  slope(4, 5, kRight, kShortSteps),
    slope(5, 4, kUpLeft, kShortSteps), slope(4, 3, kUpLeft, kShortSteps), slope(3, 2, kUpLeft, kShortSteps),
    slope(2, 1, kUpLeft, kShortSteps),
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kKarlsGalleryFromTrophyBox),
    saysEach(302, 304, 1),
    runs<&Scene5050::openTrophyBox>(305),
    saysEach(306, 307, 4),
};
// clang-format on

PlayableSceneConfig scene5050Config() {
  return {
      .sceneId = 5050,
      .layout = {5, 5, 8},
      .viewport = 200,
      .startPose = {308, 402, kRight},
      .walkableRegions = regionsUpTo(20) & ~regionsUpTo(5),
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .foreground = kForeground,
      .routeRules = kRouteRules,
      .walkArea = {.maxX = 781},
      .ambience = createMineAmbientAudioProfile(),
      .ambientSounds = kTunnelSounds,
      .exit = {.fadeToBlack = true},
  };
}

Scene5050::Scene5050(KestravelEngine &engine) : PlayableScene(engine, scene5050Config()) {}

void Scene5050::rideInAndBack() {
  const auto halt = [this] { waitSceneMillis(2400, false); };
  ActionOverlaySpec ride(7, 31, 40);
  ride.loopingSoundAt(0, kCartRumblesSound, 100, 2).callWhenSeenAt(14, halt);
  runActorReplacement(ride.noFinalFrameDelay());
  sequence().commit(kLastCartTrip, kBlockedTrip).leaveTo(kYardByCart);
}

void Scene5050::openTrophyBox() { givePartReward(*this, kReward); }

}  // namespace

std::unique_ptr<GameScene> createScene5050(KestravelEngine &engine) { return std::make_unique<Scene5050>(engine); }

}  // namespace Kestravel
