// The rules of the boiler: fuel, five buckets of water, fire, the valve, and then one blast of steam.
#pragma once

#include "velmora/state/save_state.h"

namespace Kestravel::Velmora::Boiler {

using Town = VelmoraSaveState::Town;

// The order matters: burns() counts the states from kBurning up as lit.
enum State : uint8 { kEmpty, kFuelled, kBurning, kAtPressure };
enum BlastStage : uint8 { kNoBlastYet, kFindUncovered, kFindSeen, kFindTaken };
inline constexpr uint8 kFullTank = 5;

// What comes of each try.
enum class Pouring : uint8 { kBucketEmpty, kTankFull, kFirstBucket, kAnotherBucket };
enum class Lighting : uint8 { kNoFuel, kNoWater, kTooLittleWater, kCatches, kBurnsAlready };
enum class Valve : uint8 { kNoSteam, kPressureRises, kOpenAlready };
enum class Lever : uint8 { kCold, kTooWeak, kBlast, kBlastOver };

inline bool burns(const Town &town) { return town.boilerState >= kBurning; }

// Only judges the try; the town's records are left for the caller to change. An empty bucket is
// reported even when the tank is full.
inline Pouring pouring(const Town &town, bool bucketFilled) {
  using enum Pouring;
  if (!bucketFilled) return kBucketEmpty;
  if (town.boilerWaterLevel >= kFullTank) return kTankFull;
  return town.boilerWaterLevel ? kAnotherBucket : kFirstBucket;
}

// Fuel is asked for before water. With fuel and no fire yet, level 0 gives kNoWater, 1 to 4
// kTooLittleWater and 5 kCatches.
inline Lighting lighting(const Town &town) {
  using enum Lighting;
  if (town.boilerState == kEmpty) return kNoFuel;
  if (burns(town)) return kBurnsAlready;
  if (town.boilerWaterLevel >= kFullTank) return kCatches;
  return town.boilerWaterLevel ? kTooLittleWater : kNoWater;
}

// Needs a fire; kOpenAlready is the answer for kAtPressure, the state beyond kBurning.
inline Valve valve(const Town &town) {
  using enum Valve;
  if (!burns(town)) return kNoSteam;
  return town.boilerState == kBurning ? kPressureRises : kOpenAlready;
}

// A blast needs pressure and comes only once: a stage past kNoBlastYet gives kBlastOver.
inline Lever lever(const Town &town) {
  using enum Lever;
  if (!burns(town)) return kCold;
  if (town.boilerState == kBurning) return kTooWeak;
  return town.steamBlastStage == kNoBlastYet ? kBlast : kBlastOver;
}

}  // namespace Kestravel::Velmora::Boiler
