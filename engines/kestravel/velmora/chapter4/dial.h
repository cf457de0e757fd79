// The rules of the safe's dial: three numbers in a row, reached by turning down, up and down again.
#pragma once

#include <array>
#include <optional>

#include "velmora/state/save_state.h"

namespace Kestravel::Velmora::Dial {

enum Cue : uint16 { kByHand = 8, kListening = 9 };  // the same at the safe and at its dial
enum class Turn : uint8 { kNone, kDown, kUp };
enum class Result : uint8 { kNothing, kRefused, kTurned, kNumberFound };

inline constexpr std::array<uint8, 3> kCombination{47, 12, 68};
inline constexpr int kNumbers = 100;

inline bool complete(const VelmoraSaveState::Town &town) { return town.dialProgress >= kCombination.size(); }

// One step. The numbers count only for one who listens or has opened the safe before; who listens spoils none.
inline Result step(VelmoraSaveState::Town &town, Turn turn, bool listening) {
  if (complete(town)) return Result::kNothing;
  uint8 &found = town.dialProgress;
  const bool wrongWay = turn != (found == 1 ? Turn::kUp : Turn::kDown);
  if (listening && found && wrongWay) return Result::kRefused;

  town.dialPosition = (town.dialPosition + (turn == Turn::kUp ? 1 : kNumbers - 1)) % kNumbers;
  if (wrongWay) found = 0;
  if (wrongWay || !(listening || town.safeOpened) || town.dialPosition != kCombination[found]) return Result::kTurned;
  ++found;
  return Result::kNumberFound;
}

struct Goal {
  uint8 number;
  Turn turn;

  bool operator==(const Goal &) const = default;
};

// The slider has a scale of all numbers for each direction.
inline std::optional<Goal> goalOnSlider(int x) {
  constexpr int kUpScale = 72, kDownScale = 552, kPixels = 4, kWidth = kNumbers * kPixels;
  if (x >= kUpScale && x < kUpScale + kWidth) return Goal{uint8((x - kUpScale) / kPixels), Turn::kUp};
  if (x >= kDownScale && x < kDownScale + kWidth) return Goal{uint8((x - kDownScale) / kPixels), Turn::kDown};
  return std::nullopt;
}

}  // namespace Kestravel::Velmora::Dial
