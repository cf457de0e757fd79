// The full-screen pictures that inventory items show: five stills and Zuz's running tape.
#pragma once

#include "graphics/indexed_surface.h"
#include "host/common/types.h"

namespace Kestravel {

enum InventoryMediaId : uint8 { kPaperStill, kDiaryStill, kBookStill, kFlyerStill, kEnvelopeStill };

inline constexpr const char *kTravelAndMediaArchive = "RESOURCE.I04";

class InventoryMediaPlayer {
public:
  static constexpr uint8 kTapeFrames = 10;

  InventoryMediaPlayer();

  bool loadStill(InventoryMediaId id);
  bool loadZuzTape();
  void drawZuzTapeFrame(uint8 frame);

  const Common::Array<byte> &palette() const { return _palette; }              // 6-bit
  const Graphics::Surface &framebuffer() const { return _picture.surface(); }  // 1024 x 480

private:
  Common::Array<byte> _palette;
  IndexedSurfaceBuffer _picture;
  Common::Array<byte> _tapeFrames;
};

}  // namespace Kestravel
