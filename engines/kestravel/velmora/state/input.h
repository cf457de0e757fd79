// The second game's keys, and the scrolling that keys and pointer ask for.
#pragma once

#include "host/system/events.h"

namespace Kestravel::Velmora {

Common::Keymap velmoraKeymap();
bool asksForGameMenu(const Common::Event &event);

class ScrollInput {
public:
  // True: the event was a scroll key's.
  bool handleEvent(const Common::Event &event);
  // For after a menu, which may have swallowed the release of a key.
  void releaseKeys() { _left = _right = false; }
  // -1, 0 or 1: from the keys, else from the pointer at an edge of the room.
  int direction(Common::Point pointer) const;

private:
  bool _left = false, _right = false;
};

}  // namespace Kestravel::Velmora
