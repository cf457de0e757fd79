// What the rooms of the mine have in common: the ways between them, how a trip can end, their sound and slopes.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

// A state is a room and the way into it.
enum : uint16 {
  kYardOnFoot = 5010,
  kYardByCart = 5011,
  kKarlsGalleryByCart = 5040,
  kKarlsGalleryFromTrophyBox = 5041,
  kTrophyBoxByCart = 5050,
  kTrophyBoxFromKarlsGallery = 5051,
  kGasPocket = 5060,
};

// kLastCartTrip: what Duz has to say when he is back in the yard.
enum : uint8 { kNoTripYet, kFirstTrip, kUsualTrip, kBlockedTrip, kTripFromKarlsPillbox };

inline constexpr AmbientSound kTunnelSounds[] = {{.channel = 1, .firstSample = 12, .volume = 10}};

// One stretch of a slope or of stairs, which he takes with the shorter steps of another table.
constexpr RouteRule slope(uint8 from, uint8 to, Facing facing, const StepTable *steps) {
  return {.from = from, .to = to, .facing = facing, .steps = steps, .stepsOf = facing};
}

}  // namespace Kestravel
