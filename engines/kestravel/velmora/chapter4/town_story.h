// What the town's rooms share: values of its record, and its music.
#pragma once

#include "host/common/random.h"

namespace Kestravel::Velmora {

enum DidirsGift : uint8 { kGiftWanted = 1, kGiftGiven = 2 };  // didirItemState

// Where Kevin's wrench and the pot after it land in the saloon street.
enum Landing : uint8 { kWrenchLanded = 1, kPotLanded = 2 };    // saloonStreetObjectState
enum Wrench : uint8 { kWrenchInReach = 1, kWrenchTaken = 2 };  // saloonStreetItemState

// The shots of the workshop's catapult land in the upper street.
enum CatapultState : uint8 { kNeverFired, kFiredEmpty, kCatapultLoaded, kFiredLoaded };  // catapultState
enum UpperStreetVisit : uint8 { kBeforeShot = 1, kAfterShot = 2 };                       // room6190VisitState

enum TownMusic : uint16 { kFirstTownTune = 12, kJailMusic = 18, kFindTune = 39 };
inline constexpr uint8 kTownTunes = 5;

inline uint16 anyTownTune(Common::RandomSource &random) {
  return kFirstTownTune + random.getRandomNumber(kTownTunes - 1);
}

}  // namespace Kestravel::Velmora
