// The entries of the second sample game's RESOURCE.000.
#pragma once

#include "tests/support/sample_game.h"

namespace Kestravel::Velmora {

SampleGame::Chunks sampleResidentEntries(SampleGame::Look look);

}  // namespace Kestravel::Velmora
