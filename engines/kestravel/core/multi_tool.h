// The values of the story flag kMultiTool. An odd one has a tool out; the even one after it has folded that tool away.
#pragma once

#include "host/common/types.h"

namespace Kestravel {

constexpr uint8 kCuttingTool = 1, kWireAlteringTool = 7, kScrewdriver = 9, kLastTool = kScrewdriver;

}  // namespace Kestravel
