// The hall of Sushi's hotel as both chapters show it.
#pragma once

#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

inline constexpr Common::Point kHotelStreetDoor{1443, 648};

// clang-format off
inline VelmoraRoom describeHotel(uint16 number) {
  return {
    .number = number,
    .size = {1444, 800},
    .entry = kHotelStreetDoor,
    .lights = {{100, 100, 100}, {80, 80, 80}, {70, 70, 70}, {50, 50, 50}, {60, 60, 60}, {50, 50, 50}, {40, 40, 40}},
    .heights = {{.perY = 0.63492066f, .base = -221.19048f}},
    .depth = {800, 646, 400, 800, 645, 684},
    .actor = ActorKind::kFirst,
    .loops = {{5, 20}},
  };
}
// clang-format on

}  // namespace Kestravel::Velmora
