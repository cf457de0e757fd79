/*
 * Fades a palette of 6-bit components from or to black, and rotates a range of its colours.
 * PaletteFade keeps its own current values and writes them over the caller's palette at each step,
 * until finish() puts in the exact end values. PaletteCycler turns elapsed time into whole
 * rotations.
 */
#include "scene/picture/palette_effects.h"

namespace Kestravel {

void setPaletteColour(std::span<uint8> palette, uint8 index, Rgb6 colour) {
  std::ranges::copy(std::array{colour.red, colour.green, colour.blue}, colourRange(palette, index, index).begin());
}

// A reference that is all zero counts as complete at once, so step() leaves the palette alone.
PaletteFade::PaletteFade(Direction direction, std::span<const uint8> reference, uint8 step)
    : _direction(direction),
      _reference(reference.begin(), reference.end()),
      _current(direction == kToBlack ? _reference : Common::Array<uint8>(reference.size())),
      _step(std::max<int>(step, 1)),
      _complete(std::ranges::all_of(reference, [](uint8 component) { return component == 0; })) {}

// Fading in by 3, a component of 31 waits until the progress is 33, rises ten times to 30 and gets
// its last 1 from finish(). Fading out, it sinks from the start and rests at 0 while brighter ones
// go on.
bool PaletteFade::step(std::span<uint8> palette) {
  if (_complete) return false;
  if (_progress >= kBrightestComponent) {
    finish(palette);
    return true;
  }
  for (size_t i = 0; i < std::min(palette.size(), _reference.size()); ++i) {
    const int full = _reference[i];
    if (_direction == kFromBlack && full >= kBrightestComponent - _progress)
      _current[i] = std::min(full, _current[i] + _step);
    if (_direction == kToBlack && full >= _progress) _current[i] = std::max(0, _current[i] - _step);
    palette[i] = _current[i];
  }
  _progress += _step;
  return true;
}

void PaletteFade::finish(std::span<uint8> palette) {
  for (size_t i = 0; i < std::min(palette.size(), _reference.size()); ++i)
    palette[i] = _direction == kFromBlack ? _reference[i] : 0;
  _complete = true;
}

void PaletteCycler::advance(uint32 ms, std::span<uint8> palette) {
  for (unsigned steps = _channel.consumeFrames(ms); steps > 0; --steps) {
    const std::span<uint8> colours = colourRange(palette, _cycle.first, _cycle.last);
    // The last colour comes to the front and the others move up by one; a colour is three bytes.
    std::ranges::rotate(colours, colours.end() - 3);
  }
}

}  // namespace Kestravel
