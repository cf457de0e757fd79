/*
 * Holds each gauge as one level counted in ticks; tick() moves it, and frame() spends it on a
 * table of frame durations to find the frame to show.
 */
#include "velmora/chapter2/lab_gauges.h"

#include <algorithm>

namespace Kestravel::Velmora {
namespace {

// clang-format off
constexpr uint8 kFirstDurations[LabGauge::kFirstClip.frames] = {
    3, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7, 8, 8, 9, 9, 10, 10, 11, 11, 12, 12, 13, 13, 14, 14, 15, 16, 16, 17, 17, 18, 18,
    19, 19, 20, 20, 21, 21, 22, 22, 23,
};
constexpr uint8 kSecondDurations[LabGauge::kSecondClip.frames] = {
    3, 2, 2, 3, 3, 3, 4, 4, 4, 5, 5, 5, 6, 6, 6, 7, 7, 7, 8, 8, 8, 9, 9, 9, 10, 10, 10, 11, 11, 11, 12, 12, 12,
    13, 13, 13, 14, 14, 14, 15, 15, 15, 16, 16, 16,
};
// clang-format on
constexpr unsigned kHighestAtRest = 5;

}  // namespace

// The durations add up to 513, so 512 is the last tick of the last frame.
LabGauge LabGauge::first() { return {kFirstClip, kFirstDurations, 512, 4}; }

LabGauge LabGauge::second() { return {kSecondClip, kSecondDurations, 405, 5}; }

void LabGauge::tick(bool chamberRunning, Common::RandomSource &random) {
  if (chamberRunning)
    _level = std::min(_level + 1, _highest);
  else if (_level > kHighestAtRest)
    --_level;
  else if (random.getRandomNumber(_level ? 9 : 49) == 0)
    _level = _level ? 0 : _flicker;
}

// At level 4 the first gauge spends 3 ticks on frame 0; the 1 left is short of 2, so frame 1
// shows.
unsigned LabGauge::frame() const {
  unsigned frame = 0;
  for (unsigned left = _level; frame + 1 < _durations.size() && left >= _durations[frame]; ++frame)
    left -= _durations[frame];
  return frame;
}

}  // namespace Kestravel::Velmora
