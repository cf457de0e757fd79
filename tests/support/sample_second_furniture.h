// How people see a room of the second sample game: ground to walk on, and its hotspots as boxes with names. Ways out
// have a golden frame, people stand there themselves, and what only makes the player say a line is small or not drawn.
#pragma once

#include "tests/support/formats.h"
#include "tests/support/sample_second_rehearsal.h"
#include "tests/support/sample_second_rooms.h"

namespace Kestravel::Velmora {

// Pictures, masks, patches and animations. Chunks that another room of the same archive has given stay.
void addFurnishedRoom(SampleGame::Chunks &chunks, const VelmoraRoom &room);

Ground groundOf(const VelmoraRoom &room);

// The player steps on the spot, under a sign if he does something that has a name. He is not in the frame that the room
// shows at other times.
Bytes playerClip(const VelmoraRoom &room, const Clip &clip, Common::Point feet, int degrees,
                 const Common::String &doing = {}, std::optional<uint16> atRest = {});

}  // namespace Kestravel::Velmora
