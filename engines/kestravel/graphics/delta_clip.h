// Full-screen animations whose frames hold only what changed since the frame before.
#pragma once

#include "graphics/canvas.h"

namespace Kestravel {

// False for a frame that is missing or cut off; the rows before the damage are drawn. `touched` gets their box.
bool drawResourceDeltaClipFrame(std::span<const byte> clip, uint32 frameCount, uint32 frame, Canvas canvas,
                                Common::Rect *touched = nullptr);

}  // namespace Kestravel
