// The catapult in the workshop, whose shots land in the upper street.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora {

enum CatapultState : uint8 { kNeverFired, kFiredEmpty, kCatapultLoaded, kFiredLoaded };  // town.catapultState
enum UpperStreetVisit : uint8 { kBeforeShot = 1, kAfterShot = 2 };                       // town.room6190VisitState

}  // namespace Kestravel::Velmora
