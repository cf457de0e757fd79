// How scene 9010 hands its last picture to scene 9030, which goes on from it without a cut.
#pragma once

#include <span>

#include "host/common/types.h"

namespace Kestravel {

class KestravelEngine;

// False, after a warning, when the scene cannot be loaded.
bool playDescent(KestravelEngine &engine, std::span<const byte> picture, std::span<const uint8> palette);

}  // namespace Kestravel
