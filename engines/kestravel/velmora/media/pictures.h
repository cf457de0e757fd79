// The second game's 16-bit pictures, patches, foregrounds and masks. An `offset` is added to the stored positions.
#pragma once

#include <array>
#include <span>

#include "host/graphics/surface.h"

namespace Kestravel {
class ChunkArchive;
}

namespace Kestravel::Velmora {

inline constexpr auto kVelmoraPixelFormat = Graphics::PixelFormat::createFormatRGB565();

// False when the data have any other size than width x height pixels.
bool readVelmoraSurface(std::span<const uint8> data, int width, int height, Graphics::ManagedSurface &surface);
bool loadVelmoraSurface(const ChunkArchive &archive, uint32 chunk, int width, int height,
                        Graphics::ManagedSurface &surface);

// False for a malformed patch and for a surface that is not 16-bit.
bool applyVelmoraPatch(std::span<const uint8> patch, Graphics::Surface &surface, Common::Point offset = {});

// Scales every pixel to num / den of its brightness.
void dimVelmoraViewport(Graphics::Surface &viewport, uint32 num, uint32 den);

struct VelmoraRun {
  uint16 x, y, length;
};

// The runs of a foreground, stored with or without pixels. False when one leaves a room of that size.
bool readVelmoraRuns(std::span<const uint8> data, Common::Point size, Common::Array<VelmoraRun> &runs);

struct VelmoraMask {
  enum Column { kWalk, kHotspot, kDepth, kLight, kUnused, kFootstep };
  static constexpr int kColumnSize = 256;

  int width = 0, height = 0;
  Common::Array<uint8> pixels = {};
  std::array<uint8, 1536> table{};  // as loaded; the room keeps its own working copy

  bool contains(Common::Point point) const {
    return point.x >= 0 && point.x < width && point.y >= 0 && point.y < height;
  }
  // Both are 0 outside the room.
  uint8 value(Common::Point point) const { return contains(point) ? pixels[point.y * width + point.x] : 0; }
  uint8 zone(Common::Point point, Column column) const {
    return contains(point) ? table[column * kColumnSize + value(point)] : 0;
  }
};

// The mask is in `chunk`, its table in the chunk behind it.
bool loadVelmoraMask(const ChunkArchive &archive, uint32 chunk, int width, int height, VelmoraMask &mask);

}  // namespace Kestravel::Velmora
