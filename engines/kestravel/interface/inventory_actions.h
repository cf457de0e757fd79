// Decides what a click on an inventory item means, and carries out what is the same in every room.
#pragma once

#include "core/gameplay_state.h"
#include "interface/delegates.h"

namespace Kestravel {

class KestravelEngine;
struct InventoryRule;

struct InventoryClick {
  enum Kind : uint8 { kNothing, kAsksForPartner, kActs } kind = kNothing;
  uint16 handler = 0;
  const InventoryRule *rule = nullptr;
};

// `first` is the first item of a relation, or 0. A rule wins over the game's number, unless the room takes that.
InventoryClick resolveInventoryClick(const GameplayState &state, uint8 strip, uint8 item, uint8 first);

// False hands the click to the scene.
bool dispatchInventoryAction(KestravelEngine &engine, GameplayLoopDelegate &scene, const GameplayLoopCursorState &click,
                             const InventoryRule *rule);

}  // namespace Kestravel
