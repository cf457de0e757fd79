// Divor as she idles and talks: at her place, and at the altered laser, where she mutters now and then.
#pragma once

#include "velmora/chapter2/museum.h"
#include "velmora/scene/props.h"

namespace Kestravel::Velmora {

class DivorAnimation {
public:
  static constexpr Clip kAtHerPlace{8, 75}, kAtLaser{15, 170}, kGone{16, 2};  // chunk, frames

  explicit DivorAnimation(DivorState state = kDivorAtHerPlace) : _state(state) {}

  void talk(uint8 mouth);
  // While she is silent. Only when `noticed` does she turn to mutter; true: she has turned.
  bool idle(uint32 now, bool noticed, Common::RandomSource &random);
  Clip clip() const { return gone() ? kGone : _state == kDivorAtLaser ? kAtLaser : kAtHerPlace; }
  unsigned frame() const { return gone() ? 1 : _frame; }
  bool gone() const { return _state >= kDivorJustLeft; }

private:
  unsigned nextAtHerPlace(Common::RandomSource &random);
  unsigned nextAtLaser(bool noticed, Common::RandomSource &random) const;

  DivorState _state;
  StepClock _clock;
  unsigned _frame = 0, _loops = 0;
  bool _talking = false;
};

}  // namespace Kestravel::Velmora
