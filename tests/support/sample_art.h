// Letters, labelled pictures and the figure of the sample games, in both pixel formats.
#pragma once

#include "host/graphics/surface.h"

namespace SampleArt {

// In an 8-bit picture these are the palette entries. kClear is 0 in both formats and no other colour is.
enum Colour : uint8 {
  kClear,
  kBlack,
  kWhite,
  kGrey,
  kWall,
  kWallLine,
  kFloor,
  kFloorLine,
  kBox,
  kGold,
  kSkin,
  kShirt,
  kTrousers,
  kRed,
  kGreen,
  kHair,
  kSlate,
};

Graphics::Palette palette();  // the colours above; all others black

inline constexpr int kGlyphWidth = 7, kGlyphHeight = 13;
bool glyphHasInk(char32_t latin1, int x, int y);

// Everything is clipped to the surface.
class Canvas {
public:
  explicit Canvas(const Graphics::Surface &surface) : _surface(surface) {}

  void fill(const Common::Rect &area, Colour colour);
  void frame(const Common::Rect &area, Colour colour);
  void disc(Common::Point centre, int radius, Colour colour);
  void line(Common::Point from, Common::Point to, int thickness, Colour colour);
  void text(const Common::String &text, Common::Point topLeft, Colour colour, int scale = 1);
  void centredText(const Common::String &text, Common::Point topCentre, Colour colour, int scale = 1);

  // Wall above `horizon` and floor below, with a grid; the title in large figures and a note under it.
  void ground(int horizon);
  void title(const Common::String &title, const Common::String &note, Common::Point topCentre);

  // A framed box with words as large as they fit, in several lines if need be, under a small note.
  void sign(const Common::Rect &box, const Common::String &note, const Common::String &words, Colour frame = kSlate);

  // A framed box with a heading and as many of the lines as fit.
  void hotspot(const Common::Rect &box, const Common::String &heading, const Common::Array<Common::String> &lines);

  // The figure carries an arrow in the direction it faces: 0 degrees is away from the player, then clockwise.
  // It is at most half as wide as high. Stride: -100 to 100, 0 stands. Mouth: 0 shut to 100 wide open.
  void body(Common::Point feet, int height, int degrees, int stride = 0, Colour shirt = kShirt);
  void head(Common::Point feet, int height, int degrees, int mouth = 0);

private:
  uint32 value(Colour colour) const;

  Graphics::Surface _surface;
};

}  // namespace SampleArt
