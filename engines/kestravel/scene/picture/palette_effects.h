// Fades and colour cycles on a palette of 6-bit components.
#pragma once

#include <span>

#include "scene/animation/realtime_tracks.h"

namespace Kestravel {

inline constexpr int kBrightestComponent = 63;

// The components of the colours from `first` to `last`.
inline std::span<uint8> colourRange(std::span<uint8> palette, uint8 first, uint8 last) {
  return palette.subspan(3 * first, 3 * (last - first + 1));
}
void setPaletteColour(std::span<uint8> palette, uint8 index, Rgb6 colour);

// Bright colours rise first and sink last. `reference` is the palette at its brightest.
class PaletteFade {
public:
  enum Direction : uint8 { kFromBlack, kToBlack };

  PaletteFade(Direction direction, std::span<const uint8> reference, uint8 step = 3);

  bool step(std::span<uint8> palette);  // false, without a change, when the fade is complete
  void finish(std::span<uint8> palette);

private:
  Direction _direction;
  Common::Array<uint8> _reference, _current;
  int _step, _progress = 0;
  bool _complete;
};

class PaletteCycler {
public:
  explicit PaletteCycler(PaletteCycle cycle = {}) : _cycle(cycle), _channel{cycle.millis} {}

  void advance(uint32 ms, std::span<uint8> palette);

private:
  PaletteCycle _cycle;
  TimedAnimationChannel _channel;
};

}  // namespace Kestravel
