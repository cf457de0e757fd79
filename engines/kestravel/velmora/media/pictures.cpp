/*
 * Turns archive data into pictures, patches, foregrounds and masks, and draws all but the masks
 * through a DrawTarget. Run lists are walked once at loading, which checks them and collects the
 * bounds that later tell the target where a draw falls. A patch brings its own pixels, while a
 * foreground keeps only positions and copies from the background it is given. Paint functions add
 * the target's offset to the caller's.
 */
#include "velmora/media/pictures.h"

#include <algorithm>
#include <bit>

#include "graphics/block_list.h"
#include "resources/chunk_archive.h"

namespace Kestravel::Velmora {
namespace {

static_assert(std::endian::native == std::endian::little, "pixels are copied as they are stored");
constexpr int kPixelSize = kVelmoraPixelFormat.bytesPerPixel;

// True when the runs, none of them empty, use the data up exactly.
template <class Visit>
bool forEachRun(std::span<const uint8> data, int pixelSize, Visit visit) {
  Common::ByteReader reader(data);
  // An empty run is noted but still visited, and the verdict comes only at the end. Callers must
  // therefore expect to have seen runs of data that turn out bad.
  bool emptyRun = false;
  const bool complete = forEachBlock(reader, pixelSize, [&](const PixelRun &run) {
    emptyRun |= run.length == 0;
    visit(run);
  });
  return complete && !emptyRun && reader.left() == 0;
}

// Each run is a value byte and a 16-bit length. The array must come in empty, since its size
// counts as pixels already filled.
bool readMaskRuns(std::span<const uint8> data, size_t size, Common::Array<uint8> &pixels) {
  pixels.reserve(size);
  Common::ByteReader reader(data);
  while (reader.left()) {
    const uint8 value = reader.u8();
    const uint16 length = reader.u16();
    // No earlier run could pass the end, so the subtraction cannot wrap. With 7 of 10 pixels
    // filled, a run of 4 is refused.
    if (length == 0 || length > size - pixels.size()) return false;
    pixels.insert(pixels.end(), length, value);
  }
  return pixels.size() == size;
}

// Works out each level once instead of dividing for each pixel. Green needs all 64 entries, red
// and blue the first 32; at 1/2, level 63 becomes 31 and level 31 becomes 15. `den` must not be 0,
// and a share above 1 could spill into the next channel.
void dim(Graphics::Surface &surface, uint32 num, uint32 den) {
  std::array<uint16, 64> dimmed;
  for (size_t level = 0; level < dimmed.size(); ++level) dimmed[level] = uint16(uint64(level) * num / den);
  for (int y = 0; y < surface.h; ++y) {
    for (uint16 &pixel : std::span(surface.row565(y), surface.w)) {
      pixel = uint16(dimmed[pixel >> 11] << 11 | dimmed[pixel >> 5 & 63] << 5 | dimmed[pixel & 31]);
    }
  }
}

}  // namespace

std::shared_ptr<Graphics::ManagedSurface> readVelmoraPicture(Common::Array<uint8> data, Common::Point size) {
  if (data.size() != size_t(size.x) * size.y * kPixelSize) return nullptr;
  const auto picture = std::make_shared<Graphics::ManagedSurface>();
  picture->bytes = std::move(data);
  // Set after the move, because the surface points into the picture's own bytes. Only the Surface
  // base is assigned, so the bytes stay as they are.
  picture->Surface::operator=({size.x, size.y, size.x * kPixelSize, kVelmoraPixelFormat, picture->bytes.data()});
  return picture;
}

std::shared_ptr<Graphics::ManagedSurface> loadVelmoraPicture(const ChunkArchive &archive, uint32 chunk,
                                                             Common::Point size) {
  Common::Array<uint8> data;
  if (!archive.readVariableChunk(chunk, data)) return nullptr;
  const auto picture = readVelmoraPicture(std::move(data), size);
  if (!picture) warnOfBadFile(archive.fileName());
  return picture;
}

void drawVelmoraPicture(DrawTarget surface, const VelmoraPicture &picture, Common::Point offset) {
  stretchVelmoraPicture(surface, picture, picture->bounds().movedBy(offset.x, offset.y));
}

void stretchVelmoraPicture(DrawTarget surface, const VelmoraPicture &picture, const Common::Rect &target) {
  const auto paint = [](Graphics::Surface &part, Common::Point by, const VelmoraPicture &source, Common::Rect to) {
    part.stretchFrom(*source, to.movedBy(by.x, by.y));
  };
  surface.cover(target, paint, picture, target);
}

void dimVelmoraViewport(DrawTarget viewport, uint32 num, uint32 den) {
  const auto paint = [](Graphics::Surface &part, Common::Point, uint32 share, uint32 of) { dim(part, share, of); };
  // The comparison also keeps out a `den` of 0, and a full share needs no drawing.
  if (num < den) viewport.draw(viewport.bounds(), paint, num, den);
}

bool VelmoraPatch::load(Common::Array<uint8> data) {
  RunBounds bounds;
  const bool wellFormed =
      forEachRun(data, kPixelSize, [&](const PixelRun &run) { bounds.add(run.x, run.y, run.length); });
  // The walk above reads the data, so it must be over before they are moved. A new array replaces
  // the old one instead of changing it, so anyone still holding the earlier pointer keeps its
  // runs.
  _data = std::make_shared<const Common::Array<uint8>>(std::move(data));
  _bounds = bounds.rect();
  return wellFormed;
}

void VelmoraPatch::draw(DrawTarget surface, Common::Point offset) const {
  const auto paint = [](Graphics::Surface &part, Common::Point by, const auto &data, Common::Point at) {
    drawResourceBlockList(*data, Canvas(part).movedBy(at.x + by.x, at.y + by.y));
  };
  surface.draw(_bounds.movedBy(offset.x, offset.y), paint, _data, offset);
}

bool VelmoraForeground::load(std::span<const uint8> data, Common::Point size) {
  constexpr size_t kCountSize = 2, kRunHeadSize = 6;
  // Nothing but the size tells the two forms apart. Ten runs without pixels take 2 + 10 x 6 = 62
  // bytes; any other size is read as runs with pixels, which must then use the data up exactly.
  const bool withPixels = data.size() != kCountSize + Common::ByteReader(data).u16() * kRunHeadSize;
  Common::Array<VelmoraRun> runs;
  RunBounds bounds;
  const bool wellFormed = forEachRun(data, withPixels ? kPixelSize : 0, [&](const PixelRun &run) {
    runs.push_back({uint16(run.x), uint16(run.y), uint16(run.length)});
    bounds.add(run.x, run.y, run.length);
  });
  // Right and bottom lie one past the last pixel, so they may equal the size. The members change
  // only after this test, and a failed load keeps the earlier runs.
  if (!wellFormed || bounds.rect().right > size.x || bounds.rect().bottom > size.y) return false;
  _runs = std::make_shared<const Common::Array<VelmoraRun>>(std::move(runs));
  _bounds = bounds.rect();
  return true;
}

void VelmoraForeground::draw(DrawTarget surface, const VelmoraPicture &background, Common::Point offset) const {
  const auto paint = [](Graphics::Surface &part, Common::Point by, const auto &runs, const VelmoraPicture &source,
                        Common::Point at) {
    // Each run is a rectangle one row high, taken from the same place in the background as it is
    // stored for.
    for (const auto [x, y, length] : *runs)
      part.copyFrom(*source, x + at.x + by.x, y + at.y + by.y, {x, y, x + length, y + 1});
  };
  surface.draw(_bounds.movedBy(offset.x, offset.y), paint, _runs, background, offset);
}

bool loadVelmoraMask(const ChunkArchive &archive, uint32 chunk, int width, int height, VelmoraMask &mask) {
  // Filled aside and moved over at the end, so a failure leaves the caller's mask untouched.
  VelmoraMask loaded{width, height};
  Common::Array<uint8> runs, table;
  if (!archive.readVariableChunk(chunk, runs) || !archive.readVariableChunk(chunk + 1, table)) return false;
  // The table has to be 1536 bytes, six columns of 256: zone() finds value 7 of column 2 at 2 x
  // 256 + 7 = 519.
  if (table.size() != loaded.table.size() || !readMaskRuns(runs, size_t(width) * height, loaded.pixels))
    return warnOfBadFile(archive.fileName());
  std::copy(table.begin(), table.end(), loaded.table.begin());
  mask = std::move(loaded);
  return true;
}

}  // namespace Kestravel::Velmora
