#include "graphics/hotspot_display.h"

#include <gtest/gtest.h>

#include "tests/support/typed_picture.h"

namespace Kestravel {
namespace {

using Markers = Common::Array<Graphics::HotspotInfo>;

struct TypedRoom : HotspotSource {
  uint8 hotspotAt(Common::Point point) const override { return uint8(map.getPixel(point.x, point.y)); }
  Common::U32String hotspotName(uint8 id) const override { return id == 'x' ? U"" : Common::U32String(1, id); }

  Graphics::ManagedSurface map = typedPicture("ccc.aaa.z|c.c.aaa.z|ccc.aaa.z|b.x...b.z");
};

TEST(HotspotMarkers, LieOnTheirNamedHotspotsNearestToTheMiddle) {
  Markers markers;
  TypedRoom().getHotspotPositions(markers, {0, 0, 8, 4});
  EXPECT_EQ(markers, (Markers{{{5, 1}, U"a"}, {{0, 3}, U"b"}, {{1, 0}, U"c"}}));
}

TEST(HotspotMarkers, FollowThePictureInTheWindow) {
  const struct {
    Graphics::ScreenLayout screen;
    Common::Point corner, middle;
    std::array<int, 3> sizes;
  } cases[] = {
      {{"fit", {1280, 720}, {0, 0, 1280, 720}}, {160, 0}, {639, 360}, {11, 2, 5}},
      {{"fit", {64, 48}, {0, 0, 64, 48}}, {0, 0}, {32, 24}, {2, 1, 1}},
      {{"stretch", {1280, 720}, {0, 0, 1280, 720}}, {0, 0}, {640, 360}, {8, 2, 4}},
  };
  for (const auto &[screen, corner, middle, sizes] : cases) {
    const auto renderer = createKestravelHotspotRenderer();
    renderer->layout(screen, 640, 480);
    EXPECT_EQ(renderer->toOverlay({0, 0}), corner);
    EXPECT_EQ(renderer->toOverlay({320, 240}), middle);
    EXPECT_EQ(renderer->sizes, sizes);
  }
}

}  // namespace
}  // namespace Kestravel
