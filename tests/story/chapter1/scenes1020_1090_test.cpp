// The mansion's rooms beyond the entrance hall.
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"
#include "tests/support/formats.h"
#include "tests/support/sample_first_game.h"

namespace Kestravel {
namespace {

using namespace DuzItem;

// clang-format off
const StoryCase kGrateRoom[] = {
    {.name = "UngreasedLeverOnlyJiggles", .state = 1020, .handler = 313, .clicked = 7,
     .spots = {{5, 5}, {13, 1}, {14, 0}, {15, 2}, {16, 1}, {6, 2}, {3, 2}}, .said = "8/0"},
    {.name = "GreasedLeverMovesTheGrate", .state = 1020, .given = {{kLeverGreased}}, .handler = 313, .clicked = 7,
     .then = {{kGrateStage, 1}}, .spots = {{5, 1}, {13, 5}, {15, 2}}, .said = "8/1"},
    {.name = "TheGrateStaysWhereItIs", .state = 1020, .handler = 313, .clicked = 8, .said = "8/2"},
    {.name = "TheFastenedBallWaitsForAStrongMan", .state = 1020, .given = {{kGrateStage, 2}, {kBallFastened}},
     .handler = 313, .clicked = 8, .said = "12/0"},
    {.name = "TheLeverIsGreased", .state = 1020, .handler = 323, .then = {{kLeverGreased}}, .said = "22/0"},
    {.name = "HoistBringsItIntoPlace", .state = 1020, .given = {{kGrateStage, 1}}, .handler = 313, .clicked = 8,
     .then = {{kGrateStage, 2}}, .spots = {{13, 1}, {14, 5}, {15, 5}, {16, 5}}, .said = "s53/0"},
    {.name = "TheGrateMustBeInPlaceForTheBall", .state = 1020, .given = {{kGrateStage, 1}, with(kBallAndChain)},
     .handler = 322, .said = "21/0"},
    {.name = "BallIsFastened", .state = 1020, .given = {{kGrateStage, 2}, with(kBallAndChain)}, .handler = 322,
     .then = {{kBallFastened}, without(kBallAndChain)}, .spots = {{6, 6}, {15, 6}}, .said = "21/1 21/2"},
    {.name = "SomethingLiesUnderTheGrate", .state = 1020, .handler = 304,
     .then = {{kGrateFindDiscovered}, {kGrateFindVisible}}, .said = "3/0"},
    {.name = "TheThingIsOutOfReachUnderTheGrate", .state = 1020, .given = {{kGrateFindVisible}}, .handler = 305,
     .spots = {{3, 3}}, .said = "4/0"},
    {.name = "QuasimodoLiftsTheGrate", .state = 1021,
     .then = {{kGrateLifted}, {kGrateFindDiscovered}, {kGrateFindVisible}}, .spots = {{2, 0}, {3, 3}, {5, 1}, {9, 0}},
     .said = "16/0 16/1 16/2 16/3 16/4"},
    {.name = "QuasimodoLiftsItOnce", .state = 1021, .given = {{kGrateLifted}}, .said = ""},
};
// The cases are steps of one chain, each started from the facts that the step before leaves. With
// kLeverGreased, action 313 on spot 7 brings kGrateStage to 1; the same action on spot 8 takes it
// from 1 to 2; and only at 2 does 322 set kBallFastened and take the ball and chain. The same
// handler serves both spots, so .clicked decides which branch is meant.
STORY_CASES(Scene1020, kGrateRoom);

// kBanquetTable counts what has been taken from the table: 309 brings it from 0 to 1 and gives the
// bowl, 315 brings it from 1 to 2 and gives the shrinking man. State 1030 plays the overheard
// talk, while 1031 enters without it.
const StoryCase kBanquetHall[] = {
    {.name = "GuestsAreOverheard", .state = 1030, .then = {{kBanquetIntroSeen}}, .spots = {{6, 5}, {8, 5}},
     .said = "13/0 14/0 13/1 14/1 0/0"},
    {.name = "BowlBaresTheMan", .state = 1031, .handler = 309, .then = {{kBanquetTable, 1}, with(kBowl)},
     .spots = {{5, 0}, {6, 0}, {8, 8}}},
    {.name = "TheLemonSliceLiesUnderTheMan", .state = 1031, .given = {{kBanquetTable, 1}}, .handler = 315,
     .then = {{kBanquetTable, 2}, with(kShrinkingMan)}, .spots = {{6, 6}, {8, 6}}, .said = "12/0 11/0"},
};
STORY_CASES(Scene1030, kBanquetHall);

// kGorillaCord has three values here. At 0 action 305 only gets the remark 3/0, and 316 raises it
// to 1. At 2 action 316 must change nothing and say nothing.
const StoryCase kGorillaRoom[] = {
    {.name = "TheCordMustBeSetUpFirst", .state = 1041, .handler = 305, .spots = {{11, 5}}, .said = "3/0"},
    {.name = "CordIsSetUp", .state = 1041, .handler = 316, .then = {{kGorillaCord, 1}}, .spots = {{11, 3}},
     .said = "13/0"},
    {.name = "TakenCordIsNotSetUpAgain", .state = 1041, .given = {{kGorillaCord, 2}}, .handler = 316,
     .spots = {{3, 0}, {11, 5}}, .said = ""},
};
STORY_CASES(Scene1040, kGorillaRoom);

// In .said, brackets hold the choices a menu offers, and a picked choice n is heard as 98/n
// answered by 99/n. The greeting is 98/0 at the first meeting and 98/1 once kDuzMetAttendant is
// set. A choice that was picked is missing from the next menu: after 12, the list [9 10 11 12 13
// 14 15] comes back as [9 10 11 13 14 15]. When .picks is used up, the talk closes with 98/7 99/7.
const StoryCase kCloakroom[] = {
    {.name = "TheAttendantGivesAPerformance", .state = 1050, .handler = 303, .picks = {2}, .then = {{kDuzMetAttendant}},
     .said = "98/0 99/0 [2 3 4 5 6 7] 98/2 99/2 98/8 99/8 98/16 99/16 [3 4 5 6 7] 98/7 99/7"},
    {.name = "TheWayToEgyptIsNotedOnce", .state = 1050, .given = {{kDuzMetAttendant}, knowsTheWay(kTravelToEgypt)},
     .handler = 303, .picks = {6, 12},
     .said = "98/1 99/1 [2 3 4 5 6 7] 98/6 99/6 [9 10 11 12 13 14 15] 98/12 99/12 [9 10 11 13 14 15] 98/7 99/7"},
    {.name = "TheAttendantHintsAtTheMine", .state = 1050, .given = {{kDuzMetAttendant}}, .handler = 303,
     .picks = {6, 11}, .then = {{kMineHintHeard}},
     .said = "98/1 99/1 [2 3 4 5 6 7] 98/6 99/6 [9 10 11 12 13 14 15] 98/11 99/11 [9 10 12 13 14 15] 98/7 99/7"},
    {.name = "TheTicketBringsAPackageToOpen", .state = 1050, .given = {with(kCloakroomTicket)}, .handler = 308,
     .then = {without(kCloakroomTicket), with(kPackage)}, .said = "6/0 6/1 6/2"},
};
STORY_CASES(Scene1050, kCloakroom);

// The ticket can be taken only while kSlimeDripping is set; taking it clears that flag and brings
// kTicketStage to 2, else 8/1 is said. The paper is given once: picks 2 and 6 hand it over, but
// with kPocketPaperTaken set, pick 2 leads to [7 8] and 6 is not offered. With kJuniorTraded set,
// Junior's answers 2/1 and 2/2 give way to 2/3 and 2/4.
const StoryCase kLaboratory[] = {
    {.name = "InvisibleManGivesHisPaper", .state = 1061, .given = {{kTicketStage, 2}}, .handler = 307, .picks = {2, 6},
     .then = {{kInvisibleManMet}, {kPocketPaperTaken}, with(kPocketPaper)}},
    {.name = "InvisibleManHasOnePaper", .state = 1061, .given = {{kTicketStage, 2}, {kPocketPaperTaken}},
     .handler = 307, .picks = {2}, .then = {{kInvisibleManMet}},
     .said = "98/0 99/0 [2 3 4 5] 98/2 99/2 [7 8] 98/5 99/5"},
    {.name = "MoscaHasNothingToGive", .state = 1061, .given = {{kTicketStage, 2}}, .handler = 305, .picks = {5},
     .then = {{kMoscaMet}}, .said = "96/0 97/0 [2 3 4 5 6 7] 96/5 97/5 96/8 97/8 [2 3 4 6 7] 96/7 97/7"},
    {.name = "TheTicketIsInReachOnlyWhileSlimeDrips", .state = 1061, .handler = 311, .said = "8/1"},
    {.name = "TheTicketIsTakenOutOfTheSlime", .state = 1061, .given = {{kSlimeDripping}}, .handler = 311,
     .then = {{kTicketStage, 2}, {kSlimeDripping, 0}, with(kCloakroomTicket)}, .said = "8/0"},
    {.name = "JuniorWouldTradeForASaltShaker", .state = 1061, .given = {{kTicketStage, 2}}, .handler = 303,
     .said = "1/0 2/0 1/1 2/1 2/2 1/2"},
    {.name = "JuniorAfterTheTrade", .state = 1061, .given = {{kTicketStage, 2}, {kJuniorTraded}}, .handler = 303,
     .spots = {{7, 4}, {8, 3}}, .said = "1/0 2/3 1/1 2/4 1/2"},
};
STORY_CASES(Scene1060, kLaboratory);

// Spencer moves at random, so kSpencerBlocksWay may end either way and is marked byChance where a
// visit is long enough to change it. Choice 13 is shown ahead of 12 and is gone once it has been
// picked; with kShakerHintHeard given from the start, the second menu does not have it either.
const StoryCase kSpencersRoom[] = {
    {.name = "KitchenIsShut", .state = 1070, .handler = 302, .spots = {{9, 9}}, .said = ""},
    {.name = "SpencerGoesOnWhereHeLeftOff", .state = 1070, .given = {{kSpencerProgress, 2}, {kShakerHintHeard}},
     .handler = 305, .picks = {6}, .then = {{kSpencerMet}, byChance(kSpencerBlocksWay)},
     .said = "96/0 97/0 [2 4 5 6 7] 96/6 97/6 [8 9 10 11 12] 96/7 97/7"},
    {.name = "SpencerHintsAtASaltShaker", .state = 1070, .given = {{kSpencerProgress, 3}}, .handler = 305,
     .picks = {4, 13}, .then = {{kSpencerMet}, {kShakerHintHeard}, byChance(kSpencerBlocksWay)},
     .said = "96/0 97/0 [2 4 6 7] 96/4 97/4 [8 9 10 11 13 12] 96/13 97/13 [8 9 10 11 12] 96/7 97/7"},
    {.name = "QuasimodoWaitsForTheBall", .state = 1070, .given = {{kGrateStage, 2}}, .handler = 311, .picks = {4},
     .then = {{kQuasimodoMet}, byChance(kSpencerBlocksWay)},
     .said = "98/0 99/0 [2 3 4 5] 98/4 99/4 [7 9 10] 98/5 99/5"},
    {.name = "StandIsTaken", .state = 1070, .handler = 309,
     .then = {{kMicrophoneStandTaken}, with(kMicrophoneStand), byChance(kSpencerBlocksWay)}, .spots = {{5, 8}}},
};
STORY_CASES(Scene1070, kSpencersRoom);

// kFrancoisStage goes to 1 by talk and to 2 by the gas, which also turns the gas balloon into an
// empty one. At 2 the full balloon is kept and only s19 is said. The last two cases make the same
// picks, 3 and 7: with restored content the menu [8 9] follows, without it 98/9 99/9 comes unasked
// and the talk returns to [2 4 5 6].
const StoryCase kKitchen[] = {
    {.name = "FrancoisGuardsThePantry", .state = 1081, .handler = 303, .spots = {{2, 0}, {8, 3}}, .said = "2/0"},
    {.name = "TheGasDrivesFrancoisOut", .state = 1081, .given = {with(kGasBalloon)}, .handler = 314,
     .then = {{kFrancoisStage, 2}, without(kGasBalloon), with(kBalloon)}, .spots = {{2, 2}, {3, 2}, {8, 0}},
     .said = "12/0 12/2 12/3 12/1"},
    {.name = "GasIsKeptOnceHeIsGone", .state = 1081, .given = {{kFrancoisStage, 2}, with(kGasBalloon)}, .handler = 178,
     .said = "s19"},
    {.name = "TalkDoesNotMoveFrancois", .state = 1081, .given = {restoredContent(true)}, .handler = 305,
     .picks = {3, 7}, .then = {{kFrancoisStage, 1}},
     .said = "98/0 99/0 [2 3 4 5 6] 98/3 99/3 [7 9] 98/7 99/7 [8 9] 98/6 99/6"},
    {.name = "NorDoesTalkWithoutTheRestoredQuestion", .state = 1081, .given = {restoredContent(false)}, .handler = 305,
     .picks = {3, 7}, .then = {{kFrancoisStage, 1}},
     .said = "98/0 99/0 [2 3 4 5 6] 98/3 99/3 [7 9] 98/7 99/7 98/9 99/9 [2 4 5 6] 98/6 99/6"},
};
STORY_CASES(Scene1080, kKitchen);
// clang-format on

TEST(Scene1020, BorrowsQuasimodosLinesAndKeepsItsOwn) {
  // The lift in state 1021 must take its lines from text 16 of stage 107, while action 317 must
  // take text 16 from the room's own stage.
  StoryGame game(1021);
  // Each made-up line carries its own numbers, so what is said tells which record it was read
  // from.
  const auto line = [](int text, int variant) { return Common::format("Line %d/%d", text, variant); };
  // Stage 107 holds five variants under 16, but their words say 70. The lift is therefore heard as
  // 70/0 to 70/4 and the room's own line as 16/0; if both came from one stage, the numbers would
  // agree.
  const TextLines::Cues lift = {{16, {line(70, 0), line(70, 1), line(70, 2), line(70, 3), line(70, 4)}}};
  game.data().set(kTextArchive, textArchive({.stage = line,
                                             .fixed = [&](int record) { return line(0, record); },
                                             .items = {"Item"},
                                             .spots = {"Spot"},
                                             .ownStages = {{107, lift}}}));
  game.watch();
  game.act(317);
  game.watch();
  game.visit();
  EXPECT_EQ(game.said, "70/0 70/1 70/2 70/3 70/4 16/0");
}

TEST(Scene1020, TheRestingGrateDoesNotShowBehindTheMovingOne) {
  constexpr uint16 kPullLever = 313;
  constexpr uint8 kHoistLever = 8, kRestingChunk = 7, kMovingChunk = 15, kResting = 9;
  constexpr Common::Point kCorner = {100, 20};
  Graphics::ManagedSurface resting = FirstSample::blank(20, 20), moving = resting;
  resting.fillRect(resting.bounds(), kResting);
  // Only two opposite corner pixels are set. The middle of the moving picture, where shown()
  // looks, stays empty, so a resting grate left behind it would be seen there.
  moving.bytes.front() = moving.bytes.back() = 1;

  StoryGame game(1020);
  game.data().setChunk("RESOURCE.A02", kRestingChunk, blockList(resting, kCorner));
  game.data().setChunk("RESOURCE.A02", kMovingChunk, stripSprite(Frames(21, moving), kCorner));
  // Reads the scene at (110, 30), inside the 20 by 20 square that both pictures share.
  const auto shown = [&] { return *game.room().surfaces().scene().getBasePtr(kCorner.x + 10, kCorner.y + 10); };
  // Waiting for the moving chunk in the overlay makes sure that the next check falls into the
  // movement and not before it.
  game.act(kPullLever, kHoistLever).until([&] { return game.room().overlay().layer.chunk == kMovingChunk; });
  game.script().wait(100).call([&] { EXPECT_EQ(shown(), 0); });
  // Once the action is over the resting grate must be drawn again, so hiding it may last only as
  // long as the movement.
  game.watch().call([&] { EXPECT_EQ(shown(), kResting); });
  game.visit();
}

// The two positions lie one pixel apart: at x 217 the figure holds frame 72, at 218 it lets go.
TEST(Scene1030, TheLargeFigureHoldsItsReactionWhileDuzIsNear) {
  StoryGame game(1031);
  game.arrive().call([&] { game.room().setActiveActorPose({217, 367}); });
  // The full second of waiting tells a held frame from one that is merely passing, since frame 72
  // must still be there at its end.
  game.script().until([&] { return game.frame(0) == 72; }).wait(1000).call([&] {
    EXPECT_EQ(game.frame(0), 72);
    game.room().setActiveActorPose({218, 367});
  });
  game.script().until([&] { return game.frame(0) == 0; }, 200);
  // After frame 36 the figure is back at 28 within 200 ms, so with Duz away its frames loop and do
  // not run on to 72.
  game.script().until([&] { return game.frame(0) == 36; }).until([&] { return game.frame(0) == 28; }, 200);
  game.visit();
}

// One action is tried at two moments of the drip. Late, at frame 31 of Mosca's layer, it gets 8/1
// and no ticket; right after the spot has become the ticket's, it gets 8/0 and the ticket.
TEST(Scene1060, TheTicketCanBeTakenOnlyEarlyInADrip) {
  constexpr uint16 kTakeTicket = 311;
  constexpr uint8 kTicketSpot = 7, kMoscaSpot = 4, kMoscaLayer = 2;
  StoryGame game(1061);
  const auto holdsTicket = [&] { return game.room().hasInventoryItem(kCloakroomTicket); };

  game.arrive().until([&] { return game.frame(kMoscaLayer) == 31; }, 300'000);
  game.act(kTakeTicket);
  game.watch().call([&] { EXPECT_FALSE(holdsTicket()); });
  // The spot must first go back to Mosca. Without this wait the next one could be met by the drip
  // that is still running, and the second try would again come late.
  game.script().until([&] { return game.itemOn(kTicketSpot) == kMoscaSpot; });
  // The limit is long because the room has to come round to another drip by itself.
  game.script().until([&] { return game.itemOn(kTicketSpot) == kTicketSpot; }, 300'000);
  game.act(kTakeTicket);
  game.watch().call([&] {
    EXPECT_TRUE(holdsTicket());
    // With the ticket gone the spot belongs to Mosca again at once.
    EXPECT_EQ(game.itemOn(kTicketSpot), kMoscaSpot);
  });
  game.visit();
  EXPECT_EQ(game.said, "8/1 8/0");
}

TEST(Scene1070, SpencerFreesTheSpotBeforeHeAnswers) {
  constexpr uint16 kTalkToSpencer = 305;
  constexpr uint8 kBlockedSpot = 3;
  StoryGame game(1070);
  game.act(kTalkToSpencer).until([&] { return game.room().dialogueMenuOnScreen() != nullptr; });
  // Escape is held back until Spencer stands in the way, which shows as no item on the spot. Only
  // then is there something to free before he speaks.
  game.script().until([&] { return game.itemOn(kBlockedSpot) == 0; }, 300'000).key(Common::kKeyEscape);
  // The check falls on the first moment of his speech. If the spot were freed only after the
  // answer, it would still be empty here.
  game.script().until([&] { return game.room().isPrimarySpeaking(); }).call([&] {
    EXPECT_EQ(game.itemOn(kBlockedSpot), kBlockedSpot);
  });
  game.visit();
}

TEST(Scene1090, TheBrainStaysInTheLightUntilItIsTaken) {
  constexpr uint16 kSwitch = 304, kTakeBrain = 307, kLookAtBrain = 308;
  constexpr uint8 kBrainSpot = 4;
  StoryGame game(1090);
  // The second value tells whether the brain can be reached after the step. The light starts off,
  // so the switch shows the brain, hides it and shows it again; once it has been taken, two more
  // presses must not bring it back.
  const std::pair<uint16, bool> steps[] = {
      {kSwitch, true},     {kLookAtBrain, true}, {kSwitch, false}, {kSwitch, true},
      {kTakeBrain, false}, {kSwitch, false},     {kSwitch, false},
  };
  game.arrive().call([&] { EXPECT_EQ(game.itemOn(kBrainSpot), 0); });
  for (const auto &step : steps) {
    game.act(step.first);
    // This runs in visit(), after the loop has ended. Catching step by reference still works
    // because it refers to an element of the array, which lives to the end of the test; the
    // printed difference is the index of the step.
    game.watch().call([&] { EXPECT_EQ(game.itemOn(kBrainSpot) == kBrainSpot, step.second) << &step - steps; });
  }
  game.visit();
  EXPECT_TRUE(game.state().hasInventoryItem(kOwnerDuz, kBrain));
}

TEST(Scene1090, TheSwitchExchangesPictureAndColours) {
  constexpr uint16 kSwitch = 304;
  constexpr byte kDarkValue = 7;
  StoryGame game(1090);
  // Chunks 5 and 6 are filled with one telling value, so the first byte of the picture and of the
  // palette shows whether the dark set is in use. The palette's 768 bytes are 256 colours of three
  // parts.
  game.data().setChunk("RESOURCE.A09", 5, Bytes(16, kDarkValue));
  game.data().setChunk("RESOURCE.A09", 6, Bytes(768, kDarkValue));
  const auto expectDark = [&](bool dark) {
    // dark is copied into the step, since the parameter is gone by the time the step runs.
    return [&, dark] {
      SceneSurfaceState &surfaces = game.room().surfaces();
      EXPECT_EQ(surfaces.background().pixels[0] == kDarkValue, dark);
      EXPECT_EQ(surfaces.palette()[0] == kDarkValue, dark);
      // The light value is negative, so it is read as a signed byte: -25 in the dark and -6 in the
      // light.
      EXPECT_EQ(int8(surfaces.actorLight()[1]), dark ? -25 : -6);
    };
  };
  game.arrive().call(expectDark(true));
  for (bool dark : {false, true}) {
    game.act(kSwitch);
    game.watch().call(expectDark(dark));
  }
  game.visit();
}

}  // namespace
}  // namespace Kestravel
