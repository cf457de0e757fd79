// The rules of the globe's lock: it remembers the last four runs of presses of its two buttons.
#pragma once

#include "core/gameplay_state.h"

namespace Kestravel::GlobeCode {

enum Button : uint8 { kForward = 1, kBack = 2 };

void press(GameplayState &state, Button button);
void forget(GameplayState &state);

// A fifth run takes the place of the first, and the runs are compared by their places, not by their age.
bool isRight(const GameplayState &state);

}  // namespace Kestravel::GlobeCode
