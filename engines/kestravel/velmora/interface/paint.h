// The plain shapes and texts that interface and menus are made of.
#pragma once

#include "host/graphics/surface.h"

namespace Kestravel::Velmora {

void paintBox(Graphics::Surface &surface, const Common::Rect &area, uint16 fill, uint16 edge);
void darken(Graphics::Surface &surface, const Common::Rect &area);

// One line from the left edge of the area; cut off with dots when it is too long.
void paintLine(Graphics::Surface &surface, const Common::U32String &text, const Common::Rect &area, uint16 colour);
bool fitsOneLine(const Common::U32String &text, int width);

}  // namespace Kestravel::Velmora
