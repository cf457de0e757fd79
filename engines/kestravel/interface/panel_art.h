// Draws the verb panel, the inventory panel and the dialogue menu. All by code: the game's own art cannot be read.
#pragma once

#include <array>

#include "interface/style.h"
#include "interface/verbs.h"

namespace Kestravel {

struct DialogueMenuState;
class KestravelGameStrings;

// All that a panel shows: equal states give equal pictures.
struct GameplayPanelState {
  static constexpr uint8 kNoPlace = 255;

  enum Open : uint8 { kClosed, kVerbs, kInventory } open = kClosed;
  uint8 strip = kWalk;
  uint8 hoveredStrip = 0;
  uint8 hoveredPlace = kNoPlace;
  bool canScrollUp = false, canScrollDown = false;
  Common::String caption;
  std::array<Common::String, Layout::kItemPlaces> itemNames;  // empty: no item

  bool visible() const { return open != kClosed; }
  bool operator==(const GameplayPanelState &) const = default;
};

class GameplayPanelArt {
public:
  explicit GameplayPanelArt(const KestravelGameStrings &strings) : _strings(strings) {}

  void drawVerbPanel(Graphics::Surface &target, const Graphics::Surface &scene, uint16 viewportX, uint16 viewportY,
                     const GameplayPanelState &panel, KestravelFont &font) const;
  void drawDialogueInventoryPanel(Graphics::Surface &target, const Graphics::Surface &scene, uint16 viewportX,
                                  uint16 viewportY, const GameplayPanelState &panel, KestravelFont &font) const;
  void drawDialogueMenuPanel(Graphics::Surface &target, const DialogueMenuState &menu, KestravelFont &font) const;

private:
  void drawVerbRow(Graphics::Surface &target, const GameplayPanelState &panel, KestravelFont &font) const;

  const KestravelGameStrings &_strings;
};

}  // namespace Kestravel
