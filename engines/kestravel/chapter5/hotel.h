// The hotel above the mine: the ways into its rooms, and the stages of its story.
#pragma once

#include "core/story_stages.h"
#include "scene/scene_tables.h"

namespace Kestravel {

// A state is a room and the way into it.
enum : uint16 {
  kElevatorByCart = 5100,
  kElevatorFromHotel = 5101,
  kSalonFromMine = 5110,
  kSalonFromBar = 5111,
  kBarByElevator = 5120,
  kBarFromMixer = 5121,
  kDrinkMixer = 5130,
};

enum : uint8 { kProjectorForbidden, kProjectorAllowed, kProjectorMentioned };   // kProjectorPermission
enum : uint8 { kNoCocktail, kWrongCocktail, kRightCocktail, kCocktailPoured };  // kCocktail

// The film has run: the bar is alive, and the salon's guests have gone.
inline constexpr When kBarIsOpen = {kBarStage, kBarOpened};

}  // namespace Kestravel
