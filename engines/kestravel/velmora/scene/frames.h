// The order in which an animation shows its frames.
#pragma once

#include <initializer_list>

#include "host/common/types.h"

namespace Kestravel::Velmora {

inline constexpr uint32 kClipFrameTime = 80;  // unless a room says otherwise
inline constexpr unsigned kMouths = 6;        // of one who talks in a clip, in frames that follow each other

// From 0 up to `last` and down again, for ever.
constexpr unsigned forthAndBack(unsigned step, unsigned last) {
  const unsigned position = step % (2 * last);
  return std::min(position, 2 * last - position);
}

// Counts down when last < first; without `last` it is one frame.
struct FrameRun {
  int first, last = -1, times = 1;
};

constexpr FrameRun times(int count, FrameRun run) { return {run.first, run.last, count * run.times}; }

// {{0}, {0, 28}, {27, 0}, times(10, {23})}: frame 0, up to 28, down again, ten times frame 23.
class FrameList {
public:
  FrameList() = default;  // all frames of the clip
  FrameList(std::initializer_list<FrameRun> runs);

  FrameList &add(FrameRun run);
  const Common::Array<uint16> &frames() const { return _frames; }
  // Behind the end of a list its last frame stays.
  unsigned frameAt(unsigned position) const;

private:
  Common::Array<uint16> _frames;
};

}  // namespace Kestravel::Velmora
