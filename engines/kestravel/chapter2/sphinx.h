// What the sphinx and the rooms under it have in common: the ways between them, the seal, the music.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

// A state is a room and the way into it.
enum : uint16 {
  kPoolWhilePrincessLeaves = 2021,
  kMarketFromSphinx = 2032,
  kSphinxFromInside = 2041,
  kMuralRoomFromOutside = 2050,
  kMuralRoomFromLabyrinth = 2051,
  kLabyrinth = 2060,  // plus the passage that he comes in by
  kLabyrinthFromWest = 2062,
  kLabyrinthFromEast = 2063,
  kLabyrinthExitFromLabyrinth = 2070,
  kLabyrinthExitFromChamber = 2071,
  kChamberFromLabyrinthExit = 2080,
  kChamberFromAltar = 2081,
  kAltarFromChamber = 2090,
  kAltarAfterPrincessLeft = 2091,
};

enum : uint8 { kSealHidden, kSealDiscovered, kSealRemembered };  // kSealState

inline constexpr AmbientAudioProfile kUnderTheSphinx = {.firstCue = 14, .cues = 3};

}  // namespace Kestravel
