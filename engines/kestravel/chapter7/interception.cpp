/*
 * Plays Vavizuzu's stepping in Zuz's way in the garden, in one of two versions. Holding his gift
 * tells that they have met, as only the first meeting gives it. The second meeting depends on
 * kVavizuzuEvidence: none leads to his questions, some is shown first, and full evidence sends her
 * after him to the capture. His layer returns to kVavizuzuAtRest after each movement, so that the
 * next one starts from a known pose.
 */
#include "chapter7/interception.h"

#include "chapter7/mansion.h"
#include "scene/conversation.h"

namespace Kestravel::MansionGarden {
namespace {

constexpr uint8 kVavizuzuAtRest = 14;
constexpr SceneActorPose kAtGate = {664, 431, kUpRight};

constexpr DialogueRow kQuestions[] = {
    {.choice = 0, .line = 2, .reply = 5, .move = Move::kDeeper},
    {.choice = 1, .line = 3, .reply = kNoReply, .move = Move::kEnd},
    {.choice = 2, .line = 4, .reply = kNoReply, .move = Move::kEnd},
    {.choice = 3, .line = 5, .reply = kNoReply, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 6, .reply = kNoReply, .move = Move::kEnd},
    {.level = 1, .choice = 1, .line = 7, .reply = kNoReply, .move = Move::kEnd},
};

}  // namespace

void Interception::play() {
  const bool met = _scene.hasInventoryItem(ZuzItem::kVavizuzusGift);
  _scene.say(met ? cue(4, 2) : cue(3, 1));
  beIntercepted();
  if (met)
    meetVavizuzuAgain();
  else
    meetVavizuzu();
}

// He steps out when she is nearly there. A key brings both to their places.
void Interception::beIntercepted() {
  _scene.startConcurrentActorPath(kAtGate);
  _scene.layers().showLayerAtFrame(kVavizuzuLayer, 0);
  // She walks on by herself while this waits for her to pass x = 560 or to stop. The gate is at
  // 664, so he comes out before she gets there.
  const bool cutShort = _scene.waitWhile([this] { return _scene.actor().walking() && _scene.actorPose().x <= 560; });

  // If the wait was cut short, the animation is not even started. Either way of cutting it ends
  // with both set where they would have finished.
  if (cutShort || !_scene.playAnimationFrames(kVavizuzuLayer, AnimationFrameRange(0, kVavizuzuAtRest, 75))) {
    _scene.actor().stopWalk();
    _scene.setActiveActorPose(kAtGate);
    _scene.layers().setLayerFrame(kVavizuzuLayer, kVavizuzuAtRest);
  }
  _scene.finishConcurrentActorPath();
}

void Interception::meetVavizuzu() {
  vavizuzuSays(0);
  _scene.say(kChoiceText, 0);
  vavizuzuLeansAndSays(1);
  askVavizuzu();
  vavizuzuSays(7);

  ActionOverlaySpec taking(13, 13, 75);
  taking.holdFirstFrame().startAt(1).drawAt(SceneAnimationStratum::kTop).layerFrameAt(5, kVavizuzuLayer, 56);
  _scene.sequence()
      .layerFrames(kVavizuzuLayer, AnimationFrameRange(45, 50, 75))
      .actorReplacement(taking)
      .giveItem(ZuzItem::kVavizuzusGift)
      .layerFrames(kVavizuzuLayer, AnimationFrameRange(51, 55, 75));
  _scene.layers().setLayerFrame(kVavizuzuLayer, kVavizuzuAtRest);

  _scene.say(kChoiceText, 8);
  vavizuzuLeansAndSays(3);
  takeLeave(9);
}

void Interception::meetVavizuzuAgain() {
  vavizuzuSays(2);
  _scene.say(kChoiceText, 1);
  vavizuzuSays(3);
  // Any evidence is shown, but only the full amount ends the meeting here. With less, the
  // questions and the leave-taking still follow.
  if (_scene.flag(kVavizuzuEvidence)) showEvidence();
  if (_scene.flag(kVavizuzuEvidence) == kFullEvidence) return followVavizuzu();

  vavizuzuLeansAndSays(4);
  askVavizuzu();
  vavizuzuSays(6);
  takeLeave(10);
  _scene.say(5, 0);
}

void Interception::showEvidence() {
  vavizuzuSays(10);
  playVavizuzusReaction(0, 24);
  // The reaction leaves his usual layer hidden, and he still has lines to say. followVavizuzu()
  // does not show it again, because he is gone by then.
  _scene.layers().setLayerVisible(kVavizuzuLayer, true);
  if (_scene.flag(kVavizuzuHintHeard)) return;
  _scene.sequence().say(kChoiceText, 11).sayAs(kVavizuzu, kReplyText, 11).commit(kVavizuzuHintHeard);
}

void Interception::followVavizuzu() {
  vavizuzuSays(12);
  playVavizuzusReaction(25, 56);
  _scene.sequence().actorPath(poseAt(kAtGate, kLeft)).say(kChoiceText, 12).actorPath({944, 425, kKeepFacing});
  _scene.ambience().stopMusic();
  _scene.leaveTo(kCapture);
}

void Interception::askVavizuzu() {
  Conversation talk(_scene, kQuestions);
  // Rows that end the talk have no reply of their own, as the caller speaks his next line as soon
  // as this returns.
  talk.onReply = [this](uint8 reply, const DialogueRow *) { vavizuzuLeansAndSays(reply); };
  talk.run();
}

void Interception::takeLeave(uint8 line) {
  _scene.say(kChoiceText, line);
  // His answer is numbered one below her line: 9 is met by 8, and 10 by 9. The line must therefore
  // be at least 1.
  vavizuzuLeansAndSays(line - 1);
  _scene.walkActiveActorTo({379, 434, kKeepFacing});
  _scene.layers().setLayerVisible(kVavizuzuLayer, false);
}

void Interception::vavizuzuSays(uint8 line) { _scene.sayAs(kVavizuzu, kReplyText, line); }

void Interception::vavizuzuLeansAndSays(uint8 line) {
  _scene.sequence()
      .layerFrames(kVavizuzuLayer, AnimationFrameRange(18, 22, 75))
      .sayAs(kLeaningVavizuzu, kReplyText, line)
      .layerFrames(kVavizuzuLayer, AnimationFrameRange(26, 30, 75));
  // The way back ends at position 30, so the resting pose has to be set by hand.
  _scene.layers().setLayerFrame(kVavizuzuLayer, kVavizuzuAtRest);
}

void Interception::playVavizuzusReaction(uint8 first, uint8 last) {
  _scene.layers().setLayerVisible(kVavizuzuLayer, false);
  _scene.layers().setLayerVisible(kReactionLayer, true);
  _scene.playAnimationFrames(kReactionLayer, AnimationFrameRange(first, last, 60));
  _scene.layers().setLayerVisible(kReactionLayer, false);
}

}  // namespace Kestravel::MansionGarden
