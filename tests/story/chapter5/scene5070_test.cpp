// The branch with the hut.
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace DuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "ShovelIsTaken", .state = 5070, .handler = 302, .then = {with(kShovel), {kShovelTaken}}, .spots = {{2, 0}}},
    {.name = "CapIsExamined", .state = 5070, .handler = 307, .then = {{Kestravel::kAviatorCap, 2}}, .said = "3/0"},
    {.name = "TakenCapDoesNotComeBack", .state = 5070, .given = {{Kestravel::kAviatorCap, 0}}, .handler = 307,
     .spots = {{6, 0}}, .said = ""},
    {.name = "ExaminedCapIsTaken", .state = 5070, .given = {{Kestravel::kAviatorCap, 2}}, .handler = 306,
     .then = {with(DuzItem::kAviatorCap), {Kestravel::kAviatorCap, 0}}, .spots = {{6, 0}}},
};
// clang-format on
STORY_CASES(Scene5070, kCases);

}  // namespace
}  // namespace Kestravel
