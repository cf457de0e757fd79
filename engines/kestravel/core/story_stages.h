// The values of story flags that one chapter sets and another one reads.
#pragma once

#include "host/common/types.h"

namespace Kestravel {

enum : uint8 { kRodUnheardOf, kRodSpokenOf, kRodSwapped };  // kRodSwap
enum : uint8 { kNotRevived, kRevivedOnce, kCreatureMet };   // kRevival

}  // namespace Kestravel
