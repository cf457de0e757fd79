#include "chapter2/dark_chamber.h"

#include <numeric>

namespace Kestravel {

Common::Rect ChamberLight::box() const {
  const int left = centre.x - size / 2, top = centre.y - size / 2;
  return {left, top, left + size, top + size};
}

static Common::Rect partInScene(Common::Rect box) {
  box.clip(kWholeScene);
  return box;
}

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
  const Common::Rect box = partInScene(light.box());
  _surfaces.paintScene().copyFrom(_daylight.surface(), box.left, box.top, box);
}

void DarkChamber::shade(const ChamberLight &light) {
  constexpr byte kBeyondTheRings = 208;
  if (std::ssize(light.rings) < light.size * light.size) return;

  const ActorDepthTest depth(_surfaces.mask(), _surfaces.row(MaskRow::kDepthClass), _surfaces.depthThresholds(),
                             light.centre.y);
  const Common::Rect whole = light.box(), box = partInScene(whole);
  const int width = box.width();
  const bool seenItself = light.seenItself;
  Graphics::Surface &picture = _surfaces.paintScene();
  for (int y = box.top; y < box.bottom; ++y) {
    const byte *rings = light.rings.data() + (y - whole.top) * light.size + box.left - whole.left;
    const byte *mask = _surfaces.mask().getBasePtr(box.left, y), *day = _daylight.surface().getBasePtr(box.left, y);
    byte *pixels = picture.getBasePtr(box.left, y);
    for (int x = 0; x < width; ++x) {
      const byte ring = rings[x];
      if (ring >= kDark && ring != kBeyondTheRings && !seenItself) continue;
      if (ring == kBeyondTheRings || !depth.isBehindActor(mask[x]))
        pixels[x] = _shades[kDark][day[x]];
      else if (ring >= kDark)
        pixels[x] = ring;
      else if (ring > 0)
        pixels[x] = _shades[ring][day[x]];
    }
  }
}

}  // namespace Kestravel
