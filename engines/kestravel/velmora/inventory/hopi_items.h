// The items of the Hopi rooms. What the game's data alone would tell is named after its part in the story.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora::HopiItem {

enum : uint8 {
  kCryptKey = 4,
  kSplintTool = 5,
  kClimbingGear = 6,
  kCryptDoorPart = 8,
  kCryptFind = 9,
  kSplintStuff = 10,
  kKnockingTool = 11,
  kSplintPart = 12,
  kSplint = 13,
  kBone = 14,
  kLongBone = 15,
  kAnchor = 16,
};

}  // namespace Kestravel::Velmora::HopiItem
