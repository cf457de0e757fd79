// What a loop of the first game tells KestravelEngine::nextInput, and what it gets back.
#pragma once

#include "host/common/types.h"

namespace Kestravel {

// What the host's main menu may do now; kNone: it does not open.
enum class MainMenu : uint8 { kNone, kLoads, kSavesAndLoads };

enum class InputResult : uint8 {
  kEmpty,
  kEvent,
  kMenuClosed,  // send the palette again
  kUnwind,      // quit, return to launcher, or a loaded game
};

}  // namespace Kestravel
