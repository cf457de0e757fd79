// The one blocking frame loop. It knows a scene only as a delegate.
#pragma once

#include "resources/once_warner.h"
#include "scene/animation/frame_ranges.h"

namespace Kestravel {

struct ActionOverlayPlayer;

class SceneAnimationPlayerDelegate {
public:
  virtual ~SceneAnimationPlayerDelegate() = default;
  virtual bool animationPlaybackShouldStop() const = 0;
  virtual void presentAnimationFrame() = 0;
  virtual bool waitForAnimationFrame(uint32 ms, bool skippable) = 0;  // true when it was cut short
  virtual bool consumeAnimationFastForwardRequest() { return false; }
  // All but calls. `seen`: no key skips the frame.
  virtual void handleAnimationFrameEvent(const AnimationFrameEvent &event, unsigned position, bool seen) = 0;
};

// Every operation answers true when the animation reached its end, if only by a fast-forward.
class SceneAnimationPlayer {
public:
  using FrameTarget = std::function<void(uint8 frame)>;

  explicit SceneAnimationPlayer(SceneAnimationPlayerDelegate &scene, Common::String label = "A scene")
      : _scene(scene), _warner(std::move(label)) {}

  // Without `present` the frames are seen only through the scene's waits.
  bool playFrames(const FrameTarget &target, const FrameList &list, std::span<const AnimationFrameEvent> events,
                  bool present = true);

  // Shows the overlay, plays it and hides it again. Unless the spec names a level, it is drawn at the actor's when it
  // replaces him, else in the foreground.
  bool playOverlay(ActionOverlayPlayer &overlay, const ActionOverlaySpec &spec, bool replacesActor);

private:
  void checkEvents(const FrameList &list, std::span<const AnimationFrameEvent> events) const;
  void fire(std::span<const AnimationFrameEvent> events, int position, bool seen);

  SceneAnimationPlayerDelegate &_scene;
  OnceWarner _warner;
};

}  // namespace Kestravel
