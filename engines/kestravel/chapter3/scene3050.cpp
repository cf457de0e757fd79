// The room between the forest path and the globe room. Somebody stands in it who talks, to Duz or to nobody.
#include "chapter3/forest.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene3050 final : PlayableScene {
  explicit Scene3050(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;

  void goOutside() { sequence().sound(kDoorOpensSound).leaveTo(kForestPathFromHouse); }
  void learnName() { sequence().say(2).commitAndShow(kTalkersRoomNameLearned); }
  void address();
  void talk();

  uint8 nextIdlePosition(uint8 position);
  uint8 nextRestingPosition(uint8 position);
  void muse();

  enum Phase : uint8 { kMoving, kResting, kTurning, kListening, kTurningBack };
  Phase _phase = kMoving;
  bool _restsHalfway = false;
  uint8 _ticksToMusing = 4, _nextMusing = 0;
  TimedAnimationChannel _idleClock{100}, _blinkClock{125};
};

constexpr uint8 kTalkerLayer = 1;
enum : uint8 { kTalker, kMusingTalker };  // speakers
enum : uint8 { kRenamedSpot = 3, kItsSecondName = 10 };
constexpr uint8 kMusings = 5, kTicksBetweenMusings = 11, kBlinkOdds = 15;

// Positions of the talker's layer. Those up to kRoundEnd are a round that is gone through again and again.
enum : uint8 {
  kFirstRest = 2,
  kHalfwayRest = 12,
  kRoundEnd = 19,
  kTurnEnd = 23,
  kFacingDuz = 24,
  kFacingDuzBlink = 28,
  kTurnBackStart = 29,
  kTurnBackEnd = 32,
  kFirstRestBlink = 33,
  kHalfwayRestBlink = 34,
};

constexpr uint8 kSwingFrames[] = {0,  0,  0,  0,  1,  1,  1,  2,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14,
                                  15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 27, 28, 28, 28, 29, 29, 29, 29,
                                  29, 29, 29, 29, 28, 28, 28, 27, 27, 26, 25, 24, 23, 22, 21, 20, 19, 18, 17, 16, 15,
                                  14, 13, 12, 11, 10, 9,  8,  7,  6,  5,  4,  3,  2,  2,  1,  1,  1,  0,  0,  0,  0};
constexpr uint8 kTalkerFrames[] = {11, 11, 11, 12, 13, 14, 15, 0,  1,  2,  3,  3,  3,  4,  5,  6,  7, 8,
                                   9,  10, 10, 16, 17, 18, 18, 19, 20, 21, 22, 18, 17, 16, 10, 11, 3};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 7, .frames = 30, .map = kSwingFrames, .loopMillis = 25},
    {.chunk = 6, .frames = 23, .map = kTalkerFrames},
};

constexpr Speaker kSpeakers[] = {
    {.anchor = {448, 145}, .colour = {63, 38, 56}, .layer = kTalkerLayer, .restFrame = kFacingDuz, .millis = 125},
    {.anchor = {448, 145}, .colour = {63, 38, 56}, .volume = 25},
};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 1, .reply = 1, .once = true},
    {.choice = 1, .line = 2, .reply = 2, .once = true},
    {.choice = 2, .line = 3, .reply = 3, .once = true},
    {.choice = 3, .line = 4, .reply = 4, .once = true},
    {.choice = 4, .line = 5, .reply = 5, .once = true},
    {.choice = 5, .line = 6, .reply = 6, .once = true},
    {.choice = 6, .line = 7, .reply = 7, .move = Move::kEnd},
};
// clang-format on

constexpr ForegroundPiece kForeground[] = {{.chunk = 5, .level = ForegroundPiece::kOverAll}};

constexpr SceneEntry kEntries[] = {
    {.state = kTalkersRoomFromForestPath,
     .sound = kDoorShutsSound,
     .from = {904, 454, kUpLeft},
     .to = {676, 414},
     .facing = kUpLeft,
     .firstVisit = kTalkersRoomSeen},
    {.state = kTalkersRoomFromGlobeRoom, .from = {100, 286, kRight}, .to = {258, 327}},
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene3050::goOutside>(301),
    runs<&Scene3050::talk>(302),
    says(303, 1),
    runs<&Scene3050::learnName>(304),
    leavesTo(305, kGlobeRoomFromTalkersRoom),
    says(306, 3),
    runs<&Scene3050::address>(307),
    saysEach(308, 314, 4),
};
// clang-format on

PlayableSceneConfig scene3050Config() {
  return {
      .sceneId = 3050,
      .layout = {8, 5, 7},
      .viewport = {160, 104, 160},
      .startPose = {676, 414, kUpLeft},
      .steps = kZuzsSteps,
      .walkableRegions = regionsUpTo(20) & ~regions(3),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .foreground = kForeground,
  };
}

Scene3050::Scene3050(KestravelEngine &engine) : PlayableScene(engine, scene3050Config()) {}

void Scene3050::buildLook(SceneLook &look) {
  if (flag(kTalkersRoomNameLearned)) look.name(kRenamedSpot, kItsSecondName);
}

// ---- Left alone

void Scene3050::advanceCustomGameplayLoop(uint32 ms) {
  ResourceSpriteLayer &talker = layers().layer(kTalkerLayer);
  if (_phase == kTurning) return;
  if (_phase != kListening) {
    for (unsigned ticks = _idleClock.consumeFrames(ms); ticks > 0; --ticks)
      talker.setFrame(nextIdlePosition(talker.frame()));
  } else if (_blinkClock.consumeFrames(ms) > 0 && !isPrimarySpeaking()) {
    talker.setFrame(talker.frame() == kFacingDuz && oneIn(kBlinkOdds) ? kFacingDuzBlink : kFacingDuz);
  }
}

// The round goes on for as long as a line lasts, and then up to the next rest.
uint8 Scene3050::nextIdlePosition(uint8 position) {
  if (_phase == kTurningBack) {
    if (position < kTurnBackEnd) return position + 1;
    _phase = kResting;
    _restsHalfway = false;
    return 0;
  }
  if (isPrimarySpeaking()) {
    _phase = kMoving;
  } else if (_phase == kResting) {
    return nextRestingPosition(position);
  } else if (position == kFirstRest || position == kHalfwayRest) {
    _phase = kResting;
    _restsHalfway = position == kHalfwayRest;
    return position;
  }
  return position < kRoundEnd ? position + 1 : 0;
}

uint8 Scene3050::nextRestingPosition(uint8 position) {
  const uint8 rest = _restsHalfway ? kHalfwayRest : kFirstRest;
  if (position != rest) return rest;
  if (oneIn(kBlinkOdds)) return _restsHalfway ? kHalfwayRestBlink : kFirstRestBlink;
  if (--_ticksToMusing == 0) {
    _ticksToMusing = kTicksBetweenMusings;
    _phase = kMoving;
    muse();
  }
  return rest;
}

void Scene3050::muse() {
  if (speech().secondary.active() || overlay().isVisible() || actor().walking()) return;
  if (startRealtimeSpeakerLine(kMusingTalker, 11, _nextMusing)) _nextMusing = (_nextMusing + 1) % kMusings;
}

// ---- With Duz

void Scene3050::address() {
  stopRealtimeSpeech();
  say(kChoiceText);
  talk();
}

void Scene3050::talk() {
  stopRealtimeSpeech();
  const uint8 rest = _phase == kResting && _restsHalfway ? kHalfwayRest : kFirstRest;
  _phase = kTurning;
  playAnimationFrames(kTalkerLayer, AnimationFrameRange(rest + 1, kTurnEnd, 100));

  _phase = kListening;
  sayAs(kTalker, kReplyText);
  Conversation(*this, kChoices, kTalker).run();

  layers().setLayerFrame(kTalkerLayer, kTurnBackStart);
  _phase = kTurningBack;
}

}  // namespace

std::unique_ptr<GameScene> createScene3050(KestravelEngine &engine) { return std::make_unique<Scene3050>(engine); }

}  // namespace Kestravel
