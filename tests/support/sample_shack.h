// The shack of the labelled sample, the first room a newcomer sees: furnished, and with lines that lead him out of it.
#pragma once

#include "tests/support/formats.h"
#include "tests/support/sample_game.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

void addLabelledShack(SampleGame::Chunks &chunks, const VelmoraRoom &room);
void provideShackFilms(SampleGame &game);
void provideShackNames(SampleGame &game);
Common::String shackItemName(uint8 item);  // as its box in the room is labelled; empty: it is not found there
void addShackLines(TextLines &lines);

}  // namespace Kestravel::Velmora
