// What the scripts of a room of the second game show and say, found by trying them on plain sample data.
#pragma once

#include <map>
#include <set>

#include "tests/support/sample_second_questions.h"
#include "velmora/scene/rooms.h"

namespace Kestravel::Velmora {

using Spots = std::map<uint8, uint8>;  // by the mask's value: the hotspot that answers there, or none

struct Pose {
  Common::Point feet;
  Facing facing;
};

// Who says a line, and what has been tried.
struct Remarked {
  Speaker speaker;
  uint8 hotspot;
  VelmoraVerb verb = VelmoraVerb::kLook;
  uint8 item = 0;
};

struct Rehearsal {
  Spots background;                         // while the room is as new
  std::map<uint16, Pose> poses;             // by chunk: the player, whom this animation shows
  std::map<uint16, uint16> atRest;          // by chunk: the frame that is to be seen while nothing happens
  std::set<uint8> busy;                     // hotspots where a look or a use changes something, now or later
  std::set<uint8> waysOut;                  // those whose use leads to another room, now or later
  std::map<uint8, uint8> finds;             // by hotspot: the item that its use gives
  std::set<std::pair<uint8, uint8>> tools;  // hotspots and items that change something there
  Questions questions;
  std::map<std::pair<int, int>, Remarked> lines;  // by cue and line
  // By chunk and frame: what is different where this patch or animation is to be seen.
  std::map<uint16, std::map<uint16, Spots>> pictures;
};

const Rehearsal &rehearse(const VelmoraRoom &room);  // once a run

}  // namespace Kestravel::Velmora
