/*
 * Plays a list of frames one after another: each frame goes to the target, its events fire, and
 * the scene then shows it and waits. A wait cut short ends playback, unless the scene has a
 * fast-forward request; then the remaining frames run through without waits. Overlays use the same
 * loop, framed by their begin and finish. Events that no position of the list can reach are
 * reported before the first frame.
 */
#include "scene/animation/animation_player.h"

#include "scene/animation/scene_layers.h"

namespace Kestravel {

bool SceneAnimationPlayer::playFrames(const FrameTarget &target, const FrameList &list,
                                      std::span<const AnimationFrameEvent> events, bool present) {
  checkEvents(list, events);
  bool fastForward = false;
  for (size_t i = 0; i < list.frames.size(); ++i) {
    if (_scene.animationPlaybackShouldStop()) return false;
    target(list.frames[i]);
    fire(events, list.firstPosition + int(i) * list.direction, !fastForward);

    const bool last = i + 1 == list.frames.size();
    // In a fast-forward only the last frame is presented, whatever `present` says. The skipped
    // ones still reach the target and fire their events, so the changes those make are kept.
    if (fastForward ? last : present) _scene.presentAnimationFrame();
    if (fastForward || (last && !list.waitsAfterLast)) continue;
    if (!_scene.waitForAnimationFrame(list.millis, list.skippable)) continue;
    if (!_scene.consumeAnimationFastForwardRequest()) return false;
    fastForward = true;
  }
  // An empty list counts as not played, and so does a stop raised during the last frame's events
  // or wait.
  return !list.frames.empty() && !_scene.animationPlaybackShouldStop();
}

bool SceneAnimationPlayer::playOverlay(ActionOverlayPlayer &overlay, const ActionOverlaySpec &spec,
                                       bool replacesActor) {
  const auto usualLevel = replacesActor ? SceneAnimationStratum::kActorLevel : SceneAnimationStratum::kForeground;
  overlay.begin(spec.chunk, spec.frameCount, spec.map, spec.stratum.value_or(usualLevel), replacesActor,
                spec.restoresBackground);
  const FrameList list = spec.frames();
  // Without a wait after it, the last frame would never be seen.
  const bool present = !list.waitsAfterLast;
  const bool played = playFrames([&](uint8 frame) { overlay.setFrame(frame); }, list, spec.events(), present);
  overlay.finish();
  return played;
}

void SceneAnimationPlayer::checkEvents(const FrameList &list, std::span<const AnimationFrameEvent> events) const {
  const int count = list.frames.size();
  for (const AnimationFrameEvent &event : events) {
    // Turns a position into a place in the list. Counting down from 10 to 4, position 7 gives (7 -
    // 10) * -1 = 3, inside 0 to 6; position 11 gives -1 and is reported.
    const int index = (event.position - list.firstPosition) * list.direction;
    if (event.position == AnimationFrameEvent::kEveryPosition || (index >= 0 && index < count)) continue;
    _warner.warn("has an event at position %d of an animation from %d to %d", event.position, list.firstPosition,
                 list.firstPosition + (count - 1) * list.direction);
  }
}

void SceneAnimationPlayer::fire(std::span<const AnimationFrameEvent> events, int position, bool seen) {
  for (const AnimationFrameEvent &event : events) {
    if (!event.matches(position) || (event.onlyWhenSeen && !seen)) continue;
    if (event.kind == AnimationFrameEvent::kCall)
      event.call(position);
    else
      _scene.handleAnimationFrameEvent(event, position, seen);
  }
}

}  // namespace Kestravel
