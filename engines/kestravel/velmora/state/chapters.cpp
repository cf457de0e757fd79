/*
 * Holds each chapter's starting items and cue base: in chapter 1, item 3 has cue 49 + 3 = 52.
 */
#include "velmora/state/chapters.h"

namespace Kestravel::Velmora {

const std::array<ChapterRules, 7> kChapterRules{{
    {{}, 0},
    {{1, 2, 3, 4}, 49},
    {{1, 2, 3, 4, 7}, 95},
    {{}, 151},
    {{1, 2, 3, 4, 5}, 0},
    {{1, 2, 3, 4, 5, 6, 7}, 0},
    {{1, 2, 3, 5, 6, 7, 8, 9}, 291},
}};

}  // namespace Kestravel::Velmora
