// What moves by rule in the night of the storm: the darkening sky, and the machines with their flickering light.
#pragma once

#include "graphics/palette.h"
#include "scene/picture/palette_effects.h"

namespace Kestravel {

using StormPalette = std::array<uint8, kPaletteBytes>;

// Every 150 ms the colours sink by one, those from 160 on once more than the others.
class Nightfall {
public:
  Nightfall(std::span<const uint8> palette, uint8 steps, bool beginsAtOnce);
  bool advance(uint32 ms, std::span<uint8> palette);  // true once, when it is over

private:
  void darken(std::span<uint8> palette, int first, int last, bool snapsToBlack) const;

  StormPalette _reference{};
  TimedAnimationChannel _clock;
  uint8 _steps, _step = 0;
};

// It has random numbers of its own, so that it always runs the same way.
class StormMachinery {
public:
  static constexpr uint32 kTickMillis = 10;
  enum Part : uint8 { kLeftFigure, kRightFigure, kLeftArc, kRightArc };

  void tick(std::span<uint8> palette);
  uint8 frame(Part part) const { return _frames[part]; }

private:
  unsigned random();
  void wander(Part part, uint8 lastFrame, bool down);
  void flicker(std::span<uint8> palette);

  uint32 _seed = 0x31103110;
  std::array<uint8, 4> _frames{};
  std::array<TimedAnimationChannel, 4> _clocks = {{{60}, {75}, {75}, {60}}};
  PaletteCycler _band{{144, 159, 300}};

  bool _flickers = false;
  uint8 _dimmedBy = 0;
  StormPalette _undimmed{};
};

}  // namespace Kestravel
