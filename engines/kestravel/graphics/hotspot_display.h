// What both games give the host's display of hotspots: a marker for each, and its place in the window.
#pragma once

#include <memory>

#include "host/graphics/hotspots.h"

namespace Kestravel {

class HotspotSource {
public:
  virtual ~HotspotSource() = default;

  virtual uint8 hotspotAt(Common::Point point) const = 0;  // a point of the screen; 0: none
  virtual Common::U32String hotspotName(uint8 id) const = 0;

  // Appends a marker for each named hotspot in `area`, on the pixel of it that is nearest to its middle.
  void getHotspotPositions(Common::Array<Graphics::HotspotInfo> &out, const Common::Rect &area) const;

private:
  Common::Point markerPoint(uint8 id, const Common::Rect &box) const;
};

std::unique_ptr<Graphics::HotspotRenderer> createKestravelHotspotRenderer();

}  // namespace Kestravel
