/*
 * Holds the drawing helpers and palette entries that the interface shares. The palette functions
 * write fixed indices into a scene's palette, and the box and text functions then draw with those
 * indices, so a picture looks right once its palette has been through them. Labels are cut to
 * their box, while captions are centred on the whole screen.
 */
#include "interface/style.h"

#include <algorithm>

#include "graphics/indexed_surface.h"
#include "resources/font.h"

namespace Kestravel {
namespace {

constexpr struct {
  InterfaceColour index;
  byte rgb[3];
} kPanelColours[] = {
    {kFaceDark, {5, 6, 8}}, {kFace, {11, 13, 17}}, {kEdge, {20, 22, 26}},
    {kText, {36, 37, 40}},  {kMark, {46, 29, 14}}, {kTextActive, {58, 45, 22}},
};
constexpr byte kCaptionRed = 50;
constexpr byte kShadow = 0;

// The highest index is kCaption, 252, so at least 759 bytes are needed.
bool holdsInterfaceColours(const Common::Array<byte> &palette6) { return palette6.size() >= 3 * (kCaption + 1); }

void drawText(Graphics::Surface &target, KestravelFont &font, std::string_view text, int x, int y, byte colour) {
  font.setShadowColor(kShadow);
  // Reading as byte keeps codes above 127 positive for the font.
  for (const byte character : text) {
    font.drawChar(target, character, x, y, colour);
    x += font.getCharWidth(character);
  }
}

}  // namespace

void applyInterfaceColours(Common::Array<byte> &palette6) {
  if (!holdsInterfaceColours(palette6)) return;
  for (const auto &colour : kPanelColours) std::copy_n(colour.rgb, 3, &palette6[3 * colour.index]);
  applyCaptionColour(palette6);
}

void applyCaptionColour(Common::Array<byte> &palette6) {
  if (!holdsInterfaceColours(palette6)) return;
  // Takes the current kTextActive and replaces its red: 58, 45, 22 becomes 50, 45, 22. The panel
  // colours must therefore be written first.
  std::copy_n(&palette6[3 * kTextActive], 3, &palette6[3 * kCaption]);
  palette6[3 * kCaption] = kCaptionRed;
}

std::string_view trimSpaces(std::string_view text) {
  while (text.starts_with(' ')) text.remove_prefix(1);
  while (text.ends_with(' ')) text.remove_suffix(1);
  return text;
}

// The result is a view into `text`, which must outlive it. The first character that is too wide
// ends it, even if a narrower one follows.
FittedText fitText(const KestravelFont &font, std::string_view text, int maxWidth) {
  size_t length = 0;
  int width = 0;
  for (; length < text.size(); ++length) {
    const int advance = font.getCharWidth(byte(text[length]));
    if (width + advance > maxWidth) break;
    width += advance;
  }
  return {text.substr(0, length), width};
}

void drawBox(Graphics::Surface &target, const Common::Rect &box, bool marked) {
  target.fillRect(box, kFace);
  target.frameRect(box, marked ? kMark : kEdge);
}

void drawDarkBox(Graphics::Surface &target, const Common::Rect &box) {
  target.fillRect(box, kFaceDark);
  target.frameRect(box, kEdge);
}

void drawLabel(Graphics::Surface &target, KestravelFont &font, const Common::String &text, const Common::Rect &box,
               byte colour, bool centred) {
  if (!font.isLoaded()) return;
  const FittedText label = fitText(font, text, box.width());
  const int x = box.left + (centred ? (box.width() - label.width) / 2 : 0);
  const int y = box.top + (box.height() + 1) / 2 - font.getFontHeight() / 2;
  drawText(target, font, label.text, x, y, colour);
}

void drawCaptionLine(Graphics::Surface &target, KestravelFont &font, const Common::String &text, int y) {
  // A caption wider than the screen starts at the left edge instead of at a negative x.
  drawText(target, font, text, std::max(0, (kScreenWidth - font.getStringWidth(text)) / 2), y, kCaption);
}

}  // namespace Kestravel
