#include "host/graphics/hotspots.h"

namespace Graphics {
namespace {

constexpr int64 kOne = 65536;  // aspect ratios are 16.16 fixed point

struct Size {
  int64 width, height;
};

Size fitInto(Size area, int64 aspect) {
  const int64 areaAspect = area.width * kOne / area.height;
  if (areaAspect < aspect) return {area.width, area.width * kOne / aspect};
  if (areaAspect > aspect) return {area.height * aspect / kOne, area.height};
  return area;
}

// By a whole divisor until it fits; or, when it `grows`, by the largest whole factor.
Size scaleEvenly(Size picture, Size area, bool grows) {
  if (picture.width > area.width || picture.height > area.height) {
    const int64 divisor = std::max((picture.width - 1) / area.width, (picture.height - 1) / area.height) + 1;
    return {picture.width / divisor, picture.height / divisor};
  }
  if (!grows || picture.width <= 0 || picture.height <= 0) return picture;
  const int64 factor = std::min(area.width / picture.width, area.height / picture.height);
  return {picture.width * factor, picture.height * factor};
}

}  // namespace

std::optional<Common::Rect> pictureArea(const ScreenLayout &layout, int gameWidth, int gameHeight) {
  const bool fit = layout.stretchMode == "fit";
  const bool pixel = layout.stretchMode == "pixel-perfect" || layout.stretchMode == "even-pixels";
  if (!fit && !pixel && layout.stretchMode != "center") return std::nullopt;
  if (layout.safeArea.isEmpty() || gameWidth <= 0 || gameHeight <= 0) return std::nullopt;
  const int64 aspect = gameWidth * kOne / gameHeight;
  if (aspect == 0) return std::nullopt;

  const Size area = {layout.safeArea.width(), layout.safeArea.height()};
  const int64 scaledWidth = int64(layout.scaleFactor) * gameWidth;
  const Size size = fit ? fitInto(area, aspect) : scaleEvenly({scaledWidth, scaledWidth * kOne / aspect}, area, pixel);
  Common::Rect picture = Common::Rect(0, 0, int(size.width), int(size.height))
                             .movedBy(int(layout.overlay.x - size.width) / 2, int(layout.overlay.y - size.height) / 2);
  if (picture.isEmpty()) return std::nullopt;
  picture.constrain(layout.safeArea);
  return picture;
}

}  // namespace Graphics
