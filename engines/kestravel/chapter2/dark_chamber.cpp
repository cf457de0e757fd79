#include "chapter2/dark_chamber.h"

#include <numeric>

namespace Kestravel {

Common::Rect ChamberLight::box() const {
  const int left = centre.x - size / 2, top = centre.y - size / 2;
  return {left, top, left + size, top + size};
}

struct DarkChamber::Shading {
  const DarkChamber *chamber;
  ChamberLight light;
  DepthThresholds thresholds;

  bool operator==(const Shading &) const = default;
  void paint(Graphics::Surface part, Common::Point corner) const;
};

void DarkChamber::putOutDaylight() {
  const std::span<const byte> darker = _surfaces.row(MaskRow::kShadow);
  std::iota(_shades[0].begin(), _shades[0].end(), 0);
  for (uint8 shade = 1; shade <= kDark; ++shade)
    std::ranges::transform(_shades[shade - 1], _shades[shade].begin(), [&](byte colour) { return darker[colour]; });

  Graphics::Surface &background = _surfaces.paintBackground();
  _daylight.surface().copyFrom(background, 0, 0, kWholeScene);
  for (byte &colour : std::span(background.pixels, kSceneBytes)) colour = _shades[kDark][colour];
}

void DarkChamber::uncover(const ChamberLight &light) {
  _surfaces.drawList().add(DrawList::Cutout{&_daylight.surface(), light.box()});
}

void DarkChamber::shade(const ChamberLight &light) {
  if (std::ssize(light.rings) < light.size * light.size) return;
  _surfaces.drawList().add(DrawList::Custom(light.box(), Shading{this, light, _surfaces.depthThresholds()}));
}

void DarkChamber::Shading::paint(Graphics::Surface part, Common::Point corner) const {
  constexpr byte kBeyondTheRings = 208;

  const SceneSurfaceState &room = chamber->_surfaces;
  const ActorDepthTest depth(room.mask(), room.row(MaskRow::kDepthClass), thresholds, light.centre.y);
  const auto &shades = chamber->_shades;
  const Common::Rect square = light.box();
  const int width = part.w;
  const bool seenItself = light.seenItself;
  for (int y = corner.y; y < corner.y + part.h; ++y) {
    const byte *rings = light.rings.data() + (y - square.top) * light.size + corner.x - square.left;
    const byte *mask = room.mask().getBasePtr(corner.x, y), *day = chamber->_daylight.surface().getBasePtr(corner.x, y);
    byte *pixels = part.getBasePtr(0, y - corner.y);
    for (int x = 0; x < width; ++x) {
      const byte ring = rings[x];
      if (ring >= kDark && ring != kBeyondTheRings && !seenItself) continue;
      if (ring == kBeyondTheRings || !depth.isBehindActor(mask[x]))
        pixels[x] = shades[kDark][day[x]];
      else if (ring >= kDark)
        pixels[x] = ring;
      else if (ring > 0)
        pixels[x] = shades[ring][day[x]];
    }
  }
}

}  // namespace Kestravel
