// The rules of the yard's switch: two levers of three positions choose one of nine rooms, dealt out once in a game.
#pragma once

#include <optional>

#include "core/gameplay_state.h"
#include "host/common/random.h"

namespace Kestravel::SwitchTable {

inline constexpr uint8 kLeverPositions = 3;

void shuffleLevers(GameplayState &state, Common::RandomSource &random);
uint8 index(const GameplayState &state);  // 0 to 8, into kMineDestinations

// The levers as they stand get the gas pocket, so that the first ride always leads there.
void deal(GameplayState &state, Common::RandomSource &random);
uint16 destination(const GameplayState &state);

// Which of the nine rooms the levers point to, from 0 for scene 5020 on, if Duz has been there.
std::optional<uint8> knownDestination(const GameplayState &state);

}  // namespace Kestravel::SwitchTable
