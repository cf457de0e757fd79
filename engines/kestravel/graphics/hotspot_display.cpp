/*
 * Finds the points for hotspot markers and maps game points to the overlay. The source scans an
 * area pixel by pixel, gathers a box for each id, and turns each box with a name into a marker
 * point. The renderer keeps the picture's place from layout(), on which toOverlay() relies.
 */
#include "graphics/hotspot_display.h"

#include "graphics/canvas.h"

namespace Kestravel {
namespace {

class KestravelHotspotRenderer final : public Graphics::HotspotRenderer {
public:
  void layout(const Graphics::ScreenLayout &screen, int gameWidth, int gameHeight) override {
    _gameWidth = std::max(gameWidth, 1);
    _gameHeight = std::max(gameHeight, 1);
    const std::optional<Common::Rect> picture = Graphics::pictureArea(screen, gameWidth, gameHeight);
    _picture = picture.value_or(Common::Rect{0, 0, screen.overlay.x, screen.overlay.y});
    // Without a picture area the markers keep their sizes, and points spread over the whole
    // overlay.
    if (picture) scaleMarkers();
  }

  Common::Point toOverlay(Common::Point point) const override {
    // Multiplying first keeps precision: 3 of 640 in a picture 1280 wide gives 6, not 0.
    return {int16(_picture.left + point.x * _picture.width() / _gameWidth),
            int16(_picture.top + point.y * _picture.height() / _gameHeight)};
  }

private:
  void scaleMarkers() {
    constexpr std::array<int, 3> kBaseSizes = {8, 2, 4}, kLeastSizes = {2, 1, 1};
    scale = scaling ? std::min(float(_picture.width()) / _gameWidth, float(_picture.height()) / _gameHeight) : 1;
    // At scale 0.25 the sizes 8, 2 and 4 become 2, 1 and 1; the minimum keeps the second from
    // vanishing.
    for (size_t i = 0; i < sizes.size(); ++i) sizes[i] = std::max(kLeastSizes[i], int(kBaseSizes[i] * scale));
  }

  int _gameWidth = 1, _gameHeight = 1;
  Common::Rect _picture;
};

}  // namespace

void HotspotSource::getHotspotPositions(Common::Array<Graphics::HotspotInfo> &out, const Common::Rect &area) const {
  std::array<RunBounds, 256> bounds;
  for (int16 y = area.top; y < area.bottom; ++y)
    for (int16 x = area.left; x < area.right; ++x)
      if (const uint8 id = hotspotAt({x, y})) bounds[id].add(x, y, 1);

  for (size_t id = 1; id < bounds.size(); ++id) {
    const Common::Rect box = bounds[id].rect();
    if (box.isEmpty()) continue;
    Common::U32String name = hotspotName(uint8(id));
    if (!name.empty()) out.push_back({markerPoint(uint8(id), box), std::move(name)});
  }
}

Common::Point HotspotSource::markerPoint(uint8 id, const Common::Rect &box) const {
  const Common::Point centre = box.center();
  // The middle of a ring or of scattered patches may belong to nothing or to another hotspot.
  if (hotspotAt(centre) == id) return centre;

  Common::Point nearest = centre;
  uint32 nearestDistance = UINT32_MAX;
  for (int16 y = box.top; y < box.bottom; ++y) {
    for (int16 x = box.left; x < box.right; ++x) {
      const uint32 distance = centre.sqrDist({x, y});
      // The distance test comes first to spare lookups; among equal distances the first in row
      // order wins.
      if (distance >= nearestDistance || hotspotAt({x, y}) != id) continue;
      nearest = {x, y};
      nearestDistance = distance;
    }
  }
  return nearest;
}

std::unique_ptr<Graphics::HotspotRenderer> createKestravelHotspotRenderer() {
  return std::make_unique<KestravelHotspotRenderer>();
}

}  // namespace Kestravel
