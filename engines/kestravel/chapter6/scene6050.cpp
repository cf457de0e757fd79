// The museum's entrance: the guard before the corridor, the display case, and the locked door to the hideout.
#include "chapter6/studio.h"
#include "interface/inventory_handlers.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Sprites that show Duz together with what he handles.
struct Clip {
  uint8 chunk;
  // Pictures in the chunk, not steps played: the lock clips have 11 pictures but a map of 37
  // positions.
  uint16 frames;
  std::span<const uint8> map = {};
};

// Runs the museum entrance, where the guard, the display case and two locks share the clip layer
// for pictures that include Duz. kMuseumGuardPresent decides who can be talked to and whether the
// case can be robbed, and buildLook adjusts spots, walk points and patches to the flags. Guard
// scenes start with guardLooksUp and close with guardLooksDown, so his idle state matches his
// posture.
struct Scene6050 final : PlayableScene {
  explicit Scene6050(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void drawCustomComposite() override;

  void fadeIn();

  void talkToGuard();
  void enterCorridor();
  void winOverGuard();
  void guardLooksUp();
  void guardLooksDown();
  void guardGestures(uint16 text, uint8 variant);
  void moveGuard(uint8 from, uint8 to);

  void robDisplayCase();
  void openDisplayCase();
  void lookAtHideoutDoor() { say(flag(kHideoutLockPicked) ? 6 : 4); }
  void pickHideoutLock();
  void pickOtherLock();
  void playAndHoldClip(const Clip &clip, AnimationFrameRange range);
  void playClip(const Clip &clip, AnimationFrameRange range);

  TimedAnimationChannel _casePartClock;  // stands still until the part moves by itself
  // Held in the object rather than in a flag. It covers the time from the lid opening until
  // kDisplayCaseEmptied takes over in buildLook.
  bool _caseOpened = false;
};

enum : uint8 { kGuardLayer, kCasePartLayer, kClipLayer };
enum : uint8 { kGuard, kGesturingGuard };  // speakers
// Indices into kGuardIdle. guardLooksUp also relies on the order: the states with a raised head
// come last.
enum : uint8 { kResting, kStirring, kLookingUp, kBlinking };
enum : uint8 { kCorridorSpot = 1, kCaseSpot = 2, kGuardSpot = 7, kRestOfGuardSpot = 9 };
// Positions in kGuardFrames: 50 to 57 raise the head through pictures 0 to 7, and 58 to 62 raise
// the hand from picture 7 through 12 to 15. Played the other way round, they lower them.
enum : uint8 { kHeadDown = 50, kHeadUp = 57, kHandDown, kHandUp = 62 };  // the guard's positions
constexpr Remark kNothingLeftInCase = staticCue(213, 0, 2), kLockHolds = cue(13);
constexpr uint8 kClipMillis = 40;

// The ends of the movements match the poses that follow. Position 57 shows picture 7, as does the
// looking-up state at 40; position 62 shows picture 15, as does the gesturing speaker's rest frame
// 45.
constexpr uint8 kGuardFrames[] = {0,  20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 21, 21, 21, 21, 21,
                                  21, 21, 21, 20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 20, 0,  7,  8,
                                  9,  10, 11, 15, 16, 17, 18, 19, 0,  1,  2,  3,  4,  5,  6,  7,  7,  12, 13, 14, 15};

constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 7, .frames = 22, .map = kGuardFrames},
    {.chunk = 13, .frames = 15, .visible = false},
    {.visible = false},
};

// Positions 0 to 12 end on picture 0, where winOverGuard holds the clip, and 13 to 24 run on from
// picture 1 to 12.
constexpr uint8 kGiftFrames[] = {0, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
// Pictures 7 to 13 appear twice each at positions 16 to 29, in step with the doubled entries of
// kPartFrames in openDisplayCase.
constexpr uint8 kCaseFrames[] = {0, 18, 17, 16, 15, 14, 15, 16, 17, 18, 1,  2,  3,  4,  5, 6,
                                 7, 7,  8,  8,  9,  9,  10, 10, 11, 11, 12, 12, 13, 13, 6, 5,
                                 4, 3,  2,  1,  18, 17, 16, 15, 14, 15, 16, 17, 18, 19};
constexpr uint8 kLockFrames[] = {0, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 1, 2, 1, 0, 1, 2, 1, 0,
                                 1, 2, 1, 0, 1, 2, 1, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
constexpr Clip kAtHideoutLock = {8, 11, kLockFrames}, kAtOtherLock = {9, 11, kLockFrames};
constexpr Clip kAtGuardsDesk = {10, 13, kGiftFrames};
constexpr Clip kOpeningCase = {14, 20, kCaseFrames}, kReachingIntoCase = {15, 13};

constexpr IdleState kGuardIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{15, kStirring}}}},
    /* kStirring */ {.first = 1, .last = 39, .next = kResting},
    /* kLookingUp */ {.first = 40, .last = 40, .next = kLookingUp, .chances = {{{15, kBlinking}}}, .millis = 75},
    /* kBlinking */ {.first = 44, .last = 44, .next = kLookingUp, .millis = 75},
};
constexpr IdleFigure kIdles[] = {{.layer = kGuardLayer, .millis = 125, .states = kGuardIdle}};

constexpr Speaker kSpeakers[] = {
    {.anchor = {350, 110}, .colour = kGuardColour, .layer = kGuardLayer, .restFrame = 40, .idleAfter = kLookingUp},
    {.anchor = {350, 110}, .colour = kGuardColour, .layer = kGuardLayer, .restFrame = 45, .idleAfter = kLookingUp},
};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 1, .reply = 1, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .once = true},
    {.choice = 4, .line = 2, .reply = kNoReply, .move = Move::kEnd},
};
// clang-format on

constexpr SceneActorPose kInside = {775, 374, kLeft};
constexpr SceneScript kFadeIn = script<&Scene6050::fadeIn>();
// The last entry names no state and serves as the general case: Duz stands inside and the picture
// fades in.
constexpr SceneEntry kEntries[] = {
    {.state = kMuseumFromGrounds, .music = 14, .from = {944, 400, kLeft}, .then = kFadeIn},
    {.state = kMuseumFromCorridor, .from = {80, 332, kRight}, .then = kFadeIn},
    {.state = kMuseumFromHideout, .sound = kDoorShutsSound, .from = {754, 310, kLeft}, .then = kFadeIn},
    {.from = kInside, .then = kFadeIn},
};

// clang-format off
constexpr SceneAction kActions[] = {
    says(InventoryHandler::kMuseumRemark, kNothingLeftInCase),
    saysEach(301, 303, 1),
    leavesTo(304, kGroundsFromMuseum),
    runs<&Scene6050::lookAtHideoutDoor>(305),
    says(306, 5),
    saysBy(307, 4, {kHideoutLockPicked}),
    says(308, 5),
    runs<&Scene6050::talkToGuard>(309),
    says(310, 7),
    runs<&Scene6050::enterCorridor>(311),
    saysEach(312, 313, 9),
    runs<&Scene6050::winOverGuard>(314),
    runs<&Scene6050::robDisplayCase>(315),
    runs<&Scene6050::pickHideoutLock>(316),
    runs<&Scene6050::pickOtherLock>(317),
};
// clang-format on

PlayableSceneConfig scene6050Config() {
  return {
      .sceneId = 6050,
      .layout = {16, 5, 15},
      .viewport = {256, 128, 256},
      .startPose = kInside,
      .walkableRegions = regionsUpTo(2),
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .walkArea = {.minX = 276},
      .ambience = kMuseumMusic,
      .exit = {.fadeToBlack = true},
  };
}

Scene6050::Scene6050(KestravelEngine &engine) : PlayableScene(engine, scene6050Config()) {}

void Scene6050::buildLook(SceneLook &look) {
  // Visibility follows the flag whenever the look is built, so the guard's picture and his spots
  // change together.
  layers().setLayerVisible(kGuardLayer, flag(kMuseumGuardPresent));
  if (flag(kMuseumGuardPresent))
    look.turnItem(kRestOfGuardSpot, kGuardSpot).relationMovement(kUse, DuzItem::kKarlsFind, kCaseSpot, kTurnsOnly);
  else
    look.turnItem(kGuardSpot, kCorridorSpot).removeItem(kRestOfGuardSpot);

  // Before the museum is unlocked, Duz stops at y 357, the same point enterCorridor sends him to
  // when the guard objects. Afterwards he walks on to y 310.
  if (flag(kMuseumUnlocked))
    look.walkPoint(kCorridorSpot, {276, 310}).facing(kCorridorSpot, kUpRight);
  else
    look.walkPoint(kCorridorSpot, {276, 357}).facing(kCorridorSpot, kUp);

  if (_caseOpened) look.patch(11);
  // Comes after the open case so that patch 12 follows patch 11. The use relation now leads to the
  // remark that nothing is left, and Duz just turns towards the case.
  if (flag(kDisplayCaseEmptied)) {
    look.patch(12).relationHandler(kUse, DuzItem::kKarlsFind, kCaseSpot, InventoryHandler::kMuseumRemark);
    look.relationMovement(kUse, DuzItem::kKarlsFind, kCaseSpot, kTurnsOnly);
  }
}

void Scene6050::advanceCustomGameplayLoop(uint32 ms) {
  // An update may span several periods of the clock, so the part advances once for each. With the
  // clock reset to its empty state, the part stands still.
  for (unsigned ticks = _casePartClock.consumeFrames(ms); ticks > 0; --ticks)
    layers().advanceLayerFrame(kCasePartLayer, 14);
}

void Scene6050::drawCustomComposite() {
  // Clip pictures contain Duz himself, so the actor is not drawn while one is on the layer.
  if (hasPicture(layers().layer(kClipLayer))) return drawLayerStack(SceneAnimationStratum::kBackground);

  // Depth follows Duz's y. At 323 he is behind the guard and both block groups; at 350 he is in
  // front of the guard but behind group 6; at 374 nothing here covers him.
  const bool behindGuard = actorPose().y <= 337;
  if (!behindGuard) drawSceneLayer(kGuardLayer);
  drawActionOverlayLayer();
  drawActor();
  if (behindGuard) {
    drawSceneLayer(kGuardLayer);
    drawBlocks(5);
  }
  if (actorPose().y <= 373) drawBlocks(6);
}

// The player may redirect the walk in.
void Scene6050::fadeIn() {
  sequence().fadeFromBlack();
  if (mainFlowState() == kMuseumFromGrounds) startPlayerDirectedActorPath(poseAt(kInside, kKeepFacing));
  if (mainFlowState() == kMuseumFromCorridor) startPlayerDirectedActorPath({234, 351, kKeepFacing});
}

// ---- The guard

void Scene6050::talkToGuard() {
  if (!flag(kMuseumGuardPresent)) return say(7);
  say(kChoiceText, 0);
  guardLooksUp();
  sayAs(kGuard, kReplyText, 0);

  Conversation talk(*this, kChoices);
  // Replaces the plain reply: about half the answers come with a raised hand. Both ways leave the
  // guard looking up for the next choice.
  talk.onReply = [this](uint8 reply, const DialogueRow *) {
    if (oneIn(2)) return guardGestures(kReplyText, reply);
    sayAs(kGuard, kReplyText, reply);
  };
  talk.run();
  guardLooksDown();
}

void Scene6050::enterCorridor() {
  if (flag(kMuseumUnlocked)) return leaveTo(kMuseumCorridorFromEntrance);
  if (!flag(kMuseumGuardPresent)) return say(9);
  guardLooksUp();
  sequence().sayAs(kGuard, 8).actorPath({276, 357, kUpRight});
  // The guard is already looking up, so the guardLooksUp call in there returns at once.
  talkToGuard();
}

void Scene6050::winOverGuard() {
  constexpr uint16 kText = 11;

  if (flag(kMuseumUnlocked)) return say(kText, 4);
  say(kText, 5);
  if (!flag(kMuseumGuardPresent)) return;

  guardLooksUp();
  // The last picture stays on the clip layer while the guard speaks, and playClip below carries on
  // from position 13.
  playAndHoldClip(kAtGuardsDesk, {0, 12, kClipMillis});
  sayAs(kGuard, kText, 0);
  playClip(kAtGuardsDesk, {13, 24, kClipMillis});
  say(kText, 1);
  guardGestures(kText, 2);
  say(kText, 3);
  guardLooksDown();
  sequence().commitAndShow(kMuseumUnlocked);
}

void Scene6050::guardLooksUp() {
  // Covers kLookingUp and kBlinking, so the head is not raised a second time.
  if (idle(kGuardLayer).state() >= kLookingUp) return;
  moveGuard(kHeadDown, kHeadUp);
  idle(kGuardLayer).resume(kLookingUp);
}

void Scene6050::guardLooksDown() {
  moveGuard(kHeadUp, kHeadDown);
  idle(kGuardLayer).resume(kResting);
}

void Scene6050::guardGestures(uint16 text, uint8 variant) {
  moveGuard(kHandDown, kHandUp);
  sayAs(kGesturingGuard, text, variant);
  moveGuard(kHandUp, kHandDown);
  idle(kGuardLayer).resume(kLookingUp);
}

void Scene6050::moveGuard(uint8 from, uint8 to) {
  // Left held on return; the callers resume the idle animation in the state that fits the new
  // posture, or speak first.
  idle(kGuardLayer).hold();
  playAnimationFrames(kGuardLayer, AnimationFrameRange(from, to, 125).unskippable().noFinalFrameDelay());
}

// ---- The display case and the locks

void Scene6050::robDisplayCase() {
  constexpr SceneActorPose kBeforeCase = {422, 350, kDown};

  if (flag(kMuseumGuardPresent)) return say(12, 2);
  if (flag(kDisplayCaseEmptied)) return say(kNothingLeftInCase);

  openDisplayCase();
  sequence().actorPath(kBeforeCase).say(12, 0).actorPath({464, 323, kUpRight});
  // The case counts as emptied from position 6, in the middle of the reach, so patch 12 shows
  // while Duz's hand is still in the picture.
  playClip(kReachingIntoCase,
           AnimationFrameRange(13, kClipMillis).holdFirstFrame().commitAndShowAt(6, kDisplayCaseEmptied));
  sequence().giveItem(DuzItem::kDisplayCaseFind).actorPath(kBeforeCase).say(12, 1);
}

void Scene6050::openDisplayCase() {
  static constexpr uint8 kPartFrames[] = {0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7};

  AnimationFrameRange opening(0, 45, kClipMillis);
  // The part follows the map for 15 positions, 16 to 30, ending on its picture 7.
  opening.layerVisibleAt(16, kCasePartLayer, true).mappedLayerFrames(kCasePartLayer, kPartFrames, 16);
  // From here the clock moves the part every 60 ms. The seven steps from picture 7 to 14 take 420
  // ms and fit into the rest of the clip, whose positions 31 to 44 last 560 ms.
  opening.callAt(30, [this] { _casePartClock = {60}; });
  opening.callAt(31, [this] { _caseOpened = true; }).patchAt(31);
  playClip(kOpeningCase, opening);
  // Stops the clock before the part is hidden, so later updates leave its layer alone.
  _casePartClock = {};
  layers().setLayerVisible(kCasePartLayer, false);
}

void Scene6050::pickHideoutLock() {
  playAndHoldClip(kAtHideoutLock, {0, 24, kClipMillis});
  // Having the wire is not enough: its art page must be the altered one. Once the lock is picked,
  // the flag alone opens the door, whatever the wire looks like.
  const bool wireFits = gameState().inventories[kOwnerDuz].artPage[DuzItem::kWire] == kAlteredWireArtPage;
  if (wireFits && !flag(kHideoutLockPicked)) {
    startRealtimeSecondarySpeechLine(13, 1);
    setFlag(kHideoutLockPicked);
  }
  // Tested again because the block above may just have set the flag. On failure the clip runs out
  // to position 36; on success it stops at 27 and holds there until the room is left.
  if (!flag(kHideoutLockPicked)) {
    playClip(kAtHideoutLock, {25, 36, kClipMillis});
    return say(kLockHolds);
  }
  playAndHoldClip(kAtHideoutLock, {25, 27, kClipMillis});
  // Lets the line started above finish before the door sound and the change of room.
  waitForRealtimeSpeech();
  sequence().sound(kDoorOpensSound).leaveTo(kHideoutFromMuseum);
}

void Scene6050::pickOtherLock() {
  playClip(kAtOtherLock, {0, 36, kClipMillis});
  say(kLockHolds);
}

// Leaves the last picture on the clip layer. As no actor is drawn meanwhile, a held clip has to be
// followed by playClip or by leaving the room.
void Scene6050::playAndHoldClip(const Clip &clip, AnimationFrameRange range) {
  playResourceLayerSequence(kClipLayer, clip.chunk, clip.frames, clip.map, range.unskippable(), false);
}

void Scene6050::playClip(const Clip &clip, AnimationFrameRange range) {
  playResourceLayerSequence(kClipLayer, clip.chunk, clip.frames, clip.map, range.unskippable().noFinalFrameDelay());
}

}  // namespace

std::unique_ptr<GameScene> createScene6050(KestravelEngine &engine) { return std::make_unique<Scene6050>(engine); }

}  // namespace Kestravel
