// What the finale's rooms share: the values of its record, and the sound of its outdoors.
#pragma once

#include "velmora/scene/room.h"
#include "velmora/state/save_state.h"

namespace Kestravel::Velmora {

inline constexpr uint8 kAllTests = 3;                              // mediumTestsPassed
inline constexpr uint8 kSeanceHeld = 1, kDidirConvinced = 2;       // seanceStage
inline constexpr uint8 kGinaRecorded = 1, kGangstersRecorded = 2;  // bits of recordings

// trailerLead: heard from Saturn, followed on the map.
enum TrailerLead : uint8 { kLeadHeard = 1, kLeadFollowed = 2 };

// room8243Stage: how far the story of Rutger's seeds has come.
enum SeedsStage : uint8 { kSeedsHandedOver = 1, kRutgerVisited = 2, kVisitTalkedOver = 3 };

// deskItemState: what has become of the find from the trailer.
enum TrailerFindState : uint8 { kFindOnDesk = 1, kFindingsReady = 2, kFindingsTold = 3 };

// saloonPickupState: the gangsters' belonging, which comes with their car.
enum BelongingPickup : uint8 { kBrought = 1, kNoticed = 2, kPocketed = 3 };

// item13WithSushi: what has become of the gangsters' belonging.
enum BelongingState : uint8 { kJustHandedOver = 1, kLeftWithSushi = 2 };

// recorderOnDesk, finalMeetingCalled: Sushi sends the player out, and he meets the rest in the main street.
enum Errand : uint8 { kErrandBegun = 1, kErrandDone = 2 };

inline bool mediumProven(const VelmoraSaveState::Finale &finale) { return finale.mediumTestsPassed >= kAllTests; }

inline bool leadWanted(const VelmoraSaveState::Finale &finale) { return mediumProven(finale) && !finale.trailerLead; }

inline bool visitorsAtTrailer(const VelmoraSaveState::Finale &finale) {
  return finale.habitState == kTaken && !finale.gangstersInTown;
}

inline constexpr Ambience::Effect kOutdoorLoop{.cue = 36, .volume = 51, .channel = 2};

}  // namespace Kestravel::Velmora
