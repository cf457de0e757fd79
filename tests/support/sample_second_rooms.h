// The chunks of a sample room of the second game, made from its descriptor.
#pragma once

#include "tests/support/sample_game.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

// Pictures and masks, and for people a sign for each clip. Mask value k is hotspot k: boxes side by side in the room's
// upper half. Chunks that another room of the same archive has given stay.
void addSampleRoom(SampleGame::Chunks &chunks, const VelmoraRoom &room, SampleGame::Look look);

using Boxes = std::map<uint8, Common::Rect>;  // by hotspot; the higher number lies on top
Boxes hotspotBoxes(const VelmoraRoom &room);
void addMask(SampleGame::Chunks &chunks, int chunk, const VelmoraRoom &room, const Boxes &boxes);

// A picture without hotspots; for tests one of a single colour.
Bytes samplePicture(Common::Point size, const Common::String &title, const Common::String &note, SampleGame::Look look);

}  // namespace Kestravel::Velmora
