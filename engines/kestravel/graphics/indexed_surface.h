// The first game's pictures: one byte a pixel, always 1024 pixels wide.
#pragma once

#include <span>

#include "host/graphics/surface.h"

namespace Kestravel {

inline constexpr int kScreenWidth = 640, kScreenHeight = 480;
inline constexpr int kSceneWidth = 1024, kSceneHeight = 480;
inline constexpr uint32 kSceneBytes = kSceneWidth * kSceneHeight;
inline constexpr Common::Rect kWholeScene = {0, 0, kSceneWidth, kSceneHeight};

class IndexedSurfaceBuffer {
public:
  explicit IndexedSurfaceBuffer(uint32 size = 0) { resize(size); }

  void resize(uint32 size);  // in bytes; as many rows as they need, all of colour 0
  void clear(byte colour = 0);

  bool empty() const { return _size == 0; }
  uint32 size() const { return _size; }
  byte *data() { return _surface.pixels; }
  const byte *data() const { return _surface.pixels; }
  std::span<byte> bytes() { return {data(), _size}; }
  std::span<const byte> bytes() const { return {data(), _size}; }
  byte &operator[](uint32 index) { return data()[index]; }
  byte operator[](uint32 index) const { return data()[index]; }
  Graphics::Surface &surface() { return _surface; }
  const Graphics::Surface &surface() const { return _surface; }

private:
  Graphics::ManagedSurface _surface;
  uint32 _size = 0;
};

}  // namespace Kestravel
