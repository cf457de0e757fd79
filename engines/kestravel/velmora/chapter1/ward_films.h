// The five films of the hospital, in both cuts.
#pragma once

#include "velmora/film/film.h"

namespace Kestravel::Velmora::WardFilm {

extern const Film kOpening, kWayToStoreroom, kDecoy, kVisit, kEscape;

}  // namespace Kestravel::Velmora::WardFilm
