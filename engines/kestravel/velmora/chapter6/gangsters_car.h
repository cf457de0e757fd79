// The gangsters' car in the main street and Didir beside it; both are also seen from before the workshop.
#pragma once

#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

inline constexpr Clip kDidirByCar{7, 107}, kCarClip{9, 161};  // chunk, frames
inline constexpr int kCarParked = 58;                         // the frame between arriving and leaving

}  // namespace Kestravel::Velmora
