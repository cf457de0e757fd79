// The plain shapes and texts that interface and menus are made of.
#pragma once

#include "velmora/media/font.h"

namespace Kestravel::Velmora {

void paintBox(DrawTarget surface, const Common::Rect &area, uint16 fill, uint16 edge);
void darken(DrawTarget surface, const Common::Rect &area);

// One line from the left edge of the area; cut off with dots when it is too long.
void paintLine(DrawTarget surface, const Common::U32String &text, const Common::Rect &area, uint16 colour);
bool fitsOneLine(const Common::U32String &text, int width);

// Each word that is wider is cut off with dots, so that no line breaks inside it.
Common::U32String shortenWords(const Common::U32String &text, int width, VelmoraFontSize size);

}  // namespace Kestravel::Velmora
