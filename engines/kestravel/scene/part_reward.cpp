/*
 * Plays the box's animation in two stretches around its spoken line, then hands over the part. An
 * index in the game state, shared by the rooms, says which part is next, while each room's flag
 * says whether it has given its own. Without a part to give, the same animation takes a shorter
 * way to its end.
 */
#include "scene/part_reward.h"

#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint16 kPartText = 22;  // two variants for each part: the box's line, then the actor's
constexpr uint16 kRefusalText = 102;
constexpr uint8 kHandingOverFrame = 13, kPartInHandFrame = 24, kClosingFrame = 25, kLastFrame = 35;

AnimationFrameRange framesOf(const PartReward &reward, uint8 first, uint8 last) {
  AnimationFrameRange frames(first, last, reward.millis);
  return reward.brisk ? frames.noFinalFrameDelay() : frames.unskippable();
}

void openBox(PlayableScene &scene, const PartReward &reward, std::optional<uint8> part) {
  // Hides the actor until this function returns, since the layer's frames already show him.
  const HiddenActor inTheFrames(scene);
  scene.layers().showLayerAtFrame(reward.layer, 0);
  if (scene.playAnimationFrames(reward.layer, framesOf(reward, 0, kPartRewardTalkFrame)))
    scene.sayAs(reward.speaker, part ? kPartText : kRefusalText, 2 * part.value_or(0));

  // Both branches continue from the talking frame: a gift jumps to 13, a refusal to 25, which maps
  // to the same sprite as frame 10. A brisk box starts one frame later, at 14 or 26.
  const uint8 first = part ? kHandingOverFrame : kClosingFrame;
  AnimationFrameRange rest = framesOf(reward, reward.brisk ? first + 1 : first, kLastFrame);
  if (part) rest.soundAt(kPartInHandFrame, kInventorySound);
  scene.playAnimationFrames(reward.layer, rest);
  scene.layers().setLayerVisible(reward.layer, false);
}

}  // namespace

bool givePartReward(PlayableScene &scene, const PartReward &reward) {
  const uint8 part = scene.gameState().frankensteinPartRewardIndex();
  const bool due = !scene.flag(reward.given) && part < std::size(kFrankensteinPartItems);
  openBox(scene, reward, due ? std::optional(part) : std::nullopt);
  // Nothing has been changed yet, so a box aborted during its animation still owes the part.
  if (!due || scene.animationPlaybackShouldStop()) return false;

  scene.addInventoryItem(kFrankensteinPartItems[part]);
  if (reward.walks)
    scene.walkActiveActorTo(reward.after);
  else
    scene.setActiveActorPose(reward.after);
  // For part 2 the box has spoken variant 4 and the actor now answers with variant 5; the index
  // then moves on to 3.
  scene.say(kPartText, 2 * part + 1);
  scene.gameState().setFrankensteinPartRewardIndex(part + 1);
  scene.setFlag(reward.given);
  return true;
}

}  // namespace Kestravel
