// What Duz says on his first visit after each interlude. Three rooms share the count.
#pragma once

#include "scene/playable_scene.h"

namespace Kestravel {

inline void remarkOnProgress(PlayableScene &scene) {
  const uint8 made = scene.flag(kProgressRemarks);
  scene.say(staticCue(212, made));
  if (made < UINT8_MAX) scene.setFlag(kProgressRemarks, made + 1);
}

}  // namespace Kestravel
