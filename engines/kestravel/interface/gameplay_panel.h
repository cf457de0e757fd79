// The panel at the foot of the screen: whether it is open, which items it lists, and what the cursor is over.
#pragma once

#include "core/gameplay_state.h"
#include "interface/delegates.h"
#include "interface/panel_art.h"

namespace Kestravel {

class GameplayPanel {
public:
  GameplayPanel(GameplayState &game, const GameplayLoopDelegate &scene) : _game(game), _scene(scene) {}

  GameplayPanelState &state() { return _state; }
  bool isOpen() const { return _state.visible(); }
  bool covers(Common::Point point) const;
  uint8 hoveredSlot() const;  // 0: none
  uint8 hoveredItem() const;  // 0: none
  const Common::String &hoveredName() const;

  // Opens the panel when the cursor reaches the foot of the screen, and closes it when the cursor leaves it.
  void follow(Common::Point cursor);
  void close() { _state.open = GameplayPanelState::kClosed; }
  void scrollByArrowAt(Common::Point point);

private:
  Inventory &inventory() const { return _game.inventories[_game.inventoryOwner()]; }
  uint8 itemInSlot(unsigned slot) const;
  void open();
  void listItems();
  void hover();

  GameplayState &_game;
  const GameplayLoopDelegate &_scene;
  GameplayPanelState _state;
  Common::Point _cursor;  // before the first look, as if it came from above
};

}  // namespace Kestravel
