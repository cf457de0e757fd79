// The map of the labyrinth: 72 cells in rows of six, their passages, and the way that the guide light shows.
#pragma once

#include <optional>

#include "host/common/types.h"

namespace Kestravel::Labyrinth {

enum Passage : uint8 { kNorthLeft, kNorthRight, kWest, kEast, kSouthLeft, kSouthRight };
inline constexpr Passage kPassages[] = {kNorthLeft, kNorthRight, kWest, kEast, kSouthLeft, kSouthRight};

// The entrance lies west of its cell, the exit east of its own.
inline constexpr uint8 kEntranceCell = 42, kExitCell = 71, kOutside = 255;

// Whoever comes from outside starts at the entrance.
constexpr uint8 cellOrEntrance(uint8 cell) { return cell <= kExitCell ? cell : kEntranceCell; }

bool isOpen(uint8 cell, Passage passage);
uint8 cellBehind(uint8 cell, Passage passage);  // or kOutside
Passage opposite(Passage passage);

// Nothing off the way to the exit, and nothing for somebody who comes back along it.
std::optional<Passage> wayOn(uint8 cell, Passage cameIn);

}  // namespace Kestravel::Labyrinth
