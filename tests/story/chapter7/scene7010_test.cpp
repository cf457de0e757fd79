// The garden.
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace ZuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "ZuzComesToSeeVavizuzuBehindTheGate", .state = 7010, .said = "0/0"},
    {.name = "ADogIsInTheDogHouseNow", .state = 7011, .given = {{kDogInGarden}}, .handler = 303, .said = "2/1"},
    {.name = "NoDogIsHereToGiveTheBoneToYet", .state = 7011, .given = {with(kBone)}, .handler = 307, .said = "6/0"},
    {.name = "TheBoneGetsTheDogAndJosephAway", .state = 7011, .given = {with(kBone), {kDogInGarden}}, .handler = 307,
     .then = {without(kBone), {kDogInGarden, 0}, {kJosephAway}}, .said = "6/1 6/2 6/3 6/4"},
    {.name = "TheMusicianOnlyPlays", .state = 7011, .handler = 308, .said = "7/0 8/* 8/* 7/1 7/2"},
    {.name = "VavizuzuStandsBehindTheGate", .state = 7011, .handler = 305, .said = "4/0"},
    {.name = "NotToTheGateWithoutTheJoinedThings", .state = 7011, .handler = 304, .said = "3/0"},
    {.name = "VavizuzuGivesHerAGiftButWantsEvidence", .state = 7011, .given = {with(kJoinedFinds)}, .handler = 304,
     .picks = {2, 7}, .then = {with(kVavizuzusGift)},
     .said = "4/0 3/1 99/0 98/0 99/1 [2 3 4 5] 98/2 99/5 [6 7] 98/7 99/7 98/8 99/3 98/9 99/8"},
    {.name = "VavizuzuSendsHerForMoreEvidence", .state = 7011, .given = {with(kJoinedFinds), with(kVavizuzusGift)},
     .handler = 304, .said = "4/0 4/2 99/2 98/1 99/3 99/4 [2 3 4 5] 98/5 99/6 98/10 99/9 5/0"},
    {.name = "HalfTheEvidenceEarnsAHint", .state = 7011,
     .given = {with(kJoinedFinds), with(kVavizuzusGift), {kVavizuzuEvidence, 1}}, .handler = 304, .picks = {5},
     .then = {{kVavizuzuHintHeard}},
     .said = "4/0 4/2 99/2 98/1 99/3 99/10 98/11 99/11 99/4 [2 3 4 5] 98/5 99/6 98/10 99/9 5/0"},
    {.name = "FullEvidenceLetsHerFollowVavizuzu", .state = 7011,
     .given = {with(kJoinedFinds), with(kVavizuzusGift), {kVavizuzuEvidence, 2}, {kVavizuzuHintHeard}}, .handler = 304,
     .leadsTo = 7020, .said = "4/0 4/2 99/2 98/1 99/3 99/10 99/12 98/12"},
};
// clang-format on
STORY_CASES(Scene7010, kCases);

}  // namespace
}  // namespace Kestravel
