#include "velmora/media/animation.h"

#include <set>

#include "resources/chunk_archive.h"

namespace Kestravel::Velmora {

bool VelmoraAnimation::load(const ChunkArchive &archive, uint32 chunk, uint32 frames) {
  *this = {};
  Common::Array<uint8> data;
  return archive.readVariableChunk(chunk, data) && load(std::move(data), frames);
}

bool VelmoraAnimation::load(Common::Array<uint8> data, uint32 frames) {
  *this = {};
  const bool blank = data == Common::Array<uint8>{0, 0};  // stands for any number of empty frames
  std::set<std::pair<const byte *, int>> checked;         // frames may share their runs
  for (uint32 index = 0; index < frames && !blank; ++index) {
    const std::optional<StripFrame> frame = findStripFrame(data, frames, index);
    if (!frame) return false;
    if (!checked.emplace(frame->runs.data(), frame->runCount).second) continue;
    if (!forEachStripRun(*frame, kPixelSize, [](const PixelRun &) {})) return false;
  }
  _data = std::move(data);
  _frames = frames;
  return true;
}

void VelmoraAnimation::draw(Graphics::Surface &surface, uint32 frame, Common::Point offset) const {
  drawStripSpriteFrame(_data, _frames, frame, Canvas(surface).movedBy(offset.x, offset.y));
}

}  // namespace Kestravel::Velmora
