// Puts a window of an indexed picture on the first game's screen.
#pragma once

#include "graphics/indexed_surface.h"
#include "graphics/palette.h"

namespace Kestravel {

inline constexpr Common::Rect kWholeScreen = {0, 0, kScreenWidth, kScreenHeight};

// `view` is the window's corner in `source`. Rows that the source does not have in full are black.
// Looks only at `area` of the screen, and sends only the rows that differ there. False when there were none.
bool uploadScreen(const Graphics::Surface &source, Common::Point view = {}, Common::Rect area = kWholeScreen);

// Palette, picture, and the frame is shown.
void presentIndexedFrame(const Graphics::Surface &source, std::span<const byte> colours, Palette6Bit &palette,
                         Common::Point view = {}, Common::Rect area = kWholeScreen);

}  // namespace Kestravel
