/*
 * Keeps a 6-bit palette with one range of changed colours, and builds the table that darkens
 * pixels under a shadow. setFrom6Bit() only widens the range; upload() converts that range to 8
 * bits, sends it and empties it. Changes therefore add up until the next upload.
 */
#include "graphics/palette.h"

#include <algorithm>
#include <cstring>

#include "host/system/osystem.h"

namespace Kestravel {
namespace {

constexpr uint32 kFirstActorColour = 208;  // a shadow never takes a colour across this border

byte nearestDarkerPaletteColor(const byte *palette, uint32 index) {
  const byte *own = palette + 3 * index;
  // A shadow keeps three quarters of each component, so 40 becomes 30.
  const int red = own[0] * 3 / 4, green = own[1] * 3 / 4, blue = own[2] * 3 / 4;
  const bool ofActor = index >= kFirstActorColour;
  const uint32 end = ofActor ? kPaletteColours : kFirstActorColour;

  uint32 nearest = index;
  int nearestDistance = INT32_MAX;
  // An exact match ends the search; on equal distances the lower index stays.
  for (uint32 other = ofActor ? kFirstActorColour : 0; other < end && nearestDistance > 0; ++other) {
    const byte *colour = palette + 3 * other;
    const int r = colour[0] - red, g = colour[1] - green, b = colour[2] - blue;
    const int distance = r * r + g * g + b * b;
    if (distance >= nearestDistance) continue;
    nearest = other;
    nearestDistance = distance;
  }
  return byte(nearest);
}

}  // namespace

void Palette6Bit::setFrom6Bit(std::span<const byte> colours) {
  if (colours.size() >= kPaletteBytes && std::memcmp(colours.data(), _colours.data(), kPaletteBytes) == 0) return;
  for (uint32 i = 0; i < kPaletteBytes; ++i) {
    const byte component = i < colours.size() ? colours[i] : 0;
    if (component == _colours[i]) continue;
    _colours[i] = component;
    // One range spans all changes: colours 3 and 200 alone make upload() send 198.
    _firstDirty = std::min(_firstDirty, i / 3);
    _dirtyEnd = std::max(_dirtyEnd, i / 3 + 1);
  }
}

void Palette6Bit::markAllDirty() {
  _firstDirty = 0;
  _dirtyEnd = kPaletteColours;
}

bool Palette6Bit::upload() {
  if (_firstDirty >= _dirtyEnd) return false;
  std::array<byte, kPaletteBytes> rgb;
  // 63 becomes 252; the cap keeps components above 63 from wrapping round in the byte.
  for (uint32 i = 3 * _firstDirty; i < 3 * _dirtyEnd; ++i) rgb[i] = byte(std::min(_colours[i] * 4, 255));
  OSystem::current().setPalette(&rgb[3 * _firstDirty], _firstDirty, _dirtyEnd - _firstDirty);
  // A start past the end marks the range as empty, and lets min and max take the next change as it
  // is.
  _firstDirty = kPaletteColours;
  _dirtyEnd = 0;
  return true;
}

bool Palette6Bit::uploadFrom6Bit(std::span<const byte> colours) {
  setFrom6Bit(colours);
  return upload();
}

void buildPresentationPaletteRemapTable(std::span<const byte> palette, Common::Array<byte> &table) {
  table.resize(kPaletteColours);
  for (uint32 index = 0; index < kPaletteColours; ++index)
    table[index] = palette.size() >= kPaletteBytes ? nearestDarkerPaletteColor(palette.data(), index) : byte(index);
}

}  // namespace Kestravel
