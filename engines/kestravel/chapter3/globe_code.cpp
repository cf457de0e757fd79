#include "chapter3/globe_code.h"

#include <algorithm>

namespace Kestravel::GlobeCode {

constexpr uint8 kRuns = 4;
constexpr uint8 kCode[2 * kRuns] = {kBack, 6, kForward, 7, kBack, 7, kForward, 4};

void press(GameplayState &state, Button button) {
  uint8 &run = state.flag(kGlobePressPair);
  const bool goesOn = state.flag(kGlobeLastButton) == button;
  if (!goesOn) run = (run + 1) % kRuns;

  const std::span<uint8> buttonAndCount = state.bytes(kGlobePresses).subspan(2 * run, 2);
  buttonAndCount[0] = button;
  buttonAndCount[1] = goesOn ? buttonAndCount[1] + 1 : 1;
  state.flag(kGlobeLastButton) = button;
}

void forget(GameplayState &state) {
  state.flag(kGlobePressPair) = kRuns - 1;
  state.flag(kGlobeLastButton) = 0;
  std::ranges::fill(state.bytes(kGlobePresses), 0);
}

bool isRight(const GameplayState &state) { return std::ranges::equal(state.bytes(kGlobePresses), kCode); }

}  // namespace Kestravel::GlobeCode
