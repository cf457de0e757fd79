// The mummy's hall. He sees Duz out again until the princess comes for him; then the staff opens the stone door.
#include "chapter2/egypt.h"
#include "chapter2/mummy_talk.h"
#include "interface/inventory_handlers.h"
#include "scene/blinking_idle.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// The story flags decide who stands in the hall, and the entry state decides which script starts.
// buildLook and arriveFromPyramid both ask princessComes, so the figure on show fits the script
// that follows. Audiences end at the pyramid or in the treasure room, and the two return scripts
// shut the stone door again.
struct Scene2100 final : PlayableScene {
  explicit Scene2100(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  bool princessComes() const;

  void arriveFromPyramid();
  void meetPrincess();
  void meetMummyAgain();
  void walkOut(Common::Point door);
  void speakInEitherPose(uint8 upright, uint16 text, uint8 variant, uint8 uprightAgain);
  void mummySays(uint8 variant);

  void followToTreasure();
  void hearOfTreasure();
  void returnWithMummy();
  void returnAlone();

  void takeStaff();
  void openStoneDoor();
  void chant();
};

// These are indices into kLayers, so a new layer must be added at the same place in both.
enum : uint8 { kMummyLayer, kDoorLayer, kPrincessLayer, kGestureLayer, kLeadingLayer, kReturningLayer, kCeremonyLayer };
enum : uint8 { kMummy, kPosedMummy, kPrincess, kPosedPrincess, kGesturingMummy };  // speakers
constexpr uint8 kStaffSpot = 5, kDoorDepth = 2, kDoorSound = 16;
constexpr uint16 kPrincessText = 7;
// Three uses: the start pose, the place for an audience, and the end of the walk in
// returnWithMummy.
constexpr SceneActorPose kBeforeMummy = {631, 360, kUpRight};
constexpr Common::Point kWayOut = {944, 442};

// Positions 5 to 8 lead into the second pose, 9 is its rest position and repeats picture 8, and 14
// to 17 lead back to picture 0. speakInEitherPose relies on these numbers.
constexpr uint8 kMummyFrames[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 8, 9, 10, 11, 12, 7, 6, 5, 0};
constexpr uint8 kDoorFrames[] = {0, 0, 1, 2, 3, 4, 5, 6, 7, 8};
constexpr uint8 kPrincessFrames[] = {0, 1, 2,  3,  4,  5,  6,  7,  8,  8,  9,  10, 11, 12, 8,  7, 6,
                                     5, 0, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26};
// clang-format off
constexpr uint8 kGestureFrames[] = {
    19, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21,  // he sets off
    22, 22, 23, 24, 25, 26, 27, 28, 29,                                                // from 23: a short gesture
    24, 24, 25, 26, 27, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41, 42, 43, 44};   // from 32: a long one
// clang-format on
constexpr uint8 kLeadingFrames[] = {1,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13,
                                    14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26};
// Position 0 repeats the first picture; position 6 shows the last one, 5, on which the kBack state
// stays.
constexpr uint8 kReturningFrames[] = {0, 0, 1, 2, 3, 4, 5};
// The chant and the opening of the door share this table: 0 to 3 lead in, 4 to 29 belong to the
// states of kCeremony, and openStoneDoor goes on from 31, which shows picture 25.
constexpr uint8 kCeremonyFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 11, 12, 13, 14, 15,
                                     16, 17, 18, 19, 20, 21, 22, 23, 24, 11, 8,  9,  10, 25, 26, 27, 28, 29,
                                     30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41, 42, 43, 44, 45, 46};

// clang-format off
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 5, .frames = 13, .map = kMummyFrames},
    {.chunk = 12, .frames = 9, .map = kDoorFrames, .visible = false},
    hiddenInFront(7, 27, kPrincessFrames),
    hiddenInFront(14, 45, kGestureFrames),
    hiddenInFront(15, 27, kLeadingFrames),
    hiddenInFront(6, 6, kReturningFrames),
    hiddenInFront(16, 47, kCeremonyFrames),
};
// clang-format on

enum : uint8 { kShortFirst, kLongFirst, kShortGesture, kLongGesture };
// The rows stand in the order of the enum, whose values serve as state numbers. The two first
// states include the doubled opening position and are not returned to: kShortFirst runs from 23
// and shows picture 22 twice, while each later short gesture starts at 24 and shows it once.
constexpr IdleState kGestures[] = {
    /* kShortFirst */ {.first = 23, .last = 31, .next = kShortGesture, .chances = {{{2, kLongGesture}}}},
    /* kLongFirst */ {.first = 32, .last = 51, .next = kShortGesture, .chances = {{{2, kLongGesture}}}},
    /* kShortGesture */ {.first = 24, .last = 31, .next = kShortGesture, .chances = {{{2, kLongGesture}}}},
    /* kLongGesture */ {.first = 33, .last = 51, .next = kShortGesture, .chances = {{{2, kLongGesture}}}},
};

enum : uint8 { kComingBack, kBack };
// kBack is a single position that follows itself, so the figure comes to rest there while the door
// is still moving.
constexpr IdleState kReturn[] = {
    /* kComingBack */ {.first = 0, .last = 5, .next = kBack},
    /* kBack */ {.first = 6, .last = 6, .next = kBack},
};

enum : uint8 { kShortRite, kToLongRite, kLongRite, kToShortRite };
// The two rites repeat until their chance sends them into a transition. A transition has no chance
// of its own and so runs through to the other rite: from 8 the long one is reached by way of 9 to
// 11, and from 25 the short one by way of 26 to 29.
constexpr IdleState kCeremony[] = {
    /* kShortRite */ {.first = 4, .last = 8, .next = kShortRite, .chances = {{{2, kToLongRite}}}},
    /* kToLongRite */ {.first = 9, .last = 11, .next = kLongRite},
    /* kLongRite */ {.first = 12, .last = 25, .next = kLongRite, .chances = {{{2, kToShortRite}}}},
    /* kToShortRite */ {.first = 26, .last = 29, .next = kShortRite},
};

// These figures move by themselves, so a script that plays frames on the princess, gesture or
// ceremony layer holds its idle first.
constexpr IdleFigure kIdles[] = {
    {.layer = kPrincessLayer, .millis = 125, .states = kBlinkingIdle},
    {.layer = kGestureLayer, .millis = 85, .states = kGestures},
    {.layer = kReturningLayer, .millis = 85, .states = kReturn},
    {.layer = kCeremonyLayer, .millis = 75, .states = kCeremony},
};

// Each posed row must come right after its upright one, because speakInEitherPose adds 1 to the
// speaker. The gesturing mummy has no layer here, since the idle on kGestureLayer moves him while
// he talks.
constexpr Speaker kSpeakers[] = {
    {.anchor = {743, 131}, .colour = kMummyColour, .layer = kMummyLayer, .millis = 125},
    {.anchor = {743, 131}, .colour = kMummyColour, .layer = kMummyLayer, .restFrame = 9, .millis = 125},
    {.anchor = {755, 161}, .colour = kMummyColour, .layer = kPrincessLayer, .millis = 125},
    {.anchor = {755, 161}, .colour = kMummyColour, .layer = kPrincessLayer, .restFrame = 9, .millis = 125},
    {.anchor = {700, 175}, .colour = kMummyColour},
};

// princessComes names the same two states to tell a return from the treasure room from an arrival
// from the pyramid; a new way in has to be considered in both places.
constexpr SceneEntry kEntries[] = {
    {.state = kHallWithMummy, .from = {464, 332, kRight}, .then = script<&Scene2100::returnWithMummy>()},
    {.state = kHallFromTreasureRoom,
     .from = {263, 288, kRight},
     .to = {496, 380},
     .fadesIn = true,
     .then = script<&Scene2100::returnAlone>()},
    {.from = poseAt(kWayOut, kLeft), .fadesIn = true, .then = script<&Scene2100::arriveFromPyramid>()},
};

constexpr Pickup kStaffPickup = {
    .flag = kRaStaffTaken,
    .changesAt = 5,
    .gives = DuzItem::kRaStaff,
    .chunk = 11,
    .frames = 14,
    .extra = Extra::kHoldFirst,
    .holdsLastFrame = false,
    .done = kDoneAlready,
    .after = kGotIt,
};

// clang-format off
constexpr SceneAction kActions[] = {
    says(InventoryHandler::kStoneDoorRemark, staticCue(130)),
    runs<&Scene2100::openStoneDoor>(InventoryHandler::kOpenStoneDoor),
    saysEach(301, 302, 0),
    leavesTo(303, kPyramidFromHall),
    saysEach(304, 306, 2),
    runs<&Scene2100::openStoneDoor>(307),
    runs<&Scene2100::takeStaff>(308),
};
// clang-format on

PlayableSceneConfig scene2100Config() {
  return {
      .sceneId = 2100,
      .layout = {17, 5, 16},
      .viewport = {200, 200, 264},
      .startPose = kBeforeMummy,
      .checksVoices = true,
      .walkableRegions = regions(1),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .walkArea = {.minX = 280},
      .ambience = {.firstCue = 14, .cues = 3},
      .exit = {.fadeToBlack = true},
  };
}

Scene2100::Scene2100(KestravelEngine &engine) : PlayableScene(engine, scene2100Config()) {}

void Scene2100::buildLook(SceneLook &look) {
  // The staff can be seen only after the princess has left the pool and until Duz takes it.
  // Otherwise its spot is removed as well, so that picture and clickable place agree.
  if (flag(kPrincessLeftPool) && !flag(kRaStaffTaken))
    look.patch(10);
  else
    look.patch(9).removeItem(kStaffSpot);

  // Patch and depth threshold change together with the door: 325 when it is open, 10 when it is
  // shut.
  if (flag(kStoneDoorOpen))
    look.patch(13).depthThreshold(kDoorDepth, 325);
  else
    look.patch(8).depthThreshold(kDoorDepth, 10);

  // At most one of the two is shown. Once the stage is kPrincessHasCome both stay hidden, and with
  // kMummyBack the mummy is there again.
  layers().setLayerVisible(kPrincessLayer, princessComes());
  layers().setLayerVisible(kMummyLayer, !princessComes() && flag(kPrincessStage) != kPrincessHasCome);
}

bool Scene2100::princessComes() const {
  // The stage test makes this true for one meeting only: meetPrincess sets kPrincessHasCome, and
  // from then on the answer is false.
  const bool fromPyramid = mainFlowState() != kHallWithMummy && mainFlowState() != kHallFromTreasureRoom;
  return fromPyramid && flag(kPrincessLeftPool) && flag(kPrincessStage) == kPrincessNotCome;
}

// ---- Audiences

void Scene2100::arriveFromPyramid() {
  // The order matters. The princess is asked for first, and a hall that she has already emptied
  // needs no audience, so Duz just walks in and may stay.
  if (princessComes()) return meetPrincess();
  if (flag(kPrincessStage) == kPrincessHasCome) {
    walkActiveActorTo({730, 410, kUpLeft});
    return;
  }

  walkActiveActorTo(kBeforeMummy);
  // After either talk Duz is walked out again, unless talkToMummy returns true. Then
  // followToTreasure leaves by the other door, and walkOut must not run.
  if (flag(kPrincessStage) == kMummyBack)
    meetMummyAgain();
  else if (talkToMummy(*this, false, [this](uint8 reply) { mummySays(reply); }))
    return followToTreasure();
  walkOut(kWayOut);
}

void Scene2100::meetPrincess() {
  walkActiveActorTo({862, 401, kUpLeft});
  // Her blinking must stop before the scripted frames use the same layer.
  idle(kPrincessLayer).hold();
  speakInEitherPose(kPrincess, kPrincessText, 0, 18);
  // She leaves during positions 19 to 32. Duz starts walking at 25 and may still be on his way
  // when her frames end, so the walk is finished before he speaks.
  playAnimationFrames(
      kPrincessLayer,
      AnimationFrameRange(19, 32, 85).unskippable().noFinalFrameDelay().actorPathAt(25, {641, 401, kRight}, 0, 75));
  sequence().commitAndShow(kPrincessStage, kPrincessHasCome);
  finishConcurrentActorPath();
  say(kPrincessText, 1);
}

void Scene2100::meetMummyAgain() {
  constexpr uint16 kText = 6;
  // One count runs through two texts: 0, 2 and 4 are Duz's lines in text 6, while 1 and 3 are the
  // mummy's in kReplyText.
  say(kText, 0);
  mummySays(1);
  say(kText, 2);
  mummySays(3);
  say(kText, 4);
}

void Scene2100::walkOut(Common::Point door) {
  sequence().actorPath(poseAt(door, kKeepFacing)).leaveTo(kPyramidFromHall);
}

// The posed speaker's row follows the upright one's.
void Scene2100::speakInEitherPose(uint8 upright, uint16 text, uint8 variant, uint8 uprightAgain) {
  // Half of the time the line is simply spoken upright. The caller's line is said exactly once
  // either way.
  if (oneIn(2)) return sayAs(upright, text, variant);
  const uint8 layer = speaker(upright).layer;
  // Into the pose, the line, and back. The way back starts at 14 for both figures but differs in
  // length: the mummy's ends at 17 (pictures 7, 6, 5, 0) and the princess's at 18 (8, 7, 6, 5, 0),
  // which is why the last position is a parameter.
  sequence()
      .layerFrames(layer, AnimationFrameRange(5, 8, 85).unskippable().noFinalFrameDelay())
      .sayAs(upright + 1, text, variant)
      .layerFrames(layer, AnimationFrameRange(14, uprightAgain, 85).unskippable().noFinalFrameDelay());
}

void Scene2100::mummySays(uint8 variant) { speakInEitherPose(kMummy, kReplyText, variant, 17); }

// ---- To the treasure room and back

void Scene2100::followToTreasure() {
  // The gesture layer and then the leading layer draw the mummy from here on, so his standing
  // figure must go or he would be seen twice.
  layers().setLayerVisible(kMummyLayer, false);
  hearOfTreasure();

  AnimationFrameRange leading = AnimationFrameRange(0, 26, 85).unskippable().noFinalFrameDelay();
  // The door sounds from position 3 to 14, and at 14 Duz sets off after the mummy. His walk can
  // outlast the frames and is waited for below.
  leading.soundAt(3, kDoorSound).stopSoundAt(14).actorPathAt(14, {437, 337, kKeepFacing}, kKeepCel, 75);
  layers().showLayerAtFrame(kLeadingLayer, 0);
  playAnimationFrames(kLeadingLayer, leading);
  finishConcurrentActorPath();
  // The door is left open in the flags; returnWithMummy or returnAlone clears that when Duz comes
  // back.
  sequence().commit(kStoneDoorOpen).leaveTo(kTreasureRoomWithMummy);
}

void Scene2100::hearOfTreasure() {
  idle(kGestureLayer).hold();
  layers().showLayerAtFrame(kGestureLayer, 0);
  // Duz turns towards the mummy on the spot while the first gesture plays.
  startConcurrentActorPath(poseAt(kBeforeMummy, kRight), 0, 75);
  playAnimationFrames(kGestureLayer, AnimationFrameRange(0, 22, 85).unskippable().noFinalFrameDelay());
  finishConcurrentActorPath();

  // The idle takes over where the frames stopped: they end at 22, and both first states begin a
  // new gesture after it. The four lines are spoken over whatever gestures come up.
  idle(kGestureLayer).resume(oneIn(2) ? kLongFirst : kShortFirst);
  for (uint8 variant = 19; variant <= 22; ++variant) sayAs(kGesturingMummy, kReplyText, variant);
  settleIdle(kGestureLayer);
  layers().setLayerVisible(kGestureLayer, false);
}

void Scene2100::returnWithMummy() {
  setActiveActorPose(actorPose(), 5);
  // The returning layer shows the mummy here, and its idle brings him in while the door frames and
  // Duz's walk run side by side.
  layers().setLayerVisible(kMummyLayer, false);
  layers().showLayerAtFrame(kReturningLayer, 0);
  layers().showLayerAtFrame(kDoorLayer, 0);
  startConcurrentActorPath(kBeforeMummy, 0, 75);
  playAnimationFrames(kDoorLayer, AnimationFrameRange(0, 9, 75).unskippable().noFinalFrameDelay());
  finishConcurrentActorPath(false);

  layers().setLayerVisible(kReturningLayer, false);
  layers().setLayerVisible(kDoorLayer, false);
  // With the flag at 0 buildLook gives the shut door and, unless the princess has come, the
  // standing mummy. Both moving layers are hidden first so that they don't cover them.
  sequence().commitAndShow(kStoneDoorOpen, 0);
  // The result is not needed: after this talk Duz is walked out in any case.
  talkToMummy(*this, true, [this](uint8 reply) { mummySays(reply); });
  walkOut({953, 443});
}

void Scene2100::returnAlone() {
  // Only this way in moves the door to the foreground; returnWithMummy leaves it in the stratum of
  // the table.
  layers().setLayerStratum(kDoorLayer, SceneAnimationStratum::kForeground);
  layers().showLayerAtFrame(kDoorLayer, 0);
  playAnimationFrames(kDoorLayer, AnimationFrameRange(0, 9, 75).unskippable().noFinalFrameDelay());
  layers().setLayerVisible(kDoorLayer, false);
  sequence().commitAndShow(kStoneDoorOpen, 0);
}

// ---- The staff and the stone door

void Scene2100::takeStaff() {
  // Before the princess has left the pool there is no staff to see, and Duz gives the same answer
  // as when it has already been taken.
  if (!flag(kPrincessLeftPool)) return say(kStaffPickup.done);
  runPickup(kStaffPickup);
}

void Scene2100::openStoneDoor() {
  if (!hasInventoryItem(DuzItem::kRaStaff)) return say(1);
  walkActiveActorTo({586, 355, kLeft});

  // The ceremony pictures take the place of the actor. He stays hidden to the end, because the
  // method finishes by leaving the room.
  HiddenActor inTheFrames(*this);
  inTheFrames.keep();
  chant();
  // Position 31 is played once by itself so that the door's sound starts after it has been shown;
  // then the frames go on from 31 to 51.
  sequence()
      .layerFrames(kCeremonyLayer, AnimationFrameRange(31, 31, 75).unskippable())
      .sound(kDoorSound)
      .layerFrames(kCeremonyLayer, AnimationFrameRange(31, 51, 75).unskippable().noFinalFrameDelay())
      .stopSound()
      .commit(kStoneDoorOpen)
      .leaveTo(kTreasureRoomFromHall);
}

void Scene2100::chant() {
  RandomIdleAnimation &rite = idle(kCeremonyLayer);
  rite.hold();
  layers().showLayerAtFrame(kCeremonyLayer, 0);
  playAnimationFrames(kCeremonyLayer, AnimationFrameRange(0, 3, 75).unskippable());

  rite.resume(kShortRite);
  for (uint8 variant = 0; variant <= 3; ++variant) say(5, variant);
  // A transition is allowed to finish, so the chant ends in one of the two rites and not halfway
  // between them.
  waitWhile([&] { return rite.state() == kToLongRite || rite.state() == kToShortRite; }, false);
  settleIdle(kCeremonyLayer);
}

}  // namespace

std::unique_ptr<GameScene> createScene2100(KestravelEngine &engine) { return std::make_unique<Scene2100>(engine); }

}  // namespace Kestravel
