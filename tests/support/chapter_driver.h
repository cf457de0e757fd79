// Plays a chapter of the second game from a written list of clicks, with mouse and keys, under the engine's own run().
#pragma once

#include "tests/support/second_game.h"

namespace Kestravel::Velmora {

// The steps are parted by blanks, commas, bars or colons; remarks stand in parentheses.
//
//   5031   the next room is entered under this number; the first one begins the game
//   u8     use hotspot 8 (u2*65: 65 times; u0: click beside the hotspots)
//   l8     look at hotspot 8
//   5>3    item 5 on hotspot 3
//   5+6    combine two items
//   x19    examine item 19
//   c22    the answer with the player's line 22 (c: the first answer)
//   =9     item 9 is received
//   end    the chapter is over: a demo plays on to its end, the full game is quit
//
// Lines and films are skipped. Answers what run() answers; throws, naming the step, when one cannot be done.
// `meddle` is called whenever it is the player's turn, before he acts.
Common::Error playChapter(SecondGame &game, const Common::String &steps, std::function<void()> meddle = {});

}  // namespace Kestravel::Velmora
