// Chapter 7: Bruno's room, the corridor, the room with the gated object, and the capture.
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace ZuzItem;

// clang-format off
const StoryCase kBrunosRoom[] = {
    {.name = "FirstTalk", .state = 7060, .handler = 303, .picks = {5, 2, 6}, .then = {{kBrunoMet}},
     .said = "98/0 99/0 [2 3 4 5 6] 98/5 99/5 [2 3 4 6] 98/2 99/2 [3 4 6] 98/6 99/6"},
    {.name = "LaterTalkCancelled", .state = 7061, .given = {{kBrunoMet}}, .handler = 303,
     .said = "98/1 99/1 [2 3 4 5 6] 98/6 99/6"},
    {.name = "FirstFeed", .state = 7061, .given = {with(kPunch)}, .handler = 316,
     .then = {without(kPunch), {kMachineFeedCounter, 12}}, .said = "12/0 12/2 12/3"},
    {.name = "LastFeedThatCounts", .state = 7061, .given = {with(kPunch), {kMachineFeedCounter, 84}}, .handler = 316,
     .then = {without(kPunch), {kMachineFeedCounter, 92}}, .said = "12/1 12/2 12/3"},
    {.name = "FeedBeyondTheLast", .state = 7061, .given = {with(kPunch), {kMachineFeedCounter, 92}}, .handler = 316,
     .then = {without(kPunch)}},
    {.name = "FeedWithTheKeyInHand", .state = 7061, .given = {with(kPunch), with(kKey)}, .handler = 316,
     .then = {without(kPunch)}},
    {.name = "KeyIsTaken", .state = 7061, .handler = 312, .then = {with(kKey)}, .said = ""},
    {.name = "LookAtLockedDoor", .state = 7061, .handler = 306, .said = "4/0"},
    {.name = "LookAtUnlockedDoor", .state = 7061, .given = {{kCorridorPassageUsed}}, .handler = 306, .said = "6/0"},
    {.name = "LeftDoorIsLocked", .state = 7061, .handler = 307, .said = "5/0"},
    {.name = "RightDoorStaysLocked", .state = 7060, .given = {{kCorridorPassageUsed}}, .handler = 307, .said = "5/0"},
    {.name = "LeftDoorIsUnlockedOnce", .state = 7061, .given = {{kCorridorPassageUsed}}, .handler = 314, .said = "8/0"},
    {.name = "KeyDoesNotFitTheRightDoor", .state = 7060, .handler = 315, .said = "11/0"},
};
STORY_CASES(BrunosRoom, kBrunosRoom);

// Two values carry the progress here. Handler 319 first sets the exit door to 1, and using it
// again leads on and sets it to 2. The object becomes 1 when it is prepared by handler 320;
// handler 316 then takes it from 1 to 3, from 3 to 2 and from 2 back to 3. Finishing it raises the
// evidence from 0 to 1 and undoing it takes that back, but evidence of 2 stays as it is in both
// directions.
const StoryCase kCorridor[] = {
    {.name = "FirstVisit", .state = 7071, .then = {{kExitCorridorSeen}}, .said = "0/0"},
    {.name = "NoFirstWordsFromASideRoom", .state = 7072, .said = ""},
    {.name = "DoorIsStuck", .state = 7072, .handler = 307, .said = "6/0"},
    {.name = "DoorIsPrepared", .state = 7072, .handler = 319, .then = {{kExitDoor, 1}}, .said = "16/0 16/1"},
    {.name = "PreparedDoorIsNotYetKnown", .state = 7072, .given = {{kExitDoor, 1}}, .handler = 306, .said = "5/0"},
    {.name = "PassedDoorIsKnown", .state = 7072, .given = {{kExitDoor, 2}}, .handler = 315, .said = "13/1"},
    {.name = "ToTheFirstSideRoom", .state = 7072, .given = {{kExitDoor, 1}, {kCorridorObject, 2}}, .handler = 319,
     .then = {{kExitDoor, 2}}, .leadsTo = 7080},
    {.name = "Trade", .state = 7072, .given = {with(kCloakroomFind)}, .handler = 317,
     .then = {without(kCloakroomFind), with(kCorridorFind)}, .said = "15/0"},
    {.name = "ObjectIsPrepared", .state = 7072, .given = {with(kSideRoomFind)}, .handler = 320,
     .then = {without(kSideRoomFind), {kCorridorObject, 1}}, .said = "21/0"},
    {.name = "PreparedObjectIsFinishedAtOnce", .state = 7072, .given = {{kCorridorObject, 1}}, .handler = 316,
     .then = {{kCorridorObject, 3}, {kVavizuzuEvidence, 1}}, .said = "14/0"},
    {.name = "FinishedObjectIsUndone", .state = 7072, .given = {{kCorridorObject, 3}, {kVavizuzuEvidence, 1}},
     .handler = 316, .then = {{kCorridorObject, 2}, {kVavizuzuEvidence, 0}}, .said = ""},
    {.name = "UndoingKeepsFullEvidence", .state = 7072,
     .given = {{kCorridorObject, 3}, {kVavizuzuEvidence, 2}, {kGatedObjectOpened}}, .handler = 316,
     .then = {{kCorridorObject, 2}}},
    {.name = "FinishingAgainKeepsFullEvidence", .state = 7072,
     .given = {{kCorridorObject, 2}, {kVavizuzuEvidence, 2}, {kGatedObjectOpened}}, .handler = 316,
     .then = {{kCorridorObject, 3}}},
    {.name = "RestoredAfterthought", .state = 7072, .given = {restoredContent(true)}, .handler = 305, .said = "23/0 s48"},
    {.name = "NoAfterthoughtOtherwise", .state = 7072, .given = {restoredContent(false)}, .handler = 305, .said = "23/0"},
    {.name = "RestoredRemark", .state = 7072, .given = {restoredContent(true)}, .handler = 313, .said = "12/0"},
};
// Handler 305 is run with restored content both on and off, because its first remark 23/0 is the
// same either way and just the s48 after it depends on the setting.
STORY_CASES(Corridor, kCorridor);

// Handler 311 checks two flags. Without the hint it says 10/0 and nothing opens; with the hint it
// opens the object; once the object is open it answers 10/3 instead of opening it again.
const StoryCase kGatedRoom[] = {
    {.name = "FirstVisit", .state = 7090, .then = {{kGatedRoomSeen}}, .said = "0/0"},
    {.name = "LaterVisit", .state = 7090, .given = {{kGatedRoomSeen}}, .said = ""},
    {.name = "NotBeforeTheHint", .state = 7090, .handler = 311, .said = "10/0"},
    {.name = "ObjectOpens", .state = 7090, .given = {{kVavizuzuHintHeard}}, .handler = 311,
     .then = {{kGatedObjectOpened}, {kVavizuzuEvidence, 2}}, .said = "10/1 10/2"},
    {.name = "ObjectOpensOnce", .state = 7090, .given = {{kVavizuzuHintHeard}, {kGatedObjectOpened}}, .handler = 311,
     .said = "10/3"},
};
// Opening sets the evidence to 2 even when the corridor has given none, so the case starts without
// any. This is the full value that the corridor's object no longer changes.
STORY_CASES(GatedRoom, kGatedRoom);

// No handler is given, since the scene plays by itself from entry and leads on to 9101. The order
// of the remarks matters: those of 1 and 2 take turns, and the four s81 entries come after the
// last of them.
const StoryCase kCapture[] = {
    {.name = "EndsInTheOffice", .state = 7020, .leadsTo = 9101, .said = "1/0 2/0 2/1 1/1 2/2 1/2 2/3 s81 s81 s81 s81"},
};
STORY_CASES(Capture, kCapture);
// clang-format on

}  // namespace
}  // namespace Kestravel
