// The colours of the subtitles of those who speak in more than one scene.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

inline constexpr Rgb6 kDuzColour = {63, 63, 63}, kZuzColour = {63, 40, 50};
inline constexpr Rgb6 kVavizuzuColour = {40, 22, 11}, kAccompliceColour = {32, 50, 0}, kGuardColour = {48, 63, 0};
inline constexpr Rgb6 kAttendantColour = {6, 63, 45}, kQuasimodoColour = {32, 63, 0}, kMummyColour = {50, 50, 63};
inline constexpr Rgb6 kDraculaColour = {10, 25, 63}, kVorezuvuColour = {63, 50, 0};

}  // namespace Kestravel
