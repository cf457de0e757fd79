// The first game's palettes: 256 colours with components of six bits.
#pragma once

#include <array>
#include <span>

#include "host/common/types.h"

namespace Kestravel {

inline constexpr uint32 kPaletteColours = 256, kPaletteBytes = 3 * kPaletteColours;

// Sends the system only the colours that changed.
class Palette6Bit {
public:
  void setFrom6Bit(std::span<const byte> colours);  // missing bytes count as 0
  void markAllDirty();                              // after somebody else has set the system's palette
  bool upload();                                    // false when there was nothing to send
  bool uploadFrom6Bit(std::span<const byte> colours);

private:
  std::array<byte, kPaletteBytes> _colours{};
  uint32 _firstDirty = 0, _dirtyEnd = kPaletteColours;
};

// For each colour the one that stands for it under a shadow; itself when the palette is not complete.
void buildPresentationPaletteRemapTable(std::span<const byte> palette, Common::Array<byte> &table);

}  // namespace Kestravel
