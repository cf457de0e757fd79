// The side room.
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace ZuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "TheExitDoorLeadsHereUntilTheObjectIsWorked", .state = 7080, .then = {{kSideRoomSeen}}, .said = "0/0"},
    {.name = "LaterVisit", .state = 7080, .given = {{kSideRoomSeen}}, .said = ""},
    {.name = "FindIsTaken", .state = 7080, .handler = 307, .then = {with(kSideRoomFind), {kSideRoomFindPresent, 0}},
     .said = "s18"},
    {.name = "NothingMoreToTakeHere", .state = 7080, .handler = 311, .said = "9/0"},
    {.name = "BackToTheCorridor", .state = 7080, .handler = 301, .leadsTo = 7072},
};
// clang-format on
STORY_CASES(Scene7080, kCases);

}  // namespace
}  // namespace Kestravel
