// The second game's font, for 16-bit surfaces.
#pragma once

#include "host/graphics/font.h"
#include "velmora/media/draw_list.h"

namespace Kestravel::Velmora {

enum class VelmoraFontSize : uint8 { kSmall, kNormal, kTitle };  // 13, 20 and 44 pixels high

// Read from kestravel.dat when first asked for; fatal when it is missing.
const Graphics::Font &velmoraFont(VelmoraFontSize size = VelmoraFontSize::kNormal);

// The text broken, at blanks where it can be, into lines of at most that width.
Common::Array<Common::U32String> wrapVelmoraText(const Common::U32String &text, int width,
                                                 VelmoraFontSize size = VelmoraFontSize::kNormal);

// One line without an outline, from its upper left corner.
void drawVelmoraLine(DrawTarget surface, const Common::U32String &line, Common::Point corner, uint16 colour);

// Wrapped to the box and centred in it both ways, with a dark outline.
void drawVelmoraText(DrawTarget surface, const Common::U32String &text, const Common::Rect &box, uint16 colour,
                     VelmoraFontSize size = VelmoraFontSize::kNormal);

}  // namespace Kestravel::Velmora
