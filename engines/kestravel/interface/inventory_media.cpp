/*
 * Loads a palette and a full-screen picture from the archive into buffers that the player owns. A
 * still replaces both at once, while the tape also keeps its animation strip, from which single
 * frames are drawn over the picture.
 */
#include "interface/inventory_media.h"

#include "graphics/block_list.h"
#include "graphics/palette.h"
#include "graphics/strip_sprite.h"
#include "host/common/log.h"
#include "resources/chunk_archive.h"

namespace Kestravel {
namespace {

// From kFirstStillPalette, 11, each still has two chunks, palette then picture: kDiaryStill, id 1,
// uses 13 and 14.
enum : uint32 { kTapePalette = 8, kTapePicture, kTapeAnimation, kFirstStillPalette };

bool openArchive(ChunkArchive &archive, uint32 firstChunk) {
  if (archive.open(kTravelAndMediaArchive)) return true;
  warning("Failed to open %s chunk %u", kTravelAndMediaArchive, firstChunk);
  return false;
}

// The chunk must fill the target exactly. A chunk number that is not valid skips the size test and
// is left to the read itself to fail or not.
bool readExactChunk(const ChunkArchive &archive, uint32 chunk, std::span<byte> target) {
  if (archive.isValidChunk(chunk) && archive.chunkSize(chunk) != target.size()) {
    warning("%s chunk %u has unexpected size %u", kTravelAndMediaArchive, chunk, archive.chunkSize(chunk));
    return false;
  }
  return archive.readChunkTo(chunk, target, 0);
}

}  // namespace

InventoryMediaPlayer::InventoryMediaPlayer() : _palette(kPaletteBytes), _picture(kSceneBytes) {}

bool InventoryMediaPlayer::loadStill(InventoryMediaId id) {
  if (id > kEnvelopeStill) return false;
  _tapeFrames.clear();
  const uint32 chunk = kFirstStillPalette + 2 * id;
  ChunkArchive archive;
  return openArchive(archive, chunk) && readExactChunk(archive, chunk, _palette) &&
         readExactChunk(archive, chunk + 1, _picture.bytes());
}

bool InventoryMediaPlayer::loadZuzTape() {
  ChunkArchive archive;
  Common::Array<byte> blocks;
  if (!openArchive(archive, kTapePalette) || !readExactChunk(archive, kTapePalette, _palette) ||
      !archive.readVariableChunk(kTapePicture, blocks) || !archive.readVariableChunk(kTapeAnimation, _tapeFrames))
    return false;
  // Cleared only after all chunks are read, so that the blocks are drawn on an empty picture.
  _picture.clear();
  drawResourceBlockList(blocks, _picture.surface());
  return true;
}

// Needs loadZuzTape first, since loadStill empties the strip.
void InventoryMediaPlayer::drawZuzTapeFrame(uint8 frame) {
  drawStripSpriteFrame(_tapeFrames, kTapeFrames, frame, _picture.surface());
}

}  // namespace Kestravel
