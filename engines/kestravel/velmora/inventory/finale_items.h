// The items of the finale. Where the game's data alone tell what a thing is, it is named after its part in the story.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora::FinaleItem {

enum : uint8 {
  kPipeFilling = 9,
  kSeeds = 10,
  kNeverFound = 11,
  kGiftForDidir = 12,
  kGangstersBelonging = 13,
  kTrailerFind = 14,
  kHabit = 15,
  kRecorder = 16,
  kJailFind = 19,
  kSeedHolder = 20,
  kTrailerKey = 21,
};

enum JailFindState : uint8 { kFindUntreated, kFindTreated, kFindUsed };  // item19State

}  // namespace Kestravel::Velmora::FinaleItem
