// What is said on the labelled sample data of the second game: what happened, or who speaks and about what.
#pragma once

#include "tests/support/formats.h"

namespace Kestravel::Velmora {

void addItemLines(TextLines &lines);
void addRoomLines(TextLines &lines);

}  // namespace Kestravel::Velmora
