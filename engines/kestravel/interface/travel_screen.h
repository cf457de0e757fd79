// The map on which the player picks the next chapter.
#pragma once

#include <optional>

#include "interface/menu_screen.h"

namespace Kestravel {

// The map works without its picture, so only showUnlockTransition can answer false: for an empty slot.
class TravelScreen {
public:
  explicit TravelScreen(KestravelEngine &engine) : _engine(engine), _screen(engine, MainMenu::kLoads) {}

  // `origin` is the chapter that is left. Closing the map, a quit and a loaded game leave `selected` as it is.
  bool runSelection(uint8 origin, uint16 &selected);
  bool showViewer();
  bool showUnlockTransition(uint8 slot);

private:
  using Slot = std::optional<uint8>;

  void showMap(Slot marked);
  void drawSlots(Slot marked);
  bool waitUnlessDismissed(uint32 ms);

  uint8 destinationIn(unsigned slot) const;
  Slot slotUnderCursor() const;
  Slot nextSlot(Slot from, int step) const;
  Slot markedAfter(const Common::Event &event, Slot marked) const;

  KestravelEngine &_engine;
  MenuScreen _screen;
};

}  // namespace Kestravel
