// A story beat as a chain of steps, each of which returns when it is done.
#pragma once

#include "scene/animation/frame_ranges.h"

namespace Kestravel {

// Skip keys shorten a step and never end the chain. It stops when a step fails or the player interrupts an
// interruptible walk, and it is aborted by a quit or a loaded game. Steps may be chained over several statements.
class BlockingSequence {
public:
  explicit BlockingSequence(PlayableScene &scene) : _scene(scene) {}
  bool completed() const { return canRun(); }

  // What is seen and heard: only while the chain runs.
  BlockingSequence &layerFrames(unsigned layer, const AnimationFrameRange &range);
  BlockingSequence &resourceLayerFrames(unsigned layer, uint8 chunk, uint16 frames, std::span<const uint8> map,
                                        const AnimationFrameRange &range, bool clearAfter = true);
  BlockingSequence &actorReplacement(const ActionOverlaySpec &overlay);
  BlockingSequence &actorPath(SceneActorPose target, uint8 cel = 0, bool interruptible = false);
  BlockingSequence &sound(uint8 sample, uint8 volume = 100);
  BlockingSequence &loopingSound(uint8 sample, uint8 volume = 100);
  BlockingSequence &say(uint16 text, uint8 variant = 0) { return say(cue(text, variant)); }
  BlockingSequence &sayAs(uint8 speaker, uint16 text, uint8 variant = 0);
  BlockingSequence &say(Remark remark);
  BlockingSequence &fadeFromBlack();

  // What the story changes: also when the chain has stopped, never when it was aborted.
  BlockingSequence &actorPose(SceneActorPose pose, uint8 cel = 0);
  BlockingSequence &commit(StoryFlag flag, uint8 value = 1);
  BlockingSequence &giveItem(uint8 item);  // with its sound, unless it is held
  BlockingSequence &takeItem(uint8 item);
  BlockingSequence &useUpItem(uint8 item);  // takes it, with its sound
  BlockingSequence &framebufferPatch();     // the scene's look follows its flags
  BlockingSequence &commitAndShow(StoryFlag flag, uint8 value = 1) { return commit(flag, value).framebufferPatch(); }
  BlockingSequence &leaveTo(uint16 state);  // once the chain's last sound, such as a door's, has been heard

  BlockingSequence &stopSound();  // always

private:
  bool canRun() const { return _running && canFinalize(); }
  bool canFinalize() const;
  void finishMediaStep(bool reachedEnd);

  PlayableScene &_scene;
  bool _running = true, _sounds = false;
};

}  // namespace Kestravel
