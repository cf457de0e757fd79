// Wraps, places and draws a block of subtitles in a view of 640 pixels.
#pragma once

#include "host/common/types.h"
#include "host/graphics/surface.h"

namespace Kestravel {

class KestravelFont;

struct SpeechOverlay {
  uint8 colour = 0;
  int x = 0;  // the centre, in the scene
  int y = 0;  // the top of the first line, on the screen
  Common::Array<Common::String> lines;

  bool shown() const { return !lines.empty(); }
  void hide() { lines.clear(); }
  bool operator==(const SpeechOverlay &) const = default;
};

enum class SpeechOverlayWrapStyle : uint8 { kEdgeScaled, kFixed, kAsWritten };  // the last: at each '\n'

// At most ten lines, each shorter than the one before, and all shorter near an edge. `anchorX` is on the screen.
Common::Array<Common::String> wrapSpeechOverlayText(const Common::String &text, int anchorX,
                                                    SpeechOverlayWrapStyle style = SpeechOverlayWrapStyle::kEdgeScaled);

int speechOverlayWidth(const SpeechOverlay &overlay, const KestravelFont &font);

// Centres a block of this width on `anchor`, as far as the view allows, and lets it end at the anchor's row.
void layoutSpeechOverlay(SpeechOverlay &overlay, int width, Common::Point anchor, int viewX);

// The rows of the screen that it may touch.
Common::Rect speechOverlayBounds(const SpeechOverlay &overlay);

void drawSpeechOverlayText(const SpeechOverlay &overlay, KestravelFont &font, Graphics::Surface &screen, int viewX,
                           int viewY = 0);

}  // namespace Kestravel
