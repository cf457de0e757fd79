// The second game's 16-bit pictures, patches, foregrounds and masks. An `offset` is added to the stored positions.
#pragma once

#include <array>
#include <span>

#include "velmora/media/draw_list.h"

namespace Kestravel {
class ChunkArchive;
}

namespace Kestravel::Velmora {

// Its pixels never change while it is shared.
using VelmoraPicture = std::shared_ptr<const Graphics::Surface>;

// Null when the data have any other size than width x height pixels.
std::shared_ptr<Graphics::ManagedSurface> readVelmoraPicture(Common::Array<uint8> data, Common::Point size);
std::shared_ptr<Graphics::ManagedSurface> loadVelmoraPicture(const ChunkArchive &archive, uint32 chunk,
                                                             Common::Point size);

void drawVelmoraPicture(DrawTarget surface, const VelmoraPicture &picture, Common::Point offset = {});
void stretchVelmoraPicture(DrawTarget surface, const VelmoraPicture &picture, const Common::Rect &target);

// Scales every pixel to num / den of its brightness.
void dimVelmoraViewport(DrawTarget viewport, uint32 num, uint32 den);

// Runs of pixels that are laid over a picture.
class VelmoraPatch {
public:
  bool load(Common::Array<uint8> data);  // false: malformed; it is then drawn as far as it goes
  void draw(DrawTarget surface, Common::Point offset = {}) const;

private:
  std::shared_ptr<const Common::Array<uint8>> _data;
  Common::Rect _bounds;
};

struct VelmoraRun {
  uint16 x, y, length;
};

// The runs of a background that are drawn once more, before the actor.
class VelmoraForeground {
public:
  // They are stored with or without pixels. False when one leaves a room of that size.
  bool load(std::span<const uint8> data, Common::Point size);
  void draw(DrawTarget surface, const VelmoraPicture &background, Common::Point offset) const;

private:
  std::shared_ptr<const Common::Array<VelmoraRun>> _runs;
  Common::Rect _bounds;
};

struct VelmoraMask {
  enum Column { kWalk, kHotspot, kDepth, kLight, kUnused, kFootstep };
  static constexpr int kColumnSize = 256;

  int width = 0, height = 0;
  Common::Array<uint8> pixels = {};
  std::array<uint8, 1536> table{};  // as loaded; the room keeps its own working copy

  bool contains(Common::Point point) const {
    return point.x >= 0 && point.x < width && point.y >= 0 && point.y < height;
  }
  // Both are 0 outside the room.
  uint8 value(Common::Point point) const { return contains(point) ? pixels[point.y * width + point.x] : 0; }
  uint8 zone(Common::Point point, Column column) const {
    return contains(point) ? table[column * kColumnSize + value(point)] : 0;
  }
};

// The mask is in `chunk`, its table in the chunk behind it.
bool loadVelmoraMask(const ChunkArchive &archive, uint32 chunk, int width, int height, VelmoraMask &mask);

}  // namespace Kestravel::Velmora
