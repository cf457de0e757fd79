/*
 * Runs the steps of a chain one after another on the scene, each at the moment it is called. Two
 * conditions decide whether a step acts: the chain's own running flag, which a failed step clears
 * for good, and the scene's stop state, which is asked anew each time. Steps that show or play
 * something need both, while steps that change the story need only the second. A chain can thus
 * break off its pictures and still leave the story in its final state.
 */
#include "scene/blocking_sequence.h"

#include "scene/playable_scene.h"

namespace Kestravel {

bool BlockingSequence::canFinalize() const { return !_scene.animationPlaybackShouldStop(); }

// A step cut short by a key has not reached its end but still counts as done. Only one that ended
// early with no skip latched stops the chain.
void BlockingSequence::finishMediaStep(bool reachedEnd) { _running = reachedEnd || _scene.keys().skipped(); }

BlockingSequence &BlockingSequence::layerFrames(unsigned layer, const AnimationFrameRange &range) {
  if (canRun()) finishMediaStep(_scene.playAnimationFrames(layer, range));
  return *this;
}

BlockingSequence &BlockingSequence::resourceLayerFrames(unsigned layer, uint8 chunk, uint16 frames,
                                                        std::span<const uint8> map, const AnimationFrameRange &range,
                                                        bool clearAfter) {
  if (canRun()) finishMediaStep(_scene.playResourceLayerSequence(layer, chunk, frames, map, range, clearAfter));
  return *this;
}

BlockingSequence &BlockingSequence::actorReplacement(const ActionOverlaySpec &overlay) {
  if (canRun()) _scene.runActorReplacement(overlay);
  return *this;
}

BlockingSequence &BlockingSequence::actorPath(SceneActorPose target, uint8 cel, bool interruptible) {
  // The walk's answer alone decides here: unlike in finishMediaStep, a latched skip key does not
  // keep the chain running after a walk that failed.
  if (canRun()) _running = _scene.walkActiveActorTo(target, cel, interruptible);
  return *this;
}

BlockingSequence &BlockingSequence::sound(uint8 sample, uint8 volume) {
  if (!canRun()) return *this;
  _scene.playSound(sample, volume);
  _sounds = true;
  return *this;
}

BlockingSequence &BlockingSequence::loopingSound(uint8 sample, uint8 volume) {
  if (!canRun()) return *this;
  _scene.playLoopingSound(sample, volume);
  _sounds = true;
  return *this;
}

BlockingSequence &BlockingSequence::sayAs(uint8 speaker, uint16 text, uint8 variant) {
  if (canRun()) _scene.sayAs(speaker, text, variant);
  return *this;
}

BlockingSequence &BlockingSequence::say(Remark remark) {
  if (canRun()) _scene.say(remark);
  return *this;
}

BlockingSequence &BlockingSequence::fadeFromBlack() {
  if (!canRun()) return *this;
  // The picture must be composed before the palette rises, or the fade would reveal whatever was
  // drawn last.
  _scene.drawPlayableComposite();
  _scene.fadePaletteFromBlack();
  return *this;
}

BlockingSequence &BlockingSequence::actorPose(SceneActorPose pose, uint8 cel) {
  if (canFinalize()) _scene.setActiveActorPose(pose, cel);
  return *this;
}

BlockingSequence &BlockingSequence::commit(StoryFlag flag, uint8 value) {
  if (canFinalize()) _scene.setFlag(flag, value);
  return *this;
}

BlockingSequence &BlockingSequence::giveItem(uint8 item) {
  // Asking first keeps an item from being given twice, for instance when an earlier beat has
  // already handed it over.
  if (canFinalize() && !_scene.hasInventoryItem(item)) _scene.giveItem(item);
  return *this;
}

BlockingSequence &BlockingSequence::takeItem(uint8 item) {
  if (canFinalize()) _scene.removeInventoryItem(item);
  return *this;
}

// The two halves follow different rules: in a chain that has stopped, the item still goes but its
// sound is not played.
BlockingSequence &BlockingSequence::useUpItem(uint8 item) { return takeItem(item).sound(kInventorySound); }

BlockingSequence &BlockingSequence::framebufferPatch() {
  if (canFinalize()) _scene.applySceneStateToHotspotsAndPatches();
  return *this;
}

BlockingSequence &BlockingSequence::leaveTo(uint16 state) {
  // Waits only if this chain started a sound, and does so before the scene changes. The wait comes
  // ahead of the check because the game may be quit during it.
  if (_sounds) _scene.finishSound();
  if (canFinalize()) _scene.leaveTo(state);
  return *this;
}

BlockingSequence &BlockingSequence::stopSound() {
  _scene.stopSound();
  return *this;
}

}  // namespace Kestravel
