// Lines of text from a font that knows single characters.
#pragma once

#include "host/graphics/surface.h"

namespace Graphics {

enum class TextAlign : uint8 { kLeft, kCenter };

// The bytes of a String are handed on as 0 to 255.
class Font {
public:
  virtual ~Font() = default;
  virtual int getFontHeight() const = 0;
  virtual int getMaxCharWidth() const = 0;
  virtual int getCharWidth(uint32 chr) const = 0;
  virtual void drawChar(Surface &target, uint32 chr, int x, int y, uint32 colour) const = 0;

  int getStringWidth(const Common::String &text) const;
  int getStringWidth(const Common::U32String &text) const;

  // Within the `w` pixels from x; characters that do not fit are left out.
  void drawString(Surface &target, const Common::String &text, int x, int y, int w, uint32 colour,
                  TextAlign align = TextAlign::kLeft) const;
  void drawString(Surface &target, const Common::U32String &text, int x, int y, int w, uint32 colour,
                  TextAlign align = TextAlign::kLeft) const;
};

}  // namespace Graphics
