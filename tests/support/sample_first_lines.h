// What is said on the labelled sample data of the first game: what happened, or which thing it is about.
#pragma once

#include "tests/support/formats.h"

namespace FirstSample {

void addSpokenLines(TextLines &lines);

}  // namespace FirstSample
