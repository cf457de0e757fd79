// The second game's keys, and what keys and pointer ask for.
#pragma once

#include "host/system/events.h"

namespace Kestravel::Velmora {

Common::Keymap velmoraKeymap();
bool asksForGameMenu(const Common::Event &event);

// -1, 0 or 1: from the keys, else from the pointer at an edge of the room.
int scrollDirection();

}  // namespace Kestravel::Velmora
