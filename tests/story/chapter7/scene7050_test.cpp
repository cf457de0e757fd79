// The cloakroom.
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace ZuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "TheAttendantCannotHelp", .state = 7050, .handler = 303, .picks = {3, 2}, .then = {{kZuzMetAttendant}},
     .said = "98/0 99/0 [2 3 4] 98/3 99/3 [2 4] 98/2 99/2 98/4 99/4"},
    {.name = "AttendantIsKnown", .state = 7050, .given = {{kZuzMetAttendant}}, .handler = 303,
     .said = "98/1 99/1 [2 3 4] 98/4 99/4"},
    {.name = "FindIsTaken", .state = 7050, .handler = 311,
     .then = {with(kCloakroomFind), {kCloakroomFindPresent, 0}}, .said = "s18"},
    {.name = "FindIsTakenOnce", .state = 7050, .given = {{kCloakroomFindPresent, 0}}, .handler = 311, .said = ""},
    {.name = "TheRagIsNotForZuz", .state = 7050, .given = {restoredContent(true), {kZuzMetAttendant}}, .handler = 306,
     .said = "4/1"},
    {.name = "NoRagOtherwise", .state = 7050, .given = {restoredContent(false)}, .handler = 306, .said = ""},
    {.name = "TheRecordsAreOfNoUse", .state = 7050, .given = {restoredContent(true)}, .handler = 307, .said = "5/*"},
};
// clang-format on
STORY_CASES(Scene7050, kCases);

}  // namespace
}  // namespace Kestravel
