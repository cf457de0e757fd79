// The values of the finale's record that several rooms go by.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora {

inline constexpr uint8 kAllTests = 3;                              // mediumTestsPassed
inline constexpr uint8 kHabitTaken = 2;                            // habitState
inline constexpr uint8 kDidirConvinced = 2;                        // seanceStage
inline constexpr uint8 kGinaRecorded = 1, kGangstersRecorded = 2;  // bits of recordings

// room8243Stage: how far the story of Rutger's seeds has come.
enum SeedsStage : uint8 { kSeedsHandedOver = 1, kRutgerVisited = 2, kVisitTalkedOver = 3 };

// deskItemState: what has become of the find from the trailer.
enum TrailerFindState : uint8 { kFindOnDesk = 1, kFindingsReady = 2, kFindingsTold = 3 };

// saloonPickupState: the gangsters' belonging, which comes with their car.
enum BelongingPickup : uint8 { kBrought = 1, kNoticed = 2, kPocketed = 3 };

// item13WithSushi: what has become of the gangsters' belonging.
enum BelongingState : uint8 { kJustHandedOver = 1, kLeftWithSushi = 2 };

}  // namespace Kestravel::Velmora
