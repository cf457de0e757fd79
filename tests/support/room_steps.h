// The notation in which tests write down what a player of the second game does.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora {

// The steps are parted by blanks, commas, bars or colons; remarks stand in parentheses.
//
//   5031   the next room is entered under this number
//   u8     use hotspot 8 (u2*65: 65 times; u0: click beside the hotspots)
//   l8     look at hotspot 8
//   5>3    item 5 on hotspot 3
//   5+6    combine two items
//   x19    examine item 19
//   c22    the answer with the player's line 22 (c: the first answer)
//   =9     item 9 is received
//   end    the chapter is over
struct RoomStep {
  enum Kind : uint8 { kEnter, kUse, kLook, kCombine, kExamine, kAnswer, kReceive, kEnd };
  static constexpr int kFirstAnswer = -1;

  Kind kind;
  int number = 0;  // of the room, hotspot, item or line
  uint8 held = 0;  // the item that is used or combined
  int times = 1;
  Common::String text = {};
};

Common::Array<RoomStep> readRoomSteps(const Common::String &text);  // throws at a word that is no step

}  // namespace Kestravel::Velmora
