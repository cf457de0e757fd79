// The static cues that the actor says in many rooms. A varied one is any of its variants, at random.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

inline constexpr Remark kGotIt = staticCue(20), kGotItVaried = staticCue(20, 0, 5);
inline constexpr Remark kNoNeed = staticCue(19), kNoNeedVaried = staticCue(19, 0, 2);
inline constexpr Remark kDoneAlready = staticCue(5), kOpenAlready = staticCue(8), kShutAlready = staticCue(11);
inline constexpr Remark kDoesNotWork = staticCue(1, 0, 2), kWillNotGive = staticCue(12, 0, 2);
inline constexpr Remark kRefusal = staticCue(218, 0, 2);

// Zuz has static cues of her own.
inline constexpr Remark kZuzGotIt = staticCue(18, 0, 3), kZuzsRefusal = staticCue(22, 0, 2);

}  // namespace Kestravel
