/*
 * Rasterises one TrueType face at three sizes and paints text with it on 16-bit surfaces.
 * Characters become coverage maps on first use and stay in the font's cache, which const methods
 * fill. Text is broken by summed advances and centred in its box; each line is then drawn twice,
 * outline first. A line goes to the DrawTarget with the rectangle it covers, and the paint
 * function shifts it by the offset it is given.
 */
#include "velmora/media/font.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "host/common/log.h"
#include "velmora/media/data_pack.h"

#define STBTT_STATIC
#define STB_TRUETYPE_IMPLEMENTATION
#include <stb/stb_truetype.h>

namespace Kestravel::Velmora {
namespace {

constexpr int kLineGap = 2;
constexpr uint16 kOutlineColour = 0x0841;

// How much of each pixel a letter covers, and how much its outline. Both have a margin of one pixel.
struct Glyph {
  // The left side counts from the pen and the top from the upper edge of the line, both with the
  // margin taken in.
  int left = 0, top = 0, width = 0, height = 0, advance = 0;
  Common::Array<uint8> letter, outline;
};
using Coverage = Common::Array<uint8> Glyph::*;

// Spreads every letter pixel over itself and its eight neighbours, keeping the strongest coverage.
// The loops leave out the border, which is blank in the letter, so no neighbour falls outside the
// array.
Common::Array<uint8> outlineOf(const Glyph &glyph) {
  Common::Array<uint8> outline(glyph.letter.size());
  for (int y = 1; y < glyph.height - 1; ++y) {
    for (int x = 1; x < glyph.width - 1; ++x) {
      for (int neighbour = 0; neighbour < 9; ++neighbour) {
        // Neighbours count row by row through a 3 x 3 square: 0 is up and left, 4 the pixel
        // itself, 5 the one to its right.
        uint8 &covered = outline[(y + neighbour / 3 - 1) * glyph.width + x + neighbour % 3 - 1];
        covered = std::max(covered, glyph.letter[y * glyph.width + x]);
      }
    }
  }
  return outline;
}

class TrueTypeFont final : public Graphics::Font {
public:
  TrueTypeFont(std::span<const byte> file, int height) : _height(height) {
    if (file.empty() || !stbtt_InitFont(&_face, file.data(), 0))
      error("Cannot load Velmora font from the program's kestravel.dat");
    _scale = stbtt_ScaleForPixelHeight(&_face, float(height));
    int ascent = 0;
    stbtt_GetFontVMetrics(&_face, &ascent, nullptr, nullptr);
    // The ascent comes in font units; scaled, it is the number of rows from the top of a line to
    // its baseline.
    _baseline = scaled(ascent);
  }

  int getFontHeight() const override { return _height; }
  int getMaxCharWidth() const override { return getCharWidth('W'); }
  int getCharWidth(uint32 character) const override { return glyph(character).advance; }
  void drawChar(Graphics::Surface &surface, uint32 character, int x, int y, uint32 colour) const override {
    paint(surface, glyph(character), &Glyph::letter, x, y, uint16(colour));
  }

  void drawLine(DrawTarget surface, const Common::U32String &line, Coverage coverage, Common::Point corner,
                uint16 colour) const {
    // The function captures nothing; font, text and colour travel as arguments. The font goes as a
    // pointer, so it must outlive the draw, which the static fonts in fontOf() do.
    const auto paint = [](Graphics::Surface &part, Common::Point by, const TrueTypeFont *font, const auto &...values) {
      font->paintLine(part, by, values...);
    };
    surface.draw(boundsOf(line).movedBy(corner.x, corner.y), paint, this, line, coverage, corner, colour);
  }

private:
  // Measured from the glyph boxes and not the advances, because the margin can start left of the
  // pen and reach past the last advance. It also puts all glyphs of the line into the cache before
  // any painting.
  Common::Rect boundsOf(const Common::U32String &line) const {
    Common::Rect bounds;
    for (int x = 0; const char32_t character : line) {
      const Glyph &shape = glyph(character);
      bounds.extend(Common::Rect(0, 0, shape.width, shape.height).movedBy(x + shape.left, shape.top));
      x += shape.advance;
    }
    return bounds;
  }

  void paintLine(Graphics::Surface &surface, Common::Point offset, const Common::U32String &line, Coverage coverage,
                 Common::Point corner, uint16 colour) const {
    for (int x = corner.x + offset.x; const char32_t character : line) {
      const Glyph &shape = glyph(character);
      paint(surface, shape, coverage, x, corner.y + offset.y, colour);
      x += shape.advance;
    }
  }

  int scaled(int units) const { return int(std::lround(float(units) * _scale)); }

  // An unordered_map keeps references to its elements valid while it grows, so callers may hold a
  // glyph while others are added.
  const Glyph &glyph(uint32 character) const {
    const auto known = _glyphs.find(character);
    return known != _glyphs.end() ? known->second : _glyphs[character] = rasterise(int(character));
  }

  Glyph rasterise(int character) const {
    int advance = 0, left = 0, top = 0, right = 0, bottom = 0;
    stbtt_GetCodepointHMetrics(&_face, character, &advance, nullptr);
    stbtt_GetCodepointBitmapBox(&_face, character, _scale, _scale, &left, &top, &right, &bottom);
    // The box is relative to the baseline, with negative rows above it. For a box from 1 to 9
    // across and -12 to 0 down and a baseline of 15, the glyph has left 0, top 2, width 10 and
    // height 14.
    Glyph glyph{left - 1, _baseline + top - 1, right - left + 2, bottom - top + 2, scaled(advance), {}, {}};
    glyph.letter.resize(glyph.width * glyph.height);
    // Starts at row 1, column 1 and steps by the full width, which leaves the margin blank on all
    // sides.
    stbtt_MakeCodepointBitmap(&_face, &glyph.letter[glyph.width + 1], right - left, bottom - top, glyph.width, _scale,
                              _scale, character);
    glyph.outline = outlineOf(glyph);
    return glyph;
  }

  static void paint(Graphics::Surface &surface, const Glyph &glyph, Coverage coverage, int x, int y, uint16 colour) {
    x += glyph.left;
    y += glyph.top;
    // Clips to the surface. At x = -3 painting starts with column 3; at x = 95 on a surface 100
    // wide, it ends before column 5.
    const int firstColumn = std::max(0, -x), endColumn = std::min(glyph.width, surface.w - x);
    for (int row = std::max(0, -y); row < std::min(glyph.height, surface.h - y); ++row) {
      const uint8 *covered = &(glyph.*coverage)[row * glyph.width];
      uint16 *pixels = surface.row565(y + row);
      for (int column = firstColumn; column < endColumn; ++column) {
        if (covered[column]) pixels[x + column] = Graphics::blend565(pixels[x + column], colour, covered[column]);
      }
    }
  }

  int _height;
  stbtt_fontinfo _face{};  // points into the file
  float _scale = 1;
  int _baseline = 0;
  mutable std::unordered_map<uint32, Glyph> _glyphs;
};

const TrueTypeFont &fontOf(VelmoraFontSize size) {
  // The fonts point into the file, so it must be declared before them: members are built in this
  // order and destroyed in reverse. The sizes follow the order of VelmoraFontSize, whose value is
  // the index.
  struct Fonts {
    Common::Array<byte> file = readOwnDataPackMember("velmora.ttf");  // the rasteriser checks no bounds
    TrueTypeFont bySize[3] = {{file, 13}, {file, 20}, {file, 44}};
  };
  static const Fonts kFonts;
  return kFonts.bySize[int(size)];
}

}  // namespace

const Graphics::Font &velmoraFont(VelmoraFontSize size) { return fontOf(size); }

Common::Array<Common::U32String> wrapVelmoraText(const Common::U32String &text, int width, VelmoraFontSize size) {
  const TrueTypeFont &font = fontOf(size);
  Common::Array<Common::U32String> lines;
  size_t begin = 0;
  while (begin < text.size()) {
    // A line takes at least one character even when that is wider than the box; otherwise the loop
    // would not advance.
    size_t end = begin + 1;
    int used = font.getCharWidth(text[begin]);
    while (end < text.size() && (used += font.getCharWidth(text[end])) <= width) ++end;
    // The search includes the character at `end`, so a word that just fits is kept. With equal
    // widths and room for seven, "one two three" gives "one two"; with room for six it falls back
    // to "one".
    const size_t blank = text.rfind(U' ', end);
    // A blank at or before `begin` is no use: it would give an empty line or lie in an earlier
    // one. The word is cut at the width instead.
    if (end < text.size() && blank != text.npos && blank > begin) end = blank;
    lines.push_back(text.substr(begin, end - begin));
    // Blanks at the break are dropped. When nothing else follows, the result is npos, which ends
    // the loop.
    begin = text.find_first_not_of(U' ', end);
  }
  return lines;
}

void drawVelmoraLine(DrawTarget surface, const Common::U32String &line, Common::Point corner, uint16 colour) {
  fontOf(VelmoraFontSize::kNormal).drawLine(surface, line, &Glyph::letter, corner, colour);
}

void drawVelmoraText(DrawTarget surface, const Common::U32String &text, const Common::Rect &box, uint16 colour,
                     VelmoraFontSize size) {
  const TrueTypeFont &font = fontOf(size);
  const Common::Array<Common::U32String> lines = wrapVelmoraText(text, box.width(), size);
  const int lineHeight = font.getFontHeight() + kLineGap;
  // The last line has no gap below it, hence the gap added back. Two normal lines in a box 100
  // high take 42 rows and start at 29.
  int y = box.top + (box.height() - int(lines.size()) * lineHeight + kLineGap) / 2;
  for (const Common::U32String &line : lines) {
    const int x = box.left + (box.width() - font.getStringWidth(line)) / 2;
    font.drawLine(surface, line, &Glyph::outline, {x, y}, kOutlineColour);
    font.drawLine(surface, line, &Glyph::letter, {x, y}, colour);
    y += lineHeight;
  }
}

}  // namespace Kestravel::Velmora
