// Bruno's room. Every drink slows his machine down, until Zuz is quick enough to take the key that it shows.
#include <algorithm>

#include "chapter7/mansion.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene7060 final : PlayableScene {
  explicit Scene7060(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void drawCustomComposite() override;

  void talk();
  void brunoSays(uint16 text, uint8 variant);
  void feedMachine();
  void startMachine();
  void takeKey();

  void lookAtDoor() { say(flag(kCorridorPassageUsed) ? 6 : 4); }
  void openDoor();
  void unlockDoor();
  void tryKeyOnOtherDoor();

  RandomIdleAnimation &bruno();
  bool keyTaken() const { return _keyGrabbed || hasInventoryItem(ZuzItem::kKey); }

  bool _keyInReach = false;
  bool _keyGrabbed = false;  // in mid-movement, before it is in her inventory
};

constexpr uint8 kBrunoLayer = 0, kBruno = 0;
enum : uint8 { kBrunoSpot = 2, kKeySpot = 8, kKnownBrunoName };
enum : uint8 {
  kResting,
  kGlancing,
  kFidgeting,
  kStarting,
  kKeyAppears,
  kKeyLingers,
  kRunningDown,
  kStopping,
  kSettling
};

constexpr uint8 kFeedStep = 8, kAfterFirstFeed = 12, kAfterLastFeed = 92;  // of kMachineFeedCounter
constexpr int kBetweenTheDoors = 600;

constexpr auto kBrunoFrames = std::to_array<uint8>(
    {0,  0,  51, 1,  2,  3,  4,  5,  6,  7,  7,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17, 0,  18, 19, 20, 21,
     52, 22, 23, 24, 25, 26, 28, 29, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 38, 28, 26, 25, 24, 25, 26, 28, 26,
     25, 24, 23, 22, 28, 53, 41, 42, 43, 44, 45, 46, 47, 48, 49, 50, 49, 0,  18, 21, 21, 21, 21, 18, 0,  0});
// Positions 58 to 70 are 33 to 45 once more, without the key.
constexpr auto kKeylessBrunoFrames = [] {
  auto frames = kBrunoFrames;
  std::copy_n(&kBrunoFrames[58], 13, &frames[33]);
  return frames;
}();
constexpr SceneLayerSpec kLayers[] = {{.chunk = 6, .frames = 54, .map = kBrunoFrames, .frame = 1}};

// Only kKeyLingers goes at the figure's own pace, which `startMachine` sets.
constexpr IdleState kBrunoIdle[] = {
    /* kResting */
    {.first = 1, .last = 1, .next = kResting, .chances = {{{50, kFidgeting}, {15, kGlancing}}}, .millis = 100},
    /* kGlancing */ {.first = 2, .last = 2, .next = kResting, .millis = 100},
    /* kFidgeting */ {.first = 3, .last = 22, .next = kResting, .millis = 100},
    /* kStarting */ {.first = 28, .last = 32, .next = kKeyAppears, .millis = 100},
    /* kKeyAppears */ {.first = 33, .last = 35, .next = kKeyLingers, .millis = 200},
    /* kKeyLingers */ {.first = 36, .last = 44, .next = kRunningDown},
    /* kRunningDown */ {.first = 45, .last = 57, .next = kStopping, .millis = 100},
    /* kStopping */
    {.first = 71, .last = 73, .next = kSettling, .millis = 100, .sound = 14, .soundAt = 73},
    /* kSettling */ {.first = 74, .last = 77, .next = kResting, .millis = 100, .sound = 15},
};
constexpr IdleFigure kIdles[] = {{.layer = kBrunoLayer, .millis = 100, .states = kBrunoIdle}};

constexpr Speaker kSpeakers[] = {{.anchor = {210, 164}, .colour = {44, 63, 44}, .layer = kBrunoLayer, .restFrame = 23}};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .once = true},
    {.choice = 4, .line = 6, .reply = 6, .move = Move::kEnd},
};
// clang-format on

constexpr SceneEntry kEntries[] = {
    {.state = kBrunosRoomFromCorridor,
     .sound = kDoorShutsSound,
     .from = {459, 370, kRight},
     .to = {459, 370}},  // a walk of no steps centres the view
    {.from = {944, 397, kLeft}, .to = {774, 378}},
};

constexpr ForegroundPiece kForeground[] = {{.chunk = 5, .level = ForegroundPiece::kOverAll}};

constexpr RouteRule kRouteRules[] = {
    {.from = 3, .to = 1, .facing = kLeft},
    {.from = 1, .to = 3, .facing = kUpRight},
    {.stretch = RouteRule::kLast, .from = 3, .facing = kUpRight},
    {.stretch = RouteRule::kLast, .from = 1, .facing = kUpRight, .heading = RouteRule::kRightward},
};

// clang-format off
constexpr SceneAction kActions[] = {
    saysEach(301, 302, 1),
    runs<&Scene7060::talk>(303),
    says(304, 3),
    saysBy(305, 4, {kCorridorPassageUsed}),
    runs<&Scene7060::lookAtDoor>(306),
    runs<&Scene7060::openDoor>(307),
    leavesTo(308, kJosephsHallFromBrunosRoom),
    saysEach(309, 311, 7),
    runs<&Scene7060::takeKey>(312),
    says(313, 10),
    runs<&Scene7060::unlockDoor>(314),
    runs<&Scene7060::tryKeyOnOtherDoor>(315),
    runs<&Scene7060::feedMachine>(316),
};
// clang-format on

PlayableSceneConfig scene7060Config() {
  return {
      .sceneId = 7060,
      .layout = {11, 5, 10},
      .viewport = {80, 80, 256},
      .startPose = {774, 378, kLeft},
      .walkableRegions = regionsBut(3),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .routeRules = kRouteRules,
      .walkArea = {.maxX = 884},
      .ambience = createLoopingAmbientAudioProfile(50),
  };
}

Scene7060::Scene7060(KestravelEngine &engine) : PlayableScene(engine, scene7060Config()) {}

void Scene7060::buildLook(SceneLook &look) {
  if (!_keyInReach) look.turnItem(kKeySpot, kBrunoSpot);
  if (flag(kBrunoMet)) look.name(kBrunoSpot, kKnownBrunoName);
  if (keyTaken()) layers().setLayerFrameMap(kBrunoLayer, kKeylessBrunoFrames);
}

// The key is a hotspot only while the machine shows it.
void Scene7060::advanceCustomGameplayLoop(uint32) {
  const bool showing = bruno().state() == kKeyAppears || bruno().state() == kKeyLingers;
  if (showing) ambience().keepNoisePlaying(24, 50);

  const bool inReach = showing && !keyTaken();
  if (inReach == _keyInReach) return;
  _keyInReach = inReach;
  applySceneStateToHotspotsAndPatches();
}

// One part of the machine moves with Bruno's positions 54 to 57, and is left out under Zuz's overlays.
void Scene7060::drawCustomComposite() {
  const int frame = layers().layerFrame(kBrunoLayer) - 54;
  if (!actorReplaced()) drawSprite(8, 4, frame >= 0 && frame < 4 ? frame : 3);
  PlayableScene::drawCustomComposite();
}

// ---- Bruno and his machine

RandomIdleAnimation &Scene7060::bruno() { return idle(kBrunoLayer); }

void Scene7060::talk() {
  bruno().settle();
  Conversation talk(*this, kChoices);
  talk.onReply = [this](uint8 reply, const DialogueRow *) { brunoSays(kReplyText, reply); };
  talk.greet(kBrunoMet);
  applySceneStateToHotspotsAndPatches();
  talk.run();
  bruno().resume();
}

void Scene7060::brunoSays(uint16 text, uint8 variant) {
  settleIdle(kBrunoLayer, true);  // the machine can run for ten seconds
  bruno().enter(kResting);
  sayAs(kBruno, text, variant);
}

void Scene7060::feedMachine() {
  static constexpr uint8 kFrames[] = {0, 8, 7, 6, 5, 4, 3, 2, 1, 1, 8, 0};

  bruno().settle();
  if (!keyTaken() && flag(kMachineFeedCounter) < kAfterLastFeed)
    setFlag(kMachineFeedCounter, flag(kMachineFeedCounter) + kFeedStep);
  say(12, flag(kMachineFeedCounter) == kAfterFirstFeed ? 0 : 1);
  brunoSays(12, 2);
  say(12, 3);

  runActorReplacement(ActionOverlaySpec(7, 14, kFrames, 100).callAt(4, [this] { startMachine(); }));
  if (bruno().held()) startMachine();  // Escape came first
  sequence().useUpItem(ZuzItem::kPunch);
}

// Every drink makes the key linger longer.
void Scene7060::startMachine() {
  bruno().changeTable(kBrunoIdle, 4 * (flag(kMachineFeedCounter) + 50));
  bruno().resume(kStarting);
}

void Scene7060::takeKey() {
  static constexpr uint8 kFrames[] = {0, 9, 10, 11, 12, 2, 3, 4, 5, 6, 7, 8, 0};

  const auto grab = [this] {
    _keyGrabbed = true;
    applySceneStateToHotspotsAndPatches();
  };
  runActorReplacement(ActionOverlaySpec(7, 14, kFrames, 100).callAt(4, grab));
  grab();
  giveItem(ZuzItem::kKey);
}

// ---- The two doors: the left one leads to the corridor, the right one never opens

void Scene7060::openDoor() {
  static constexpr uint8 kOpening[] = {0, 9, 8, 7};
  static constexpr uint8 kRattling[] = {0, 9, 8, 7, 8, 9, 8, 7, 8, 9, 8, 7, 8, 9, 8, 7, 8, 9, 0};

  const bool atCorridorDoor = actorPose().x < kBetweenTheDoors;
  if (atCorridorDoor && flag(kCorridorPassageUsed)) {
    sequence()
        .actorReplacement(ActionOverlaySpec(9, 10, kOpening, 100))
        .sound(kDoorOpensSound)
        .leaveTo(kCorridorFromBrunosRoom);
    return;
  }
  runActorReplacement(ActionOverlaySpec(atCorridorDoor ? 9 : 10, 10, kRattling, 100).soundAt(3, 16));
  say(5);
}

void Scene7060::unlockDoor() {
  static constexpr uint8 kFrames[] = {0, 1, 2, 3, 4, 5, 6, 9, 8, 7, 9, 8, 7};

  if (flag(kCorridorPassageUsed)) return say(8);
  runActorReplacement(ActionOverlaySpec(9, 10, kFrames, 100).soundAt(8, 17));
  sequence().commit(kCorridorPassageUsed).leaveTo(kCorridorJustUnlocked);
}

void Scene7060::tryKeyOnOtherDoor() {
  static constexpr uint8 kFrames[] = {0, 1, 2, 3, 4, 5, 6, 9, 8, 7, 9, 8, 7, 8, 9, 8,
                                      7, 8, 9, 8, 7, 8, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0};

  sequence().actorReplacement(ActionOverlaySpec(10, 10, kFrames, 100).soundAt(8, 18)).stopSound().say(11);
}

}  // namespace

std::unique_ptr<GameScene> createScene7060(KestravelEngine &engine) { return std::make_unique<Scene7060>(engine); }

}  // namespace Kestravel
