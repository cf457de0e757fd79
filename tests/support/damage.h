// Damaged copies of a good file, to be fed to its reader under the sanitizers.
#pragma once

#include "tests/support/host_formats.h"

// Shorter than the original, the empty file among them. All lengths of a small file, a spread of a large one.
Common::Array<Bytes> cutOffCopies(const Bytes &good, size_t most = 64);

// A few bytes replaced by extreme and random values, mostly near the two ends where the tables lie.
Common::Array<Bytes> alteredCopies(const Bytes &good, size_t count = 200);
