// One translated picture, and how it is laid over a chunk of the game's.
#pragma once

#include <optional>

#include "host/common/archive.h"
#include "resources/chunk_archive.h"

namespace Kestravel {

struct ImageOverlay {
  enum Mode : uint8 { kBlockList, kPicture, kPalette };  // what the chunk holds
  static constexpr uint8 kNoPalette = 255;

  Common::String imageBase;
  uint8 chunk;
  Mode mode;
  uint8 paletteChunk;  // the colours of a kPicture, when they are not numbered as the bitmap's
  uint16 x, y;         // of the bitmap over a kBlockList

  Common::Path bitmapName() const { return imageBase + ".bmp"; }
  Common::Path maskName() const { return imageBase + ".mask"; }
};

std::optional<ImageOverlay> readImageOverlay(Common::ByteReader &index, const Common::String &extension);

bool applyImageOverlay(const ImageOverlay &overlay, const Common::Archive &pack, const ChunkArchive &original,
                       Common::Array<byte> &chunk);

}  // namespace Kestravel
