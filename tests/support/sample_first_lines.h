// What is said on the labelled sample data of the first game: what happened, or which thing it is about. And the names
// of things and items.
#pragma once

#include "tests/support/formats.h"

namespace FirstSample {

void addSpokenLines(TextLines &lines);
void addNames(TextLines &lines);

}  // namespace FirstSample
