// The two ways to describe an animation, a range of frames and an action overlay. Both come down to a list of frames.
#pragma once

#include <optional>

#include "scene/animation/frame_events.h"

namespace Kestravel {

struct FrameList {
  Common::Array<uint8> frames = {};
  int firstPosition = 0, direction = 1;  // how events count the frames
  uint32 millis = 0;
  bool skippable = true, waitsAfterLast = true;
};

// A range that reaches beyond frame 255 is empty, and the player refuses it.
class AnimationFrameRange : public AnimationEventSpec<AnimationFrameRange> {
public:
  AnimationFrameRange(unsigned first, unsigned last, uint32 millis);  // backwards when last < first
  AnimationFrameRange(unsigned frameCount, uint32 millis) : AnimationFrameRange(0, frameCount - 1, millis) {}
  AnimationFrameRange(std::span<const uint8> map, uint32 millis);

  AnimationFrameRange &unskippable();
  AnimationFrameRange &noFinalFrameDelay();
  AnimationFrameRange &holdFirstFrame();
  AnimationFrameRange &returnToFirstFrame();
  AnimationFrameRange &repeatFrame(uint8 frame);

  const FrameList &frames() const { return _list; }

protected:
  FrameList _list;
};

// Runs from one frame towards another, and shows `finalFrame` in place of that one.
struct AnimationTransition : AnimationFrameRange {
  AnimationTransition(unsigned from, unsigned to, uint8 finalFrame, uint32 millis);
};

class ActionOverlaySpec : public AnimationEventSpec<ActionOverlaySpec> {
public:
  ActionOverlaySpec(uint8 chunk, uint16 frameCount, uint32 millis) : ActionOverlaySpec(chunk, frameCount, {}, millis) {}
  ActionOverlaySpec(uint8 chunk, uint16 frameCount, std::span<const uint8> map, uint32 millis);

  // There is one extra position at most: the last of these calls decides.
  ActionOverlaySpec &holdFrame(unsigned index);
  ActionOverlaySpec &holdFirstFrame() { return holdFrame(0); }
  ActionOverlaySpec &bookendWithLastFrame() { return with(Extra::kLastFirst); }
  ActionOverlaySpec &returnToFirstFrame() { return with(Extra::kReturnToFirst); }
  ActionOverlaySpec &with(Extra extra);

  ActionOverlaySpec &reverse();
  ActionOverlaySpec &startAt(unsigned position);
  ActionOverlaySpec &endAt(unsigned position);  // the first position not played
  ActionOverlaySpec &frameRange(unsigned start, unsigned end) { return startAt(start).endAt(end); }
  ActionOverlaySpec &unskippable();
  ActionOverlaySpec &noFinalFrameDelay();
  ActionOverlaySpec &drawAt(SceneAnimationStratum level);
  ActionOverlaySpec &restoreBaseBackground();

  FrameList frames() const;  // places in the map, where there is one

  uint8 chunk;
  uint16 frameCount;
  std::span<const uint8> map;
  std::optional<SceneAnimationStratum> stratum;
  bool restoresBackground = false;

private:
  FrameList _pace;
  Extra _extra = Extra::kNone;
  unsigned _held = 0, _start = 0, _end = 0;
  bool _reversed = false;
};

}  // namespace Kestravel
