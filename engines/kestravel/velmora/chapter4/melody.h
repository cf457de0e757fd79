// The melody that Joshua is waiting for, and what he says to any other.
#pragma once

#include <array>

#include "host/common/types.h"

namespace Kestravel::Velmora {

using Melody = std::array<uint8, 5>;  // different notes, 0 to 6

inline constexpr Melody kAcceptedMelody{3, 1, 5, 2, 6};

// His lines: how many notes belong to the melody, how many stand in their place, and how near that is.
Common::Array<uint8> appraiseWrongMelody(const Melody &melody);

}  // namespace Kestravel::Velmora
