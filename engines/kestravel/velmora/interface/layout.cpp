/*
 * Works out the rectangles of item places, choices and menu lines from an index and a count, so
 * that they fit or stay centred as the count changes.
 */
#include "velmora/interface/layout.h"

#include <algorithm>

namespace Kestravel::Velmora::layout {
namespace {

constexpr int kItemPlaceSize = 60;
constexpr int kChoiceHeight = 30;
constexpr int kMenuLineWidth = 440, kMenuLineHeight = 44;

}  // namespace

Common::Rect box(int left, int top, int width, int height) { return {left, top, left + width, top + height}; }

Common::Rect inset(const Common::Rect &area, int x, int y) {
  return {area.left + x, area.top + y, area.right - x, area.bottom - y};
}

Common::Rect itemPlace(size_t index, size_t items) {
  // Up to 16 items get 60 pixels each; 20 items share the same 960 and get 48.
  const int width = kItemPlaceSize * kItemPlaces / std::max(items, kItemPlaces);
  return box(2 + index * width, kMenuButton.top, width, kItemPlaceSize);
}

Common::Rect choiceLine(size_t index, size_t choices) {
  // Counted up from the bottom, so the last choice ends at the margin whatever their number.
  const int top = kVelmoraViewport.bottom - kChoiceMargin - (choices - index) * kChoiceHeight;
  return box(0, top, kScreen.width(), kChoiceHeight);
}

Common::Rect menuLine(size_t index, size_t lines) {
  const Common::Point middle = kScreen.center() + Common::Point(0, kMenuLineHeight);  // below the heading
  // Half the block lies above the middle: three lines of 44 start 66 pixels higher.
  const int top = middle.y - lines * kMenuLineHeight / 2;
  return box(middle.x - kMenuLineWidth / 2, top + index * kMenuLineHeight, kMenuLineWidth, kMenuLineHeight);
}

}  // namespace Kestravel::Velmora::layout
