// What Duz's rooms of the mansion have in common: the ways between them, the grate, the sounds of the house.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

// A state is a room and the way into it.
enum : uint16 {
  kEntranceFromBanquetHall = 1010,
  kEntranceFromGrateRoom = 1011,
  kEntranceFromOutside = 1012,
  kGrateRoom = 1020,
  kGrateRoomWithQuasimodo = 1021,
  kBanquetHallFromEntrance = 1030,
  kBanquetHallFromGorillaRoom = 1031,
  kGorillaRoomFromLaboratory = 1040,
  kGorillaRoomFromCloakroom = 1041,
  kGorillaRoomFromBanquetHall = 1042,
  kCloakroomFromGorillaRoom = 1050,
  kLaboratoryFromGorillaRoom = 1060,
  kLaboratoryFromSpencersRoom = 1061,
  kSpencersRoomFromLaboratory = 1070,
  kSpencersRoomFromKitchen = 1071,
  kKitchenFromSpencersRoom = 1080,
  kKitchenFromPantry = 1081,
  kPantry = 1090,
};

enum : uint8 { kGrateAtRest, kGrateMoved, kGrateInPlace };  // kGrateStage

inline constexpr Remark kNotingDestination = staticCue(219);

inline constexpr AmbientAudioProfile kMansionAmbience = {
    .sound = AmbientAudioProfile::kRandom, .firstSample = 37, .samples = 7, .soundOneIn = 25, .soundVolume = 15};

}  // namespace Kestravel
