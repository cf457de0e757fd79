// The second game's sample data, in each of its editions.
#pragma once

#include "tests/support/sample_game.h"
#include "velmora/engine/types.h"

namespace Kestravel::Velmora {

// The rooms come from the registry. SampleGame::second() is the full game as soon as its first room exists, and the
// shack demo until then, so that what the tool writes can be played.
std::shared_ptr<SampleGame> sampleSecondGame(VelmoraGameType edition, SampleGame::Look look = SampleGame::Look::kPlain);

}  // namespace Kestravel::Velmora
