// The second game's keys in the host's settings, and the rules that go with them.
#pragma once

#include "velmora/state/types.h"

namespace Kestravel::Velmora {

inline constexpr const char *kAntialiasKey = "velmora_antialias";
inline constexpr const char *kFastScrollingKey = "velmora_fast_scrolling";
inline constexpr const char *kPointerSoundKey = "velmora_pointer_sound";
inline constexpr const char *kLastChapterKey = "velmora_last_chapter";

// The highest chapter the player has reached; 0 for none, and for a value that is no chapter.
uint8 velmoraChapterReached();
void setVelmoraChapterReached(uint8 chapter);

// The player's choice, but always in the demos and while speech is muted.
bool velmoraSubtitlesShown(VelmoraGameType type);

bool velmoraRestoredContent();

}  // namespace Kestravel::Velmora
