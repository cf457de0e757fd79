// The second game's keys, and what keys and pointer ask for.
#pragma once

#include "host/system/events.h"

namespace Kestravel::Velmora {

Common::Keymap velmoraKeymap();
bool asksForGameMenu(const Common::Event &event);

// A menu or the answers of a talk can be picked from only after this time: earlier presses were meant for what was
// there before.
inline constexpr uint32 kUnreadTime = 400;

// -1, 0 or 1: from the keys, else from the pointer at an edge of the room.
int scrollDirection();

}  // namespace Kestravel::Velmora
