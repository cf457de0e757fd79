// The pace of every loop of the first game. Its time is play time, which stands still while a dialog is open.
#pragma once

#include <algorithm>

#include "host/engine/engine.h"

namespace Kestravel {

class SliceClock {
public:
  uint32 elapsed() const { return _engine.getTotalPlayTime() - _start; }  // since it was made

  // The time since the last lap; a stall counts as 250 ms.
  uint32 lap() {
    const uint32 previous = _lastLap;
    _lastLap = _engine.getTotalPlayTime();
    return std::min(_lastLap - previous, kLongestLapMillis);
  }

  // One slice, or less when `elapsed` reaches the deadline.
  void sleep(uint32 deadline = UINT32_MAX) {
    const uint32 now = elapsed();
    if (now < deadline) _engine.system().delay(std::min(deadline - now, kSliceMillis));
  }

  uint32 nextPass() {
    sleep();
    return lap();
  }

private:
  static constexpr uint32 kSliceMillis = 10, kLongestLapMillis = 250;

  Engine &_engine = *OSystem::current().getEngine();
  uint32 _start = _engine.getTotalPlayTime(), _lastLap = _start;
};

}  // namespace Kestravel
