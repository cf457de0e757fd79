// The places on the travel map, and where the story goes on when the player picks one.
#pragma once

#include "core/gameplay_state.h"

namespace Kestravel {

constexpr bool isTravelDestination(uint8 destination) { return destination <= kTravelToPier; }

const char *travelDestinationName(uint8 destination, Common::Language language);

// The state that follows. A cutscene that is due on the way is marked as played.
uint16 travelTo(GameplayState &state, uint8 originChapter, uint8 destination);

}  // namespace Kestravel
