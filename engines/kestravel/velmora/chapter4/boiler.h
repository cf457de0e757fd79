// The rules of the boiler: fuel, five buckets of water, fire, the valve, and then one blast of steam.
#pragma once

#include "velmora/state/save_state.h"

namespace Kestravel::Velmora::Boiler {

using Town = VelmoraSaveState::Town;

enum State : uint8 { kEmpty, kFuelled, kBurning, kAtPressure };
enum BlastStage : uint8 { kNoBlastYet, kFindUncovered, kFindSeen, kFindTaken };
inline constexpr uint8 kFullTank = 5;

// What comes of each try. The values are the lines that the player says to it.
enum Pouring : uint8 { kBucketEmpty = 0, kTankFull = 1, kFirstBucket = 2, kAnotherBucket = 3 };
enum Lighting : uint8 { kNoFuel = 0, kNoWater = 1, kTooLittleWater = 2, kCatches = 3, kBurnsAlready = 5 };
enum Valve : uint8 { kNoSteam = 0, kPressureRises = 1, kOpenAlready = 3 };
enum Lever : uint8 { kCold = 0, kTooWeak = 1, kBlast = 2, kBlastOver = 3 };

inline bool burns(const Town &town) { return town.boilerState >= kBurning; }

inline Pouring pouring(const Town &town, bool bucketFilled) {
  if (!bucketFilled) return kBucketEmpty;
  if (town.boilerWaterLevel >= kFullTank) return kTankFull;
  return town.boilerWaterLevel ? kAnotherBucket : kFirstBucket;
}

inline Lighting lighting(const Town &town) {
  if (town.boilerState == kEmpty) return kNoFuel;
  if (burns(town)) return kBurnsAlready;
  if (town.boilerWaterLevel >= kFullTank) return kCatches;
  return town.boilerWaterLevel ? kTooLittleWater : kNoWater;
}

inline Valve valve(const Town &town) {
  if (!burns(town)) return kNoSteam;
  return town.boilerState == kBurning ? kPressureRises : kOpenAlready;
}

inline Lever lever(const Town &town) {
  if (!burns(town)) return kCold;
  if (town.boilerState == kBurning) return kTooWeak;
  return town.steamBlastStage == kNoBlastYet ? kBlast : kBlastOver;
}

}  // namespace Kestravel::Velmora::Boiler
