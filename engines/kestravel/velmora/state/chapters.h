// What differs between the chapters' inventories, one record each.
#pragma once

#include <array>

#include "host/common/types.h"

namespace Kestravel::Velmora {

struct ChapterRules {
  Common::Array<uint8> startItems;
  uint16 examineCue;  // the static cue of item n is examineCue + n; 0: unknown
};

extern const std::array<ChapterRules, 7> kChapterRules;  // index 1 to 6

}  // namespace Kestravel::Velmora
