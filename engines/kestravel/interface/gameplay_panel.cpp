#include "interface/gameplay_panel.h"

#include <algorithm>

#include "core/items.h"

namespace Kestravel {

bool GameplayPanel::covers(Common::Point point) const {
  const bool tall = _state.open == GameplayPanelState::kInventory;
  return isOpen() && point.y >= (tall ? Layout::kInventoryPanelTop : Layout::kVerbPanelTop);
}

uint8 GameplayPanel::hoveredSlot() const {
  return _state.hoveredPlace == GameplayPanelState::kNoPlace ? 0 : inventory().firstVisibleSlot + _state.hoveredPlace;
}

uint8 GameplayPanel::hoveredItem() const { return itemInSlot(hoveredSlot()); }

const Common::String &GameplayPanel::hoveredName() const {
  static const Common::String kNoName;
  return _state.hoveredPlace == GameplayPanelState::kNoPlace ? kNoName : _state.itemNames[_state.hoveredPlace];
}

uint8 GameplayPanel::itemInSlot(unsigned slot) const {
  return slot >= 1 && slot <= inventory().count ? inventory().slots[slot] : 0;
}

void GameplayPanel::follow(Common::Point cursor) {
  const bool arrives = _cursor.y < Layout::kPanelTriggerY && cursor.y >= Layout::kPanelTriggerY;
  if (!isOpen() && arrives) open();
  if (covers(_cursor) && !covers(cursor)) close();
  _cursor = cursor;
  if (_state.open == GameplayPanelState::kInventory && _game.flag(kInventoryChanged)) listItems();
  hover();
}

void GameplayPanel::open() {
  _state.open = _scene.isInventoryPanelAvailable() ? GameplayPanelState::kInventory : GameplayPanelState::kVerbs;
  if (_state.open == GameplayPanelState::kInventory) listItems();
}

void GameplayPanel::scrollByArrowAt(Common::Point point) {
  if (_state.open != GameplayPanelState::kInventory) return;
  if (_state.canScrollUp && Layout::kArrowUp.contains(point)) inventory().firstVisibleSlot -= Layout::kItemsPerColumn;
  if (_state.canScrollDown && Layout::kArrowDown.contains(point))
    inventory().firstVisibleSlot += Layout::kItemsPerColumn;
  listItems();
}

void GameplayPanel::listItems() {
  const uint8 owner = _game.inventoryOwner();
  const uint8 last = GameplayState::firstVisibleInventorySlotForCount(inventory().count);
  uint8 &first = inventory().firstVisibleSlot;
  first = std::clamp<uint8>(first, 1, last);
  first -= (first - 1) % Layout::kItemsPerColumn;
  _state.canScrollUp = first > 1;
  _state.canScrollDown = first < last;

  for (int place = 0; place < Layout::kItemPlaces; ++place) {
    const uint8 item = itemInSlot(first + place);
    Common::String &name = _state.itemNames[place];
    name = item ? trimSpaces(_scene.inventoryItemName(owner, item)) : "";
    if (owner == kOwnerDuz && item == DuzItem::kMoney)
      name = Common::format("%s (%u)", name.c_str(), _game.word(kMoney));
  }
  _game.flag(kInventoryChanged) = 0;
}

void GameplayPanel::hover() {
  _state.hoveredStrip = 0;
  _state.hoveredPlace = GameplayPanelState::kNoPlace;
  if (!isOpen()) return;
  for (uint8 strip = kWalk; strip <= kGive; ++strip)
    if (Layout::verbCell(strip).contains(_cursor)) _state.hoveredStrip = strip;

  if (_state.open != GameplayPanelState::kInventory) return;
  for (uint8 place = 0; place < Layout::kItemPlaces; ++place)
    if (Layout::itemPlace(place).contains(_cursor) && itemInSlot(inventory().firstVisibleSlot + place))
      _state.hoveredPlace = place;
}

}  // namespace Kestravel
