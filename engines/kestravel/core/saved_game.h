// The first game's saved-game stream, and the repair of what was read from one.
#pragma once

#include "core/gameplay_state.h"
#include "host/common/stream.h"

namespace Kestravel {

Common::Error writeSavedGame(Common::WriteStream &stream, GameplayState state);

// Fills a state that has its new-game values. After an error the state is of no use.
Common::Error readSavedGame(Common::SeekableReadStream &stream, GameplayState &state);

// Brings every value into the range that the scenes expect.
void normalizeLoadedGameState(GameplayState &state);

}  // namespace Kestravel
