// Files that begin with a directory of chunk offsets and sizes.
#pragma once

#include <memory>
#include <span>

#include "host/common/stream.h"
#include "host/graphics/surface.h"

namespace Kestravel {

inline constexpr uint32 kChunksPerArchive = 40;

// `prefix` bytes, then `count` offsets, then `count` sizes. A chunk of size 0 is absent.
class ResourceChunkTable {
public:
  bool load(Common::SeekableReadStream &stream, uint32 count, uint32 prefix = 0);
  void clear() { _entries.clear(); }

  uint32 count() const { return uint32(_entries.size()); }
  uint32 offset(uint32 index) const { return index < count() ? _entries[index].offset : 0; }
  uint32 size(uint32 index) const { return index < count() ? _entries[index].size : 0; }
  bool isValidChunk(uint32 index) const { return size(index) != 0; }

private:
  struct Entry {
    uint32 offset, size;
  };
  Common::Array<Entry> _entries;
};

class ChunkArchive {
public:
  bool open(const Common::Path &path, uint32 count = kChunksPerArchive, uint32 prefix = 0);  // fails without a warning
  bool open(std::unique_ptr<Common::SeekableReadStream> file, const Common::Path &name,
            uint32 count = kChunksPerArchive, uint32 prefix = 0);
  void close();

  bool isOpen() const { return _file != nullptr; }
  const Common::Path &fileName() const { return _fileName; }
  uint64 fileSize() const { return _file ? _file->size() : 0; }
  const ResourceChunkTable &chunkTable() const { return _chunkTable; }
  bool isValidChunk(uint32 index) const { return _chunkTable.isValidChunk(index); }
  bool isChunkInFile(uint32 index) const;  // valid, and the file has all of it
  uint32 chunkSize(uint32 index) const { return _chunkTable.size(index); }
  uint64 totalChunkSize(uint32 first, uint32 last) const;

  // These warn when they fail. A fixed chunk may be shorter than expected; the rest of its target becomes 0.
  bool readFixedChunk(uint32 index, std::span<byte> target, uint32 expected, const Common::String &label) const;
  bool readFixedChunk(uint32 index, Graphics::Surface &target, uint32 expected, const Common::String &label) const;
  bool readVariableChunk(uint32 index, Common::Array<byte> &out) const;
  bool readChunkTo(uint32 index, std::span<byte> out, size_t offset) const;

  // These leave the warning to the caller. A stream stays usable after the archive is closed.
  std::unique_ptr<Common::SeekableReadStream> openChunk(uint32 index) const;
  bool holds(uint64 offset, uint64 size) const { return Common::fitsWithin(offset, size, fileSize()); }
  bool readAt(uint64 offset, std::span<byte> target) const;
  bool readAt(uint64 offset, uint64 size, Common::Array<byte> &out) const;

private:
  bool requireChunk(uint32 index) const;
  bool readChunkBytes(uint32 index, std::span<byte> target) const;
  void traceLoaded(const char *kind, uint32 index) const;

  std::unique_ptr<Common::SeekableReadStream> _file;
  Common::Path _fileName;
  ResourceChunkTable _chunkTable;
};

// Tells that a file is missing, or else damaged. Always false, for a loader to return.
bool warnOfBadFile(const Common::Path &name);

std::unique_ptr<Common::SeekableReadStream> createResourceChunkReadStream(const Common::Path &path, uint32 index);

}  // namespace Kestravel
