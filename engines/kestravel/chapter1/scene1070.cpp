// The room of Spencer, who knows the way to the pier, and Quasimodo, who can lift the grate. The kitchen opens later.
#include <utility>

#include "chapter1/mansion.h"
#include "chapter1/spencer_and_quasimodo.h"
#include "scene/conversation.h"

namespace Kestravel {
namespace {

// Runs a room where a figure at the back loops by itself, two men chat with each other, and
// talking to either of them moves the story on. The game loop drives the back layer and _pair,
// while kActions leads action numbers to the methods. What has happened is kept in game flags
// instead of in this object: the talks and pickups set them, and buildLook() derives items, names
// and patches from them. Both conversations hand their replies to _pair, whose waits end because
// the loop goes on calling _pair.advance() meanwhile.
struct Scene1070 final : PlayableScene {
  explicit Scene1070(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;

  uint8 nextBackFrame(uint8 frame);

  void enterKitchen();
  void takeBallAndChain();

  void talkToSpencer();
  void learnFromSpencer(Conversation &talk, uint8 effect);
  void notePier();
  void talkToQuasimodo();

  SpencerAndQuasimodo _pair{*this};
  TimedAnimationChannel _backClock{60};
  // Holds the loop frame to come back to, which is 3 or 15, so 0 is free to mean none.
  uint8 _backFrameAfterExcursion = 0;  // 0: there is no excursion
};

enum : uint8 {
  kKitchenDoorSpot = 2,
  kBlockedSpot,
  kMicrophoneSpot,
  kStandSpot,
  kSpotBehindStand = 8,
  kOpenDoorway,
  kBallSpot,
  kOpenDoorName = 12
};
// The steps are in order. talkToSpencer() tests for one exact step or for anything past kNoTopic,
// so a new value in between would change which choices are open.
enum : uint8 { kNoTopic, kTopicRaised, kPierMentioned, kPierKnown };                               // kSpencerProgress
enum : uint8 { kRaisesTopic = 1, kMentionsPier, kTellsWayToPier, kHintsAtShaker, kComesToGrate };  // effects

// The .reply of a row in kSpencerChoices is the variant of kSpencerText that spencerSays() speaks.
constexpr uint16 kDuzToSpencerText = 96, kSpencerText = 97;
constexpr uint8 kFirstOfExcursion = 24, kLastOfExcursion = 34, kNoMicrophonePatch = 15;

// Entries 0 to 23 are the ordinary loop, 24 to 34 the excursion. Entries 3, 15 and 34 show the
// same picture, 3, so an excursion can leave from either place and return to it without a jump.
constexpr uint8 kBackFrames[] = {0, 1, 2, 3, 2, 1, 0,  4,  5,  6,  5,  4,  0,  1,  2,  3,  2, 1,
                                 0, 7, 8, 9, 8, 7, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 3};
// The runs in spencer_and_quasimodo.cpp are positions in this map, not picture numbers: 12 to 22
// show pictures 10 down to 0, and 1 to 11 show them the other way round. An entry added or removed
// shifts the runs behind it.
constexpr uint8 kSpencerFrames[] = {10, 0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 10, 9,  8,  7,  6,  5,  4,  3,
                                    2,  1,  0,  10, 11, 12, 13, 14, 14, 15, 16, 17, 18, 10, 19, 20, 21, 22, 23, 22,
                                    21, 22, 23, 22, 21, 22, 23, 22, 21, 20, 19, 10, 24, 14, 13, 12, 11, 10, 10};
// Entries 0, 14, 15 and 46 show picture 0, which lets starting, stopping and fidgeting join
// without a jump.
constexpr uint8 kQuasimodoFrames[] = {0, 9, 10, 11, 12, 12, 13, 14, 15, 16, 12, 11, 10, 9, 0, 0,
                                      1, 2, 3,  4,  5,  6,  7,  8,  7,  6,  5,  4,  5,  6, 7, 8,
                                      7, 6, 5,  4,  5,  6,  7,  8,  7,  6,  5,  3,  2,  1, 0, 17};
// The maps may be longer than .frames, but their highest picture number must stay below it: 19 of
// 20, 24 of 25 and 17 of 18.
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 9, .frames = 20, .map = kBackFrames},
    {.chunk = 11, .frames = 25, .map = kSpencerFrames, .frame = SpencerAndQuasimodo::kSpencersMouth},
    {.chunk = 10, .frames = 18, .map = kQuasimodoFrames},
};

constexpr Speaker kSpeakers[] = {
    {.anchor = {241, 184},
     .colour = {63, 13, 13},
     .layer = kSpencerLayer,
     .restFrame = SpencerAndQuasimodo::kSpencersMouth},
    {.anchor = {169, 200},
     .colour = kQuasimodoColour,
     .layer = kQuasimodoLayer,
     .restFrame = SpencerAndQuasimodo::kQuasimodosMouth},
};

// clang-format off
constexpr DialogueRow kSpencerChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .move = Move::kDeeper, .once = true},
    {.choice = 1, .line = 4, .reply = 4, .move = Move::kDeeper, .nextMenu = 1, .once = true, .effect = kRaisesTopic},
    {.choice = 2, .line = 5, .reply = 5, .once = true, .effect = kTellsWayToPier},
    {.choice = 3, .line = 6, .reply = 6, .move = Move::kDeeper, .nextMenu = 1, .once = true},
    {.choice = 4, .line = 7, .reply = 7, .move = Move::kEnd},

    {.level = 1, .line = 3, .reply = kNoReply, .move = Move::kBack},

    {.level = 1, .menu = 1, .choice = 0, .line = 8, .reply = 8, .once = true},
    {.level = 1, .menu = 1, .choice = 1, .line = 9, .reply = 9, .once = true},
    {.level = 1, .menu = 1, .choice = 2, .line = 10, .reply = 10, .once = true},
    {.level = 1, .menu = 1, .choice = 3, .line = 11, .reply = 11, .once = true, .effect = kMentionsPier},
    {.level = 1, .menu = 1, .choice = 4, .line = 13, .reply = 13, .once = true, .effect = kHintsAtShaker},
    {.level = 1, .menu = 1, .choice = 5, .line = 12, .reply = 12, .move = Move::kBack},
};

constexpr DialogueRow kQuasimodoChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .move = Move::kDeeper, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .move = Move::kDeeper, .nextMenu = 1, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .move = Move::kEnd},

    {.level = 1, .line = 6, .reply = 6, .move = Move::kBack},

    {.level = 1, .menu = 1, .choice = 0, .line = 7, .reply = 7, .once = true},
    {.level = 1, .menu = 1, .choice = 1, .line = 8, .reply = 8, .move = Move::kDeeper},
    {.level = 1, .menu = 1, .choice = 2, .line = 9, .reply = 9, .once = true},
    {.level = 1, .menu = 1, .choice = 3, .line = 10, .reply = 10, .move = Move::kBack},

    {.level = 2, .line = 11, .reply = 11, .move = Move::kDeeper},
    {.level = 3, .line = 12, .reply = 12, .move = Move::kEnd, .effect = kComesToGrate},
};
// clang-format on

constexpr Common::Point kAtKitchenDoor = {479, 306};
// The first walk ends at the startPose of the scene. The second starts at the very point that
// buildLook() gives the open kitchen door, so Duz comes in where he goes out.
constexpr SceneEntry kEntries[] = {
    {.state = kSpencersRoomFromLaboratory, .from = {100, 435, kRight}, .to = {170, 435}},
    {.from = poseAt(kAtKitchenDoor, kLeft), .to = {362, 321}},
};

// The last piece uses the same chunk as the patch in buildLook() and depends on the same flag, so
// the places in front of and behind Duz lose the microphone together.
constexpr ForegroundPiece kForeground[] = {
    {.chunk = 5, .level = ForegroundPiece::kOverAll, .maxY = 311},
    {.chunk = 6, .level = ForegroundPiece::kOverAll, .minX = 395},
    {.chunk = 8, .level = ForegroundPiece::kOverAll, .maxY = 305},
    {.chunk = 7, .level = ForegroundPiece::kOverAll, .minX = 399, .maxY = 306},
    {.chunk = kNoMicrophonePatch, .level = ForegroundPiece::kOverAll, .when = {kMicrophoneTaken}},
};

constexpr Pickup kMicrophonePickup = {
    .flag = kMicrophoneTaken,
    .changesAt = 5,
    .gives = DuzItem::kMicrophone,
    .chunk = 14,
    .frames = 12,
    .extra = Extra::kHoldFirst,
    .after = kGotIt,
};

constexpr Pickup kMicrophoneStandPickup = {
    .flag = kMicrophoneStandTaken,
    .changesAt = 6,
    .gives = DuzItem::kMicrophoneStand,
    .chunk = 18,
    .frames = 13,
    .extra = Extra::kLastFirst,
    .after = kGotIt,
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kLaboratoryFromSpencersRoom),
    runs<&Scene1070::enterKitchen>(302),
    saysBy(303, 1, {kKitchenOpen}),
    says(304, 2),
    runs<&Scene1070::talkToSpencer>(305),
    says(306, 3),
    picksUp(307, kMicrophonePickup),
    says(308, 4),
    picksUp(309, kMicrophoneStandPickup),
    says(310, 5),
    runs<&Scene1070::talkToQuasimodo>(311),
    saysEach(312, 320, 6),
    runs<&Scene1070::takeBallAndChain>(321),
};
// clang-format on

PlayableSceneConfig scene1070Config() {
  return {
      .sceneId = 1070,
      .layout = {19, 5, 18},
      .viewport = {160, 104, 200},
      .startPose = {170, 435, kRight},
      .walkableRegions = regionsUpTo(6),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .foreground = kForeground,
  };
}

Scene1070::Scene1070(KestravelEngine &engine) : PlayableScene(engine, scene1070Config()) {}

void Scene1070::initializeCustomPreviewState() {
  // The flag tells where Spencer stands at the moment. A value left from an earlier visit would
  // take kBlockedSpot out of the room without him standing there.
  setFlag(kSpencerBlocksWay, 0);
  if (flag(kBallAndChainTaken)) layers().resetLayer(kBackLayer, kFirstOfExcursion);
}

void Scene1070::buildLook(SceneLook &look) {
  if (flag(kKitchenOpen)) {
    // The open doorway has an item number of its own; turned into the door's, it shares the name,
    // points and movement set here.
    look.patch(13).turnItem(kOpenDoorway, kKitchenDoorSpot).name(kKitchenDoorSpot, kOpenDoorName);
    look.points(kKitchenDoorSpot, kAtKitchenDoor, kAtKitchenDoor);
    look.movement(kKitchenDoorSpot, kWalk, kWalksOn);
  }
  if (flag(kBallAndChainTaken)) look.removeItem(kBallSpot);
  if (flag(kSpencerBlocksWay)) look.removeItem(kBlockedSpot);
  if (flag(kMicrophoneStandTaken)) look.patch(17).turnItem(kStandSpot, kSpotBehindStand);
  if (flag(kMicrophoneTaken)) look.patch(kNoMicrophonePatch).removeItem(kMicrophoneSpot);
}

void Scene1070::advanceCustomGameplayLoop(uint32 ms) {
  // A slow pass can bring several ticks at once. Each is played singly, so that nextBackFrame()
  // sees frames 3 and 15 and no chance of an excursion is passed over.
  for (unsigned ticks = _backClock.consumeFrames(ms); ticks > 0; --ticks)
    layers().setLayerFrame(kBackLayer, nextBackFrame(layers().layerFrame(kBackLayer)));
  _pair.advance(ms);
}

// Rid of the ball and chain, the figure at the back leaves its loop now and then.
uint8 Scene1070::nextBackFrame(uint8 frame) {
  // During an excursion the frame runs up to 34; the next tick returns the stored frame and clears
  // it in one step. From frame 3, for example, the layer shows 24 to 34, then 3 again, then 4,
  // unless a new excursion starts.
  if (_backFrameAfterExcursion)
    return frame < kLastOfExcursion ? frame + 1 : std::exchange(_backFrameAfterExcursion, 0);
  if (flag(kBallAndChainTaken) && (frame == 3 || frame == 15) && oneIn(5)) {
    _backFrameAfterExcursion = frame;
    return kFirstOfExcursion;
  }
  // The loop wraps from 23 to 0. A layer standing at 24 with no excursion stored also starts over
  // at 0.
  return frame + 1 < kFirstOfExcursion ? frame + 1 : 0;
}

void Scene1070::enterKitchen() {
  // With the door shut nothing happens here. This scene reads kKitchenOpen but does not set it.
  if (flag(kKitchenOpen)) leaveTo(kKitchenFromSpencersRoom);
}

void Scene1070::takeBallAndChain() {
  static constexpr uint8 kFrames[] = {10, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 1, 2, 1, 0, 1, 2, 1,
                                      0,  1,  2, 1, 0, 1, 2, 1, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10};

  // The flag still holds once the item has left the inventory, so a second ball cannot be had by
  // using up the first.
  if (flag(kBallAndChainTaken) || hasInventoryItem(DuzItem::kBallAndChain)) return;
  // The looping sound would not end with the animation by itself, hence the stop right behind it.
  // Once the flag is committed, nextBackFrame() may start excursions.
  sequence()
      .say(kGotIt)
      .loopingSound(34, 15)
      .actorReplacement(ActionOverlaySpec(12, 11, kFrames, 75))
      .stopSound()
      .commit(kBallAndChainTaken)
      .giveItem(DuzItem::kBallAndChain)
      .framebufferPatch()
      .say(15);
}

// ---- The two conversations

void Scene1070::talkToSpencer() {
  Conversation talk(*this, kSpencerChoices, kSpencer, kDuzToSpencerText, kSpencerText);
  // Progress from earlier talks decides what is open at the start. At kNoTopic choices 2 and 3 are
  // closed; at kPierMentioned both are open; at kPierKnown only choice 3 is, as the way has been
  // told.
  talk.open(0, 0, 2, flag(kSpencerProgress) == kPierMentioned);
  talk.open(0, 0, 3, flag(kSpencerProgress) != kNoTopic);
  talk.open(1, 1, 4, !flag(kShakerHintHeard));
  talk.onReply = [this](uint8 reply, const DialogueRow *) { _pair.spencerSays(kSpencerText, reply); };
  // The callback uses the local talk by reference, which holds because run() is called before talk
  // goes out of scope.
  talk.onEffect = [&](const DialogueRow &row) {
    learnFromSpencer(talk, row.effect);
    return true;
  };
  talk.greet(kSpencerMet);
  talk.run();
  _pair.chatOnWith(kQuasimodo);
}

void Scene1070::learnFromSpencer(Conversation &talk, uint8 effect) {
  const uint8 progress = flag(kSpencerProgress);
  // The tests on progress keep it from falling back: raising the topic again at kPierKnown changes
  // nothing. The flag serves later talks, while talk.open() opens the choice in the present one.
  if (effect == kRaisesTopic && progress == kNoTopic) {
    setFlag(kSpencerProgress, kTopicRaised);
    talk.open(0, 0, 3);
  } else if (effect == kMentionsPier && progress == kTopicRaised) {
    setFlag(kSpencerProgress, kPierMentioned);
    talk.open(0, 0, 2);
  } else if (effect == kTellsWayToPier) {
    setFlag(kSpencerProgress, kPierKnown);
    notePier();
  } else if (effect == kHintsAtShaker) {
    setFlag(kShakerHintHeard);
  }
}

void Scene1070::notePier() {
  static constexpr uint8 kFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 12, 13,
                                      14, 15, 12, 13, 14, 15, 12, 13, 14, 15, 12, 13, 14, 15, 12, 13,
                                      14, 15, 12, 16, 11, 10, 9,  8,  7,  6,  5,  4,  3,  2,  1,  0};

  // The destination can be known already. Duz then skips the noting, though the caller has set
  // kPierKnown all the same.
  if (gameState().hasTravelScreenDestination(kTravelToPier)) return;
  sequence().say(kNotingDestination).actorReplacement(ActionOverlaySpec(16, 17, kFrames, 75));
  unlockTravelDestination(kTravelToPier);
}

void Scene1070::talkToQuasimodo() {
  Conversation talk(*this, kQuasimodoChoices, kQuasimodo);
  // Quasimodo can be asked along only in the stretch between fastening the ball and lifting the
  // grate.
  talk.open(1, 1, 1, flag(kGrateStage) == kGrateInPlace && flag(kBallFastened) && !flag(kGrateLifted));
  talk.onReply = [this](uint8 reply, const DialogueRow *) { _pair.quasimodoSays(kReplyText, reply); };
  // One row in kQuasimodoChoices has an effect, so the row need not be examined. After leaveTo()
  // there is no talk to go on with, hence false.
  talk.onEffect = [this](const DialogueRow &) {
    leaveTo(kGrateRoomWithQuasimodo);
    return false;
  };
  talk.greet(kQuasimodoMet);
  talk.run();
  _pair.chatOnWith(kSpencer);
}

}  // namespace

std::unique_ptr<GameScene> createScene1070(KestravelEngine &engine) { return std::make_unique<Scene1070>(engine); }

}  // namespace Kestravel
