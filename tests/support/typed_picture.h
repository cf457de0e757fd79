// Small pictures written as text, one character a pixel: "ab.|.cd" has two rows, and '.' is colour 0.
#pragma once

#include <algorithm>
#include <cstring>

#include "host/graphics/surface.h"

inline Graphics::ManagedSurface typedPicture(const Common::String &text, uint8 pixelSize = 1) {
  const int width = int(std::min(text.find('|'), text.size()));
  Graphics::ManagedSurface picture(width, int(text.size() + 1) / (width + 1), {pixelSize});
  for (int y = 0; y < picture.h; ++y)
    for (int x = 0; x < width; ++x)
      if (const char pixel = text[y * (width + 1) + x]; pixel != '.')
        std::memset(picture.getBasePtr(x, y), pixel, pixelSize);
  return picture;
}

// '?' stands for a pixel whose bytes differ.
inline Common::String pictureText(const Graphics::Surface &picture) {
  Common::String text;
  for (int y = 0; y < picture.h; ++y) {
    if (y) text += '|';
    for (int x = 0; x < picture.w; ++x) {
      const byte *pixel = picture.getBasePtr(x, y);
      text += pixel[0] != pixel[picture.format.bytesPerPixel - 1] ? '?' : pixel[0] ? char(pixel[0]) : '.';
    }
  }
  return text;
}
