// The map of the town as both chapters show it: no actor, and a click leads to its place at once.
#pragma once

#include "velmora/scene/room.h"

namespace Kestravel::Velmora::TownMap {

enum Spot : uint8 { kTownsEnd = 1, kMainStreet = 2, kDidirsStreet = 3, kJoshua = 4, kTrailer = 5, kBoilerStreet = 6 };

struct Ways {
  Answer townsEnd, mainStreet, didirsStreet, joshua, boilerStreet;
};

// clang-format off
inline VelmoraRoom describePlace(uint16 number, Common::Point entry, const Ways &ways) {
  return {
    .number = number,
    .entry = entry,
    .hotspots = {
      {.id = kTownsEnd,     .cursor = kExitDownLeft,  .use = ways.townsEnd},
      {.id = kMainStreet,   .cursor = kExitUpRight,   .use = ways.mainStreet},
      {.id = kDidirsStreet, .cursor = kExitDownRight, .use = ways.didirsStreet},
      {.id = kJoshua,       .cursor = kExitUpRight,   .use = ways.joshua},
      {.id = kBoilerStreet, .cursor = kExitDownLeft,  .use = ways.boilerStreet},
    },
    .actor = ActorKind::kNone,
  };
}
// clang-format on

}  // namespace Kestravel::Velmora::TownMap
