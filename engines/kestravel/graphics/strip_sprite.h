// Animations: a table of frames, then their runs {u16 x, u16 y, u8 length, pixels}. The frame count is not stored.
#pragma once

#include <optional>

#include "graphics/canvas.h"
#include "host/common/stream.h"

namespace Kestravel {

struct StripFrame {
  Common::Rect box;  // as stored: what to restore. The runs need not keep to it
  int runCount;
  std::span<const byte> runs;
};

// Nothing for a frame beyond the count, or one that the data do not hold.
std::optional<StripFrame> findStripFrame(std::span<const byte> data, uint32 frameCount, uint32 frame);

// Hands each run to `visit`. False when the data end before the last run does.
template <typename Visit>
bool forEachStripRun(const StripFrame &frame, int pixelSize, Visit visit) {
  constexpr size_t kHeadSize = 5;
  Common::ByteReader data(frame.runs);
  for (int count = frame.runCount; count > 0; --count) {
    Common::ByteReader head(data.bytes(kHeadSize));  // one check serves its three fields
    const int x = head.u16(), y = head.u16(), length = head.u8();
    const byte *pixels = data.bytes(size_t(length) * pixelSize).data();
    if (!data.ok()) return false;
    visit(PixelRun{x, y, length, pixels});
  }
  return true;
}

// The pixels are as wide as the canvas's. Both answer the box that they touched.
Common::Rect drawStripSpriteFrame(std::span<const byte> data, uint32 frameCount, uint32 frame, Canvas canvas);
Common::Rect restoreSpriteBackground(std::span<const byte> data, uint32 frameCount, uint32 frame,
                                     const Graphics::Surface &background, Canvas canvas);

// The box around the frame's runs.
Common::Rect stripSpriteBounds(std::span<const byte> data, uint32 frameCount, uint32 frame, int pixelSize = 1);

}  // namespace Kestravel
