// The items of the town. Where the game's data alone tell what a thing is, it is named after its part in the story.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora::TownItem {

enum : uint8 {
  kStrap = 11,
  kGiftForKevin = 13,
  kFuel = 14,
  kLighter = 15,
  kStrapTool = 22,
  kBucket = 23,
  kHalfOfDidirsGift = 27,
  kGiftForDidir = 28,
  kUnfinishedPart = 29,
  kStrapFitting = 31,
};

}  // namespace Kestravel::Velmora::TownItem
