// Divor as she walks, idles and talks: at her place, and at the altered laser, where she mutters now and then.
#pragma once

#include "velmora/chapter2/museum.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/playback.h"

namespace Kestravel::Velmora {

// clang-format off
inline constexpr Footstep kDivorsStepsOff[] = {
    {18, 520}, {25, 550}, {29, 580}, {33, 610}, {35, 640}, {38, 670}, {42, 700}, {45, 730}, {47, 760}, {51, 790},
    {54, 820}, {56, 850}, {59, 880}, {62, 910}, {65, 940}, {68, 970}, {72, 1000}, {75, 1030}, {77, 1060},
};
inline constexpr Footstep kDivorsStepsBack[] = {
    {13, 1060}, {19, 1035}, {25, 1010}, {30, 985}, {33, 960}, {36, 935}, {39, 910}, {42, 885}, {45, 860}, {48, 835},
    {51, 810}, {54, 785}, {57, 760}, {60, 735}, {63, 710}, {66, 685}, {67, 660}, {69, 635}, {72, 610}, {75, 585},
    {78, 560}, {81, 535}, {84, 510},
};
// clang-format on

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
