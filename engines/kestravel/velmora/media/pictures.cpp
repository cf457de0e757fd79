#include "velmora/media/pictures.h"

#include <algorithm>
#include <bit>

#include "graphics/block_list.h"
#include "resources/chunk_archive.h"

namespace Kestravel::Velmora {
namespace {

static_assert(std::endian::native == std::endian::little, "pixels are copied as they are stored");

// True when the runs, none of them empty, use the data up exactly.
template <class Visit>
bool forEachRun(std::span<const uint8> data, int pixelSize, Visit visit) {
  Common::ByteReader reader(data);
  bool emptyRun = false;
  const bool complete = forEachBlock(reader, pixelSize, [&](const PixelRun &run) {
    emptyRun |= run.length == 0;
    visit(run);
  });
  return complete && !emptyRun && reader.left() == 0;
}

bool readMaskRuns(std::span<const uint8> data, size_t size, Common::Array<uint8> &pixels) {
  pixels.reserve(size);
  Common::ByteReader reader(data);
  while (reader.left()) {
    const uint8 value = reader.u8();
    const uint16 length = reader.u16();
    if (length == 0 || length > size - pixels.size()) return false;
    pixels.insert(pixels.end(), length, value);
  }
  return pixels.size() == size;
}

}  // namespace

bool readVelmoraSurface(std::span<const uint8> data, int width, int height, Graphics::ManagedSurface &surface) {
  if (data.size() != size_t(width) * height * kVelmoraPixelFormat.bytesPerPixel) return false;
  surface.create(width, height, kVelmoraPixelFormat);
  std::copy(data.begin(), data.end(), surface.pixels);
  return true;
}

bool loadVelmoraSurface(const ChunkArchive &archive, uint32 chunk, int width, int height,
                        Graphics::ManagedSurface &surface) {
  Common::Array<uint8> data;
  if (!archive.readVariableChunk(chunk, data)) return false;
  return readVelmoraSurface(data, width, height, surface) || warnOfBadFile(archive.fileName());
}

bool applyVelmoraPatch(std::span<const uint8> patch, Graphics::Surface &surface, Common::Point offset) {
  if (surface.format != kVelmoraPixelFormat) return false;
  Canvas canvas = Canvas(surface).movedBy(offset.x, offset.y);
  return forEachRun(patch, kVelmoraPixelFormat.bytesPerPixel, [&](const PixelRun &run) { canvas.copy(run); });
}

void dimVelmoraViewport(Graphics::Surface &viewport, uint32 num, uint32 den) {
  if (num >= den) return;
  std::array<uint16, 64> dimmed;
  for (size_t level = 0; level < dimmed.size(); ++level) dimmed[level] = uint16(uint64(level) * num / den);
  for (int y = 0; y < viewport.h; ++y) {
    for (uint16 &pixel : std::span(viewport.row565(y), viewport.w)) {
      pixel = uint16(dimmed[pixel >> 11] << 11 | dimmed[pixel >> 5 & 63] << 5 | dimmed[pixel & 31]);
    }
  }
}

bool readVelmoraRuns(std::span<const uint8> data, Common::Point size, Common::Array<VelmoraRun> &runs) {
  constexpr size_t kCountSize = 2, kRunHeadSize = 6;
  const bool withPixels = data.size() != kCountSize + Common::ByteReader(data).u16() * kRunHeadSize;
  bool inside = true;
  runs.clear();
  const bool wellFormed =
      forEachRun(data, withPixels ? kVelmoraPixelFormat.bytesPerPixel : 0, [&](const PixelRun &run) {
        inside &= run.x + run.length <= size.x && run.y < size.y;
        runs.push_back({uint16(run.x), uint16(run.y), uint16(run.length)});
      });
  if (wellFormed && inside) return true;
  runs.clear();
  return false;
}

bool loadVelmoraMask(const ChunkArchive &archive, uint32 chunk, int width, int height, VelmoraMask &mask) {
  VelmoraMask loaded{width, height};
  Common::Array<uint8> runs, table;
  if (!archive.readVariableChunk(chunk, runs) || !archive.readVariableChunk(chunk + 1, table)) return false;
  if (table.size() != loaded.table.size() || !readMaskRuns(runs, size_t(width) * height, loaded.pixels))
    return warnOfBadFile(archive.fileName());
  std::copy(table.begin(), table.end(), loaded.table.begin());
  mask = std::move(loaded);
  return true;
}

}  // namespace Kestravel::Velmora
