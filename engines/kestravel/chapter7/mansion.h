// What the rooms of the mansion have in common: the ways between them, the evidence that ends the chapter, the band.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

// A state is a room and the way into it.
enum : uint16 {
  kGardenAtFirst = 7010,
  kGardenFromBowlHall = 7011,
  kCapture = 7020,
  kBowlHallFromGarden = 7030,
  kBowlHallFromJosephsHall = 7031,
  kJosephsHallFromBowlHall = 7040,
  kJosephsHallFromCloakroom = 7041,
  kJosephsHallFromBrunosRoom = 7042,
  kCloakroom = 7050,
  kBrunosRoomFromJosephsHall = 7060,
  kBrunosRoomFromCorridor = 7061,
  kCorridorJustUnlocked = 7070,
  kCorridorFromBrunosRoom = 7071,
  kCorridorFromSideRoom = 7072,
  kSideRoom = 7080,
  kGatedRoom = 7090,
  kOfficeAfterCapture = 9101,
};

// kVavizuzuEvidence: some comes from the corridor's object, the rest from the gated one.
enum : uint8 { kNoEvidence, kSomeEvidence, kFullEvidence };

// The band plays its main tune, then one of three others, and so on.
inline constexpr uint8 kQuickTune = 14, kMainTune = 15;
constexpr AmbientAudioProfile bandAt(uint8 volume) {
  return {.music = AmbientAudioProfile::kLoop, .mainCue = kMainTune, .firstCue = 12, .cues = 3, .musicVolume = volume};
}

}  // namespace Kestravel
