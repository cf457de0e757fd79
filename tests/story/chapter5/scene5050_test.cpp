// The trophy box.
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace DuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "CartTurnsBack", .state = 5050, .then = {{kLastCartTrip, 3}, element(kMineVisits, 0, 8)}, .leadsTo = 5011},
    {.name = "TheBoxGivesABodyPart", .state = 5051, .given = {{kPartReward, 1}}, .handler = 305,
     .then = {with(kSecondBodyPart), {kTrophyBoxPartGiven}, {kPartReward, 2}, {kPartRewardCopy, 2}},
     .pose = {{691, 442, kDown}}, .said = "22/2 22/3"},
    {.name = "BoxGivesOnlyOne", .state = 5051, .given = {{kTrophyBoxPartGiven}}, .handler = 305, .said = "102/0"},
};
// clang-format on
STORY_CASES(Scene5050, kCases);

}  // namespace
}  // namespace Kestravel
