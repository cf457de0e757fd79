/*
 * Changes palettes in place and moves sprite frames, while the caller supplies the time and does
 * the drawing. Nightfall keeps the palette it was built with as a reference and lowers the one
 * passed to advance, which must still hold the earlier steps. StormMachinery takes its flicker and
 * its frames from one seeded sequence, so the order of the random() calls decides what is seen.
 */
#include "chapter3/storm_effects.h"

#include <algorithm>

namespace Kestravel {
namespace {

constexpr uint32 kNightfallMillis = 150;

std::span<uint8> colours(std::span<uint8> palette, int first, int last) {
  return palette.subspan(3 * first, 3 * (last - first + 1));
}

// A colour changes as a whole or not at all.
void changeLight(std::span<uint8> palette, int by) {
  // One component at its limit keeps the whole colour as it is, so its hue doesn't shift.
  const auto hasRoom = [by](uint8 component) { return by > 0 ? component < 63 : component > 0; };
  for (const auto &[first, last] : {std::pair{1, 142}, {160, 254}}) {
    for (int index = first; index <= last; ++index) {
      const std::span<uint8> colour = colours(palette, index, index);
      if (!std::ranges::all_of(colour, hasRoom)) continue;
      for (uint8 &component : colour) component += by;
    }
  }
}

}  // namespace

Nightfall::Nightfall(std::span<const uint8> palette, uint8 steps, bool beginsAtOnce)
    : _clock{kNightfallMillis, beginsAtOnce ? kNightfallMillis : 0}, _steps(steps) {
  std::ranges::copy(palette, _reference.begin());
}

bool Nightfall::advance(uint32 ms, std::span<uint8> palette) {
  // Steps count from 0 to _steps inclusive. With 6, the upper colours sink seven times and the
  // others six.
  for (unsigned due = _clock.consumeFrames(ms); due > 0 && _step <= _steps; --due) {
    darken(palette, 160, 255, true);
    if (_step < _steps) darken(palette, 1, 159, false);
    if (++_step > _steps) return true;
  }
  return false;
}

void Nightfall::darken(std::span<uint8> palette, int first, int last, bool snapsToBlack) const {
  for (int i = 3 * first; i < 3 * (last + 1); ++i) {
    if (_reference[i] < _step) continue;
    palette[i] = palette[i] <= (snapsToBlack ? 2 : 1) ? 0 : palette[i] - 1;
  }
}

void StormMachinery::tick(std::span<uint8> palette) {
  const auto isDue = [this](Part part) { return _clocks[part].consumeFrames(kTickMillis) > 0; };

  _band.advance(kTickMillis, palette);
  flicker(palette);
  if (isDue(kLeftFigure)) wander(kLeftFigure, 9, random() % 2 != 0);
  if (isDue(kRightFigure)) wander(kRightFigure, 9, random() % 2 != 0);
  if (isDue(kLeftArc)) wander(kLeftArc, 30, random() % 5 == 0);
  if (isDue(kRightArc)) wander(kRightArc, 30, random() % 4 == 0);
}

unsigned StormMachinery::random() {
  _seed = _seed * 1103515245 + 12345;
  return _seed >> 16 & 0x7FFF;
}

void StormMachinery::wander(Part part, uint8 lastFrame, bool down) {
  // The ends turn it round whatever the draw: from lastFrame it goes down, from 0 up.
  uint8 &frame = _frames[part];
  frame += frame == lastFrame || (down && frame > 0) ? -1 : 1;
}

// Now and then the light sinks and rises at random, until it is four steps down. The turning band is left alone.
void StormMachinery::flicker(std::span<uint8> palette) {
  if (!_flickers) {
    _flickers = random() % 100 == 0;
    if (_flickers) std::ranges::copy(palette, _undimmed.begin());
  } else if (_dimmedBy == 4) {
    // Raising the light again wouldn't restore it exactly: a colour with a component at 0 is
    // skipped going down but raised going up. The copy brings back the true colours.
    for (const auto &[first, last] : {std::pair{0, 143}, {160, 255}})
      std::ranges::copy(colours(_undimmed, first, last), colours(palette, first, last).begin());
    _dimmedBy = 0;
    _flickers = false;
  } else if (random() % 2 != 0) {
    changeLight(palette, -1);
    ++_dimmedBy;
  } else if (_dimmedBy > 0) {
    changeLight(palette, 1);
    --_dimmedBy;
  }
}

}  // namespace Kestravel
