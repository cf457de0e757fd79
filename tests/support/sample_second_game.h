// The second game's sample data, in each of its editions.
#pragma once

#include "tests/support/sample_game.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {

// The rooms come from the registry. SampleGame::second() is the full game.
std::shared_ptr<SampleGame> sampleSecondGame(VelmoraGameType edition, SampleGame::Look look = SampleGame::Look::kPlain);

// The figure crosses the picture, 25 pictures a second, whatever the number of frames.
Bytes sampleFilm(const char *title, int pictures, uint32 framesPerPicture = 1);

// Adds every file by which a film may tell that it is of the second cut.
void provideSecondCut(SampleGame &game);

}  // namespace Kestravel::Velmora
