/*
 * Judges a mix of three drinks and works out its colour, as the average of the coloured drinks or
 * a fixed colour for the right recipe.
 */
#include "chapter5/cocktail.h"

#include <algorithm>
#include <optional>

#include "chapter5/hotel.h"

namespace Kestravel::Cocktail {
namespace {

constexpr Recipe kRightRecipe = {11, 12, 14};

// clang-format off
constexpr std::optional<Rgb6> kColours[kDrinks] = {
    std::nullopt,     Rgb6{30, 19, 6}, Rgb6{63, 32, 53}, Rgb6{57, 45, 7}, std::nullopt,
    Rgb6{59, 60, 51}, Rgb6{63, 31, 0}, Rgb6{57, 57, 0},  Rgb6{48, 8, 0},  Rgb6{31, 14, 14},
    Rgb6{31, 31, 31}, Rgb6{26, 16, 0}, std::nullopt,     Rgb6{57, 45, 7}, std::nullopt,
};
// clang-format on

// Clear drinks do not count.
Rgb6 blend(Recipe recipe) {
  int red = 0, green = 0, blue = 0, count = 0;
  for (const uint8 drink : recipe) {
    // Drinks count from 1, so every entry must lie between 1 and 15.
    const std::optional<Rgb6> &colour = kColours[drink - 1];
    if (!colour) continue;
    red += colour->red;
    green += colour->green;
    blue += colour->blue;
    ++count;
  }
  return count ? Rgb6{uint8(red / count), uint8(green / count), uint8(blue / count)} : kClearColour;
}

}  // namespace

Mix mix(Recipe recipe, uint8 barStage) {
  // Order does not matter. Before the bar opens, even 11, 12 and 14 are only blended, to {38, 30,
  // 12}.
  const bool right = barStage == kBarOpened && std::ranges::is_permutation(recipe, kRightRecipe);
  return {right, right ? kRightColour : blend(recipe)};
}

Rgb6 darker(Rgb6 colour, uint8 by) {
  // The subtraction is done in int, so it can go below zero and be clamped instead of wrapping.
  const auto lower = [by](uint8 component) { return uint8(std::max(0, component - by)); };
  return {lower(colour.red), lower(colour.green), lower(colour.blue)};
}

}  // namespace Kestravel::Cocktail
