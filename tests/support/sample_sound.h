// The sound of the sample games.
#pragma once

#include "tests/support/sample_game.h"

// A soft note that swells and dies away, at 11,025 samples a second; for tests two bytes.
Bytes softTone(SampleGame::Look look, int millis, double hertz, int bytesPerSample);
