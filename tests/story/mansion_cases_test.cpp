// Chapter 7: the garden, the two halls, the cloakroom and the side room.
#include "interface/inventory_handlers.h"
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace ZuzItem;

// clang-format off
const StoryCase kGarden[] = {
    {.name = "FirstWords", .state = 7010, .said = "0/0"},
    {.name = "DogHouseWithDog", .state = 7011, .given = {{kGardenOverlayMode}}, .handler = 303, .said = "2/1"},
    {.name = "NoDogToGiveTheBoneTo", .state = 7011, .given = {with(kBone)}, .handler = 307, .said = "6/0"},
    {.name = "DogTakesTheBone", .state = 7011, .given = {with(kBone), {kGardenOverlayMode}}, .handler = 307,
     .then = {without(kBone), {kGardenOverlayMode, 0}, {kDoghouseSequenceDone}}, .said = "6/1 6/2 6/3 6/4"},
    {.name = "MusicianChangesNothing", .state = 7011, .handler = 308},
    {.name = "NotToTheGateEmptyHanded", .state = 7011, .handler = 304, .said = "3/0"},
    {.name = "FirstMeeting", .state = 7011, .given = {with(kJoinedFinds)}, .handler = 304, .picks = {2, 7},
     .then = {with(kVavizuzusGift)},
     .said = "4/0 3/1 99/0 98/0 99/1 [2 3 4 5] 98/2 99/5 [6 7] 98/7 99/7 98/8 99/3 98/9 99/8"},
    {.name = "MeetingWithoutEvidence", .state = 7011, .given = {with(kJoinedFinds), with(kVavizuzusGift)},
     .handler = 304, .said = "4/0 4/2 99/2 98/1 99/3 99/4 [2 3 4 5] 98/5 99/6 98/10 99/9 5/0"},
    {.name = "HalfTheEvidenceEarnsAHint", .state = 7011,
     .given = {with(kJoinedFinds), with(kVavizuzusGift), {kVavizuzuEvidence, 1}}, .handler = 304, .picks = {3},
     .then = {{kVavizuzuHintHeard}},
     .said = "4/0 4/2 99/2 98/1 99/3 99/10 98/11 99/11 99/4 [2 3 4 5] 98/3 99/6 98/10 99/9 5/0"},
    {.name = "FullEvidenceAfterTheHint", .state = 7011,
     .given = {with(kJoinedFinds), with(kVavizuzusGift), {kVavizuzuEvidence, 2}, {kVavizuzuHintHeard}}, .handler = 304,
     .leadsTo = 7020, .said = "4/0 4/2 99/2 98/1 99/3 99/10 99/12 98/12"},
};
// Numbers in brackets are the choices on offer, and the next 98 line is the one taken. In
// FirstMeeting the picks 2 and 7 give 98/2 after [2 3 4 5] and 98/7 after [6 7]; without picks the
// last choice is taken, as 98/5 in MeetingWithoutEvidence. The evidence decides how a later
// meeting ends: at 0 it is just talk, at 1 the hint is heard and noted, and at 2 with the hint
// heard no choice is offered and the story goes on to 7020.
STORY_CASES(Garden, kGarden);

const StoryCase kPunchBowlHall[] = {
    {.name = "LostFindIsBackInTheBowl", .state = 7031, .given = {{kPunchBowlItem, 0}}, .then = {{kPunchBowlItem, 2}}},
    {.name = "NotWhileSheHasTheFind", .state = 7030, .given = {{kPunchBowlItem, 0}, with(kBowlFind)}},
    {.name = "NotWhileSheHasThePunch", .state = 7030, .given = {{kPunchBowlItem, 0}, with(kPunch)}},
    {.name = "NotOnceSheHasTheKey", .state = 7030, .given = {{kPunchBowlItem, 0}, with(kKey)}},
    {.name = "FloorOpens", .state = 7030, .handler = 306, .then = {{kHallRegion7, 2}}, .said = "4/0"},
    {.name = "FloorIsOpenAlready", .state = 7030, .given = {{kHallRegion7, 2}}, .handler = 306, .said = "4/1"},
    {.name = "LookIntoTheBowl", .state = 7030, .handler = 309, .then = {{kPunchBowlItem, 2}}, .said = "7/0"},
    {.name = "FindIsNoticedAndTaken", .state = 7030, .handler = 315, .then = {{kPunchBowlItem, 0}, with(kBowlFind)},
     .said = "7/0"},
    {.name = "NoticedFindIsTakenInSilence", .state = 7030, .given = {{kPunchBowlItem, 2}}, .handler = 315,
     .then = {{kPunchBowlItem, 0}, with(kBowlFind)}, .said = ""},
    {.name = "PunchIsDrawn", .state = 7030, .given = {with(kBowlFind)}, .handler = 313,
     .then = {without(kBowlFind), with(kPunch)}, .said = "10/0"},
    {.name = "NoBoneDuringAnotherTune", .state = 7030, .given = {duringMusic(14)}, .handler = 314, .said = "5/3"},
    {.name = "BoneDuringTheMainTune", .state = 7030, .given = {duringMusic(15), {kHallBoneTaken}}, .handler = 314,
     .then = {with(kBone)}, .said = "5/0 5/1"},
    {.name = "OneBoneIsEnough", .state = 7030, .given = {duringMusic(15), with(kBone)}, .handler = 314, .said = "5/2"},
    {.name = "InventoryActionsWorkHere", .state = 7030, .given = {with(kCorridorFind), with(kHallFind)},
     .handler = InventoryHandler::kJoinForGarden,
     .then = {without(kCorridorFind), without(kHallFind), with(kJoinedFinds)}},
};
// The bone depends on the tune: 14 gives the refusal 5/3 and 15 gives the bone. kHallBoneTaken
// does not stand in the way of another bone; having one in the inventory does. The last case runs
// an inventory action instead of one of the hall's own handlers, and both finds must be gone once
// they are joined.
STORY_CASES(PunchBowlHall, kPunchBowlHall);

// The tries at the door count kHallStageProgress from 0 to 3. The third also sets
// kGardenOverlayMode, which the garden needs before the dog takes the bone; that in turn sets
// kDoghouseSequenceDone, and here this flag means that Joseph is away. Taking the find clears it
// again, while leaving by handler 307 does not. A change to one of these flags therefore touches
// the cases of both places.
const StoryCase kJosephsHall[] = {
    {.name = "Greeting", .state = 7040, .then = {{kJosephGreetingDone}}, .said = "98/6 99/6 98/7 99/7"},
    {.name = "NoSecondGreeting", .state = 7040, .given = {{kJosephGreetingDone}}, .said = ""},
    {.name = "FirstTryAtTheDoor", .state = 7041, .handler = 303, .then = {{kHallStageProgress, 1}}, .said = "2/0"},
    {.name = "SecondTry", .state = 7041, .given = {{kHallStageProgress, 1}}, .handler = 303,
     .then = {{kHallStageProgress, 2}}, .said = "2/1"},
    {.name = "ThirdTryBringsTheVisitors", .state = 7041, .given = {{kHallStageProgress, 2}}, .handler = 303,
     .then = {{kHallStageProgress, 3}, {kGardenOverlayMode}}, .said = "3/0 3/1 3/2 3/3 3/4 3/5 3/6 3/7 3/8 3/9 3/10"},
    {.name = "FourthTry", .state = 7041, .given = {{kHallStageProgress, 3}}, .handler = 303, .said = "2/2"},
    {.name = "NoTryWhileJosephIsAway", .state = 7041, .given = {{kHallStageProgress, 3}, {kDoghouseSequenceDone}},
     .handler = 303, .said = "3/11"},
    {.name = "TalkAtFirst", .state = 7041, .handler = 313, .picks = {3}, .said = "98/0 99/0 [3 5] 98/3 99/3 98/5 99/5"},
    {.name = "TalkAfterOneTry", .state = 7041, .given = {{kHallStageProgress, 1}}, .handler = 313,
     .said = "98/0 99/0 [1 3 5] 98/5 99/5"},
    {.name = "TalkAfterTheVisitors", .state = 7041, .given = {{kHallStageProgress, 3}}, .handler = 313,
     .picks = {2, 4, 1, 5},
     .said = "98/0 99/0 [1 2 3 4 5] 98/2 99/2 [1 3 4 5] 98/4 99/4 [1 3 5] 98/1 99/1 [3 5] 98/5 99/5"},
    {.name = "TalkWithBothFindsJoined", .state = 7041,
     .given = {{kHallStageProgress, 3}, {kHallItem15, 2}, with(kJoinedFinds)}, .handler = 313,
     .said = "98/0 99/0 [1 3 5] 98/5 99/5"},
    {.name = "NobodyToTalkTo", .state = 7041, .given = {{kDoghouseSequenceDone}}, .handler = 313, .said = "11/2"},
    {.name = "NoFindToLookAtYet", .state = 7041, .given = {{kHallStageProgress, 2}}, .handler = 312, .said = "s45"},
    {.name = "LookAtTheFind", .state = 7041, .given = {{kHallStageProgress, 3}}, .handler = 312, .said = "10/0"},
    {.name = "LookWhereTheFindWas", .state = 7041, .given = {{kHallStageProgress, 3}, {kHallItem15, 2}},
     .handler = 312, .said = "10/1"},
    {.name = "NoFindToTakeYet", .state = 7041, .given = {{kHallStageProgress, 2}}, .handler = 310, .said = "9/0"},
    {.name = "NotWhileJosephWatches", .state = 7041, .given = {{kHallStageProgress, 3}}, .handler = 310, .said = "8/0"},
    {.name = "FindIsTakenAndJosephReturns", .state = 7042, .given = {{kHallStageProgress, 3}, {kDoghouseSequenceDone}},
     .handler = 310, .then = {with(kHallFind), {kHallItem15, 2}, {kCloakroomPassageUsed}, {kDoghouseSequenceDone, 0}},
     .leadsTo = 7050, .said = "8/1 8/2"},
    {.name = "FindIsTakenOnce", .state = 7041, .given = {{kHallStageProgress, 3}, {kHallItem15, 2}}, .handler = 310,
     .said = "9/0"},
    {.name = "JosephStaysAwayUntilThen", .state = 7041, .given = {{kHallStageProgress, 3}, {kDoghouseSequenceDone}},
     .handler = 307, .then = {{kCloakroomPassageUsed}}, .leadsTo = 7050},
    {.name = "BowlFindIsHadHereToo", .state = 7041, .handler = 315, .then = {with(kBowlFind)}},
};
// The choices grow with the tries: [3 5] at first, [1 3 5] after one, [1 2 3 4 5] after the
// visitors, and [1 3 5] again once the hall's find is joined. A topic that was used is not offered
// again, and when a single one is left it is spoken without a list, as 98/5 after 98/3 in
// TalkAtFirst. Topic 5 ends the talk even if others remain. The find can be taken at progress 3
// with Joseph away; kHallItem15 at 2 then bars a second one.
STORY_CASES(JosephsHall, kJosephsHall);

// kZuzMetAttendant chooses the opening pair, 98/0 99/0 or 98/1 99/1, and the first talk sets it.
// With picks 3 and 2 the list shrinks from [2 3 4] to [2 4], after which 4 is left alone and
// follows without a list. The item's flag runs the other way from kHallItem15: here 0 means that
// it has been taken.
const StoryCase kCloakroom[] = {
    {.name = "FirstTalk", .state = 7050, .handler = 303, .picks = {3, 2}, .then = {{kZuzMetAttendant}},
     .said = "98/0 99/0 [2 3 4] 98/3 99/3 [2 4] 98/2 99/2 98/4 99/4"},
    {.name = "LaterTalk", .state = 7050, .given = {{kZuzMetAttendant}}, .handler = 303,
     .said = "98/1 99/1 [2 3 4] 98/4 99/4"},
    {.name = "FindIsTaken", .state = 7050, .handler = 311,
     .then = {with(kCloakroomFind), {kCloakroomItem16Present, 0}}, .said = "s18"},
    {.name = "FindIsTakenOnce", .state = 7050, .given = {{kCloakroomItem16Present, 0}}, .handler = 311, .said = ""},
    {.name = "RestoredRag", .state = 7050, .given = {restoredContent(true), {kZuzMetAttendant}}, .handler = 306,
     .said = "4/1"},
    {.name = "NoRagOtherwise", .state = 7050, .given = {restoredContent(false)}, .handler = 306, .said = ""},
    {.name = "RestoredRecords", .state = 7050, .given = {restoredContent(true)}, .handler = 307, .said = "5/0"},
};
// The rag is asked for with the restored content on and off, as it must stay silent without it.
STORY_CASES(Cloakroom, kCloakroom);

// The opening remark 0/0 belongs to the first visit alone, by way of kSideRoomSeen. The cases with
// a handler leave that flag unset and still list neither 0/0 nor the flag, so what they expect is
// the work of the handler and not of the entry.
const StoryCase kSideRoom[] = {
    {.name = "FirstVisit", .state = 7080, .then = {{kSideRoomSeen}}, .said = "0/0"},
    {.name = "LaterVisit", .state = 7080, .given = {{kSideRoomSeen}}, .said = ""},
    {.name = "FindIsTaken", .state = 7080, .handler = 307, .then = {with(kSideRoomFind), {kSideRoomItemPresent, 0}},
     .said = "s18"},
    {.name = "LastRemark", .state = 7080, .handler = 311, .said = "9/0"},
    {.name = "BackToTheCorridor", .state = 7080, .handler = 301, .leadsTo = 7072},
};
// The remark s18 is the same one that goes with the find in the cloakroom, so a change to it shows
// in both tables.
STORY_CASES(SideRoom, kSideRoom);
// clang-format on

}  // namespace
}  // namespace Kestravel
