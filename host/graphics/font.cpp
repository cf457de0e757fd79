#include "host/graphics/font.h"

namespace Graphics {
namespace {

uint32 codeOf(char character) { return byte(character); }
uint32 codeOf(char32_t character) { return character; }

template <class Text>
int widthOf(const Font &font, const Text &text) {
  int width = 0;
  for (const auto character : text) width += font.getCharWidth(codeOf(character));
  return width;
}

template <class Text>
void draw(const Font &font, Surface &target, const Text &text, int left, int y, int w, uint32 colour, TextAlign align) {
  int x = align == TextAlign::kCenter ? left + std::max(0, w - widthOf(font, text)) / 2 : left;
  for (const auto character : text) {
    const int advance = font.getCharWidth(codeOf(character));
    if (x + advance > left + w) return;
    font.drawChar(target, codeOf(character), x, y, colour);
    x += advance;
  }
}

}  // namespace

int Font::getStringWidth(const Common::String &text) const { return widthOf(*this, text); }

int Font::getStringWidth(const Common::U32String &text) const { return widthOf(*this, text); }

void Font::drawString(Surface &target, const Common::String &text, int x, int y, int w, uint32 colour,
                      TextAlign align) const {
  draw(*this, target, text, x, y, w, colour, align);
}

void Font::drawString(Surface &target, const Common::U32String &text, int x, int y, int w, uint32 colour,
                      TextAlign align) const {
  draw(*this, target, text, x, y, w, colour, align);
}

}  // namespace Graphics
