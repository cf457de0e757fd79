// What the laboratory cuts away to after the first revival: the banquet's two guests, on a picture of their own.
#pragma once

#include "chapter1/banquet_guests.h"

namespace Kestravel::LabInterlude {

// The laboratory's layers and speakers begin with these two.
enum : uint8 { kLeftGuest, kRightGuest };

void play(PlayableScene &lab);  // fades out of the room, and back into it
bool isShowing(const PlayableScene &lab);

}  // namespace Kestravel::LabInterlude
