// How the cart brings Duz into a room of the mine, and takes him back to the yard.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

enum : uint8 { kCartLeavesSound = 21, kCartBrakesSound = 22, kCartRumblesSound = 24 };

// The cart's row in a room's layers. Its frames show Duz too.
constexpr SceneLayerSpec cartLayer(uint8 chunk, uint16 frames) { return hiddenInFront(chunk, frames); }

struct CartArrival {
  enum Rumble : uint8 { kSilent, kOnce, kUntilItBrakes };

  uint8 layer = 0;
  uint8 brakeFrame;
  uint16 millis = 75;
  std::span<const uint8> slowness = {};  // empty: a steady pace; else frame n lasts millis / (13 - slowness[n])
  Rumble rumble = kUntilItBrakes;
  bool fadesIn = true;  // false where the room shows before the cart does
  uint8 firstFrame = 0;
  bool skippable = false;  // only at a steady pace
};

// Plays the layer to its last frame. False after a quit or a load.
bool arriveByCart(PlayableScene &scene, const CartArrival &ride);
void leaveByCart(PlayableScene &scene, Common::Point boarding);

}  // namespace Kestravel
