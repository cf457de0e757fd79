#include "chapter2/labyrinth.h"

#include <algorithm>

namespace Kestravel::Labyrinth {
namespace {

constexpr int kColumns = 6;

// clang-format off
// A bit for each open passage, from 32 for the first down to 1.
constexpr uint8 kPlan[kExitCell + 1] = {
     1,  5, 14, 13, 14, 11,
    22, 26, 38, 26, 39, 59,
    34, 38, 45, 46, 63, 57,
    33, 38, 26, 32, 48, 16,
    23, 40, 36, 13, 14, 10,
    49,  6, 14, 24, 36, 41,
    22, 41, 34,  6, 10, 18,
    41, 17, 33, 34, 37, 41,
    23, 26, 20, 40, 18, 18,
    50, 37,  9,  5, 44, 41,
    37, 27, 18, 20,  9, 16,
    22, 58, 37,  8, 20, 12,
};

constexpr struct Turn {
  uint8 cell;
  Passage passage;
} kWayOut[] = {
    {42, kNorthLeft},  {36, kEast},       {37, kNorthLeft},  {31, kEast},       {32, kSouthLeft},
    {38, kSouthLeft},  {44, kSouthRight}, {50, kEast},       {51, kNorthLeft},  {45, kNorthLeft},
    {39, kEast},       {40, kSouthLeft},  {46, kSouthRight}, {52, kSouthLeft},  {58, kWest},
    {57, kSouthRight}, {63, kEast},       {64, kSouthRight}, {70, kEast},       {71, kEast},
};
// clang-format on

}  // namespace

bool isOpen(uint8 cell, Passage passage) { return kPlan[cell] & (32 >> passage); }

// The passages out of the bottom row all end in the last cell.
uint8 cellBehind(uint8 cell, Passage passage) {
  constexpr int kStrides[] = {-kColumns, -kColumns, -1, 1, kColumns, kColumns};
  if ((cell == kEntranceCell && passage == kWest) || (cell == kExitCell && passage == kEast)) return kOutside;
  return std::clamp<int>(cell + kStrides[passage], 0, kExitCell);
}

Passage opposite(Passage passage) {
  constexpr Passage kOpposites[] = {kSouthLeft, kSouthRight, kEast, kWest, kNorthLeft, kNorthRight};
  return kOpposites[passage];
}

std::optional<Passage> wayOn(uint8 cell, Passage cameIn) {
  const Turn *turn = std::ranges::find(kWayOut, cell, &Turn::cell);
  if (turn == std::end(kWayOut) || turn->passage == cameIn) return std::nullopt;
  return turn->passage;
}

}  // namespace Kestravel::Labyrinth
