// Where runs of pixels go: a surface, an offset and a clip box. Every picture format draws through it.
#pragma once

#include <algorithm>
#include <climits>
#include <cstring>
#include <span>

#include "host/graphics/surface.h"

namespace Kestravel {

struct PixelRun {
  int x, y, length;
  const byte *pixels;
};

// The smallest box around some runs.
class RunBounds {
public:
  void add(int x, int y, int length) {
    if (length <= 0) return;
    _left = std::min(_left, x);
    _right = std::max(_right, x + length);
    _top = std::min(_top, y);
    _bottom = std::max(_bottom, y + 1);
  }

  // Like add(), but refuses a run that would move any edge other than the bottom one.
  bool growDownTo(int x, int y, int length) {
    if (length <= 0 || x < _left || x + length > _right || y < _top) return false;
    _bottom = std::max(_bottom, y + 1);
    return true;
  }

  Common::Rect rect() const {
    if (_left >= _right) return {};
    return {narrow(_left), narrow(_top), narrow(_right), narrow(_bottom)};
  }

private:
  static int16 narrow(int value) { return int16(std::clamp(value, INT16_MIN, INT16_MAX)); }

  int _left = INT_MAX, _top = INT_MAX, _right = INT_MIN, _bottom = INT_MIN;
};

// A surface converts to a canvas by itself; `Canvas(surface).movedBy(0, 12).clippedTo(box)` says more.
class Canvas {
public:
  // What the clip box leaves of a run: `skipped` pixels are cut off its left end.
  struct Visible {
    byte *target = nullptr;
    int x = 0, y = 0, skipped = 0, length = 0;
  };

  Canvas(Graphics::Surface &surface)
      : _pixels(surface.pixels),
        _pitch(surface.pitch),
        _pixelSize(surface.format.bytesPerPixel),
        _right(surface.w),
        _bottom(surface.h) {}

  [[nodiscard]] Canvas movedBy(int dx, int dy) const {  // added to the position of every run
    Canvas moved = *this;
    moved._dx += dx;
    moved._dy += dy;
    return moved;
  }

  [[nodiscard]] Canvas clippedTo(const Common::Rect &box) const {  // in the surface's own coordinates
    Canvas clipped = *this;
    clipped._left = std::max<int>(_left, box.left);
    clipped._top = std::max<int>(_top, box.top);
    clipped._right = std::min<int>(_right, box.right);
    clipped._bottom = std::min<int>(_bottom, box.bottom);
    return clipped;
  }

  int pixelSize() const { return _pixelSize; }
  bool isBelow(int y) const { return y + _dy >= _bottom; }
  Common::Rect touched() const { return _touched.rect(); }  // in the surface's own coordinates

  Visible claim(int x, int y, int length) {
    x += _dx;
    y += _dy;
    // Most runs keep to the columns of those before them, which have been clipped already.
    if (y < _bottom && _touched.growDownTo(x, y, length)) [[likely]]
      return {pixelAt(x, y), x, y, 0, length};

    const int left = std::max(x, _left), right = std::min(x + length, _right);
    if (y < _top || y >= _bottom || left >= right) return {};
    _touched.add(left, y, right - left);
    return {pixelAt(left, y), left, y, left - x, right - left};
  }

  void copy(const PixelRun &run) {
    const Visible part = claim(run.x, run.y, run.length);
    if (part.length) std::memcpy(part.target, run.pixels + part.skipped * _pixelSize, part.length * _pixelSize);
  }

  void fill(int x, int y, int length, byte value) {
    const Visible part = claim(x, y, length);
    if (part.length) std::memset(part.target, value, part.length * _pixelSize);
  }

private:
  byte *pixelAt(int x, int y) const { return _pixels + ptrdiff_t(y) * _pitch + x * _pixelSize; }

  byte *_pixels;
  int _pitch, _pixelSize;
  int _left = 0, _top = 0, _right, _bottom;
  int _dx = 0, _dy = 0;
  RunBounds _touched;
};

// One run to the same place in another surface of the same format; nothing when it starts outside either.
void copySurfaceRun(const Graphics::Surface &source, Graphics::Surface &target, int row, int column, int length);
void clearSurfaceRun(Graphics::Surface &target, int row, int column, int length);

}  // namespace Kestravel
