// What happens when two items are combined or one is examined.
#pragma once

#include "velmora/state/types.h"

namespace Kestravel::Velmora {

class VelmoraInventory;
struct VelmoraSaveState;

struct ItemRule {
  static constexpr uint8 kExamine = 0;    // in place of the second item
  static constexpr uint8 kAnyLine = 255;  // 0 to 2 at random

  uint8 first, second;                                         // the order of two items does not matter
  bool (*when)(VelmoraInventory &, const VelmoraSaveState &);  // null: always
  void (*effect)(VelmoraInventory &, VelmoraSaveState &);      // null: only the line
  uint16 cue = kTakingCue;
  uint8 line = kAnyLine;
};

// The first rule of the inventory's chapter that applies now, or null.
const ItemRule *findItemRule(uint8 first, uint8 second, VelmoraInventory &inventory, const VelmoraSaveState &records);

}  // namespace Kestravel::Velmora
