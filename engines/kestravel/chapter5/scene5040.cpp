// Karl's gallery. A swapped dowsing rod sets the miner digging, and a pillbox left in one of his pauses ends that.
#include <utility>

#include "chapter5/mine.h"
#include "chapter5/mine_cart.h"
#include "core/story_stages.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene5040 final : PlayableScene {
  explicit Scene5040(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void advancePrimarySpeechAnimation(uint32 ms) override;

  void arrive();
  void findWhatKarlLeft();
  void leave();
  void lookIntoBox();
  void takeSock();
  void takeKey();

  void talk();
  void calmKarl();
  void offerRod();
  void swapRod();
  void startKarlMining();
  void leavePillbox();

  void placeKarlsSpots(SceneLook &look);
  RandomIdleAnimation &karl();
  void turnOnTheSpot(Facing facing) { walkActiveActorTo(poseAt(actorPose(), facing)); }

  bool _karlKeepsStill = false;  // in his held pose, or in a pause of his mining
  TimedAnimationChannel _miningMouthClock{75};
  uint8 _miningMouth = 0;
};

enum : uint8 { kKarlLayer, kCartLayer };
enum : uint8 { kKarl, kMiningKarl };  // speakers
enum : uint8 { kHoleSpot = 3, kKarlSpot, kPoseSpot, kPauseSpot, kBoxSpot = 8, kSockSpot, kKeySpot, kKnownKarlName };

constexpr uint8 kInsideBoxPiece = 18;
enum : uint8 { kKarlIdles, kKarlMines, kKarlGone };                          // kKarlPhase
enum : uint8 { kBoxUntouched, kSockSeen, kSockTaken, kKeySeen, kKeyTaken };  // kMineBox
enum : uint8 { kPillboxLeft = 1, kFindTaken };                               // kPillboxExit

constexpr uint16 kBoxText = 10, kRodText = 15, kOfferText = 16;
constexpr Remark kWrongMoment = cue(kRodText, 2);
constexpr Common::Point kCartStop = {813, 272};
constexpr SceneActorPose kWatchingKarl = {560, 363, kUpLeft};

constexpr uint8 kKarlFrames[] = {0,  43, 44, 45, 0,  1,  2,  3,  4,  3,  4,  3,  4,  3,  4,  3,  4,  3,  2,  1,
                                 0,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 14, 13, 12, 11, 10, 9,  8,  7,  6,
                                 5,  0,  15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 0,  29, 30, 31,
                                 32, 33, 34, 34, 34, 34, 35, 36, 37, 0,  37, 38, 39, 40, 41, 42, 20, 21, 22, 21};
constexpr SceneLayerSpec kLayers[] = {{.chunk = 9, .frames = 46, .map = kKarlFrames}, cartLayer(17, 89)};

enum : uint8 {
  kResting,
  kGesturing,
  kTakingPose,
  kHoldingPose,
  kLeavingPose,
  kFirstStrokes,
  kStrokes,
  kTiring,
  kPausing,
  kResuming
};
constexpr IdleState kKarlIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{50, kGesturing}, {50, kTakingPose}}}},
    /* kGesturing */ {.first = 4, .last = 19, .next = kResting},
    /* kTakingPose */ {.first = 20, .last = 30, .next = kHoldingPose},
    /* kHoldingPose */ {.first = 30, .last = 30, .next = kHoldingPose, .chances = {{{150, kLeavingPose}}}},
    /* kLeavingPose */ {.first = 31, .last = 41, .next = kResting},
    /* kFirstStrokes */ {.first = 57, .last = 68, .next = kTiring, .loops = 10, .sound = 26, .soundAt = 62},
    /* kStrokes */ {.first = 57, .last = 68, .next = kTiring, .moreLoops = 7, .sound = 26, .soundAt = 62},
    /* kTiring */ {.first = 71, .last = 73, .next = kPausing},
    /* kPausing */ {.first = 73, .last = 73, .next = kPausing, .chances = {{{100, kResuming}}}},
    /* kResuming */ {.first = 74, .last = 75, .next = kStrokes},
};
constexpr IdleFigure kIdles[] = {{.layer = kKarlLayer, .millis = 75, .states = kKarlIdle}};

constexpr Speaker kSpeakers[] = {
    {.anchor = {439, 103}, .colour = {32, 48, 63}, .layer = kKarlLayer, .frames = 4},
    {.anchor = {386, 135}, .colour = {32, 48, 63}, .layer = kKarlLayer, .restFrame = 76, .frames = 4},
};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 3, .reply = 3, .move = Move::kDeeper, .once = true},
    {.choice = 1, .line = 4, .reply = 4, .once = true},
    {.choice = 2, .line = 5, .reply = 5, .once = true},
    {.choice = 3, .line = 6, .reply = 6, .once = true},
    {.choice = 4, .line = 7, .reply = 7, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 8, .reply = 8, .once = true},
    {.level = 1, .choice = 1, .line = 9, .reply = 9, .once = true},
    {.level = 1, .choice = 2, .line = 10, .reply = 10, .once = true},
    {.level = 1, .choice = 3, .line = 11, .reply = 11, .move = Move::kBack},
};
// clang-format on

constexpr CartArrival kRide = {.layer = kCartLayer, .brakeFrame = 50, .millis = 40, .skippable = true};

constexpr SceneEntry kEntries[] = {
    {.when = is(kPillboxExit, kPillboxLeft), .from = {813, 300, kLeft}, .then = script<&Scene5040::findWhatKarlLeft>()},
    {.state = kKarlsGalleryByCart, .from = poseAt(kCartStop, kLeft), .then = script<&Scene5040::arrive>()},
    {.from = {246, 233, kRight}, .to = {451, 350}, .fadesIn = true},
};

constexpr ForegroundPiece kForeground[] = {{.chunk = 7, .maxY = 311}, {.chunk = 5}, {.chunk = 16}};

constexpr RouteRule kRouteRules[] = {{.stretch = RouteRule::kLast, .from = 7, .facing = kUpLeft}};

constexpr Pickup fromBox(uint8 item, uint8 boxAfter) {
  return {.flag = kMineBox, .value = boxAfter, .gives = item, .chunk = 10, .frames = 13, .extra = Extra::kLastFirst};
}
constexpr Pickup kSockPickup = fromBox(DuzItem::kSock, kSockTaken), kKeyPickup = fromBox(DuzItem::kMineKey, kKeyTaken);

constexpr uint16 kOfferRodHandler = 320;

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene5040::leave>(301),
    leavesTo(302, kTrophyBoxFromKarlsGallery),
    says(303, 1),
    runs<&Scene5040::talk>(304),
    saysBy(305, 3, {kKarlPhase}),
    saysBy(306, 4, is(kKarlPhase, kKarlGone)),
    saysEach(307, 309, 5),
    saysEach(310, 311, 9),
    runs<&Scene5040::lookIntoBox>(312),
    runs<&Scene5040::takeSock>(313),
    says(314, 11),
    runs<&Scene5040::takeKey>(315),
    says(316, 12),
    runs<&Scene5040::leavePillbox>(317),
    says(318, 14),
    runs<&Scene5040::swapRod>(319),
    runs<&Scene5040::offerRod>(kOfferRodHandler),
};
// clang-format on

PlayableSceneConfig scene5040Config() {
  return {
      .sceneId = 5040,
      .layout = {5, 5, 17},
      .viewport = 0,
      .startPose = {536, 353, kUpLeft},
      .walkableRegions = regionsUpTo(20),
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .routeRules = kRouteRules,
      .ambience = createMineAmbientAudioProfile(),
      .ambientSounds = kTunnelSounds,
      .exit = {.fadeToBlack = true},
  };
}

Scene5040::Scene5040(KestravelEngine &engine) : PlayableScene(engine, scene5040Config()) {}

void Scene5040::initializeCustomPreviewState() {
  if (flag(kKarlPhase) != kKarlMines) return;
  karl().enter(kPausing);
  layers().resetLayer(kKarlLayer, karl().position());
  _karlKeepsStill = true;
}

void Scene5040::buildLook(SceneLook &look) {
  placeKarlsSpots(look);
  layers().setLayerVisible(kKarlLayer, flag(kKarlPhase) != kKarlGone);
  if (flag(kKarlPhase) == kKarlGone) look.patch(6).patch(8);
  if (flag(kPillboxExit) == kPillboxLeft) look.patch(13);

  look.turnItem(kInsideBoxPiece, kBoxSpot);
  if (flag(kMineBox) == kSockSeen) look.turnItem(kInsideBoxPiece, kSockSpot);
  if (flag(kMineBox) == kKeySeen) look.turnItem(kInsideBoxPiece, kKeySpot);
  if (flag(kKarlMet)) look.name(kKarlSpot, kKnownKarlName);
  if (engine().restoredContentEnabled()) look.relationHandler(kGive, DuzItem::kDowsingRod, kKarlSpot, kOfferRodHandler);
}

// His poses overlap, so the mask cuts the place into pieces, whose meaning follows what he does.
void Scene5040::placeKarlsSpots(SceneLook &look) {
  enum : uint8 { kWhileIdle, kInPose, kWhileMining, kInPause, kOnceGone, kColumns };
  // clang-format off
  static constexpr struct {
    uint8 piece, item[kColumns];
  } kPieces[] = {
      {3,  {0,         0,         0,         0,          kHoleSpot}},
      {4,  {kKarlSpot, kKarlSpot, 0,         0,          0}},
      {5,  {0,         kPoseSpot, 0,         0,          0}},
      {6,  {0,         0,         0,         kPauseSpot, 0}},
      {11, {0,         0,         kKarlSpot, kPauseSpot, 0}},
      {12, {kKarlSpot, kKarlSpot, 0,         kPauseSpot, 0}},
      {13, {0,         13,        13,        13,         0}},
      {14, {kKarlSpot, kKarlSpot, kKarlSpot, kKarlSpot,  0}},
      {15, {0,         0,         kKarlSpot, kKarlSpot,  0}},
      {16, {0,         0,         kKarlSpot, kKarlSpot,  kHoleSpot}},
      {17, {0,         0,         0,         0,          kKarlSpot}},
  };
  // clang-format on

  uint8 column = kOnceGone;
  if (flag(kKarlPhase) == kKarlIdles) column = _karlKeepsStill ? kInPose : kWhileIdle;
  if (flag(kKarlPhase) == kKarlMines) column = _karlKeepsStill ? kInPause : kWhileMining;
  for (const auto &row : kPieces) look.turnItem(row.piece, row.item[column]);
}

void Scene5040::advanceCustomGameplayLoop(uint32) {
  const bool still = karl().state() == kHoldingPose || karl().state() == kPausing;
  if (std::exchange(_karlKeepsStill, still) != still) applySceneStateToHotspotsAndPatches();
}

// While he mines he talks with his four frames in their order.
void Scene5040::advancePrimarySpeechAnimation(uint32 ms) {
  if (!isPrimarySpeaking() || speech().primary.turn().group != kMiningKarl)
    return PlayableScene::advancePrimarySpeechAnimation(ms);
  const Speaker &mouth = kSpeakers[kMiningKarl];
  _miningMouth = (_miningMouth + _miningMouthClock.consumeFrames(ms)) % mouth.frames;
  layers().setLayerFrame(kKarlLayer, mouth.restFrame + _miningMouth);
}

// ---- Coming and going

void Scene5040::arrive() {
  whileFrozen(kKarlLayer, [this] { arriveByCart(*this, kRide); });
  walkActiveActorTo(flag(kMinersGallerySeen) ? SceneActorPose{414, 370, kLeft} : SceneActorPose{536, 353, kUpLeft});
  sayOnce(kMinersGallerySeen, cue(0));
}

void Scene5040::findWhatKarlLeft() {
  {
    const OpenFloor anywhere(*this);
    arriveByCart(*this, kRide);
    sequence().actorPath({568, 325, kUpLeft}).say(staticCue(208));
    turnOnTheSpot(kUpRight);
    sequence()
        .say(8)
        .actorReplacement(ActionOverlaySpec(15, 14, 75).bookendWithLastFrame().resourcePatchAt(6, 14))
        .commitAndShow(kPillboxExit, kFindTaken)
        .giveItem(DuzItem::kKarlsFind)
        .actorPath({520, 350, kLeft});
  }
  setActiveActorPose(actorPose());  // in the region that is really there
}

void Scene5040::leave() { leaveByCart(*this, kCartStop); }

void Scene5040::lookIntoBox() {
  if (flag(kMineBox) == kKeyTaken) return say(kBoxText, 2);
  const bool sockGone = flag(kMineBox) >= kSockTaken;
  sequence().say(kBoxText, sockGone).commitAndShow(kMineBox, sockGone ? kKeySeen : kSockSeen);
}

void Scene5040::takeSock() {
  whileFrozen(kKarlLayer, [this] { runPickup(kSockPickup); });
}

void Scene5040::takeKey() {
  whileFrozen(kKarlLayer, [this] { runPickup(kKeyPickup); });
}

// ---- Karl

RandomIdleAnimation &Scene5040::karl() { return idle(kKarlLayer); }

void Scene5040::talk() {
  if (flag(kKarlPhase) != kKarlIdles) return say(2, flag(kKarlPhase) == kKarlMines);

  Conversation talk(*this, kChoices, kKarl);
  say(kChoiceText, 0);
  calmKarl();
  sayAs(kKarl, kReplyText, 0);
  if (!flag(kKarlMet)) {
    talk.exchange(1, 1);
    if (engine().restoredContentEnabled()) talk.exchange(2, 2);
    sequence().commitAndShow(kKarlMet);
  }
  talk.run();
  karl().resume();
}

// He ends his gesture, or goes through his pose without holding it, and is then held at rest.
void Scene5040::calmKarl() {
  karl().hold();
  if (karl().state() == kResting) return;
  if (karl().state() == kHoldingPose) karl().enter(kLeavingPose);
  const uint8 last = kKarlIdle[karl().state() == kGesturing ? kGesturing : kLeavingPose].last;
  playAnimationFrames(kKarlLayer, AnimationFrameRange(karl().position(), last, 75));
  karl().enter(kResting);
  layers().setLayerFrame(kKarlLayer, karl().position());
}

void Scene5040::offerRod() {
  if (!engine().restoredContentEnabled()) return say(kWillNotGive);
  if (flag(kRodSwap) == kRodSwapped) return say(kOfferText, 2);
  say(kOfferText, 0);
  calmKarl();
  sayAs(kKarl, kOfferText, 1);
  karl().resume();
}

void Scene5040::swapRod() {
  static constexpr uint8 kFrames[] = {11, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 11};

  if (flag(kRodSwap) == kRodUnheardOf) return say(kRefusal);
  if (flag(kRodSwap) == kRodSwapped) return say(kRodText, 1);

  walkActiveActorTo({363, 307, kUpRight});
  if (karl().state() != kHoldingPose) {
    sequence().actorPath(kWatchingKarl).say(kWrongMoment);
    return;
  }

  setFlag(kRodSwap, kRodSwapped);
  karl().hold();
  sequence().actorReplacement(ActionOverlaySpec(11, 12, kFrames, 40)).actorPath(kWatchingKarl);
  say(kRodText, 0);
  startKarlMining();
  turnOnTheSpot(kDown);
  sequence().commitAndShow(kKarlPhase, kKarlMines).say(kRodText, 4);
}

void Scene5040::startKarlMining() {
  static constexpr uint8 kAfterMouth[] = {48, 49, 50, 49};  // the position that follows each of his talking frames

  playAnimationFrames(kKarlLayer, AnimationFrameRange(31, 46, 75));
  sayAs(kMiningKarl, kRodText, 3);
  playAnimationFrames(kKarlLayer, AnimationTransition(kAfterMouth[_miningMouth], 56, 57, 75));
  karl().resume(kFirstStrokes);
}

void Scene5040::leavePillbox() {
  walkActiveActorTo({447, 335, kUpLeft});
  if (karl().state() != kPausing) {
    turnOnTheSpot(kDown);
    return say(kWrongMoment);
  }

  karl().hold();
  sequence()
      .actorReplacement(ActionOverlaySpec(12, 12, 75).bookendWithLastFrame().reverse())
      .useUpItem(DuzItem::kMagneticPillboxWithDrink)
      .actorPath(poseAt(kWatchingKarl, kDown))
      .say(13);
  leave();
  setFlag(kPillboxExit, kPillboxLeft);
  setFlag(kKarlPhase, kKarlGone);
  setFlag(kLastCartTrip, kTripFromKarlsPillbox);
}

}  // namespace

std::unique_ptr<GameScene> createScene5040(KestravelEngine &engine) { return std::make_unique<Scene5040>(engine); }

}  // namespace Kestravel
