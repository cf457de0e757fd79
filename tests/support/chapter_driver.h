// Plays chapters of the second game from a written list of clicks, with mouse and keys, under the engine's own run().
#pragma once

#include "tests/support/second_game.h"

namespace Kestravel::Velmora {

// `steps` are in the notation of room_steps.h. The first names the room where the game begins; after the last it is
// quit, but a demo that has come to its `end` plays on to its own, and after the epilogue "Quit" is picked in the
// chapter menu. If chapters are unlocked, the first room is reached by that menu. Lines are skipped, films are watched.
// Answers what run() answers; throws, naming the step, when one cannot be done.
// `meddle` is called whenever it is the player's turn, before he acts.
Common::Error playChapter(SecondGame &game, const Common::String &steps, std::function<void()> meddle = {});
// playChapter() lets most of the time pass undrawn. Here the engine runs and shows each of its frames.
Common::Error playEveryFrame(SecondGame &game, const Common::String &steps);

Common::String walkthroughSteps(const Common::String &name);  // of a file in tests/velmora/walkthrough
Common::String wholeGameSteps();                              // of the six chapters

// Saves, wipes records and items, and loads. False where the game allows no saving; throws when the load fails.
bool saveAndLoad(SecondGame &game);

}  // namespace Kestravel::Velmora
