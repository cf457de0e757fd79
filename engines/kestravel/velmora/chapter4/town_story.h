// The values of the town's record that several rooms go by.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora {

// didirItemState
enum DidirsGift : uint8 { kGiftWanted = 1, kGiftGiven = 2 };

}  // namespace Kestravel::Velmora
