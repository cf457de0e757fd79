// The items of the finale. Where the game's data alone tell what a thing is, it is named after its part in the story.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora::FinaleItem {

enum : uint8 {
  kSeeds = 10,
  kJailFind = 19,
  kSeedHolder = 20,
};

}  // namespace Kestravel::Velmora::FinaleItem
