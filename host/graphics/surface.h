// Pictures in memory, in the two pixel formats that the games know.
#pragma once

#include "host/common/types.h"

namespace Graphics {

struct PixelFormat {
  uint8 bytesPerPixel = 0;

  bool operator==(const PixelFormat &) const = default;
  static constexpr PixelFormat createFormatCLUT8() { return {1}; }
  static constexpr PixelFormat createFormatRGB565() { return {2}; }
};

constexpr uint16 rgb565(uint8 red, uint8 green, uint8 blue) {
  return uint16(red >> 3 << 11 | green >> 2 << 5 | blue >> 3);
}

// `over` on `under` with an opacity of 0 to 255. The three components are spread over one word and mixed at once.
constexpr uint16 blend565(uint16 under, uint16 over, uint8 opacity) {
  constexpr uint32 kSpread = 0x07E0F81F;
  const uint32 weight = (opacity + 4u) >> 3;
  const uint32 a = (under | uint32(under) << 16) & kSpread, b = (over | uint32(over) << 16) & kSpread;
  const uint32 mixed = (a * (32 - weight) + b * weight) >> 5 & kSpread;
  return uint16(mixed | mixed >> 16);
}

// A view: copying it copies no pixels.
struct Surface {
  int w = 0, h = 0, pitch = 0;
  PixelFormat format = {};
  byte *pixels = nullptr;

  bool empty() const { return w <= 0 || h <= 0; }
  Common::Rect bounds() const { return {0, 0, w, h}; }
  byte *getBasePtr(int x, int y) const { return pixels + ptrdiff_t(y) * pitch + x * format.bytesPerPixel; }
  uint16 *row565(int y) const { return reinterpret_cast<uint16 *>(getBasePtr(0, y)); }
  uint32 getPixel(int x, int y) const { return format.bytesPerPixel == 1 ? *getBasePtr(x, y) : row565(y)[x]; }

  // All of these are clipped on all sides. Source and target have the same format.
  Surface getSubArea(const Common::Rect &area) const;
  void fillRect(const Common::Rect &area, uint32 colour);
  void frameRect(const Common::Rect &area, uint32 colour);
  void copyFrom(const Surface &source, int x, int y, const Common::Rect &area);
  void stretchFrom(const Surface &source, const Common::Rect &target, uint8 opacity = 255);  // opacity: RGB565 only
};

// Owns its pixels: zeroed at first, rows without gaps, copied deeply.
struct ManagedSurface : Surface {
  ManagedSurface() = default;
  ManagedSurface(int width, int height, PixelFormat pixelFormat) { create(width, height, pixelFormat); }
  ManagedSurface(const ManagedSurface &other) : Surface(other), bytes(other.bytes) { pixels = bytes.data(); }
  ManagedSurface(ManagedSurface &&other) noexcept { *this = std::move(other); }
  ManagedSurface &operator=(const ManagedSurface &other) { return *this = ManagedSurface(other); }
  ManagedSurface &operator=(ManagedSurface &&other) noexcept;

  void create(int width, int height, PixelFormat pixelFormat);
  void free() { *this = ManagedSurface(); }

  Common::Array<byte> bytes;
};

struct Palette {
  std::array<byte, 768> rgb{};  // 8-bit components
};

}  // namespace Graphics
