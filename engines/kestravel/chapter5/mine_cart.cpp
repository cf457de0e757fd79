/*
 * Plays the cart's arrival on its layer while Duz is hidden, at a steady pace or with a wait of
 * its own for each frame, and sends him off again to the yard.
 */
#include "chapter5/mine_cart.h"

#include "chapter5/mine.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

void rollSteadily(PlayableScene &scene, const CartArrival &ride, unsigned frames) {
  AnimationFrameRange range(ride.firstFrame, frames - 1, ride.millis);
  if (!ride.skippable) range.unskippable();
  scene.playAnimationFrames(ride.layer, range.soundAt(ride.brakeFrame, kCartBrakesSound).noFinalFrameDelay());
}

void slowDown(PlayableScene &scene, const CartArrival &ride) {
  uint8 frame = ride.firstFrame;
  for (const uint8 slowness : ride.slowness) {
    // Slowness must stay below 13, or the division fails. With 75 ms, 0 waits 5 ms and 12 waits
    // the full 75.
    if (scene.waitSceneMillis(ride.millis / (13 - slowness), false)) return;
    // Each entry moves one frame on, so the table needs one entry fewer than the frames from the
    // first to the last.
    scene.layers().setLayerFrame(ride.layer, ++frame);
    if (frame == ride.brakeFrame) scene.playSound(kCartBrakesSound);
  }
  scene.presentAnimationFrame();
}

}  // namespace

bool arriveByCart(PlayableScene &scene, const CartArrival &ride) {
  const HiddenActor inTheCart(scene);
  SceneLayerStack &layers = scene.layers();
  layers.showLayerAtFrame(ride.layer, ride.firstFrame);
  if (ride.fadesIn) scene.sequence().fadeFromBlack();
  if (ride.rumble == CartArrival::kOnce) scene.sequence().sound(kCartRumblesSound);
  if (ride.rumble == CartArrival::kUntilItBrakes) scene.sequence().loopingSound(kCartRumblesSound);

  if (ride.slowness.empty())
    rollSteadily(scene, ride, layers.layer(ride.layer).frameCount);
  else
    slowDown(scene, ride);

  // If playback stopped before the brake frame, the brake sound never came and the rumble may
  // still be going.
  if (layers.layerFrame(ride.layer) < ride.brakeFrame) scene.stopSound();
  layers.setLayerVisible(ride.layer, false);
  return !scene.animationPlaybackShouldStop();
}

void leaveByCart(PlayableScene &scene, Common::Point boarding) {
  scene.sequence().actorPath(poseAt(boarding, kKeepFacing)).sound(kCartLeavesSound).leaveTo(kYardByCart);
}

}  // namespace Kestravel
