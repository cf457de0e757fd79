// The rooms behind the corridor's doors: Vorezuvu's, Dracula's, Darirorod's and the coffin chamber.
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

using DuzItem::kMace, DuzItem::kMirror, DuzItem::kPokerPrize, DuzItem::kSlimmingTreatment, DuzItem::kSteak;

// clang-format off
const StoryCase kCardRoomCases[] = {
    {.name = "NoGameWithoutCards", .state = 4061, .handler = 316, .picks = {2, 8, 18, 23}, .then = {{kVorezuvuMet}},
     .said = "98/0 99/0 [2 5 7] 98/2 99/2 [8 9 10 11] 98/8 99/8 [17 18 19] 98/18 99/18 [23 24] 98/23 99/22 [5 7] 98/7 99/7"},
    {.name = "SheWinsAsLongAsThereIsNoMirror", .state = 4061,
     .given = {{kVorezuvuMet}, {kPokerGames, 2}, {kDarirorodsRoomStage}}, .handler = 316, .picks = {4},
     .then = {{kPokerGames, 3}}, .said = "98/1 99/1 [2 4 5 6 7] 98/4 99/4 97/0 97/1 98/25 15/0 15/1 15/2"},
    {.name = "TheMirrorWinsTheGame", .state = 4061, .given = {{kVorezuvuMet}, {kPokerGames}, {kCardStage, 2}},
     .handler = 316, .picks = {4}, .then = {{kPokerWon}, with(kPokerPrize), {kPokerGames, 2}},
     .said = "98/1 99/1 [2 4 5 7] 98/4 99/4 97/0 98/25 15/3 15/4"},
    {.name = "TheMirrorWinsTheLastGameThatCounts", .state = 4061, .given = {{kVorezuvuMet}, {kPokerGames, 60}, {kCardStage, 2}},
     .handler = 316, .picks = {4}, .then = {{kPokerWon}, with(kPokerPrize)}},
    {.name = "TheMirrorHelpsOnlyAfterAGame", .state = 4061, .given = {with(kMirror)}, .handler = 319, .said = "17/0"},
    {.name = "TheMirrorIsInstalled", .state = 4061, .given = {with(kMirror), {kPokerGames}, {kCardStage}},
     .handler = 319, .then = {without(kMirror), {kCardStage, 2}}, .said = "17/1 17/2"},
    {.name = "FirstCard", .state = 4061, .handler = 305, .then = {{kCardStage}, with(DuzItem::kFirstCard)},
     .spots = {{3, 0}, {4, 4}, {10, 0}}, .said = "s20"},
    {.name = "TheMirrorStays", .state = 4061, .given = {{kCardStage, 2}}, .handler = 305, .spots = {{3, 3}, {4, 3}, {10, 3}}, .said = "4/0"},
    {.name = "SecondCardIsLookedAt", .state = 4061, .handler = 311, .then = {{kSecondCard}}, .said = "9/0"},
    {.name = "SpanishDemoEndsOnlyOnce", .state = 4060, .edition = Edition::kSpanishDemo, .given = {{kCardRoomSeen}}, .said = ""},
};

// kDraculaProgress orders this room. State 4091 sets it to 1 when the coffin fits; at 1, handler
// 305 gives the body part and moves to 2; at 3 the slimming treatment is thrown out of the window,
// and the talk by 308 moves on to 4. The treatment stays with Duz if it is offered earlier.
// DraculaIsGoneOnTheNextVisit clears kDraculaShown on arrival, so he has to be raised anew.
const StoryCase kTrophyRoomCases[] = {
    {.name = "DraculaIsGoneOnTheNextVisit", .state = 4070, .given = {{kDraculaShown}, {kTrophyRoomSeen}},
     .then = {{kDraculaShown, 0}}, .spots = {{6, 0}}},
    {.name = "DraculaRises", .state = 4070, .handler = 305, .then = {{kDraculaShown}}, .spots = {{6, 6}},
     .pose = {{315, 366, kUpRight}}, .said = "4/1 4/2"},
    {.name = "TheTrophyBaseGivesABodyPart", .state = 4070, .given = {{kDraculaProgress, 1}}, .handler = 305,
    .then = {{kDraculaProgress, 2}, with(DuzItem::kFirstBodyPart), {kTrophyRoomPartGiven}, {kPartReward}, {kPartRewardCopy}},
     .said = "22/0 22/1"},
    {.name = "DraculaThrowsSomethingOutOfTheWindow", .state = 4070,
     .given = {with(kSlimmingTreatment), {kDraculaProgress, 3}}, .handler = 318,
     .then = {without(kSlimmingTreatment), {kThrownItem}}, .said = "16/0 16/1"},
    {.name = "ThePartIsGivenOnce", .state = 4070, .given = {{kDraculaProgress, 2}, {kTrophyRoomPartGiven}}, .handler = 305, .said = "102/0"},
    {.name = "NoPartWhileHeIsBack", .state = 4070, .given = {{kDraculaProgress, 3}}, .handler = 305},
    {.name = "HeOffersTheSlimmingTreatment", .state = 4070, .given = {with(kSlimmingTreatment)}, .handler = 318,
     .said = "16/0"},
    {.name = "LaterTalk", .state = 4070, .given = {{kDraculaProgress, 3}, {kProgressRemarks}}, .handler = 308,
     .then = {{kDraculaProgress, 4}, {kProgressRemarks, 2}}, .pose = {{200, 470, kDown}}},
};

// kDarirorod is 2 while she sleeps and 0 after the stake. Pills raise kDarirorodsRoomStage to 2,
// and it takes the next arrival to turn that into sleep and set the stage back to 1. The stake
// needs her asleep, the exchange of coffins needs her gone. In SpecialTopic entry 4 leaves the
// menu after use, [3 4 5 6 7] becoming [3 5 6 7], but a later talk with kDarirorodTalk at 2 offers
// it again.
const StoryCase kDarirorodCases[] = {
    {.name = "SheHasFallenAsleep", .state = 4080, .given = {{kDarirorodsRoomStage, 2}, restoredContent(true)},
     .then = {{kDarirorodsRoomStage, 1}, {kDarirorod, 2}}, .spots = {{8, 3}, {11, 0}, {16, 8}}, .said = "22/0"},
    {.name = "ThePillsWorkByTheNextVisit", .state = 4080, .given = {with(DuzItem::kPills)}, .handler = 324,
     .then = {without(DuzItem::kPills), {kDarirorodsRoomStage, 2}}, .said = "19/0"},
    {.name = "SpecialTopic", .state = 4080, .handler = 315, .picks = {4, 8, 15, 10, 7}, .then = {{kDarirorodTalk, 2}},
     .said = "98/0 99/0 98/1 99/1 [3 4 5 6 7] 98/4 99/4 [8 9 10] 98/8 99/8 [14 15 16 17 10] 98/15 99/14 [16 17 10] "
             "98/10 99/10 [3 5 6 7] 98/7 99/7"},
    {.name = "LaterTalk", .state = 4080, .given = {{kDarirorodTalk, 2}}, .handler = 315, .said = "98/2 99/2 [3 4 5 6 7] 98/7 99/7"},
    {.name = "NoTalkInHerSleep", .state = 4080, .given = {{kDarirorod, 2}}, .handler = 315, .said = "23/0"},
    {.name = "SheRefusesAnOffer", .state = 4080, .handler = 326, .said = "21/0 20/1"},
    {.name = "NoStakeWhileAwake", .state = 4080, .given = {with(kMace)}, .handler = 323, .said = "18/3"},
    {.name = "StakeLeavesTheGumDrop", .state = 4080, .given = {with(kMace), {kDarirorod, 2}}, .handler = 323,
     .then = {{kDarirorod, 0}, {kGumDropPresent}}, .spots = {{10, 10}, {16, 3}}, .said = "18/1 18/2"},
    {.name = "OneSteakAtATime", .state = 4080, .given = {with(kSteak)}, .handler = 322, .said = "17/1"},
    {.name = "TheCoffinsAreExchanged", .state = 4080, .given = {{kDarirorod, 0}}, .handler = 306,
     .then = {{kCoffinsExchanged}, {kWideCoffinPlaced}}, .said = "4/1 4/3"},
    {.name = "NoExchangeWhileSheLives", .state = 4080, .given = {{kDarirorod, 2}}, .handler = 306, .said = "4/0"},
};

// The exchange sets the same two flags from this side as from 4080, with a different last line.
// Luring Dracula leads through 4051, and the return at 4091 depends on kWideCoffinPlaced: with it
// the lure succeeds and kDraculaProgress becomes 1; without it 8/7 asks for a wider coffin and he
// can be lured again. After kCoffinReturnDone, 309 merely gets the answer s80/1.
const StoryCase kCoffinChamberCases[] = {
    {.name = "ExchangeFromThisSide", .state = 4090, .given = {{kDarirorod, 0}}, .handler = 305,
     .then = {{kCoffinsExchanged}, {kWideCoffinPlaced}}, .spots = {{5, 3}}, .said = "4/1 4/2"},
    {.name = "TheOrganIsPlayed", .state = 4090, .handler = 304, .then = {{kOrganPlayed}}, .pose = {{660, 373, kUpLeft}},
     .said = "3/0 3/1"},
    {.name = "DraculaIsLuredByTheMusic", .state = 4090, .handler = 309, .then = {{kCoffinCutsceneBegun}},
     .leadsTo = 4051, .said = "8/0 8/1 8/2 8/3 8/5"},
    {.name = "DraculaIsLuredAgain", .state = 4090, .given = {{kCoffinCutsceneBegun}, {kWideCoffinPlaced}},
     .handler = 309, .leadsTo = 4051, .said = "8/2 8/4 8/6"},
    {.name = "DraculaIsOutOfTheWay", .state = 4091, .given = {{kWideCoffinPlaced}},
     .then = {{kCoffinReturnDone}, {kDraculaProgress}}, .said = "8/8"},
    {.name = "DraculaNeedsAWiderCoffin", .state = 4091, .spots = {{5, 0}}, .said = "8/7"},
    {.name = "NoLureAfterSuccess", .state = 4090, .given = {{kCoffinReturnDone}}, .handler = 309, .said = "s80/1"},
};
// clang-format on
STORY_CASES(Scene4060, kCardRoomCases);
STORY_CASES(Scene4070, kTrophyRoomCases);
STORY_CASES(Scene4080, kDarirorodCases);
STORY_CASES(Scene4090, kCoffinChamberCases);

TEST(Scene4060, AfterHisWinOneLineTurnsIntoAnother) {
  StoryGame game(4061);
  game.given({{kPokerWon}, {kVorezuvuMet}});
  game.arrive();
  game.act(316);
  game.player.follow("answer 1 1 2").until([&] { return game.room().speech().secondary.active(); });
  game.watch();
  game.visit();
  EXPECT_EQ(game.said, "98/21 99/19 [5 7] 98/7 99/7");  // the line that he chose would have ended the talk
}

// Handler 305 comes first because Dracula must have risen before 308 can talk to him. Entry 5
// opens [13 14 15] and is gone from the menu afterwards. The comparison is with the end of the
// text, since the lines of his rising stand before it.
TEST(Scene4070, DraculaOffersTopicsThatDuzHasMet) {
  StoryGame game(4070);
  game.given({{kDarirorodTalk}});
  game.arrive();
  game.act(305);
  game.watch();
  game.act(308);
  game.watch({5, 15});
  game.visit();
  EXPECT_TRUE(game.said.ends_with("99/0 [2 3 4 5 6 7] 98/5 99/5 [13 14 15] 98/15 99/15 [2 3 4 6 7] 98/7 99/7"))
      << game.said;
}

TEST(Scene4070, TheViewStaysOnDraculaUntilHeHasSpoken) {
  constexpr int kLeftmost = 88;
  StoryGame game(4070);
  game.arrive();
  // The second condition does two jobs: each time it is asked, it checks that the view is still at
  // 88, and it ends the wait when the actor walks. A view that left early and came back could so
  // be noticed, which one check at the end would miss.
  game.act(305).until([&] { return game.room().viewportXOffset() == kLeftmost; }).wait(50).until([&] {
    EXPECT_EQ(game.room().viewportXOffset(), kLeftmost);
    return game.room().actor().walking();
  });
  game.visit();
}

TEST(Scene4070, DraculaMuttersBesideThePlayerAndLowersHisHand) {
  constexpr unsigned kDraculaLayer = 2;
  StoryGame game(4070);
  game.given({{kDraculaProgress, 4}});
  const auto mutters = [&] { return game.room().isRealtimeSpeechActive(); };
  // The muttering comes in its own time, hence the long limit. Frames below 11 are asked for
  // because 11 is the lowered hand, the last of the positions awaited below.
  game.arrive().until([&] { return mutters() && game.frame(kDraculaLayer) < 11; }, 600'000);
  // Muttering is background speech, so the player must still be able to act during it.
  game.script().call([&] { EXPECT_FALSE(game.room().gameplayActionInputBlocked()); });
  // The hand must pass these frames in this order. The position is captured by value because the
  // condition is asked later, when the loop variable no longer exists.
  for (int position : {3, 4, 5, 11})
    game.script().until([&, position] { return game.frame(kDraculaLayer) == position; }, 5000);
  game.visit();
}

// After the pills, kDarirorodsRoomStage is 2 and the next visit would put her to sleep. A load
// enters the room again too, so the state is compared to show that the load has not used up that
// step.
TEST(Scene4080, ALoadIsNoVisitByWhichThePillsWork) {
  StoryGame game(4080);
  game.arrive().call([&] { game.room().addInventoryItem(DuzItem::kPills); });
  game.act(324);
  game.watch();
  game.save();
  game.loadAndCompare();
  game.boot();
}

TEST(Scene4080, TheInsertGivesViewAndColoursBack) {
  StoryGame game(4080);
  game.given({{kDarirorod, 0}});
  // The chunk is filled with 33 so that colour 2 tells when the insert's palette is in use.
  game.data().setChunk("RESOURCE.D08", 28, Bytes(kPaletteBytes, 33));
  const auto colour = [&](uint8 index) { return game.room().surfaces().colour(index); };
  Rgb6 roomColour;
  int roomView = 0;
  // The room's colour and view are noted after a wait, when the arrival has settled, as values to
  // compare with after the insert.
  game.arrive().wait(1000).call([&] {
    roomColour = colour(2);
    roomView = game.room().viewportXOffset();
  });
  game.act(306)
      .until([&] {
        // This colour marks the insert as shown. Its view is then at 112, and colour 176 is black
        // although the chunk holds 33 throughout, so not all colours come from the chunk.
        return colour(2) == Rgb6{33, 33, 33};
      })
      .call([&] {
        EXPECT_EQ(game.room().viewportXOffset(), 112);
        EXPECT_EQ(colour(176), Rgb6());
      });
  game.watch().call([&] {
    EXPECT_EQ(colour(2), roomColour);
    EXPECT_EQ(game.room().viewportXOffset(), roomView);
  });
  game.visit();
}

// With chunk 19 empty the exchange stops after its first line: 4/1 is said, 4/2 is not, and
// kCoffinsExchanged stays unset, so the coffins count as untouched.
TEST(Scene4090, AnInsertWithoutItsDataChangesNothing) {
  StoryGame game(4090);
  game.given({{kDarirorod, 0}});
  game.data().setChunk("RESOURCE.D09", 19, {});
  game.arrive();
  game.act(305);
  game.watch();
  game.visit();
  EXPECT_EQ(game.said, "4/1");
  EXPECT_FALSE(game.state().flag(kCoffinsExchanged));
  // The whole list is compared, so a second warning would fail the test as well as a missing one.
  EXPECT_EQ(game.takeWarnings(),
            Common::Array<Common::String>{"Scene 4090 coffin insert is missing RESOURCE.D09 chunk 19"});
}

}  // namespace
}  // namespace Kestravel
