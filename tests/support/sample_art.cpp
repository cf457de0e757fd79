#include "tests/support/sample_art.h"

#include <imgui.h>

#include <bitset>
#include <cmath>
#include <numbers>

#include "host/common/text.h"

namespace SampleArt {
namespace {

using Common::Point;
using Common::Rect;

constexpr byte kRgb[][3] = {
    {0, 0, 0},       {12, 12, 16},   {248, 248, 240}, {160, 168, 180},  // clear, black, white, grey
    {44, 64, 96},    {56, 80, 116},  {92, 76, 60},    {108, 92, 72},    // wall and floor
    {28, 40, 64},    {248, 200, 80}, {240, 188, 148}, {48, 152, 168},   // box, gold, skin, shirt
    {52, 56, 120},   {208, 64, 56},  {96, 184, 96},   {112, 64, 32},    // trousers, red, green, hair
    {100, 116, 148},                                                    // slate
};
constexpr int kGrid = 64;

using Glyph = std::bitset<kGlyphWidth * kGlyphHeight>;

std::array<Glyph, 256> rasteriseGlyphs() {
  ImFontAtlas atlas;
  ImFont &font = *atlas.AddFontDefault();
  unsigned char *alpha;
  int width, height;
  atlas.GetTexDataAsAlpha8(&alpha, &width, &height);
#if IMGUI_VERSION_NUM >= 19200
  ImFontBaked &letters = *font.GetFontBaked(font.LegacySize);
#else
  const ImFont &letters = font;
#endif

  std::array<Glyph, 256> glyphs;
  for (ImWchar code = ' '; code < glyphs.size(); ++code) {
    const ImFontGlyph &glyph = *letters.FindGlyph(code);
    const int left = int(std::lround(glyph.U0 * float(width) - glyph.X0));
    const int firstRow = int(glyph.Y0) - 1, endRow = int(glyph.Y1) - 1;  // the font is set one row too low for its box
    const int top = int(std::lround(glyph.V0 * float(height))) - firstRow;
    for (int y = std::max(0, firstRow); y < std::min(kGlyphHeight, endRow); ++y)
      for (int x = std::max(0, int(glyph.X0)); x < std::min(kGlyphWidth, int(glyph.X1)); ++x)
        glyphs[code][y * kGlyphWidth + x] = alpha[(top + y) * width + left + x] > 127;
  }
  return glyphs;
}

// Places on a figure in hundredths of its height, from its feet upwards.
struct Proportions {
  Point feet;
  int height;
  float east, south;  // the direction it faces

  Proportions(Point at, int tall, int degrees) : feet(at), height(tall) {
    const float angle = float(degrees) * std::numbers::pi_v<float> / 180;
    east = std::sin(angle);
    south = -std::cos(angle);
  }
  int size(float hundredths) const { return std::max(1, int(hundredths * float(height) / 100)); }
  Point at(float right, float up) const {
    return feet + Point(int(right * float(height) / 100), -int(up * float(height) / 100));
  }
};

Common::Array<Common::String> wrap(const Common::String &words, size_t columns) {
  Common::Array<Common::String> lines(1);
  for (const Common::String &word : Common::splitWords(words)) {
    if (!lines.back().empty() && lines.back().size() + 1 + word.size() > columns) lines.emplace_back();
    lines.back() += (lines.back().empty() ? "" : " ") + word;
  }
  return lines;
}

}  // namespace

Graphics::Palette palette() {
  Graphics::Palette colours;
  for (size_t i = 0; i < std::size(kRgb); ++i) std::ranges::copy(kRgb[i], &colours.rgb[i * 3]);
  return colours;
}

bool glyphHasInk(char32_t latin1, int x, int y) {
  static const std::array<Glyph, 256> glyphs = rasteriseGlyphs();
  return latin1 < glyphs.size() && Rect(0, 0, kGlyphWidth, kGlyphHeight).contains({x, y}) &&
         glyphs[latin1][y * kGlyphWidth + x];
}

uint32 Canvas::value(Colour colour) const {
  return _surface.format.bytesPerPixel == 1 ? uint16(colour)
                                            : Graphics::rgb565(kRgb[colour][0], kRgb[colour][1], kRgb[colour][2]);
}

void Canvas::fill(const Rect &area, Colour colour) { _surface.fillRect(area, value(colour)); }

void Canvas::frame(const Rect &area, Colour colour) { _surface.frameRect(area, value(colour)); }

void Canvas::disc(Point centre, int radius, Colour colour) {
  for (int y = -radius; y <= radius; ++y) {
    const int half = int(std::sqrt(radius * radius - y * y + radius / 2));
    fill(Rect(-half, y, half + 1, y + 1).movedBy(centre.x, centre.y), colour);
  }
}

void Canvas::line(Point from, Point to, int thickness, Colour colour) {
  const Point way = to - from;
  const int steps = std::max(std::abs(way.x), std::abs(way.y)) / std::max(1, thickness / 4) + 1;
  for (int step = 0; step <= steps; ++step)
    disc(from + Point(way.x * step / steps, way.y * step / steps), thickness / 2, colour);
}

void Canvas::text(const Common::String &text, Point topLeft, Colour colour, int scale) {
  for (const byte character : text) {
    for (int y = 0; y < kGlyphHeight; ++y)
      for (int x = 0; x < kGlyphWidth; ++x)
        if (glyphHasInk(character, x, y))
          fill(Rect(0, 0, scale, scale).movedBy(topLeft.x + x * scale, topLeft.y + y * scale), colour);
    topLeft.x += kGlyphWidth * scale;
  }
}

void Canvas::centredText(const Common::String &words, Point topCentre, Colour colour, int scale) {
  text(words, topCentre - Point(int(words.size()) * kGlyphWidth * scale / 2, 0), colour, scale);
}

void Canvas::ground(int horizon) {
  const auto band = [&](int top, int bottom, Colour plain, Colour lines) {
    fill({0, top, _surface.w, bottom}, plain);
    for (int x = 0; x < _surface.w; x += kGrid) fill({x, top, x + 1, bottom}, lines);
    for (int y = top; y < bottom; y += kGrid) fill({0, y, _surface.w, y + 1}, lines);
  };
  band(0, horizon, kWall, kWallLine);
  band(horizon, _surface.h, kFloor, kFloorLine);
}

void Canvas::title(const Common::String &title, const Common::String &note, Point topCentre) {
  constexpr int kScale = 4;
  centredText(title, topCentre + Point(2, 2), kBlack, kScale);
  centredText(title, topCentre, kGold, kScale);
  centredText(note, topCentre + Point(0, kGlyphHeight * kScale - 4), kGrey);
}

void Canvas::sign(const Rect &box, const Common::String &note, const Common::String &words, Colour frameColour) {
  constexpr int kMargin = 2, kNoteHeight = 11, kLineHeight = 10;
  fill(box, kBox);
  frame(box, frameColour);
  const int top = box.top + kMargin + (note.empty() ? 0 : kNoteHeight);
  centredText(note, {box.center().x, box.top + kMargin}, kGrey);

  for (int scale = 2; scale > 0; --scale) {
    const Common::Array<Common::String> lines = wrap(words, (box.width() - kMargin) / (kGlyphWidth * scale));
    const int pitch = kLineHeight * scale, height = pitch * int(lines.size());
    const size_t longest = std::ranges::max(lines, {}, &Common::String::size).size();
    const bool fits = int(longest) * kGlyphWidth * scale < box.width() && top + height <= box.bottom;
    if (!fits && scale > 1) continue;
    for (int y = (top + box.bottom - height) / 2 - scale; const Common::String &line : lines) {
      centredText(line, {box.center().x, y}, kWhite, scale);
      y += pitch;
    }
    return;
  }
}

void Canvas::hotspot(const Rect &box, const Common::String &heading, const Common::Array<Common::String> &lines) {
  fill(box, kBox);
  frame(box, kSlate);
  Canvas inside(_surface.getSubArea({box.left + 1, box.top + 1, box.right - 1, box.bottom - 1}));
  const int middle = box.width() / 2 - 1;
  const int scale = int(heading.size()) * kGlyphWidth * 2 < box.width() ? 2 : 1;
  inside.centredText(heading, {middle, 0}, kWhite, scale);
  int y = kGlyphHeight * scale;
  for (const Common::String &words : lines) {
    if (y + kGlyphHeight > box.height() - 2) return;
    inside.centredText(words, {middle, y}, kGrey);
    y += kGlyphHeight - 2;
  }
}

void Canvas::body(Point feet, int height, int degrees, int stride, Colour shirt) {
  const Proportions figure(feet, height, degrees);
  const float breadth = 0.4f + 0.6f * std::abs(figure.south);
  for (const float side : {-1.0f, 1.0f}) {
    const float swing = side * float(stride) / 100;
    const Point foot =
        figure.at(side * 5 * breadth + swing * 13 * figure.east, 5 + std::max(0.0f, swing * 6 * figure.south));
    line(figure.at(side * 4 * breadth, 46), foot, figure.size(8), kTrousers);
    disc(foot, figure.size(4.5f), kBlack);
    const Point hand = figure.at(side * 15 * breadth - swing * 9 * figure.east, 47);
    line(figure.at(side * 10 * breadth, 75), hand, figure.size(6), shirt);
    disc(hand, figure.size(3.2f), kSkin);
  }
  line(figure.at(0, 71), figure.at(0, 53), figure.size(14 + 8 * breadth), shirt);

  const auto onArrow = [&](float along, float across) {
    return figure.at(along * figure.east + across * figure.south, 63 - along * figure.south + across * figure.east);
  };
  for (const Point from : {onArrow(-7, 0), onArrow(2, 5), onArrow(2, -5)})
    line(from, onArrow(7, 0), figure.size(2), kWhite);
  head(feet, height, degrees);
}

void Canvas::head(Point feet, int height, int degrees, int mouth) {
  const Proportions figure(feet, height, degrees);
  disc(figure.at(0, 90), figure.size(9), kHair);
  if (figure.south < -0.1f) return;
  disc(figure.at(figure.east * 1.5f, 88), figure.size(7.5f), kSkin);
  const float turn = figure.east * 5;
  for (const float side : {-3.0f, 3.0f}) disc(figure.at(turn + side * figure.south, 90), figure.size(1), kBlack);
  const Point lips = figure.at(turn, 85.5f);
  fill(Rect(-figure.size(2.5f), 0, figure.size(2.5f), figure.size(0.6f + float(mouth) / 30)).movedBy(lips.x, lips.y),
       kRed);
}

}  // namespace SampleArt
