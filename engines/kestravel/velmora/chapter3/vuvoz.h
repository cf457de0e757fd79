// Vuvoz idles, pauses, drinks now and then, and turns to the player to talk.
#pragma once

#include "velmora/scene/figure.h"

namespace Kestravel::Velmora {

class VelmoraVuvozAnimation {
public:
  void update(uint32 now, bool talking, Common::RandomSource &random);
  unsigned frame(uint8 mouth) const;
  bool holdsGlass() const;

private:
  enum class State : uint8 { kIdle, kPause, kDrinking, kTurning };

  void step(bool talking, Common::RandomSource &random);
  void begin(State state);

  StepClock _clock;
  State _state = State::kIdle;
  int _step = 0, _pause = 0;
};

}  // namespace Kestravel::Velmora
