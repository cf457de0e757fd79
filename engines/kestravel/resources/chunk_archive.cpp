/*
 * Reads numbered chunks from a file through the directory near its start. open() loads the
 * directory and keeps the file only if that worked, so an open archive has a filled table. The
 * warning readers pass through requireChunk() and then readChunkBytes(), which ends in readAt()
 * and its bounds check. openChunk() instead hands out a stream over one chunk.
 */
#include "resources/chunk_archive.h"

#include <cstring>

#include "host/common/log.h"
#include "host/system/osystem.h"

namespace Kestravel {

bool ResourceChunkTable::load(Common::SeekableReadStream &stream, uint32 count, uint32 prefix) {
  clear();
  // Reckoned in 64 bits so that a large count cannot wrap. The default 40 entries take 40 * 8 =
  // 320 bytes.
  const int64 end = prefix + int64(count) * sizeof(Entry);
  if (count == 0 || stream.size() < end) return false;

  const Common::Array<byte> directory = stream.part(prefix, end)->readAll();
  Common::ByteReader reader(directory);
  _entries.resize(count);
  // The offsets come as one block before the sizes, hence two passes: of 40 entries, number 3 has
  // its offset at byte 12 and its size at byte 172, after the prefix.
  for (Entry &entry : _entries) entry.offset = reader.u32();
  for (Entry &entry : _entries) entry.size = reader.u32();
  if (!reader.ok()) clear();
  return reader.ok();
}

bool ChunkArchive::open(const Common::Path &path, uint32 count, uint32 prefix) {
  return open(OSystem::current().files().open(path), path, count, prefix);
}

bool ChunkArchive::open(std::unique_ptr<Common::SeekableReadStream> file, const Common::Path &name, uint32 count,
                        uint32 prefix) {
  Common::Path keptName = name;  // `name` may be our own
  close();
  _fileName = std::move(keptName);
  // The name is already set, so later warnings can tell the file even when opening failed.
  if (file && _chunkTable.load(*file, count, prefix)) _file = std::move(file);
  return isOpen();
}

void ChunkArchive::close() {
  _file.reset();
  _fileName.clear();
  _chunkTable.clear();
}

bool ChunkArchive::isChunkInFile(uint32 index) const {
  return isValidChunk(index) && holds(_chunkTable.offset(index), chunkSize(index));
}

// Both ends count. The test against count() cuts off a `last` beyond the table, and also ends the
// loop when `last` is the largest uint32.
uint64 ChunkArchive::totalChunkSize(uint32 first, uint32 last) const {
  uint64 total = 0;
  for (uint32 index = first; index <= last && index < _chunkTable.count(); ++index) total += chunkSize(index);
  return total;
}

bool ChunkArchive::readFixedChunk(uint32 index, std::span<byte> target, uint32 expected,
                                  const Common::String &label) const {
  if (!requireChunk(index)) return false;
  // `expected` is the upper limit for the chunk and the lower limit for the target. With 1000
  // expected, a chunk of 900 is accepted and one of 1001 refused.
  if (expected < chunkSize(index) || target.size() < expected) {
    warning("%s chunk %u does not fit its fixed %s destination", _fileName.c_str(), index, label.c_str());
    return false;
  }
  // Cannot start past the end, since the check above gives chunk size <= expected <= target size.
  // What lies beyond `expected` is zeroed too.
  const std::span<byte> rest = target.subspan(chunkSize(index));
  if (!rest.empty()) std::memset(rest.data(), 0, rest.size());
  if (!readChunkBytes(index, target)) return false;
  traceLoaded("fixed", index);
  return true;
}

bool ChunkArchive::readFixedChunk(uint32 index, Graphics::Surface &target, uint32 expected,
                                  const Common::String &label) const {
  // The surface is filled as one run of bytes, so the chunk's rows must be as long as the pitch.
  return readFixedChunk(index, {target.pixels, size_t(target.pitch) * target.h}, expected, label);
}

bool ChunkArchive::readVariableChunk(uint32 index, Common::Array<byte> &out) const {
  if (!requireChunk(index)) return false;
  // The array is resized before the read, so after a failure its contents mean nothing.
  out.resize(chunkSize(index));
  if (!readChunkBytes(index, out)) return false;
  traceLoaded("variable", index);
  return true;
}

bool ChunkArchive::readChunkTo(uint32 index, std::span<byte> out, size_t offset) const {
  if (!requireChunk(index)) return false;
  // Testing the offset first keeps the subtraction from wrapping. A buffer of 100 with offset 60
  // takes a chunk of up to 40.
  if (offset > out.size() || chunkSize(index) > out.size() - offset) {
    warning("%s chunk %u does not fit destination buffer", _fileName.c_str(), index);
    return false;
  }
  return readChunkBytes(index, out.subspan(offset));
}

std::unique_ptr<Common::SeekableReadStream> ChunkArchive::openChunk(uint32 index) const {
  if (!isChunkInFile(index)) return nullptr;
  const int64 offset = _chunkTable.offset(index);
  return _file->part(offset, offset + chunkSize(index));
}

bool ChunkArchive::readAt(uint64 offset, std::span<byte> target) const {
  // The file is touched only after isOpen() and the range check; a short read counts as failure.
  return isOpen() && holds(offset, target.size()) && _file->seek(int64(offset)) &&
         _file->read(target.data(), uint32(target.size())) == target.size();
}

bool ChunkArchive::readAt(uint64 offset, uint64 size, Common::Array<byte> &out) const {
  // Checked before the resize, so a wrong size cannot ask for more memory than the file has bytes.
  if (!holds(offset, size)) return false;
  out.resize(size);
  return readAt(offset, out);
}

bool ChunkArchive::requireChunk(uint32 index) const {
  if (isChunkInFile(index)) return true;
  warning("Failed to open %s chunk %u", _fileName.c_str(), index);
  return false;
}

bool ChunkArchive::readChunkBytes(uint32 index, std::span<byte> target) const {
  // The caller must have checked that the target holds the chunk, because first() needs that many
  // bytes. Any bytes after it stay as they are.
  if (readAt(_chunkTable.offset(index), target.first(chunkSize(index)))) return true;
  warning("Failed to read %s chunk %u", _fileName.c_str(), index);
  return false;
}

void ChunkArchive::traceLoaded(const char *kind, uint32 index) const {
  debugC(1, kDebugResources, "Loaded %s %s chunk %u: offset=%u size=%u", _fileName.c_str(), kind, index,
         _chunkTable.offset(index), chunkSize(index));
}

bool warnOfBadFile(const Common::Path &name) {
  warning("%s is %s", name.c_str(), Common::File::exists(name) ? "damaged" : "missing");
  return false;
}

std::unique_ptr<Common::SeekableReadStream> createResourceChunkReadStream(const Common::Path &path, uint32 index) {
  ChunkArchive archive;
  return archive.open(path) ? archive.openChunk(index) : nullptr;
}

}  // namespace Kestravel
