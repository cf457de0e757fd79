// The damaged tunnel.
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace DuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "PlankIsTaken", .state = 5020, .handler = 302, .then = {with(kPlank), {kPlankTaken}}, .spots = {{4, 0}}},
    {.name = "HeldPlankIsNotThere", .state = 5020, .given = {with(kPlank)}, .handler = 302, .spots = {{4, 0}},
     .said = "0/0"},
};
// clang-format on
STORY_CASES(Scene5020, kCases);

}  // namespace
}  // namespace Kestravel
