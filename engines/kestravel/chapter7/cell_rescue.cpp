/*
 * Plays Zuz's attempt to free Duz, from the curtain to one of two ends. attempt() shows the rescue
 * poses, walks her in while Duz speaks, and lets the conversation decide. Winning commits the
 * outcome and leaves for the hideout; giving up brings the usual cell figure back. Lines spoken
 * during a walk are started without waiting, so letDuzFinish() must follow before the scene goes
 * on.
 */
#include "chapter7/cell_rescue.h"

#include "chapter6/hideout.h"
#include "scene/conversation.h"

namespace Kestravel::Cell {
namespace {

constexpr uint16 kRescueChoiceText = 96, kRescueReplyText = 97;
constexpr uint8 kGivingUp = 5;
constexpr uint8 kWins = 2;  // an effect

// clang-format off
constexpr DialogueRow kRescueChoices[] = {
    {.choice = 0, .line = 0, .reply = 1, .once = true},
    {.choice = 1, .line = 1, .reply = 2, .once = true},
    {.choice = 2, .line = 2, .reply = 3, .once = true},
    {.choice = 3, .line = 3, .reply = 4, .once = true},
    {.choice = 4, .line = 4, .reply = 5, .move = Move::kDeeper, .once = true},
    {.choice = 5, .line = kGivingUp, .reply = kNoReply, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 6, .reply = 7, .once = true},
    {.level = 1, .choice = 1, .line = 8, .reply = 9, .once = true},
    {.level = 1, .choice = 2, .line = 10, .reply = 11, .once = true},
    {.level = 1, .choice = 3, .line = 11, .reply = 12, .once = true},
    {.level = 1, .choice = 4, .line = 7, .reply = 8, .move = Move::kEnd, .effect = kWins, .open = false},
    {.level = 1, .choice = 5, .line = 9, .reply = 10, .move = Move::kBack, .once = true},
};
// clang-format on

}  // namespace

void Rescue::attempt() {
  showRescuePoses(true);
  _scene.runCurtainRevealFromBlack();
  _scene.startRealtimeSpeakerLine(kRescueDuz, kRescueReplyText, 0);
  _scene.runEntryPath(kRescueStart, {kBesideDuz.x, kBesideDuz.y});
  letDuzFinish();
  if (persuade())
    succeed();
  else
    giveUp();
}

bool Rescue::persuade() {
  Conversation talk(_scene, kRescueChoices, kRescueDuz, kRescueChoiceText, kRescueReplyText);
  // This opens the row at level 1, menu 0, choice 4, which starts closed and is the only one with
  // kWins. Without the find from the briefcase it stays closed and she cannot win.
  talk.open(1, 0, 4, _scene.hasInventoryItem(ZuzItem::kBriefcaseFind));
  // Giving up also ends the conversation, so the effect of the last row has to be checked too.
  return talk.run() == Conversation::kFinished && talk.lastRow().effect == kWins;
}

void Rescue::succeed() {
  _scene.idle(kRescueLayer).hold();
  _scene.playAnimationFrames(kRescueLayer, AnimationFrameRange(4, 9, 75));
  _scene.runCurtainClearToBlack();
  // The flags are set before leaving, so the hideout is entered with Duz already freed.
  _scene.sequence().commit(kMuseumGuardPresent, 0).commit(kHideoutArrivalSeen, 0).commit(kDuzFreed);
  _scene.leaveTo(kHideoutAfterRescue);
}

void Rescue::giveUp() {
  _scene.startRealtimeSpeakerLine(kRescueDuz, kRescueReplyText, 6);
  _scene.walkActiveActorTo({415, 388, kLeft});
  letDuzFinish();
  if (_scene.waitSceneMillis(4000, false)) return;

  showRescuePoses(false);
  // This flips between 0 and 1, so successive failures take turns with two endings. Both lines
  // below use the same value and so belong together.
  const uint8 variant = _scene.engine().unsavedMemory(_scene.config().sceneId) ^= 1;
  _scene.startRealtimeSpeakerLine(kDuz, 40, variant);
  _scene.walkActiveActorTo({540, 369, kUpRight});
  letDuzFinish();
  _scene.say(41, variant);
}

void Rescue::showRescuePoses(bool shown) {
  _scene.layers().setLayerVisible(kRescueLayer, shown);
  _scene.layers().setLayerVisible(kDuzLayer, !shown);
}

// Any key drops the whole line.
void Rescue::letDuzFinish() {
  _scene.waitWhile([this] { return _scene.isPrimarySpeaking(); });
  _scene.stopRealtimeSpeech();
}

}  // namespace Kestravel::Cell
