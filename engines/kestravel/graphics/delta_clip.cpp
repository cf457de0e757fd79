#include "graphics/delta_clip.h"

#include "host/common/stream.h"

namespace Kestravel {
namespace {

// {u16 x, u8 length, pixels}, or with length 0 {u16 x, 0, colour, u8 length}.
void drawSpan(Common::ByteReader &data, int row, Canvas &canvas) {
  const int x = data.u16(), length = data.u8();
  if (length == 0) {
    const byte colour = data.u8();
    canvas.fill(x, row, data.u8(), colour);
    return;
  }
  const byte *pixels = data.bytes(length).data();
  if (data.ok()) canvas.copy({x, row, length, pixels});
}

}  // namespace

// A u32 offset for each frame, counted from the end of these. A frame: first row, last row, and the spans of each.
bool drawResourceDeltaClipFrame(std::span<const byte> clip, uint32 frameCount, uint32 frame, Canvas canvas,
                                Common::Rect *touched) {
  Common::ByteReader data(clip, size_t(frame) * 4);
  data.seek(size_t(frameCount) * 4 + data.u32());
  const int firstRow = data.u16(), lastRow = data.u16();
  const bool found = frame < frameCount && firstRow <= lastRow && canvas.pixelSize() == 1;

  for (int row = firstRow; found && data.ok() && row <= lastRow && !canvas.isBelow(row); ++row)
    for (int spans = data.u8(); spans > 0; --spans) drawSpan(data, row, canvas);

  if (touched) *touched = canvas.touched();
  return found && data.ok();
}

}  // namespace Kestravel
