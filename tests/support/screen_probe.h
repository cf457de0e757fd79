// Questions about what the screen shows, and data whose frames can be told apart on it.
#pragma once

#include <cstring>

#include "host/system/osystem.h"
#include "tests/support/formats.h"

namespace ScreenProbe {

inline int pixel(int x, int y) { return OSystem::current().getScreen().getPixel(x, y); }
inline int red(uint8 colour) { return OSystem::current().getPalette().rgb[3 * colour] / 4; }  // six bits
inline bool isDark() { return OSystem::current().getPalette().rgb == Graphics::Palette().rgb; }

inline bool screenShows(const Graphics::ManagedSurface &picture) {
  return std::memcmp(picture.pixels, OSystem::current().getScreen().pixels, picture.bytes.size()) == 0;
}

// The box around all pixels of one colour.
inline Common::Rect boxOf(uint8 colour) {
  const Graphics::Surface &screen = OSystem::current().getScreen();
  int left = screen.w, top = screen.h, right = 0, bottom = 0;
  for (int y = 0; y < screen.h; ++y) {
    const std::string_view row(reinterpret_cast<const char *>(screen.getBasePtr(0, y)), screen.w);
    const size_t first = row.find(char(colour));
    if (first == row.npos) continue;
    left = std::min<int>(left, first);
    right = std::max<int>(right, row.rfind(char(colour)) + 1);
    top = std::min(top, y);
    bottom = y + 1;
  }
  return right ? Common::Rect(left, top, right, bottom) : Common::Rect();
}

// A block list of one pixel.
inline Bytes dotAt(Common::Point at, uint8 colour) {
  Graphics::ManagedSurface dot(1, 1, Graphics::PixelFormat::createFormatCLUT8());
  dot.bytes[0] = colour;
  return blockList(dot, at);
}

// Frame n is one pixel of colour first + n.
inline Bytes countingStrip(int frames, Common::Point at, uint8 first = 1) {
  Frames dots(frames, Graphics::ManagedSurface(1, 1, Graphics::PixelFormat::createFormatCLUT8()));
  for (int n = 0; n < frames; ++n) dots[n].bytes[0] = first + n;
  return stripSprite(dots, at);
}

}  // namespace ScreenProbe
