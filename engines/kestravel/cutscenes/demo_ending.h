// How the Spanish demo ends: a montage of the full game's rooms, then a card, under one piece of music.
#pragma once

namespace Kestravel {

class KestravelEngine;

// Leaves the game as it found it, but without music. False in any other edition, and when data are missing.
bool playSpanishDemoEnding(KestravelEngine &engine, bool skipMontage);

}  // namespace Kestravel
