// The swinging doors of the saloon. The room draws their patch, then this frame of their clip.
#pragma once

#include "velmora/media/audio.h"
#include "velmora/scene/figure.h"

namespace Kestravel::Velmora {

class SaloonDoors {
public:
  // The first call takes the first position.
  void update(uint32 now, bool inside, VelmoraAudio &audio, uint16 effect);
  unsigned frame() const { return _frame.value_or(0); }

private:
  StepClock _clock;
  std::optional<unsigned> _frame;
};

}  // namespace Kestravel::Velmora
