/*
 * Carries out the sound and layer events of an animation on the sound player or the layer stack,
 * and answers false for other kinds so that the caller can try elsewhere.
 */
#include "scene/animation/frame_events.h"

#include "scene/animation/scene_layers.h"
#include "sound/sound_bank_player.h"

namespace Kestravel {

using Event = AnimationFrameEvent;

bool applySoundEvent(const Event &event, SoundBank0Player &player) {
  switch (event.kind) {
  case Event::kSound: player.playSample(event.subject, event.value); return true;
  case Event::kLoopingSound: player.playSampleLooping(event.subject, event.value); return true;
  case Event::kStopSound: player.stop(); return true;
  default: return false;
  }
}

static void followMap(const Event &event, unsigned position, SceneLayerStack &layers) {
  // Signed, so that a position before the offset turns negative and is not looked up. With offset
  // 4 and a map of 3, positions 4 to 6 use entries 0 to 2; elsewhere the layer is left alone.
  const int index = int(position) - event.mapOffset;
  if (index < 0 || index >= std::ssize(event.map)) return;
  if (event.kind == Event::kLayerMap)
    layers.setLayerFrame(event.subject, event.map[index]);
  else
    layers.setVisibleLayerFrame(event.subject, event.map[index]);
}

// True means that the kind belongs here, even if a map has no entry for this position.
bool applyLayerEvent(const Event &event, unsigned position, SceneLayerStack &layers) {
  switch (event.kind) {
  case Event::kLayerFrame: layers.setLayerFrame(event.subject, event.value); return true;
  case Event::kLayerReset: layers.resetLayer(event.subject, event.value); return true;
  case Event::kLayerVisible: layers.setLayerVisible(event.subject, event.value); return true;
  case Event::kLayerMap:
  case Event::kVisibleLayerMap: followMap(event, position, layers); return true;
  default: return false;
  }
}

}  // namespace Kestravel
