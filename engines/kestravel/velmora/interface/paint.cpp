#include "velmora/interface/paint.h"

#include "velmora/interface/layout.h"
#include "velmora/media/pictures.h"

namespace Kestravel::Velmora {
namespace {

Common::U32String shortened(Common::U32String text, int width, const Graphics::Font &font) {
  if (font.getStringWidth(text) <= width) return text;
  while (!text.empty() && font.getStringWidth(text + U'…') > width) text.pop_back();
  return text + U'…';
}

}  // namespace

void paintBox(DrawTarget surface, const Common::Rect &area, uint16 fill, uint16 edge) {
  surface.fillRect(area, edge);
  surface.fillRect(layout::inset(area, 1, 1), fill);
}

void darken(DrawTarget surface, const Common::Rect &area) { dimVelmoraViewport(surface.getSubArea(area), 1, 4); }

void paintLine(DrawTarget surface, const Common::U32String &text, const Common::Rect &area, uint16 colour) {
  const Graphics::Font &font = velmoraFont();
  const int top = area.center().y - font.getFontHeight() / 2;
  drawVelmoraLine(surface, shortened(text, area.width(), font), {area.left, top}, colour);
}

bool fitsOneLine(const Common::U32String &text, int width) { return velmoraFont().getStringWidth(text) <= width; }

Common::U32String shortenWords(const Common::U32String &text, int width, VelmoraFontSize size) {
  const size_t blank = text.find(U' ');
  const Common::U32String word = shortened(text.substr(0, blank), width, velmoraFont(size));
  return blank == text.npos ? word : word + U' ' + shortenWords(text.substr(blank + 1), width, size);
}

}  // namespace Kestravel::Velmora
