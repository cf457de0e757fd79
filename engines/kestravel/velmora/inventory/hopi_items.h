// The items of the Hopi rooms. What the game's data alone would tell is named after its part in the story.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora::HopiItem {

enum : uint8 {
  kSplintTool = 5,
  kSplintStuff = 10,
  kSplint = 13,
  kBone = 14,
  kLongBone = 15,
};

}  // namespace Kestravel::Velmora::HopiItem
