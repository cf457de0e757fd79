// What the rooms of the forest have in common: the ways between them, and the music by the brook.
#pragma once

#include "core/gameplay_state.h"

namespace Kestravel {

// A state is a room and the way into it.
enum : uint16 {
  kForestPathFromOutside = 3010,
  kForestPathFromWindmill = 3011,  // and from the crossing
  kForestPathFromHouse = 3012,
  kMaceRoomFromForestPath = 3020,
  kMaceRoomFromMachineRoom = 3021,
  kMachineRoom = 3030,
  kWindmillTop = 3040,
  kTalkersRoomFromForestPath = 3050,
  kTalkersRoomFromGlobeRoom = 3051,
  kGlobeRoomFromTalkersRoom = 3060,
  kGlobeRoomFromLaboratory = 3061,
  kLaboratoryFromGlobeRoom = 3070,
  kLaboratoryAfterStorm = 3071,
  kLaboratoryAfterAwakening = 3072,
  kCrossingFromForestPath = 3080,
  kCrossingFromCabin = 3081,
  kCrossingFromBrook = 3082,
  kBlindMansRoom = 3090,
  kCabin = 3100,
  kStorm = 3110,
  kAwakening = 3111,
};

// What the blind man plays; it is heard at the crossing too.
inline uint8 blindMansTune(const GameplayState &state) { return state.flag(kSaxophoneGiven) ? 17 : 16; }

}  // namespace Kestravel
