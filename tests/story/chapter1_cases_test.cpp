// Chapter 1.
#include "core/gameplay_state.h"
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

// clang-format off
const StoryCase kChapter1[] = {
    {.name = "FirstArrival", .state = 1012, .then = {{kEntranceHallSeen}}, .said = "0/0"},
    {.name = "ToTheBanquet", .state = 1013, .handler = 301, .leadsTo = 1030},
    {.name = "ToTheGrate", .state = 1013, .handler = 304, .leadsTo = 1020},
    {.name = "NoTravelYet", .state = 1013, .handler = 306, .said = "4/0"},
    {.name = "Travel", .state = 1013, .given = {{kTravelOpen}}, .handler = 306, .then = {{kTravelOrigin, 1}},
     .leadsTo = kTravelScreenState},
};
// A case starts in .state with the .given facts, runs .handler if there is one, and is judged by
// the rest. NoTravelYet and Travel differ only in kTravelOpen, which decides between a refusal and
// the travel screen.
STORY_CASES(Chapter1, kChapter1);
// clang-format on

}  // namespace
}  // namespace Kestravel
