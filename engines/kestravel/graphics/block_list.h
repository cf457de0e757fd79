// Patches of a picture: a u16 count, then runs {u16 x, u16 y, u16 length, pixels}.
#pragma once

#include "graphics/canvas.h"
#include "host/common/stream.h"

namespace Kestravel {

// Hands each run to `visit`. False when the data end before the last run does.
template <typename Visit>
bool forEachBlock(Common::ByteReader &data, int pixelSize, Visit visit) {
  for (int count = data.u16(); count > 0; --count) {
    const int x = data.u16(), y = data.u16(), length = data.u16();
    const byte *pixels = data.bytes(size_t(length) * pixelSize).data();
    if (!data.ok()) break;
    visit(PixelRun{x, y, length, pixels});
  }
  return data.ok();
}

// The pixels are as wide as the canvas's. Answers the box that it touched.
Common::Rect drawResourceBlockList(std::span<const byte> data, Canvas canvas);
Common::Rect blockListBounds(std::span<const byte> data, int pixelSize = 1);

}  // namespace Kestravel
