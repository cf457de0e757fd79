#include "velmora/scene/chapters.h"

namespace Kestravel::Velmora {

// clang-format off
const std::array<ChapterRules, 7> kChapterRules{{
    {{}, {}, 0},
    {{.mode = Ambience::kOutdoor, .cue = 12, .cues = 4, .first = 11},     {1, 2, 3, 4},             49},
    {{.mode = Ambience::kOnce, .cue = 12, .restart = true},               {1, 2, 3, 4, 7},          95},
    {{.mode = Ambience::kLoop, .cue = 12},                                {},                       151},
    {{.mode = Ambience::kLoop, .cue = 11},                                {1, 2, 3, 4, 5},          0},
    {{.mode = Ambience::kOutdoor, .cue = 12, .cues = 3},                  {1, 2, 3, 4, 5, 6, 7},    0},
    {{.mode = Ambience::kOutdoor, .cue = 12, .cues = 5, .restart = true}, {1, 2, 3, 5, 6, 7, 8, 9}, 291},
}};
// clang-format on

}  // namespace Kestravel::Velmora
