// The names of the shack's hotspots, states, cues, places and pictures.
#pragma once

#include "velmora/inventory/desert_items.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora::ShackRoom {

// clang-format off
enum Spot : uint8 {
    kDoor = 1, kPeephole = 2, kBackWindow = 3, kWindow = 4, kOddmentSpot = 5, kHatch = 6, kShirt = 7, kCooler = 8,
    kClothSpot = 9, kPlug = 10, kDrain = 11, kPhone = 12, kShelf = 13, kToolSpot = 14, kFixture = 15, kFillingSpot = 16,
    kLiquidSpot = 17, kLid = 18,
    // ShackInterior::applyCustomHotspotState() maps these to real spots. While the cooler stands
    // in its first place, 21 is left unmapped.
    kBehindDrain = 19, kCoolerInBothPlaces = 20, kMovedCooler = 21,  // only in the mask
};
enum Ice : uint8 { kFrozen = 0, kMelted = 1, kDrained = 2 };
// The order matters: code tests for values above kLocked to cover both kUnlocked and kOpen.
enum Hatch : uint8 { kHidden = 0, kLocked = 1, kUnlocked = 2, kOpen = 3 };
enum Patch : uint16 {
    kPuddle = 11, kHatchLocked = 12, kHatchUnlocked = 13, kCoolerLifted = 23, kHatchOpen = 24, kHelmetPutDown = 25,
};
enum Cue : uint16 {
    kWakingUp = 0, kAboutDoor = 1, kAboutCooler = 13, kPushingCooler = 14, kDraining = 19, kThawing = 20,
    kAboutLid = 32, kCleaningWindow = 33, kUnlockingHatch = 34, kAboutHelmet = 37, kInterrogation = 43,
};
inline constexpr Common::Point kAtDoor{101, 507}, kAtCooler{1062, 473}, kAtHatch{1215, 542};

// In the gloom, and with the sun in the room. Patch 0: none.
template <class T> struct Lit { T dark, sunlit; };
inline constexpr Lit<uint16> kBackground{0, 4}, kUnplugged{5, 6}, kLidOpen{7, 8}, kLidClosed{9, 10}, kTopPatch{26, 27};
inline constexpr Lit<Clip> kLiftingLid{{43, 33}, {45, 33}}, kCoolerLid{{44, 5}, {46, 5}}, kBending{{40, 59}, {39, 59}},
                           kPushingInVain{{38, 26}, {37, 26}};
inline constexpr Clip kHatchCover{14, 2}, kPeeping{22, 19}, kStirring{31, 69}, kUnlocking{32, 43}, kWater{33, 97},
                      kClimbingIn{34, 32}, kClimbingOut{35, 37}, kOpeningHatch{36, 47}, kPushing{41, 83},
                      kWiping{42, 18}, kGettingUp{47, 20};

// The spot also indexes shack.taken, and gone holds the patch drawn once the item is taken. A 0
// there draws nothing, as for the cloth in sunlight: {18, 0} gives patch 18 in the gloom and none
// in the sun.
struct Pickup { Spot spot; uint8 item; Lit<uint16> gone; uint16 lookCue, takeCue; };  // cue 0: none of its own
inline constexpr Pickup kPickups[] = {
    {kOddmentSpot, DesertItem::kOddment,       {20, 21}, 9,  0},
    {kClothSpot,   DesertItem::kCloth,         {18, 0},  15, 0},
    {kToolSpot,    DesertItem::kHatchTool,     {15, 16}, 0,  26},
    {kFillingSpot, DesertItem::kHelmetFilling, {19, 19}, 0,  0},
    {kLiquidSpot,  DesertItem::kLiquid,        {17, 0},  30, 31},
};
// clang-format on

inline const Pickup *pickupAt(uint8 spot) {
  // The result points into the constant table, so the caller must not free it.
  for (const Pickup &pickup : kPickups)
    if (pickup.spot == spot) return &pickup;
  // Null is an ordinary answer here, meaning that nothing can be picked up at this spot; useVerb()
  // relies on it to choose between take and use.
  return nullptr;
}

}  // namespace Kestravel::Velmora::ShackRoom
