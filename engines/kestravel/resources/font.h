// The bitmap font in which the first game draws all its text.
#pragma once

#include "host/graphics/font.h"
#include "resources/character_map.h"

namespace Kestravel {

class KestravelFont : public Graphics::Font {
public:
  static constexpr int kHeight = 20;
  static constexpr int kGlyphMargin = 2;  // columns by which a glyph reaches into the next one

  bool load();  // until it succeeds, nothing has a width and nothing is drawn
  bool isLoaded() const { return _loaded; }
  void setShadowColor(byte colour) { _shadowColour = colour; }

  int getFontHeight() const override { return kHeight; }
  int getMaxCharWidth() const override { return _maxCharWidth; }
  int getCharWidth(uint32 chr) const override;
  void drawChar(Graphics::Surface &target, uint32 chr, int x, int y, uint32 colour) const override;

private:
  struct Glyph {
    uint16 pixelOffset;
    uint8 yOffset, height, width;

    int advance() const { return width > kGlyphMargin ? width - kGlyphMargin : 0; }
  };

  void readGlyphs(const Common::Array<byte> &records);
  const Glyph *findGlyph(uint32 chr) const;

  CharacterMap _characterMap{};
  Common::Array<byte> _pixels;
  Common::Array<Glyph> _glyphs;
  byte _shadowColour = 0;
  int _maxCharWidth = 0;
  bool _loaded = false;
};

}  // namespace Kestravel
