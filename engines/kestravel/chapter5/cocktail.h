// The rules of the drink mixer: which three drinks make the right cocktail, and what colour a mix has.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel::Cocktail {

inline constexpr uint8 kDrinks = 15;  // numbered from 1
inline constexpr Rgb6 kRightColour = {24, 48, 60}, kClearColour = {57, 57, 57};

using Recipe = std::array<uint8, 3>;

struct Mix {
  bool right;
  Rgb6 colour;
};

Mix mix(Recipe recipe, uint8 barStage);
Rgb6 darker(Rgb6 colour, uint8 by);

}  // namespace Kestravel::Cocktail
