/*
 * Keeps a standing character moving and lets him talk. The room takes its layer, speaker and idle
 * rows from here, and the idle table lets him gesture or turn by chance between speeches. greet
 * and talk share one frame: faceDuz settles the idling and turns him if needed, the lines are
 * spoken, and goBackToRest turns him back and resumes the idling. _turnedAway links the replies to
 * that last step, so that he does not turn twice.
 */
#include "chapter4/hecker.h"

#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint8 kHecker = 0;
constexpr uint16 kDuzsGreetingText = 96, kHeckersGreetingText = 97;

constexpr uint8 kFrames[] = {0,  0,  1, 2, 3, 4, 5,  6,  7,  8,  9,  8,  7,  6,  5,  4,  3,  2, 1, 0, 0, 10,
                             11, 12, 0, 1, 2, 3, 13, 14, 15, 15, 16, 17, 18, 19, 15, 14, 13, 3, 2, 1, 0, 0};
enum : uint8 {
  kAwayPose = 20,
  kTurnBegins = 24,
  kTurnEnds = 30,
  // Takes the value after kTurnEnds, 31. Positions 30 and 31 both show sprite 15, so the turn ends
  // in the pose he then keeps.
  kFacingPose,
  kTurnBackBegins = 36,
  kTurnBackEnds = 42
};

constexpr SceneLayerSpec kLayers[] = {{.chunk = Hecker::kChunk, .frames = 20, .map = kFrames}};
constexpr Speaker kSpeakers[] = {
    {.anchor = {340, 190}, .colour = {32, 48, 63}, .layer = Hecker::kLayer, .restFrame = kFacingPose},
};

enum : uint8 { kResting, kBeginningGesture, kGesturing, kEndingGesture, kTurning, kFacing, kBlinking, kTurningBack };

// The three gesture states divide positions 1 to 19 without a gap: 1 to 7, 8 to 11, 12 to 19.
// kResting and kFacing repeat themselves until a chance leads elsewhere.
constexpr auto kIdle = std::to_array<IdleState>({
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{25, kBeginningGesture}, {50, kTurning}}}},
    /* kBeginningGesture */ {.first = 1, .last = 7, .next = kGesturing},
    /* kGesturing */
    {.first = 8, .last = 11, .next = kEndingGesture, .moreLoops = 6, .sound = 23, .volume = 20, .soundLoops = true},
    /* kEndingGesture */ {.first = 12, .last = 19, .next = kResting},
    /* kTurning */ {.first = kTurnBegins, .last = kTurnEnds, .next = kFacing},
    /* kFacing */
    {.first = kFacingPose, .last = kFacingPose, .next = kFacing, .chances = {{{15, kBlinking}, {10, kTurningBack}}}},
    /* kBlinking */ {.first = 35, .last = 35, .next = kFacing},
    /* kTurningBack */ {.first = kTurnBackBegins, .last = kTurnBackEnds, .next = kResting},
});

// The part of the gesture that repeats lies three positions later.
constexpr auto kItalianDemoIdle = [] {
  auto states = kIdle;
  // The three ranges still join, now as 1 to 10, 11 to 14 and 15 to 19. The sound begins at
  // position 8 as in kIdle, but that now lies inside this state, so this state has to start it.
  states[kBeginningGesture] = {
      .first = 1, .last = 10, .next = kGesturing, .sound = 23, .volume = 20, .soundAt = 8, .soundLoops = true};
  states[kGesturing].first = 11;
  states[kGesturing].last = 14;
  states[kEndingGesture].first = 15;
  return states;
}();

constexpr IdleFigure kIdles[] = {{.layer = Hecker::kLayer, .millis = 75, .states = kIdle}};
constexpr IdleFigure kItalianDemoIdles[] = {{.layer = Hecker::kLayer, .millis = 75, .states = kItalianDemoIdle}};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .move = Move::kDeeper, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .once = true},
    {.choice = 4, .line = 6, .reply = 6, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 7, .reply = 7, .move = Move::kDeeper, .once = true},
    {.level = 1, .choice = 1, .line = 8, .reply = 8, .once = true},
    {.level = 1, .choice = 2, .line = 9, .reply = 9, .once = true},
    {.level = 1, .choice = 3, .line = 10, .reply = 10, .once = true},
    {.level = 1, .choice = 4, .line = 11, .reply = 11, .move = Move::kBack},
    {.level = 2, .line = 12, .reply = 12, .move = Move::kDeeper, .once = true},
    {.level = 3, .line = 13, .reply = 13, .move = Move::kBackTwo, .once = true},
};
// clang-format on

}  // namespace

std::span<const SceneLayerSpec> Hecker::layers() { return kLayers; }
std::span<const Speaker> Hecker::speakers() { return kSpeakers; }
std::span<const IdleFigure> Hecker::idles() { return kIdles; }
std::span<const IdleFigure> Hecker::italianDemoIdles() { return kItalianDemoIdles; }

void Hecker::greet() {
  _scene.idle(kLayer).enter(kResting);
  faceDuz();
  _scene.sayAs(kHecker, kHeckersGreetingText, 0);
  _scene.runEntryPath({200, 430, kUpRight}, {282, 397});
  _scene.turnActor(kUpRight);
  for (const uint8 turn : {0, 1, 2})
    _scene.sequence().say(kDuzsGreetingText, turn).sayAs(kHecker, kHeckersGreetingText, turn + 1);
  goBackToRest();
  _scene.setFlag(kHeckerGreetingHeard);
}

void Hecker::talk() {
  const bool again = _scene.flag(kHeckerAcquaintance);
  // again serves as the line number: 0 at the first talk, 1 later. The line is started but not
  // waited for, so he turns while Duz is speaking.
  _scene.startRealtimeSecondarySpeechLine(kChoiceText, again);
  faceDuz();
  _scene.waitForRealtimeSpeech();
  _scene.sayAs(kHecker, kReplyText, again);
  if (!again) _scene.sequence().commitAndShow(kHeckerAcquaintance, kSpokenWith);

  Conversation talk(_scene, kChoices);
  talk.onReply = [this](uint8 reply, const DialogueRow *row) {
    // A reply without a row gets no turning, which is why the row can be read below when
    // _turnedAway is true. On kEnd he stays turned away, and goBackToRest then skips the turn.
    setTurnedAway(row && _scene.oneIn(2));
    if (_turnedAway) play(kTurnBackBegins, kTurnBackEnds);
    _scene.sayAs(kHecker, kReplyText, reply);
    if (_turnedAway && row->move != Move::kEnd) play(kTurnBegins, kTurnEnds);
  };
  talk.run();
  goBackToRest();
}

void Hecker::faceDuz() {
  _scene.settleIdle(kLayer, true);
  if (_scene.idle(kLayer).state() != kFacing) play(kTurnBegins, kTurnEnds);
}

void Hecker::setTurnedAway(bool away) {
  _turnedAway = away;
  _scene.speaker(kHecker).restFrame = away ? kAwayPose : kFacingPose;
  // The counts fit the map: 4 positions from 20 show sprites 0, 10, 11, 12, and 5 from 31 show 15
  // to 19.
  _scene.speaker(kHecker).frames = away ? 4 : 5;
}

void Hecker::goBackToRest() {
  static constexpr uint8 kBackToRest[] = {36, 37, 38, 39, 40, 41, 42, 43, 0};

  if (!_turnedAway) _scene.playAnimationFrames(kLayer, AnimationFrameRange(kBackToRest, 75));
  setTurnedAway(false);
  _scene.idle(kLayer).resume(kResting);
}

void Hecker::play(uint8 first, uint8 last) { _scene.playAnimationFrames(kLayer, AnimationFrameRange(first, last, 75)); }

}  // namespace Kestravel
