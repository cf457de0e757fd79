/*
 * Checks the studio grounds, the offices, the backstage and the museum entrance with tables of
 * cases: each gives a state and some facts, runs a handler or picks choices, and names the facts,
 * lines and next state to expect. The scenes hang together through shared facts. The call in 6021
 * sets kEnvelopeAtDoor, 6011 turns that into an envelope in Duz's inventory, and handing it over
 * in 6100 sends Dedizod away, which frees his briefcase. Two tests at the end steer the game step
 * by step, because they depend on moments within an action.
 */
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

using namespace DuzItem;

// These facts switch a flag off, so the 0 has to be written out; a fact without a figure, such as
// {kFilmAtDoor}, sets one. Cases that leave them out expect the early hour and a guard at his
// post.
constexpr Fact kLate = {kStudioEarly, 0}, kNoGuard = {kMuseumGuardPresent, 0};

// clang-format off
const StoryCase kGrounds[] = {
    {.name = "AVoiceAnswersFromBackstage", .state = 6010, .handler = 301, .then = {{kStudioTalkStage}}, .said = "1/0 1/1 1/2"},
    {.name = "TheVoiceHandsOutTheFilmAtTheSecondTry", .state = 6010, .given = {{kStudioTalkStage, 1}}, .handler = 301,
     .then = {{kStudioTalkStage, 2}, {kFilmAtDoor}}, .spots = {{6, 6}}, .said = "1/3 1/4 1/5"},
    {.name = "ThereIsOnlyOneFilm", .state = 6010, .given = {{kStudioTalkStage, 2}}, .handler = 301, .spots = {{6, 0}},
     .said = "1/6"},
    {.name = "TheMuseumIsClosedEarly", .state = 6010, .handler = 304, .said = "4/0"},
    {.name = "AFlyerIsFound", .state = 6010, .handler = 313, .then = {with(kFlyer), {kFlyerTaken}},
     .said = "11/0 11/1"},
    {.name = "TheEnvelopeWaitsAtTheDoor", .state = 6011, .given = {{kEnvelopeAtDoor}},
     .then = {{kEnvelopeAtDoor, 0}, with(kEnvelope)}, .said = "12/1 12/0"},
    {.name = "DuzStaysWhenHeHasTheMultiTool", .state = 6012, .given = {kLate, {kStudioTravelRefused}, with(DuzItem::kMultiTool)},
     .handler = 314, .said = "0/1"},
    {.name = "DuzStaysWhenZuzHasIt", .state = 6012,
     .given = {kLate, {kStudioTravelRefused}, with(ZuzItem::kMultiTool, kOwnerZuz)}, .handler = 314, .said = "0/1"},
    {.name = "DuzMayFetchAForgottenMultiTool", .state = 6012, .given = {kLate, {kStudioTravelRefused}}, .handler = 314,
     .then = {{kTravelOrigin, 6}}, .leadsTo = 65535},
};
// Handler 301 moves kStudioTalkStage from 0 to 1 and from 1 to 2; only the second step puts the
// film at the door, and at 2 nothing more comes. Handler 314 looks for the multi-tool in both
// inventories, and either one keeps Duz here.
STORY_CASES(Scene6010, kGrounds);

const StoryCase kZarizsOffice[] = {
    {.name = "SheIsOnThePhone", .state = 6020, .given = {{kRevival, 2}},
     .then = {{kPhoneAnnouncementHeard}}, .said = "21/0 21/1 21/2 21/3"},
    {.name = "ZarizLetsDuzIn", .state = 6021, .handler = 308, .picks = {2}, .then = {{kZarizMet}}, .leadsTo = 6030,
     .said = "98/0 99/0 [2 3 4 5 6] 98/2 14/0 14/1 14/2"},
    {.name = "NoMagnifierWhileSheHoldsIt", .state = 6021, .handler = 310, .spots = {{6, 0}}, .said = ""},
    {.name = "NoSecondMagnifierOnceZuzHasIt", .state = 6021,
     .given = {{kZarizLeft}, with(ZuzItem::kMagnifier, kOwnerZuz)}, .handler = 310, .said = "8/1"},
    {.name = "SheGivesTheDeskItemAway", .state = 6021, .handler = 312, .then = {with(kZarizDeskItem)},
     .spots = {{7, 0}}, .said = "10/0 10/1 10/2 10/3"},
    {.name = "NobodyProtestsOnceSheHasLeft", .state = 6021, .given = {{kZarizLeft}}, .handler = 312,
     .then = {with(kZarizDeskItem)}, .said = "10/3"},
    {.name = "SheGuardsTheOtherOne", .state = 6021, .handler = 314, .spots = {{8, 8}}, .said = "12/0 12/1 12/2"},
    {.name = "TheGuardedItemIsTaken", .state = 6021, .given = {{kZarizLeft}}, .handler = 314,
     .then = {with(kZarizGuardedItem)}, .said = "12/3"},
    {.name = "TheCoffeeIsSpiked", .state = 6021, .given = {with(kCabinFind), {kBlindManGossipHeard}, {kVavizuzuMet}},
     .handler = 316, .then = {without(kCabinFind), {kVavizuzuCoffee}}, .said = "15/0"},
    {.name = "NoSpikingWithoutTheGossip", .state = 6021, .given = {with(kCabinFind), {kVavizuzuMet}}, .handler = 316},
    {.name = "NoSpikingOfAStrangersCoffee", .state = 6021, .given = {with(kCabinFind), {kBlindManGossipHeard}},
     .handler = 316},
    {.name = "TheRatDrivesHerAway", .state = 6021, .given = {with(kRat)}, .handler = 317,
     .then = {without(kRat), {kZarizLeft}}, .spots = {{5, 0}, {6, 0}}, .said = "16/0 16/1 16/2"},
    {.name = "NoCallBeforeDuzKnowsDedizod", .state = 6021, .given = {{kZarizLeft}, {kCallPrepared}},
     .handler = 321, .said = "20/0"},
    {.name = "TheCallIsPrepared", .state = 6021, .given = {{kZarizLeft}}, .handler = 319, .then = {{kCallPrepared}},
     .said = "18/1"},
    {.name = "TheCallBringsAnEnvelopeToTheDoor", .state = 6021,
     .given = {{kZarizLeft}, {kCallPrepared}, {kDedizodsOfficeSeen}}, .handler = 321,
     .then = {{kPhoneCallMade}, {kEnvelopeAtDoor}}, .said = "20/1 20/2 20/3 20/4 20/5 20/6 20/7"},
    {.name = "OnlyOneCall", .state = 6021,
     .given = {{kZarizLeft}, {kCallPrepared}, {kDedizodsOfficeSeen}, {kPhoneCallMade}}, .handler = 321,
     .said = "20/0"},
};
// kZarizLeft, which the rat brings about, decides most of these: it frees the guarded item and
// silences the protest at the desk. Spiking the coffee needs the find, the gossip and the meeting
// with Vavizuzu; the two refusals leave out one of the last two each. The call needs kCallPrepared
// and kDedizodsOfficeSeen, and kPhoneCallMade bars a second one with 20/0.
STORY_CASES(Scene6020, kZarizsOffice);

const StoryCase kVavizuzusOffice[] = {
    {.name = "PlainCoffeeKeepsHimAtHisDesk", .state = 6030, .given = {{kVavizuzuMet}}, .picks = {14}, .leadsTo = 6021,
     .said = "99/2 99/3 99/5 99/7 99/8 [10 11 12 13 14] 98/14 99/14"},
    {.name = "SpikedCoffeeWouldDriveHimOut", .state = 6030, .given = {{kVavizuzuMet}, {kVavizuzuCoffee, 2}},
     .then = {{kVavizuzuInBathroom}}, .said = "99/2 99/4 99/5 99/7 99/8 99/9 10/0"},
};
// The visits part at the second line, 99/3 or 99/4, by kVavizuzuCoffee. At 2 he is in the bathroom
// before a menu can open, so that case has no picks.
STORY_CASES(Scene6030, kVavizuzusOffice);

const StoryCase kBackstage[] = {
    {.name = "TheLidIsInTheWay", .state = 6040, .given = {restoredContent(true), {StoryFlag::kMultiTool, 1}}, .handler = 315,
     .spots = {{10, 11}}},
    {.name = "WithoutALidTheWireCanBeCut", .state = 6040, .given = {restoredContent(false), {StoryFlag::kMultiTool, 1}},
     .handler = 315, .then = {{kElectricBox, 2}, with(kWire)}, .spots = {{10, 0}, {11, 0}}, .said = "12/0"},
    {.name = "OnlyOneToolCuts", .state = 6040, .given = {{kElectricBox, 1}, {StoryFlag::kMultiTool, 3}}, .handler = 315},
};
// The flag is written StoryFlag::kMultiTool because DuzItem, opened above, has an item of the same
// name. Tool 3 fails even with the box at 1, so it is the tool and not the lid that stops the last
// case.
STORY_CASES(Scene6040, kBackstage);

const StoryCase kMuseumEntrance[] = {
    {.name = "TheGuardStopsDuz", .state = 6052, .handler = 311, .picks = {2}, .said = "8/0 98/0 99/0 [1 3 4 5 2] 98/2"},
    {.name = "TheGuardIsWonOver", .state = 6052, .handler = 314, .then = {{kMuseumUnlocked}},
     .said = "11/5 11/0 11/1 11/2 11/3"},
    {.name = "WinningOverNeedsAGuard", .state = 6052, .given = {kNoGuard}, .handler = 314, .spots = {{7, 1}, {9, 0}},
     .said = "11/5"},
    {.name = "TheDisplayCaseIsEmptied", .state = 6052, .given = {kNoGuard}, .handler = 315,
     .then = {{kDisplayCaseEmptied}, with(kDisplayCaseFind)}, .said = "12/0 12/1"},
    {.name = "TheGuardWatchesTheCase", .state = 6052, .handler = 315, .said = "12/2"},
    {.name = "APlainWireOpensNoLock", .state = 6052, .given = {with(kWire)}, .handler = 316, .said = "13/0"},
};
// The guard works both ways: handler 314 needs him to unlock the museum and stops after 11/5
// without him, while handler 315 empties the case only when he is gone.
STORY_CASES(Scene6050, kMuseumEntrance);

const StoryCase kDedizodsOffice[] = {
    {.name = "DedizodHasTimeForATalk", .state = 6100, .picks = {4, 14, 6},
     .then = {{kDedizodsOfficeSeen}, {kDedizod, 2}},
     .said = "0/0 98/0 99/0 [2 3 4 5 6] 98/4 99/4 [11 12 13 14] 98/14 99/14 [2 3 5 6] 98/6 99/6"},
    {.name = "HeWatchesHisBriefcase", .state = 6100, .given = {{kDedizodsOfficeSeen}}, .handler = 309, .said = "7/0"},
    {.name = "TheBriefcaseIsTaken", .state = 6100, .given = {{kDedizodsOfficeSeen}, {kDedizod, 0}}, .handler = 309,
     .then = {with(kBriefcase), {kBriefcasePresent, 0}}, .said = "7/1"},
    {.name = "TheEnvelopeSendsHimAway", .state = 6100, .given = {{kDedizodsOfficeSeen}, with(kEnvelope)},
     .handler = 311, .then = {without(kEnvelope), {kDedizod, 0}}, .spots = {{3, 0}, {7, 7}},
     .said = "9/0 9/1 9/2 9/3 9/4"},
};
// kDedizod is 2 after the first talk and 0 once the envelope has sent him off. Only at 0 does
// handler 309 hand over the briefcase; before that it says 7/0.
STORY_CASES(Scene6100, kDedizodsOffice);
// clang-format on

TEST(Scene6020, ZarizSearchesForTheMagnifierThatDuzHasTaken) {
  constexpr int kMagnifierSpot = 6, kLookingAway = 35, kSearching = 60;
  StoryGame game(6021);
  // The magnifier is out of reach while she holds it, so the test waits for the frame in which she
  // looks away. The spot is checked before the taking, or its being empty afterwards would prove
  // nothing.
  game.arrive().until([&] { return game.frame(0) == kLookingAway; });
  game.script().call([&] { EXPECT_EQ(game.itemOn(kMagnifierSpot), kMagnifierSpot); });
  game.act(310).until([&] { return game.frame(0) == kSearching; });
  game.visit();
  EXPECT_TRUE(game.room().hasInventoryItem(kMagnifier));
  EXPECT_EQ(game.itemOn(kMagnifierSpot), 0);
}

TEST(Scene6020, EnterEndsAPauseOfTheCallAndNoMore) {
  StoryGame game(6021);
  game.given({{kZarizLeft}, {kCallPrepared}, {kDedizodsOfficeSeen}});
  const auto speaksOnPhone = [&] { return game.room().isPrimarySpeaking(); };
  game.arrive();
  // Waits for a line on the phone to begin and to end, so that Enter falls into the pause. Had the
  // key skipped a line as well, 20/3 would be missing from what is heard afterwards.
  game.act(321).until(speaksOnPhone).until([&] { return !speaksOnPhone(); }).key(Common::kKeyReturn);
  game.watch();
  game.visit();
  EXPECT_EQ(game.said, "20/3 20/4 20/5 20/6 20/7");
}

}  // namespace
}  // namespace Kestravel
