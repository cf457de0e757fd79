// Where the parts of the interface lie on the screen, and its colours.
#pragma once

#include "host/graphics/surface.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora::layout {

inline constexpr Common::Rect kScreen{0, 0, kVelmoraScreenWidth, kVelmoraScreenHeight};
// The inventory and text bars take what the viewport leaves above and below, so they follow when
// it changes.
inline constexpr Common::Rect kInventoryBar{0, 0, kScreen.right, kVelmoraViewport.top};
inline constexpr Common::Rect kTextBar{0, kVelmoraViewport.bottom, kScreen.right, kScreen.bottom};
// Its top is also the top of the item places, and its left edge bounds them: 16 places of 60
// starting at 2 end at 962.
inline constexpr Common::Rect kMenuButton{964, 12, 1020, 72};
inline constexpr size_t kItemPlaces = 16;  // more items make the places narrower
inline constexpr int kChoiceTextWidth = 952, kChoiceMargin = 8;

Common::Rect box(int left, int top, int width, int height);
// The margins come off both sides, so the width shrinks by twice x and the height by twice y.
Common::Rect inset(const Common::Rect &area, int x, int y);

Common::Rect itemPlace(size_t index, size_t items);
Common::Rect choiceLine(size_t index, size_t choices);
Common::Rect menuLine(size_t index, size_t lines);

// Colours are packed into 16 bits, with five for red, six for green and five for blue, so near
// shades can become equal.
inline constexpr uint16 kText = Graphics::rgb565(240, 236, 224);
inline constexpr uint16 kFaintText = Graphics::rgb565(144, 140, 136);
inline constexpr uint16 kAccent = Graphics::rgb565(255, 204, 96);
inline constexpr uint16 kPanel = Graphics::rgb565(24, 24, 32);
inline constexpr uint16 kTile = Graphics::rgb565(48, 48, 64);
inline constexpr uint16 kEdge = Graphics::rgb565(96, 92, 104);

}  // namespace Kestravel::Velmora::layout
