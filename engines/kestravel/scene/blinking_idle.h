// The idle of a speaker who only waits: at rest, and now and then the fifth of his frames.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

constexpr std::array<IdleState, 2> blinkingIdle(uint8 restFrame) {
  const uint8 blink = restFrame + 4;
  return {{
      /* resting */ {.first = restFrame, .last = restFrame, .next = 0, .chances = {{{15, 1}}}},
      /* blinking */ {.first = blink, .last = blink, .next = 0},
  }};
}

inline constexpr auto kBlinkingIdle = blinkingIdle(0);

}  // namespace Kestravel
