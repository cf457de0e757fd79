// Pictures from and to files: bitmaps, cursors, thumbnails, screenshots.
#pragma once

#include "host/common/executable.h"
#include "host/common/stream.h"
#include "host/graphics/surface.h"

namespace Graphics {

struct CursorImage {
  int w = 0, h = 0;
  Common::Point hotspot = {};
  Common::Array<uint32> argb = {};

  bool operator==(const CursorImage &) const = default;
};

inline constexpr int kThumbnailWidth = 160, kThumbnailHeight = 100;

bool decodeBitmap(Common::SeekableReadStream &bmp, ManagedSurface &picture, Palette &palette);    // 8-bit, 256 colours
Common::Array<CursorImage> readCursorGroup(const Common::WindowsExecutable &program, uint16 id);  // empty: unreadable

// Thumbnails arrive allocated, in RGB565. The palette counts for 8-bit pictures only.
bool createThumbnail(Surface &thumb);  // of the screen
bool createThumbnail(Surface &thumb, const Surface &picture, const Palette &palette = {});

// 0xAARRGGBB for every pixel, row by row.
Common::Array<uint32> toArgb(const Surface &picture, const Palette &palette);
bool writePng(const Common::FSNode &file, const uint32 *argb, int width, int height);

}  // namespace Graphics
