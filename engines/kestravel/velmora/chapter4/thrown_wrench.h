// The wrench that Kevin throws into the saloon street, and the pot that is sent after it.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora {

enum Landing : uint8 { kWrenchLanded = 1, kPotLanded = 2 };    // town.saloonStreetObjectState
enum Wrench : uint8 { kWrenchInReach = 1, kWrenchTaken = 2 };  // town.saloonStreetItemState

}  // namespace Kestravel::Velmora
