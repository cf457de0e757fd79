// A span animation: a strip sprite set with 16-bit pixels, whose frames lie at their places in the room.
#pragma once

#include "graphics/strip_sprite.h"

namespace Kestravel {
class ChunkArchive;
}

namespace Kestravel::Velmora {

// A frame at or above the count has no runs and draws nothing.
class VelmoraAnimation {
public:
  // The data do not tell how many frames they hold. False: missing, or any frame malformed.
  bool load(const ChunkArchive &archive, uint32 chunk, uint32 frames);
  bool load(Common::Array<uint8> data, uint32 frames);

  uint32 frameCount() const { return _frames; }  // 0 when not loaded
  void draw(Graphics::Surface &surface, uint32 frame, Common::Point offset = {}) const;
  Common::Rect bounds(uint32 frame) const { return stripSpriteBounds(_data, _frames, frame, kPixelSize); }

  // Calls visit(x, y, bytes of the pixels), for those who scale or tint a frame.
  template <class Visit>
  void forEachRun(uint32 frame, Visit visit) const {
    const std::optional<StripFrame> found = findStripFrame(_data, _frames, frame);
    if (!found) return;
    forEachStripRun(*found, kPixelSize, [&](const PixelRun &run) {
      visit(run.x, run.y, std::span<const uint8>(run.pixels, run.length * kPixelSize));
    });
  }

private:
  static constexpr int kPixelSize = 2;

  Common::Array<uint8> _data;
  uint32 _frames = 0;
};

}  // namespace Kestravel::Velmora
