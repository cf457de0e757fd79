/*
 * Looks up a frame in the table, then draws it, measures it or restores what was behind it. All
 * three start with findStripFrame(); drawing and measuring walk the runs, while restoring copies
 * the stored box from a background without reading them.
 */
#include "graphics/strip_sprite.h"

namespace Kestravel {
namespace {

// 64 bits wide so that products with 32-bit frame numbers cannot wrap.
constexpr uint64 kFrameEntrySize = 14;

}  // namespace

std::optional<StripFrame> findStripFrame(std::span<const byte> data, uint32 frameCount, uint32 frame) {
  Common::ByteReader entry(data, frame * kFrameEntrySize);
  // Offsets count from the end of the table: with 3 frames, offset 10 means byte 52.
  const uint64 runs = frameCount * kFrameEntrySize + entry.u32();
  const int left = entry.u16(), width = entry.u16(), top = entry.u16(), lastRow = entry.u16(), runCount = entry.u16();
  // The size test must come before subspan(), which may not start beyond the data.
  if (frame >= frameCount || !entry.ok() || runs > data.size()) return std::nullopt;

  RunBounds box;
  if (top <= lastRow)
    for (const int row : {top, lastRow}) box.add(left, row, width);
  return StripFrame{box.rect(), runCount, data.subspan(runs)};
}

Common::Rect drawStripSpriteFrame(std::span<const byte> data, uint32 frameCount, uint32 frame, Canvas canvas) {
  if (const auto found = findStripFrame(data, frameCount, frame))
    forEachStripRun(*found, canvas.pixelSize(), [&](const PixelRun &run) { canvas.copy(run); });
  return canvas.touched();
}

Common::Rect restoreSpriteBackground(std::span<const byte> data, uint32 frameCount, uint32 frame,
                                     const Graphics::Surface &background, Canvas canvas) {
  const auto found = findStripFrame(data, frameCount, frame);
  if (!found) return {};
  // Claimed positions are the surface's own and index the background directly, so they must lie
  // inside both.
  canvas = canvas.clippedTo(background.bounds());
  for (int row = found->box.top; row < found->box.bottom; ++row) {
    const Canvas::Visible part = canvas.claim(found->box.left, row, found->box.width());
    if (part.length) std::memcpy(part.target, background.getBasePtr(part.x, part.y), part.length * canvas.pixelSize());
  }
  return canvas.touched();
}

Common::Rect stripSpriteBounds(std::span<const byte> data, uint32 frameCount, uint32 frame, int pixelSize) {
  RunBounds bounds;
  if (const auto found = findStripFrame(data, frameCount, frame))
    forEachStripRun(*found, pixelSize, [&](const PixelRun &run) { bounds.add(run.x, run.y, run.length); });
  return bounds.rect();
}

}  // namespace Kestravel
