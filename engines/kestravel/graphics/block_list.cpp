/*
 * Draws or measures a list of runs with the same parser, so runs that precede a cut in the data
 * count in both, and measuring too needs the right pixel size to find the next run.
 */
#include "graphics/block_list.h"

namespace Kestravel {

Common::Rect drawResourceBlockList(std::span<const byte> data, Canvas canvas) {
  Common::ByteReader reader(data);
  forEachBlock(reader, canvas.pixelSize(), [&](const PixelRun &run) { canvas.copy(run); });
  return canvas.touched();
}

Common::Rect blockListBounds(std::span<const byte> data, int pixelSize) {
  Common::ByteReader reader(data);
  RunBounds bounds;
  forEachBlock(reader, pixelSize, [&](const PixelRun &run) { bounds.add(run.x, run.y, run.length); });
  return bounds.rect();
}

}  // namespace Kestravel
