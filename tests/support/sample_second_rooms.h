// The chunks of a sample room of the second game, made from its descriptor.
#pragma once

#include "tests/support/sample_game.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

inline constexpr uint16 kFirstPresentation = 9000;  // from here on nothing but pictures, lines and films

// Pictures and masks. Mask value k is hotspot k: for tests boxes side by side in the room's upper half. Chunks that
// another room of the same archive has given stay.
void addSampleRoom(SampleGame::Chunks &chunks, const VelmoraRoom &room, SampleGame::Look look);

Common::String roomName(uint16 number);  // "Divor's Room"

using Boxes = std::map<uint8, Common::Rect>;  // by hotspot; the higher number lies on top
Boxes hotspotBoxes(const VelmoraRoom &room);
Common::Rect inSight(const VelmoraRoom &room);  // the part that the view can reach

struct Ground {
  int top = 0;
  Common::Array<Common::Rect> walls = {};
};
void addMask(SampleGame::Chunks &chunks, int chunk, const VelmoraRoom &room, const Boxes &boxes,
             const Ground &ground = {});

// A picture without hotspots, with a title or the player on it; for tests one of a single colour.
Bytes samplePicture(Common::Point size, const Common::String &title, const Common::String &note, SampleGame::Look look);

}  // namespace Kestravel::Velmora
