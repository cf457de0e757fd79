/*
 * Copies a window of a picture to the screen row by row, skipping rows that the screen already
 * holds. Presenting sends the palette first, then the rows, and updates the screen even when
 * neither changed.
 */
#include "graphics/present.h"

#include <cstring>

#include "host/system/osystem.h"

namespace Kestravel {

bool uploadScreen(const Graphics::Surface &source, Common::Point view, Common::Rect area) {
  static constexpr byte kBlackRow[kScreenWidth] = {};
  OSystem &system = OSystem::current();
  const Graphics::Surface &screen = system.getScreen();
  // This also keeps the width within kBlackRow.
  area.clip(kWholeScreen);
  area.clip(screen.bounds());
  if (area.isEmpty()) return false;

  // Tests the full screen width even for a narrow area, so a view that sticks out sideways makes
  // every row black.
  const bool wideEnough = view.x >= 0 && view.x + kScreenWidth <= source.w;
  const int width = area.width();
  bool sent = false;
  for (int y = area.top; y < area.bottom; ++y) {
    const int row = view.y + y;
    const bool inSource = wideEnough && row >= 0 && row < source.h;
    const byte *pixels = inSource ? source.getBasePtr(view.x + area.left, row) : kBlackRow;
    if (std::memcmp(pixels, screen.getBasePtr(area.left, y), width) == 0) continue;
    system.copyRectToScreen(pixels, width, area.left, y, width, 1);
    sent = true;
  }
  return sent;
}

void presentIndexedFrame(const Graphics::Surface &source, std::span<const byte> colours, Palette6Bit &palette,
                         Common::Point view, Common::Rect area) {
  palette.uploadFrom6Bit(colours);
  uploadScreen(source, view, area);
  OSystem::current().updateScreen();
}

}  // namespace Kestravel
