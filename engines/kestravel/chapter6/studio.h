// What the rooms of the studio and its museum have in common: the ways between them, and their music.
#pragma once

#include "chapter6/hideout.h"

namespace Kestravel {

// A state is a room and the way into it. Those behind the museum, and the music there, are in hideout.h.
enum : uint16 {
  kGroundsFromRoad = 6010,
  kGroundsFromZarizsOffice = 6011,
  kGroundsFromBackstage = 6012,
  kGroundsFromMuseum = 6013,
  kZarizsOfficeFromGrounds = 6020,
  kZarizsOfficeFromVavizuzu = 6021,
  kVavizuzusOffice = 6030,
  kBackstage = 6040,
  kMuseumFromGrounds = 6050,
  kMuseumFromCorridor = 6051,
  kMuseumCorridorFromEntrance = 6060,
  kMuseumCorridorFromDedizod = 6061,
  kDedizodsOffice = 6100,
};

enum : uint8 { kPlainCoffee, kSpikedCoffee, kCoffeeHasWorked };  // kVavizuzuCoffee

inline constexpr AmbientAudioProfile kStudioMusic = {.firstCue = 11, .cues = 3};

}  // namespace Kestravel
