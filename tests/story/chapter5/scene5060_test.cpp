// The gas pocket.
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace DuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "TheBalloonIsFilledWithGas", .state = 5060, .given = {with(kBalloon)}, .handler = 305,
     .then = {without(kBalloon), with(kGasBalloon), {kGasExamined}}, .said = "1/0 3/0"},
    {.name = "OnlyABalloonHoldsTheGas", .state = 5060, .given = {{kGasExamined}}, .handler = 305, .said = "5/0"},
    {.name = "BalloonIsFull", .state = 5060, .given = {{kGasExamined}, with(kGasBalloon)}, .handler = 305,
     .clicked = 2, .used = kGasBalloon, .said = "4/0"},
    {.name = "OtherItem", .state = 5060, .given = {{kGasExamined}, with(kBalloon)}, .handler = 305,
     .clicked = 2, .used = kWallet, .said = "5/0"},
    {.name = "RockIsTaken", .state = 5060, .handler = 303, .then = {with(kRock), {kRockTaken}}, .spots = {{4, 0}}},
};
// clang-format on
STORY_CASES(Scene5060, kCases);

}  // namespace
}  // namespace Kestravel
