/*
 * Loads strip sprites after checking their runs and working out a box for each frame, so that
 * drawing needs no further search for bounds. Bytes and boxes end up in one constant block that
 * copies share. draw() hands this pointer to the draw target as a value, so two marks of the same
 * animation, frame and offset compare equal without a look at the pixels.
 */
#include "velmora/media/animation.h"

#include <map>

#include "resources/chunk_archive.h"

namespace Kestravel::Velmora {

bool VelmoraAnimation::load(const ChunkArchive &archive, uint32 chunk, uint32 frames) {
  *this = {};
  Common::Array<uint8> data;
  return archive.readVariableChunk(chunk, data) && load(std::move(data), frames);
}

// Cleared first, so a failed load leaves no frames instead of the former ones.
bool VelmoraAnimation::load(Common::Array<uint8> data, uint32 frames) {
  *this = {};
  // Such data skip the loop: the animation still counts the given number of frames, but their
  // boxes stay empty.
  const bool blank = data == Common::Array<uint8>{0, 0};      // stands for any number of empty frames
  std::map<std::pair<const byte *, int>, RunBounds> checked;  // frames may share their runs
  Common::Array<Common::Rect> bounds(frames);
  for (uint32 index = 0; index < frames && !blank; ++index) {
    const std::optional<StripFrame> frame = findStripFrame(data, frames, index);
    if (!frame) return false;
    // Frames with the same run address and count get the same entry, so their runs are walked only
    // once and the box is reused.
    const auto [entry, fresh] = checked.try_emplace({frame->runs.data(), frame->runCount});
    RunBounds &box = entry->second;
    if (fresh && !forEachStripRun(*frame, kPixelSize, [&](const PixelRun &run) { box.add(run.x, run.y, run.length); }))
      return false;
    bounds[index] = box.rect();
  }
  _data = std::make_shared<const Data>(Data{std::move(data), std::move(bounds)});
  return true;
}

void VelmoraAnimation::draw(DrawTarget surface, uint32 frame, Common::Point offset) const {
  const auto paint = [](Graphics::Surface &part, Common::Point by, const auto &data, uint32 index, Common::Point at) {
    drawStripSpriteFrame(data->bytes, data->bounds.size(), index, Canvas(part).movedBy(at.x + by.x, at.y + by.y));
  };
  surface.draw(bounds(frame).movedBy(offset.x, offset.y), paint, _data, frame, offset);
}

}  // namespace Kestravel::Velmora
