// A scene's chunk archive and the chunks it keeps in memory while it lives.
#pragma once

#include <array>
#include <bitset>
#include <optional>
#include <span>

#include "resources/chunk_archive.h"
#include "resources/once_warner.h"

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
  bool loadOptionalChunk(unsigned chunk);            // one that the archive lacks draws nothing, and nobody warns
  std::span<const byte> chunk(unsigned slot) const;  // empty when nothing was loaded there
  std::span<const byte> fetchChunk(unsigned chunk);  // loaded at its first use; empty for good when that fails

  // A chunk for drawing. These warn, once each, of a chunk that was never loaded, of a frame beyond its count or a
  // position beyond its map, and of a chunk that is drawn in two ways.
  std::span<const byte> blocks(unsigned slot);
  std::span<const byte> sprite(unsigned slot, unsigned frames, unsigned frame);
  std::span<const byte> clip(unsigned slot, unsigned frames, unsigned frame);
  void checkPosition(unsigned slot, std::span<const uint8> map, unsigned position) const;

private:
  static constexpr unsigned kBlockList = ~0u;  // in place of a frame count

  std::span<const byte> chunkToDraw(unsigned slot) const;
  void noteUse(unsigned slot, unsigned frames);

  Common::String _label;
  OnceWarner _warner{_label};
  ChunkArchive _archive;
  std::array<Common::Array<byte>, kSlots> _arena;
  std::bitset<kSlots> _asked;  // loaded, or known to be missing
  std::array<std::optional<unsigned>, kSlots> _drawnWith;
};

}  // namespace Kestravel
