/*
 * Writes the second game's formats, partly by rearranging what the shared writers stripSprite()
 * and chunkArchive() produce.
 */
#include "tests/support/velmora_formats.h"

#include "host/common/stream.h"
#include "velmora/media/resident.h"

Bytes spanAnimation(const Frames &pictures, const Common::Array<int> &order, Common::Point at) {
  constexpr size_t kEntrySize = 14;
  const Bytes stored = stripSprite(pictures, at);
  Common::WriteStream out;
  // The strip begins with one 14-byte entry for each picture. Entries are repeated in the wanted
  // order, so the order {0, 1, 0} gives three entries but still two pictures.
  for (const int picture : order) out.write(std::span(stored).subspan(picture * kEntrySize, kEntrySize));
  out.write(std::span(stored).subspan(pictures.size() * kEntrySize));
  return out.bytes();
}

Bytes foregroundRuns(const Common::Array<Kestravel::Velmora::VelmoraRun> &runs) {
  Common::WriteStream out;
  out.writeUint16LE(uint16(runs.size()));
  for (const auto &run : runs) {
    for (const uint16 value : {run.x, run.y, run.length}) out.writeUint16LE(value);
  }
  return out.bytes();
}

Bytes portraitChunk(const Frames &pictures) {
  Common::WriteStream out;
  // The size is written once, from the first picture, so the list must not be empty and all
  // pictures must share that size.
  out.writeUint16LE(uint16(pictures[0].w));
  out.writeUint16LE(uint16(pictures[0].h));
  for (const Graphics::ManagedSurface &picture : pictures) out.write(picture.bytes);
  return out.bytes();
}

Bytes velmoraResidentArchive(const std::map<int, Bytes> &entries, int prefix) {
  constexpr uint32 kEntries = Kestravel::Velmora::resident::kEntries;
  const Bytes archive = chunkArchive(entries, {}, kEntries);
  Common::ByteReader in(archive);
  Common::WriteStream out;
  out.write(Bytes(prefix, 0xFF));
  // Offsets count from the start of the file, so the prefix moves them all: with 10 bytes in
  // front, 100 becomes 110.
  for (uint32 entry = 0; entry < kEntries; ++entry) out.writeUint32LE(in.u32() + prefix);
  out.write(in.bytes(in.left()));
  return out.bytes();
}

Bytes filmWithBlankedHeader(Bytes film) {
  std::fill_n(film.begin(), 4, 0);
  return film;
}
