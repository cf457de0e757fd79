// Where the parts of the interface lie on the screen, and its colours.
#pragma once

#include "velmora/engine/types.h"

namespace Kestravel::Velmora::layout {

inline constexpr Common::Rect kScreen{0, 0, 1024, 768};
inline constexpr Common::Rect kInventoryBar{0, 0, 1024, 84};
inline constexpr Common::Rect kTextBar{0, 684, 1024, 768};
inline constexpr Common::Rect kMenuButton{964, 12, 1020, 72};
inline constexpr size_t kItemPlaces = 16;  // more items make the places narrower
inline constexpr int kChoiceTextWidth = 952, kChoiceMargin = 8;

Common::Rect box(int left, int top, int width, int height);
Common::Rect inset(const Common::Rect &area, int x, int y);

Common::Rect itemPlace(size_t index, size_t items);
Common::Rect choiceLine(size_t index, size_t choices);
Common::Rect menuLine(size_t index, size_t lines);

constexpr uint16 rgb(unsigned red, unsigned green, unsigned blue) {
  return (red >> 3) << 11 | (green >> 2) << 5 | blue >> 3;
}

inline constexpr uint16 kBlack = 0;
inline constexpr uint16 kText = rgb(240, 236, 224);
inline constexpr uint16 kFaintText = rgb(144, 140, 136);
inline constexpr uint16 kAccent = rgb(255, 204, 96);
inline constexpr uint16 kPanel = rgb(24, 24, 32);
inline constexpr uint16 kTile = rgb(48, 48, 64);
inline constexpr uint16 kEdge = rgb(96, 92, 104);

}  // namespace Kestravel::Velmora::layout
