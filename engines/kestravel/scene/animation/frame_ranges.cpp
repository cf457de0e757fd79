/*
 * Builds the frame lists that the player runs through, together with the positions by which events
 * count them. A range fills its list when it is constructed, and its later calls edit that list in
 * place, so their order matters. An overlay spec only collects settings and works out a fresh list
 * whenever its frames are asked for, in a fixed order of steps.
 */
#include "scene/animation/frame_ranges.h"

#include <numeric>

namespace Kestravel {

constexpr unsigned kFrameNumbers = 256;

// Both ends are included: 5 to 3 gives frames 5, 4, 3 at positions 5, 4, 3. A count of 0 arrives
// here with a wrapped-around `last` and so leaves the list empty.
AnimationFrameRange::AnimationFrameRange(unsigned first, unsigned last, uint32 millis)
    : _list{.firstPosition = int(first), .direction = first <= last ? 1 : -1, .millis = millis} {
  if (first >= kFrameNumbers || last >= kFrameNumbers) return;
  for (unsigned frame = first; frame != last; frame += _list.direction) _list.frames.push_back(frame);
  _list.frames.push_back(last);
}

AnimationFrameRange::AnimationFrameRange(std::span<const uint8> map, uint32 millis)
    : _list{.frames = {map.begin(), map.end()}, .millis = millis} {}

AnimationFrameRange &AnimationFrameRange::unskippable() {
  _list.skippable = false;
  return *this;
}

AnimationFrameRange &AnimationFrameRange::noFinalFrameDelay() {
  _list.waitsAfterLast = false;
  return *this;
}

// Positions count places in the list, so the later frames move on by one: 3 to 5 becomes 3, 3, 4,
// 5 at positions 3 to 6.
AnimationFrameRange &AnimationFrameRange::holdFirstFrame() {
  if (!_list.frames.empty()) _list.frames.insert(_list.frames.begin(), uint8(_list.frames.front()));
  return *this;
}

AnimationFrameRange &AnimationFrameRange::returnToFirstFrame() {
  if (!_list.frames.empty()) _list.frames.push_back(_list.firstPosition);
  return *this;
}

// Only the pictures change; the length stays, and with it the timing and the positions of events.
AnimationFrameRange &AnimationFrameRange::repeatFrame(uint8 frame) {
  std::ranges::fill(_list.frames, frame);
  return *this;
}

// From 2 to 6 with final frame 9 shows 2, 3, 4, 5, 9. The last one keeps position 6 and has no
// wait after it.
AnimationTransition::AnimationTransition(unsigned from, unsigned to, uint8 finalFrame, uint32 millis)
    : AnimationFrameRange(from, to, millis) {
  if (!_list.frames.empty()) _list.frames.back() = finalFrame;
  noFinalFrameDelay();
}

ActionOverlaySpec::ActionOverlaySpec(uint8 chunk, uint16 frameCount, std::span<const uint8> map, uint32 millis)
    : chunk(chunk), frameCount(frameCount), map(map), _pace{.millis = millis} {}

ActionOverlaySpec &ActionOverlaySpec::holdFrame(unsigned index) {
  with(Extra::kHoldFirst);
  // Must follow the call above, which sets the index back to 0.
  _held = index;
  return *this;
}

ActionOverlaySpec &ActionOverlaySpec::with(Extra extra) {
  _extra = extra;
  _held = 0;
  return *this;
}

ActionOverlaySpec &ActionOverlaySpec::reverse() {
  _reversed = true;
  return *this;
}

ActionOverlaySpec &ActionOverlaySpec::startAt(unsigned position) {
  _start = position;
  return *this;
}

ActionOverlaySpec &ActionOverlaySpec::endAt(unsigned position) {
  _end = position;
  return *this;
}

ActionOverlaySpec &ActionOverlaySpec::unskippable() {
  _pace.skippable = false;
  return *this;
}

ActionOverlaySpec &ActionOverlaySpec::noFinalFrameDelay() {
  _pace.waitsAfterLast = false;
  return *this;
}

ActionOverlaySpec &ActionOverlaySpec::drawAt(SceneAnimationStratum level) {
  stratum = level;
  return *this;
}

ActionOverlaySpec &ActionOverlaySpec::restoreBaseBackground() {
  restoresBackground = true;
  return *this;
}

FrameList ActionOverlaySpec::frames() const {
  FrameList list = _pace;
  Common::Array<uint8> &frames = list.frames;
  frames.resize(map.empty() ? frameCount : map.size());
  if (frames.empty()) return list;

  std::iota(frames.begin(), frames.end(), 0);
  const uint8 last = frames.back();
  if (_reversed) std::ranges::reverse(frames);

  // Comes after the reversal, so the index counts places as played: holding 0 of four reversed
  // frames gives 3, 3, 2, 1, 0. An index past the end adds nothing.
  if (_extra == Extra::kHoldFirst && _held < frames.size()) frames.insert(frames.begin() + _held, uint8(frames[_held]));
  if (_extra == Extra::kLastFirst) frames.insert(_reversed ? frames.end() : frames.begin(), last);
  if (_extra == Extra::kReturnToFirst) frames.push_back(0);

  // Both limits count places in the full list, extra one included, so the end is cut before the
  // start. Of six frames, start 2 and end 5 leave 2, 3, 4, at positions 2 to 4. An end of 0 means
  // no limit.
  if (_end != 0 && _end < frames.size()) frames.resize(_end);
  frames.erase(frames.begin(), frames.begin() + std::min<size_t>(_start, frames.size()));
  list.firstPosition = _start;
  return list;
}

}  // namespace Kestravel
