// The forest path below the windmill, where all ways of the chapter meet. Once the sails turn, Duz can ride up on one.
#include "chapter3/forest.h"
#include "scene/clip_backdrop.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene3010 final : PlayableScene {
  explicit Scene3010(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void drawCustomComposite() override;

  void enterHouse();
  void goToCrossing();
  void goToMaceRoom();
  void goUpWindmill();

  void walkOff(const SceneClip *further = nullptr);
  void rideSail();

  bool _ridesSail = false;
};

enum : uint8 { kSailsLayer, kForestLayer };
enum : uint8 { kStill, kTwitching, kStirring, kSettled };

constexpr uint8 kForestFrames[] = {0, 1, 1, 1, 1, 1, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 7, .frames = 30},
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 9, .frames = 15, .map = kForestFrames},
};

constexpr IdleState kForestIdle[] = {
    /* kStill */ {.first = 0, .last = 0, .next = kStill, .chances = {{{1000, kStirring}, {25, kTwitching}}}},
    /* kTwitching */ {.first = 1, .last = 6, .next = kStill},
    /* kStirring */ {.first = 3, .last = 20, .next = kSettled},
    /* kSettled */ {.first = 20, .last = 20, .next = kSettled},
};
constexpr IdleFigure kIdles[] = {{.layer = kForestLayer, .millis = 75, .states = kForestIdle}};

constexpr ForegroundPiece kForeground[] = {{.chunk = 5, .minY = 332}, {.chunk = 6, .maxY = 331}};

constexpr SceneEntry kEntries[] = {
    {.state = kForestPathFromOutside, .from = {317, 479, kUpRight}, .to = {352, 458}, .firstVisit = kForestPathSeen},
    {.state = kForestPathFromWindmill, .from = {632, 349, kLeft}, .to = {632, 349}},
    {.state = kForestPathFromHouse, .sound = kDoorShutsSound, .from = {239, 313, kRight}, .to = {297, 319}},
};

// Neither clip lingers on its last frame.
constexpr uint8 kLiveLayers[] = {kSailsLayer, kForestLayer};
constexpr SceneClip::Hold kIntoForestHolds[] = {{118, 0}}, kOnToWindmillHolds[] = {{1, 2000}, {81, 0}};
const SceneClip kIntoForest = {.chunk = 10, .frames = 118, .layersUnder = kLiveLayers, .holds = kIntoForestHolds};
const SceneClip kOnToWindmill = {.chunk = 11, .frames = 81, .layersUnder = kLiveLayers, .holds = kOnToWindmillHolds};

// clang-format off
constexpr SceneAction kActions[] = {
    says(301, 1),
    runs<&Scene3010::enterHouse>(302),
    saysEach(303, 304, 2),
    runs<&Scene3010::goToMaceRoom>(305),
    says(306, 5),
    runs<&Scene3010::goToCrossing>(307),
    saysEach(308, 310, 7),
    runs<&Scene3010::goUpWindmill>(311),
    travels(312),
};
// clang-format on

PlayableSceneConfig scene3010Config() {
  return {
      .sceneId = 3010,
      .layout = {14, 5, 13},
      .viewport = 120,
      .startPose = {352, 458, kUpRight},
      .walkableRegions = regionsUpTo(20),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .idles = kIdles,
      .foreground = kForeground,
  };
}

Scene3010::Scene3010(KestravelEngine &engine) : PlayableScene(engine, scene3010Config()) {}

void Scene3010::initializeCustomPreviewState() {
  tracks().resetToFrame(tracks().addLoop(kSailsLayer, 125, flag(kMachineRuns)), 4);
}

void Scene3010::drawCustomComposite() {
  if (actorReplaced() && !_ridesSail) drawCustomActorForegroundComposite();
  drawSceneLayer(kSailsLayer);
  drawActor();
  if (!actorReplaced()) drawCustomActorForegroundComposite();
  drawActionOverlayLayer();
  drawSceneLayer(kForestLayer);
}

void Scene3010::enterHouse() {
  static constexpr uint8 kFrames[] = {1, 2, 3, 4, 5};

  runActorReplacement(ActionOverlaySpec(8, 6, kFrames, 75).restoreBaseBackground());
  sequence().sound(kDoorOpensSound).leaveTo(kTalkersRoomFromForestPath);
}

void Scene3010::goToCrossing() {
  say(6, flag(kForestCrossingSeen));
  walkOff();
  leaveTo(kCrossingFromForestPath);
}

void Scene3010::goToMaceRoom() {
  say(4, flag(kMaceRoomVisited));
  walkOff(&kOnToWindmill);
  sequence().commit(kMaceRoomVisited).leaveTo(kMaceRoomFromForestPath);
}

void Scene3010::goUpWindmill() {
  if (!flag(kMachineStarted)) return say(10, 2);
  say(10);
  walkOff(&kOnToWindmill);
  rideSail();
  leaveTo(kWindmillTop);
}

void Scene3010::walkOff(const SceneClip *further) {
  const ClipBackdrop backdrop(*this);
  playSceneClip(kIntoForest, further);
}

void Scene3010::rideSail() {
  const auto noSailInReach = [this] {
    const uint8 sails = layers().layerFrame(kSailsLayer);
    return flag(kMachineRuns) && sails != 9 && sails != 24;
  };

  _ridesSail = true;
  overlay().beginActorReplacement(13, 18);
  playAnimationFrames(overlay(), AnimationFrameRange(0, 5, 75).holdFirstFrame().unskippable());
  overlay().setFrame(6);
  waitWhile(noSailInReach, false);
  playAnimationFrames(overlay(), AnimationFrameRange(7, 17, 125).unskippable().noFinalFrameDelay());
  overlay().finish();
}

}  // namespace

std::unique_ptr<GameScene> createScene3010(KestravelEngine &engine) { return std::make_unique<Scene3010>(engine); }

}  // namespace Kestravel
