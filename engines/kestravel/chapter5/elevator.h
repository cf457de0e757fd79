// What the three floors of the hotel's elevator have in common: its sounds and its buttons.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

enum : uint8 { kElevatorDoorSound = 29, kElevatorRideSound = 30 };

// Duz steps into the cabin to use a button, and does everything else with it from outside.
struct ElevatorButtons {
  std::array<uint8, 3> items;
  SceneActorPose inside, outside;
};

void setButtonTargets(PlayableScene &scene, const ElevatorButtons &buttons, uint8 verb = kWalk);

}  // namespace Kestravel
