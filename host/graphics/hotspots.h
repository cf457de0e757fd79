// Where the game's picture lies in the window, and where the markers of its hotspots go.
#pragma once

#include "host/common/types.h"

namespace Graphics {

struct HotspotInfo {
  Common::Point position;
  Common::U32String caption;
  int type = 0;

  bool operator==(const HotspotInfo &) const = default;
};

struct ScreenLayout {
  Common::String stretchMode;  // "fit", "center", "pixel-perfect", "even-pixels"
  Common::Point overlay;
  Common::Rect safeArea;
  int scaleFactor = 1;
};

// None: the picture fills the whole overlay.
std::optional<Common::Rect> pictureArea(const ScreenLayout &layout, int gameWidth, int gameHeight);

struct HotspotRenderer {
  virtual ~HotspotRenderer() = default;
  virtual void layout(const ScreenLayout &layout, int gameWidth, int gameHeight) = 0;
  virtual Common::Point toOverlay(Common::Point point) const = 0;

  bool scaling = true;
  float scale = 1;
  std::array<int, 3> sizes{8, 2, 4};  // marker, line, gap: 8, 2, 4 times the scale, at least 2, 1, 1
};

// What a backend draws over the picture; positions are the overlay's.
struct HotspotMarkers {
  Common::Array<HotspotInfo> spots;
  std::array<int, 3> sizes{};
  bool hideCursor = false;

  bool operator==(const HotspotMarkers &) const = default;
};

}  // namespace Graphics
