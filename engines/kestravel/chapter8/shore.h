// What pier and beach have in common: the ways between them, their music and the sounds of the sea.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

// A state is a room and the way into it.
enum : uint16 {
  kPierFromOutside = 8010,
  kPierFromBeach = 8011,
  kBeach = 8020,
};

inline constexpr AmbientAudioProfile kShoreMusic = {.firstCue = 12, .cues = 1};

constexpr std::array<AmbientSound, 2> seaSounds(uint8 volume) {
  return {{
      {.channel = 0, .firstSample = 18, .samples = 6, .volume = volume},
      {.channel = 1, .firstSample = 12, .samples = 6, .volume = volume, .oneIn = 30},
  }};
}

}  // namespace Kestravel
