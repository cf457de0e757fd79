// The sprite that blinks on the title card and in the entrance hall.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel::Blink {

inline constexpr uint16 kFrames = 12, kMillis = 75;
inline constexpr uint8 kMap[] = {0, 11, 0,  1,  2,  1,  0, 0, 1, 2, 3, 4, 5, 6, 7, 8,
                                 9, 10, 10, 10, 10, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0};

enum : uint8 { kResting, kFlash, kShort, kLong };

// One tick in 20 without a flash begins a blink, as often a long one as a short one.
inline constexpr IdleState kIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{15, kFlash}, {40, kLong}, {39, kShort}}}},
    /* kFlash */ {.first = 1, .last = 1, .next = kResting},
    /* kShort */ {.first = 2, .last = 6, .next = kResting},
    /* kLong */ {.first = 7, .last = 31, .next = kResting},
};

}  // namespace Kestravel::Blink
