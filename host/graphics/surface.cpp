#include "host/graphics/surface.h"

#include <cassert>
#include <cstring>
#include <utility>

namespace Graphics {
namespace {

struct Replace {
  auto operator()(auto, auto over) const { return over; }
};

template <class Pixel, class Combine>
void stretch(const Surface &source, const Surface &surface, const Common::Rect &target, Combine combine) {
  Common::Rect visible = target;
  visible.clip(surface.bounds());
  if (visible.isEmpty()) return;
  Common::Array<int> columns(visible.width());
  for (int x = 0; x < visible.width(); ++x) columns[x] = (visible.left - target.left + x) * source.w / target.width();

  const Pixel *above = nullptr;
  for (int y = visible.top; y < visible.bottom; ++y) {
    const auto *from =
        reinterpret_cast<const Pixel *>(source.getBasePtr(0, (y - target.top) * source.h / target.height()));
    auto *to = reinterpret_cast<Pixel *>(surface.getBasePtr(visible.left, y));
    if (std::is_same_v<Combine, Replace> && from == std::exchange(above, from)) {
      std::memcpy(to, surface.getBasePtr(visible.left, y - 1), columns.size() * sizeof(Pixel));
      continue;
    }
    for (const int column : columns) {
      *to = combine(*to, from[column]);
      ++to;
    }
  }
}

}  // namespace

Surface Surface::getSubArea(const Common::Rect &area) const {
  Common::Rect visible = area;
  visible.clip(bounds());
  if (visible.isEmpty()) return {0, 0, pitch, format, nullptr};
  return {visible.width(), visible.height(), pitch, format, getBasePtr(visible.left, visible.top)};
}

void Surface::fillRect(const Common::Rect &area, uint32 colour) {
  const Surface part = getSubArea(area);
  if (part.empty()) return;
  if (format.bytesPerPixel == 1)
    std::memset(part.pixels, int(colour), size_t(part.w));
  else
    std::fill_n(part.row565(0), part.w, uint16(colour));
  for (int y = 1; y < part.h; ++y)
    std::memcpy(part.getBasePtr(0, y), part.pixels, size_t(part.w) * format.bytesPerPixel);
}

void Surface::frameRect(const Common::Rect &area, uint32 colour) {
  if (area.isEmpty()) return;
  fillRect({area.left, area.top, area.right, area.top + 1}, colour);
  fillRect({area.left, area.bottom - 1, area.right, area.bottom}, colour);
  fillRect({area.left, area.top, area.left + 1, area.bottom}, colour);
  fillRect({area.right - 1, area.top, area.right, area.bottom}, colour);
}

void Surface::copyFrom(const Surface &source, int x, int y, const Common::Rect &area) {
  const int64 dx = int64(x) - area.left, dy = int64(y) - area.top;
  const int64 left = std::max<int64>({area.left, 0, -dx}), right = std::min<int64>({area.right, source.w, w - dx});
  const int64 top = std::max<int64>({area.top, 0, -dy}), bottom = std::min<int64>({area.bottom, source.h, h - dy});
  if (left >= right || top >= bottom) return;
  assert(format == source.format);

  const byte *from = source.getBasePtr(int(left), int(top));
  byte *to = getBasePtr(int(left + dx), int(top + dy));
  const int64 rowBytes = (right - left) * format.bytesPerPixel, rows = bottom - top;
  if (rowBytes == pitch && rowBytes == source.pitch) {
    std::memcpy(to, from, size_t(rowBytes * rows));
    return;
  }
  for (int64 row = 0; row < rows; ++row) std::memcpy(to + row * pitch, from + row * source.pitch, size_t(rowBytes));
}

void Surface::stretchFrom(const Surface &source, const Common::Rect &target, uint8 opacity) {
  if (source.empty() || target.isEmpty()) return;
  assert(format == source.format);
  if (opacity < 255 && format.bytesPerPixel == 2)
    stretch<uint16>(source, *this, target, [=](uint16 under, uint16 over) { return blend565(under, over, opacity); });
  else if (target.width() == source.w && target.height() == source.h)
    copyFrom(source, target.left, target.top, source.bounds());
  else if (format.bytesPerPixel == 2)
    stretch<uint16>(source, *this, target, Replace());
  else
    stretch<byte>(source, *this, target, Replace());
}

ManagedSurface &ManagedSurface::operator=(ManagedSurface &&other) noexcept {
  bytes = std::exchange(other.bytes, {});
  Surface::operator=(std::exchange(static_cast<Surface &>(other), {}));
  return *this;
}

void ManagedSurface::create(int width, int height, PixelFormat pixelFormat) {
  assert(width >= 0 && height >= 0);
  const int rowBytes = width * pixelFormat.bytesPerPixel;
  bytes.assign(size_t(rowBytes) * size_t(height), 0);
  Surface::operator=({width, height, rowBytes, pixelFormat, bytes.data()});
}

}  // namespace Graphics
