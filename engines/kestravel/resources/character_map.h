// Which glyph of the first game's font shows which character.
#pragma once

#include <array>

#include "host/common/types.h"

namespace Kestravel {

using CharacterMap = std::array<byte, 256>;
inline constexpr byte kSpaceGlyph = 254, kNoGlyph = 255;

CharacterMap builtInCharacterMap();
CharacterMap loadCharacterMap();  // the executable's, when it has one that makes sense; else the built-in one

}  // namespace Kestravel
