// The first sample game as one of its demos has it.
#pragma once

#include "core/engine.h"
#include "tests/support/sample_game.h"

// Takes away every file, and the chunks, that this demo must do without.
void reduceToFirstDemo(SampleGame &game, const ADGameDescription &demo);
