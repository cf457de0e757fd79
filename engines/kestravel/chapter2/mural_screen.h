// The scarab mural from close up: its picture, and the loop in which the player swaps its tiles.
#pragma once

#include "chapter2/mural.h"

namespace Kestravel {

class PlayableScene;

// The close-up's picture holds the finished mural this far to the right of the places, out of sight.
inline constexpr int kFinishedMuralOffset = 400;

constexpr Common::Rect muralPlace(uint8 position) {
  constexpr int kSize = 50, kPitch = 52;
  const int x = 297 + (position - 1) % Mural::kColumns * kPitch, y = 33 + (position - 1) / Mural::kColumns * kPitch;
  return {x, y, x + kSize, y + kSize};
}

// Until the player leaves or has solved it. kMuralState chooses the view, and tells the outcome.
void showMural(PlayableScene &scene);

}  // namespace Kestravel
