// The talker's room 3050, the globe room 3060, the laboratory 3070 and the storm 3110.
#include "chapter3/globe_code.h"
#include "chapter3/storm_effects.h"
#include "interface/inventory_handlers.h"
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

using namespace DuzItem;
using InventoryHandler::kAssembleBody;

// clang-format off
const StoryCase kTalkerCases[] = {
    {.name = "DuzOpensTheTalk", .state = 3051, .handler = 307, .picks = {2, 7},
     .said = "98/0 99/0 [1 2 3 4 5 6 7] 98/2 99/2 [1 3 4 5 6 7] 98/7 99/7"},
    {.name = "LearnsAName", .state = 3051, .handler = 304, .then = {{kTalkersRoomNameLearned}}},
};
// Spots 2 and 12 both show the wall, 7, until kSecretDoor is 2; then 2 holds the door and 12 is
// empty. Reading the second title adds 2 to kGlobeRemarks, 8 becoming 10, so the mark already
// there is kept.
const StoryCase kGlobeCases[] = {
    {.name = "WallHidesTheDoor", .state = 3060, .spots = {{2, 7}, {12, 7}}},
    {.name = "SecondTitleIsRead", .state = 3060, .given = {{kGlobeRemarks, 8}}, .handler = 307,
     .then = {{kGlobeRemarks, 10}}, .said = "5/0"},
    {.name = "ButtonsRestOnceItIsOpen", .state = 3061, .given = {{kSecretDoor, 2}}, .handler = 318,
     .spots = {{2, 2}, {12, 0}}, .said = "14/1"},
};
// kOperatingTable goes from 0 to 1 with the body and to 2 with the brain, and the brain is refused
// before the body lies there. Serum needs kDiaryRead, and each ingredient adds one to kSerumDoses.
// Handler 317 wants power, five doses and sunglasses. Power is asked for first: its case lacks the
// doses and the glasses too, yet gets s76/0. After a first try, kRevival 1, the brain is needed as
// well. States 3071 and 3072 play out on arrival without a handler.
const StoryCase kLabCases[] = {
    {.name = "AToolLiesBehindTheDoor", .state = 3070, .given = {{kRevivalLabDoorOpen}}, .handler = 309,
     .then = {{kToolBehindDoor, 1}}, .spots = {{9, 9}, {10, 0}}, .said = "8/1"},
    {.name = "ShutDoorHidesTheTool", .state = 3070, .given = {{kRevivalLabDoorOpen}, {kToolBehindDoor, 1}},
     .handler = 311, .then = {{kRevivalLabDoorOpen, 0}}, .spots = {{9, 8}}},
    {.name = "TheDiaryMustBeReadForTheSerum", .state = 3070, .given = {with(kGumDrop)}, .handler = 320, .said = "17/0"},
    {.name = "TheGumDropIsInTheSerum", .state = 3070, .given = {with(kGumDrop), {kDiaryRead}, {kSerumDoses, 4}},
     .handler = 320, .then = {without(kGumDrop), {kSerumDoses, 5}}, .said = "18/0"},
    {.name = "TheSerumLeavesAnEmptyDoseContainer", .state = 3070, .given = {with(kCabinSerumDose), {kDiaryRead}},
     .handler = 322, .then = {without(kCabinSerumDose), with(kDoseContainer), {kSerumDoses, 1}}, .said = "20/0"},
    {.name = "TheBodyIsAssembled", .state = 3070,
     .given = {with(kFirstBodyPart), with(kSecondBodyPart), with(kThirdBodyPart), with(kAssemblyTool)}, .handler = 319,
     .then = {without(kFirstBodyPart), without(kSecondBodyPart), without(kThirdBodyPart), {kOperatingTable, 1}},
     .said = "16/2"},
    {.name = "NoBodyWithoutTheAssemblyTool", .state = 3070,
     .given = {with(kFirstBodyPart), with(kSecondBodyPart), with(kThirdBodyPart)}, .handler = kAssembleBody,
     .used = kFirstBodyPart, .said = "16/1"},
    {.name = "BrainIsKeptUntilTheBodyLiesThere", .state = 3070, .given = {with(kBrain)}, .handler = 318,
     .said = "s76/2"},
    {.name = "TheBrainIsInstalled", .state = 3070, .given = {with(kBrain), {kOperatingTable, 1}},
     .handler = kAssembleBody, .used = kBrain, .then = {{kOperatingTable, 2}, without(kBrain)}, .said = "15/0"},
    {.name = "NoRevivalWithoutPower", .state = 3070, .given = {{kOperatingTable, 1}}, .handler = 317, .said = "s76/0"},
    {.name = "NoRevivalWithFewerThanFiveDoses", .state = 3070,
     .given = {{kOperatingTable, 1}, {kMachineStarted}, {kSerumDoses, 4}, with(kSunglasses)}, .handler = 317,
     .said = "22/0"},
    {.name = "NoRevivalWithoutSunglasses", .state = 3070,
     .given = {{kOperatingTable, 1}, {kMachineStarted}, {kSerumDoses, 5}}, .handler = 317, .said = "22/1"},
    {.name = "NoSecondRevivalWithoutTheBrain", .state = 3070,
     .given = {{kOperatingTable, 1}, {kMachineStarted}, {kSerumDoses, 5}, with(kSunglasses), {kRevival, 1}},
     .handler = 317, .said = "14/0"},
    {.name = "TheFirstTryOpensTheKitchenAtTheMansion", .state = 3071, .then = {{kRevival, 1}, {kKitchenOpen}},
     .said = "13/2 33/0 34/0 33/1 34/1 13/3"},
    {.name = "TheCreatureIsAlive", .state = 3072, .given = {{kRevival, 1}},
     .then = {{kRevival, 2}, {kRevivalLateBranchDone}, {kStudioTravelRefused}, {kStudioEarly, 0}}, .leadsTo = 9140,
     .said = "13/6 13/7 13/8 13/9 13/10"},
};
// clang-format on
STORY_CASES(Scene3050, kTalkerCases);
STORY_CASES(Scene3060, kGlobeCases);
STORY_CASES(Scene3070, kLabCases);

// Duz's action must cut off speech that is under way, so the test first waits until the talker is
// really speaking. Frame 23 of layer 1 marks the interruption, and the return to frame 2 shows
// that he goes back afterwards.
TEST(Scene3050, TheTalkerMusesAloneAndStopsForDuz) {
  StoryGame game(3051);
  game.arrive().until([&] { return game.room().isRealtimeSpeechActive(); });
  game.act(302).until([&] { return game.frame(1) == 23; });
  game.script().call([&] { EXPECT_FALSE(game.room().isRealtimeSpeechActive()); });
  game.watch().until([&] { return game.frame(1) == 2; });
  game.visit();
}

// The code is 6 back, 7 forward, 7 back, 4 forward. A fifth run replaces the first, so -1 7 -7 4
// -6 opens while 1 -6 7 -7 4 does not. The red button forgets what came before it: harmless ahead
// of the whole code, fatal in its middle. Counts wrap at 256, so 260 presses pass for 4.
TEST(Scene3060, TheCodeOfTheGlobe) {
  const struct {
    Common::Array<int> runs;  // presses in a row, backwards when negative; 0 is a wrong try with the red button
    bool opens;
  } tries[] = {
      {{-6, 7, -7, 4}, true},     {{-6, 7, -7, 3}, false},      {{6, -7, 7, -4}, false},
      {{1, -6, 7, -7, 4}, false}, {{-1, 7, -7, 4, -6}, true},   {{-2, 0, -6, 7, -7, 4}, true},
      {{-6, 7, 0, -7, 4}, false}, {{-6, 7, -7, 256 + 4}, true},
  };
  for (const auto &attempt : tries) {
    GameplayState state;
    for (int run : attempt.runs) {
      // A zero run forgets the presses and then falls through the loop below without making one.
      if (run == 0) GlobeCode::forget(state);
      for (int n = 0; n < std::abs(run); ++n) GlobeCode::press(state, run < 0 ? GlobeCode::kBack : GlobeCode::kForward);
    }
    EXPECT_EQ(GlobeCode::isRight(state), attempt.opens) << "try " << &attempt - tries;
  }
}

// The console must have the same effect as the right presses: spot 2 changes from the wall, 7, to
// the door, 2, just as in the table, and 303 then leads into the laboratory.
TEST(Scene3060, TheConsoleOpensTheDoorInPlay) {
  StoryGame game(3060);
  game.arrive().call([&] { EXPECT_EQ(game.itemOn(2), 7); }).console("solve").wait(500);
  game.arrive().call([&] { EXPECT_EQ(game.itemOn(2), 2); });
  game.act(303).until([&] { return game.state().mainFlowState == 3070; });
  game.boot();
  EXPECT_EQ(game.state().flag(kSecretDoor), 2);
}

TEST(Scene3070, TheInterludeGivesTheRoomBack) {
  StoryGame game(3071);
  Common::Array<byte> palette;
  // A palette filled with 20 makes the interlude's colours easy to tell from those of the room.
  game.data().setChunk("RESOURCE.C07", 34, Bytes(kPaletteBytes, 20));
  game.script().until([&] { return game.room().speech().secondary.active(); });
  game.script().call([&] { palette = game.room().surfaces().palette(); });
  // The first secondary speech belongs to the room, so its palette is saved then. The primary
  // speaker's turn falls within the interlude, where the view is at 16 and the colours are those
  // of the chunk.
  game.script().until([&] { return game.room().isPrimarySpeaking(); }).call([&] {
    EXPECT_EQ(game.room().view().x(), 16);
    EXPECT_EQ(ScreenProbe::red(5), 20);
  });
  // The next secondary speech is in the room again. Both the view and the whole palette must be
  // back by then, not merely once the scene has ended.
  game.script().until([&] { return game.room().speech().secondary.active(); }).call([&] {
    EXPECT_GE(game.room().view().x(), 104);
    EXPECT_EQ(game.room().surfaces().palette(), palette);
  });
  game.visit();
}

// The end at 9140 has to leave its visit number, 3, and the state to go on to, 6000, besides a
// black screen.
TEST(Scene3070, TheChapterEndsInBlackAndLeadsToTheStudio) {
  StoryGame game(3072);
  game.millisToPlay();
  EXPECT_TRUE(ScreenProbe::isDark());
  EXPECT_EQ(game.state().scene9140Visits, 3);
  EXPECT_EQ(game.state().scene9140ReturnState, 6000);
}

// The times are frame counts multiplied by the length of a frame. Outside takes 217 * 40 = 8680,
// the machines 600 + 5020 = 5620, and the rest 366 * 75 = 27450, so the long branch lasts 41750.
// The short one has two steps of 80 frames, 12000 in all.
TEST(Scene3110, BothBranchesTakeTheirTime) {
  constexpr uint32 kOutside = (104 + 23 + 90) * 40, kMachines = 12 * 50 + 502 * 10;
  constexpr uint32 kStorm = kOutside + kMachines + (86 + 110 + 80 + 90) * 75;
  for (const auto &[state, next, millis] : {std::tuple{3110, 3071, kStorm}, {3111, 3072, 2 * 80 * 75}}) {
    StoryGame game(state);
    EXPECT_EQ(game.millisToPlay(), millis);
    EXPECT_EQ(game.state().mainFlowState, next);
  }
}

// Emptying chunk 24 drops one of the two steps of 80 frames: 6000 remain of 12000, with a single
// warning, and the story still reaches 3072.
TEST(Scene3110, AMissingChunkCostsOnlyItsStep) {
  StoryGame game(3111);
  game.data().setChunk("RESOURCE.C11", 24, {});
  EXPECT_EQ(game.millisToPlay(), 80 * 75u);
  EXPECT_EQ(game.takeWarnings().size(), 1u);
  EXPECT_EQ(game.state().mainFlowState, 3072);
}

// Entry 3 * n is the red of colour n. A fall of 11 takes colour 1 from 40 to 29, while colour 160
// loses one more and ends at 28. The 5 in each stops at 0; an unsigned byte that went below would
// come out bright.
TEST(Scene3110, NightFallsFurtherOnTheUpperColours) {
  StormPalette palette{0, 0, 0, 40, 5, 0};
  palette[3 * 160] = 40;
  palette[3 * 160 + 1] = 5;
  Nightfall nightfall(palette, 11, false);
  while (!nightfall.advance(40, palette)) continue;
  EXPECT_EQ(palette[3], 29);
  EXPECT_EQ(palette[4], 0);
  EXPECT_EQ(palette[3 * 160], 28);
  EXPECT_EQ(palette[3 * 160 + 1], 0);
}

// levels keeps a value just when it differs from the last one, so neighbours in it are successive
// brightnesses, however many ticks each lasted.
TEST(Scene3110, TheLightFlickersAndComesBack) {
  StormPalette palette;
  palette.fill(30);
  StormMachinery machinery;
  Common::Array<int> levels = {30};
  for (int tick = 0; tick < 500; ++tick) {
    machinery.tick(palette);
    ASSERT_EQ(palette[3 * 150], 30) << "the turning band is left alone";
    if (palette[3] != levels.back()) levels.push_back(palette[3]);
  }
  const auto lowest = std::ranges::min_element(levels);
  ASSERT_EQ(*lowest, 26);
  // From the lowest level, 26, the light returns to 30 in one step, with no level between them.
  EXPECT_EQ(levels.at(lowest - levels.begin() + 1), 30);
}

}  // namespace
}  // namespace Kestravel
