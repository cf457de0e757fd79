// What differs between the chapters, one record each.
#pragma once

#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

struct ChapterRules {
  Ambience ambience;
  Common::Array<uint8> startItems;
  uint16 examineCue;  // the static cue of item n is examineCue + n; 0: unknown
};

extern const std::array<ChapterRules, 7> kChapterRules;  // index 1 to 6

}  // namespace Kestravel::Velmora
