// The colours, frames, labels and rectangles of the interface. Drawing and hit tests use the same rectangles.
#pragma once

#include <string_view>

#include "host/common/types.h"
#include "host/graphics/surface.h"

namespace Kestravel {

class KestravelFont;

enum InterfaceColour : byte {
  kFaceDark = 231,
  kFace = 232,
  kEdge = 233,
  kText = 234,
  kMark = 241,
  kTextActive = 242,
  kCaption = 252,
};

// Both leave a palette alone that is too short to hold kCaption.
void applyInterfaceColours(Common::Array<byte> &palette6);  // the six panel colours, then the caption's
void applyCaptionColour(Common::Array<byte> &palette6);     // follows kTextActive

struct FittedText {
  std::string_view text;
  int width;
};
FittedText fitText(const KestravelFont &font, std::string_view text, int maxWidth);  // the beginning that fits
std::string_view trimSpaces(std::string_view text);

void drawBox(Graphics::Surface &target, const Common::Rect &box, bool marked);
void drawDarkBox(Graphics::Surface &target, const Common::Rect &box);  // under lists of text
// Drops the characters that do not fit the box.
void drawLabel(Graphics::Surface &target, KestravelFont &font, const Common::String &text, const Common::Rect &box,
               byte colour, bool centred = true);
void drawCaptionLine(Graphics::Surface &target, KestravelFont &font, const Common::String &text, int y);

namespace Layout {

constexpr Common::Rect box(int x, int y, int width, int height) { return {x, y, x + width, y + height}; }
constexpr Common::Rect inset(const Common::Rect &outer, int by) {
  return {outer.left + by, outer.top + by, outer.right - by, outer.bottom - by};
}

inline constexpr int kHoverCaptionY = 458;
inline constexpr int kPanelTriggerY = 476;

// A panel begins with a band of the scene's picture, on which its caption stands.
inline constexpr int kBandHeight = 22;
inline constexpr int kVerbPanelTop = 415;
inline constexpr int kInventoryPanelTop = 269;

constexpr Common::Rect verbCell(int strip) { return box(80 * (strip - 1), 437, 80, 43); }

inline constexpr int kItemPlaces = 16;
inline constexpr int kItemsPerColumn = 8;
inline constexpr Common::Rect kItemArea = box(0, 291, 640, 146);
inline constexpr Common::Rect kArrowUp = box(588, 292, 48, 72);
inline constexpr Common::Rect kArrowDown = box(588, 364, 48, 72);

constexpr Common::Rect itemPlace(int place) {
  return box(8 + 288 * (place / kItemsPerColumn), 292 + 18 * (place % kItemsPerColumn), 284, 18);
}

inline constexpr int kDialogueLineHeight = 21;
inline constexpr int kDialogueLineWidth = 614;

constexpr Common::Rect dialoguePanel(int lines) {
  return box(0, 456 - kDialogueLineHeight * lines, 640, 24 + kDialogueLineHeight * lines);
}
constexpr Common::Rect dialogueLine(int line, int lines) {
  return box(13, 467 - kDialogueLineHeight * (lines - line), kDialogueLineWidth, kDialogueLineHeight);
}

constexpr Common::Rect travelSlot(int slot) { return box(200, 40 + 50 * slot, 240, 36); }

}  // namespace Layout
}  // namespace Kestravel
