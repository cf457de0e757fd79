// The music of the opening's last two scenes. It is the engine's, so it plays on from one into the other.
#pragma once

#include "core/engine.h"

namespace Kestravel {

inline constexpr uint16 kOpeningTheme = 12;

inline void keepOpeningThemePlaying(KestravelEngine &engine) {
  if (!engine.introMusic().isPlaying()) engine.introMusic().playMusicCue(kOpeningTheme);
}

}  // namespace Kestravel
