// A scene's chunk archive and the chunks it keeps in memory while it lives.
#pragma once

#include <array>
#include <bitset>
#include <span>

#include "resources/chunk_archive.h"

namespace Kestravel {

void copyWhatFits(std::span<const byte> source, std::span<byte> target);

// Every failure is one warning and false. The label names the owner in messages: "Scene 3020".
class SceneResources {
public:
  static constexpr unsigned kSlots = 40;

  explicit SceneResources(Common::String label) : _label(std::move(label)) {}

  bool loadChunkTable(const Common::Path &archiveName);
  bool hasChunk(unsigned chunk) const { return _archive.isValidChunk(chunk); }
  bool validateChunkRange(unsigned first, unsigned last) const;
  bool validateRequiredChunks(unsigned count, unsigned backgroundChunk = 0) const;  // that one in place of chunk 0

  bool loadFixedChunk(unsigned chunk, std::span<byte> target);  // a shorter chunk leaves the rest zero
  bool loadVariableChunk(unsigned chunk, Common::Array<byte> &target);

  // The arena: a chunk is kept in the slot of its own number, unless another is named.
  bool loadArenaChunk(unsigned chunk) { return loadArenaChunk(chunk, chunk); }
  bool loadArenaChunk(unsigned chunk, unsigned slot);
  std::span<const byte> chunk(unsigned slot) const;  // empty when nothing was loaded there
  std::span<const byte> fetchChunk(unsigned chunk);  // loaded at its first use; empty for good when that fails

private:
  Common::String _label;
  ChunkArchive _archive;
  std::array<Common::Array<byte>, kSlots> _arena;
  std::bitset<kSlots> _fetched;
};

}  // namespace Kestravel
