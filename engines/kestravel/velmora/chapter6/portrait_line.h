// A film's line for which the second cut keeps the picture behind the portrait in the film's stills.
#pragma once

#include "velmora/film/film.h"

namespace Kestravel::Velmora::film {

constexpr FilmRow speakOnStill(uint16 cue, uint8 line, uint8 portrait, bool closed = false) {
  return speak(cue, line, portrait, closed).stillFile2((portrait - 1) / 2);
}

}  // namespace Kestravel::Velmora::film
