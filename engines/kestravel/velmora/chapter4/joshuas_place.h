// Joshua's place as both chapters show it.
#pragma once

#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

inline constexpr Common::Point kArrivalAtJoshuas{1363, 484};

// clang-format off
inline VelmoraRoom describeJoshuasPlace(uint16 number, Common::Point entry) {
  return {
    .number = number,
    .size = {1740, 600},
    .entry = entry,
    .lights = {{100, 100, 100}, {80, 70, 70}, {70, 60, 60}, {60, 50, 50}},
    .heights = {{.perY = 0.440251559f / 2, .base = (425.276581f + 191.289307f) / 2, .perX = -0.0231607631f / 2}},
    .foregrounds = {{.chunk = 4, .where = {.minX = 1381}}},
  };
}
// clang-format on

}  // namespace Kestravel::Velmora
