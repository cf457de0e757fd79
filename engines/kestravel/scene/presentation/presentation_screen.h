// Brings a window of a presentation's picture to the screen with texts over it, sending only what changed.
#pragma once

#include "graphics/palette.h"
#include "scene/presentation/presentation_picture.h"
#include "scene/speech/subtitle_layout.h"

namespace Kestravel {

struct FrameOverlays {
  SpeechOverlay subtitle = {}, secondSubtitle = {};
  Common::String caption = {};

  bool operator==(const FrameOverlays &) const = default;
};

class PresentationScreen {
public:
  explicit PresentationScreen(KestravelFont &font);

  void invalidatePalette() { _palette.markAllDirty(); }
  // `view` is the window's corner. What it has beyond the picture is black.
  void show(PresentationPicture &picture, std::span<const byte> colours, Common::Point view, FrameOverlays overlays);

private:
  void compose(const Graphics::Surface &picture, const Common::Rect &box);

  KestravelFont &_font;
  Palette6Bit _palette;
  Graphics::ManagedSurface _staging;  // right only inside the box that is being sent

  // What the screen shows.
  Common::Point _view;
  FrameOverlays _overlays;
};

}  // namespace Kestravel
