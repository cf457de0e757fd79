// A span animation: a strip sprite set with 16-bit pixels, whose frames lie at their places in the room.
#pragma once

#include "graphics/strip_sprite.h"
#include "velmora/media/draw_list.h"

namespace Kestravel {
class ChunkArchive;
}

namespace Kestravel::Velmora {

// A frame at or above the count has no runs and draws nothing. Copies share their data, and only then are equal.
class VelmoraAnimation {
public:
  // The data do not tell how many frames they hold. False: missing, or any frame malformed.
  bool load(const ChunkArchive &archive, uint32 chunk, uint32 frames);
  bool load(Common::Array<uint8> data, uint32 frames);

  uint32 frameCount() const { return _data ? _data->bounds.size() : 0; }  // 0 when not loaded
  void draw(DrawTarget surface, uint32 frame, Common::Point offset = {}) const;
  Common::Rect bounds(uint32 frame) const { return frame < frameCount() ? _data->bounds[frame] : Common::Rect(); }
  bool operator==(const VelmoraAnimation &) const = default;

  // Calls visit(x, y, bytes of the pixels), for those who scale or tint a frame.
  template <class Visit>
  void forEachRun(uint32 frame, Visit visit) const {
    const std::optional<StripFrame> found = _data ? findStripFrame(_data->bytes, frameCount(), frame) : std::nullopt;
    if (!found) return;
    forEachStripRun(*found, kPixelSize, [&](const PixelRun &run) {
      visit(run.x, run.y, std::span<const uint8>(run.pixels, run.length * kPixelSize));
    });
  }

private:
  static constexpr int kPixelSize = 2;

  struct Data {
    Common::Array<uint8> bytes;
    Common::Array<Common::Rect> bounds;  // of each frame
  };

  std::shared_ptr<const Data> _data;
};

}  // namespace Kestravel::Velmora
