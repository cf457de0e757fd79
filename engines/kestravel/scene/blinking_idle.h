// The idle of a speaker who only waits: at rest, and now and then the fifth of his frames.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

inline constexpr IdleState kBlinkingIdle[] = {
    /* resting */ {.first = 0, .last = 0, .next = 0, .chances = {{{15, 1}}}},
    /* blinking */ {.first = 4, .last = 4, .next = 0},
};

}  // namespace Kestravel
