// The pace of the interface's loops.
#pragma once

#include <algorithm>

#include "host/system/osystem.h"

namespace Kestravel {

class PassClock {
public:
  static constexpr uint32 kPassMillis = 10;
  static constexpr uint32 kLongestPassMillis = 250;

  // Sleeps, and answers the time since the last pass.
  uint32 nextPass() {
    _system.delay(kPassMillis);
    const uint32 previous = _last;
    _last = _system.millis();
    return std::min(_last - previous, kLongestPassMillis);
  }

private:
  OSystem &_system = OSystem::current();
  uint32 _last = _system.millis();
};

}  // namespace Kestravel
