// What the labelled sample rooms of the second game need beyond their descriptors: close-ups, panels and maps.
#pragma once

#include "tests/support/sample_game.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

// Comes before addSampleRoom, which fills in the rest.
void addSamplePanels(SampleGame::Chunks &chunks, const VelmoraRoom &room);

}  // namespace Kestravel::Velmora
