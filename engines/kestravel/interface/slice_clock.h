// The pace of every loop of the first game.
#pragma once

#include <algorithm>

#include "host/system/osystem.h"

namespace Kestravel {

class SliceClock {
public:
  uint32 elapsed() const { return _system.millis() - _start; }  // since it was made

  // The time since the last lap; a stall counts as 250 ms.
  uint32 lap() {
    const uint32 previous = _lastLap;
    _lastLap = _system.millis();
    return std::min(_lastLap - previous, kLongestLapMillis);
  }

  // One slice, or less when `elapsed` reaches the deadline.
  void sleep(uint32 deadline = UINT32_MAX) {
    const uint32 now = elapsed();
    if (now < deadline) _system.delay(std::min(deadline - now, kSliceMillis));
  }

  uint32 nextPass() {
    sleep();
    return lap();
  }

private:
  static constexpr uint32 kSliceMillis = 10, kLongestLapMillis = 250;

  OSystem &_system = OSystem::current();
  uint32 _start = _system.millis(), _lastLap = _start;
};

}  // namespace Kestravel
