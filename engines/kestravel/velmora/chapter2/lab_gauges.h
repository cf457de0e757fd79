// The two gauges of the lab's thermal chamber. They rise while it runs, ever more slowly, and flicker at rest.
#pragma once

#include <span>

#include "host/common/random.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

class LabGauge {
public:
  static constexpr Clip kFirstClip{12, 42}, kSecondClip{20, 45};  // chunk, frames

  static LabGauge first();
  static LabGauge second();

  void tick(bool chamberRunning, Common::RandomSource &random);
  Clip clip() const { return _clip; }
  unsigned frame() const;

private:
  LabGauge(Clip clip, std::span<const uint8> durations, unsigned highest, unsigned flicker)
      : _clip(clip), _durations(durations), _highest(highest), _flicker(flicker) {}

  Clip _clip;
  std::span<const uint8> _durations;  // ticks of each frame
  unsigned _highest, _flicker, _level = 0;
};

}  // namespace Kestravel::Velmora
