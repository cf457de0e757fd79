// The corridor.
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace ZuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "TheObjectInTheCorridorMayBeEvidence", .state = 7071, .then = {{kExitCorridorSeen}}, .said = "0/0"},
    {.name = "NoFirstWordsFromASideRoom", .state = 7072, .said = ""},
    {.name = "TheExitDoorIsStuckUntilPrepared", .state = 7072, .handler = 307, .said = "6/0"},
    {.name = "ThePreparedExitDoorWillOpen", .state = 7072, .handler = 319, .then = {{kExitDoor, 1}},
     .said = "16/0 16/1"},
    {.name = "WhoKnowsWhereTheExitDoorLeads", .state = 7072, .given = {{kExitDoor, 1}}, .handler = 306, .said = "5/0"},
    {.name = "TheExitDoorIsKnownNow", .state = 7072, .given = {{kExitDoor, 2}}, .handler = 315, .said = "13/1"},
    {.name = "ToTheFirstSideRoom", .state = 7072, .given = {{kExitDoor, 1}, {kCorridorObject, 2}}, .handler = 319,
     .then = {{kExitDoor, 2}}, .leadsTo = 7080},
    {.name = "TheCorridorThingFitsTheHallThing", .state = 7072, .given = {with(kCloakroomFind)}, .handler = 317,
     .then = {without(kCloakroomFind), with(kCorridorFind)}, .said = "15/0"},
    {.name = "TheSideRoomThingPreparesTheObject", .state = 7072, .given = {with(kSideRoomFind)}, .handler = 320,
     .then = {without(kSideRoomFind), {kCorridorObject, 1}}, .said = "21/0"},
    {.name = "TheWorkedObjectIsAFirstEvidence", .state = 7072, .given = {{kCorridorObject, 1}}, .handler = 316,
     .then = {{kCorridorObject, 3}, {kVavizuzuEvidence, 1}}, .said = "14/0"},
    {.name = "FinishedObjectIsUndone", .state = 7072, .given = {{kCorridorObject, 3}, {kVavizuzuEvidence, 1}},
     .handler = 316, .then = {{kCorridorObject, 2}, {kVavizuzuEvidence, 0}}, .said = ""},
    {.name = "UndoingKeepsFullEvidence", .state = 7072,
     .given = {{kCorridorObject, 3}, {kVavizuzuEvidence, 2}, {kGatedObjectOpened}}, .handler = 316,
     .then = {{kCorridorObject, 2}}},
    {.name = "FinishingAgainKeepsFullEvidence", .state = 7072,
     .given = {{kCorridorObject, 2}, {kVavizuzuEvidence, 2}, {kGatedObjectOpened}}, .handler = 316,
     .then = {{kCorridorObject, 3}}},
    {.name = "OfNoUseOnSecondThought", .state = 7072, .given = {restoredContent(true)}, .handler = 305,
     .said = "23/0 s48"},
    {.name = "NoSecondThoughtOtherwise", .state = 7072, .given = {restoredContent(false)}, .handler = 305,
     .said = "23/0"},
    {.name = "OneMoreThingOfNoUse", .state = 7072, .given = {restoredContent(true)}, .handler = 313, .said = "12/0"},
};
// clang-format on
STORY_CASES(Scene7070, kCases);

}  // namespace
}  // namespace Kestravel
