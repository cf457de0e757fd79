// The hideout 6070 with Duz's cell 7100, the gallery 6080 and the lair 6090.
#include <algorithm>

#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

using Common::Array;
using Common::String;

// clang-format off
const StoryCase kHideoutCases[] = {
    {.name = "ZuzIsHiddenAtFirst", .state = 6070, .spots = {{4, 1}}},
    {.name = "DuzFindsZuz", .state = 6070, .given = {restoredContent(false)}, .handler = 303,
     .then = {{kHideoutArrivalSeen}}, .spots = {{4, 4}}, .said = "98/0 99/0 98/1 99/1 98/2 99/2 98/3 99/3"},
    {.name = "NobodyToFindAfterTheRescue", .state = 6074, .given = {{kDuzFreed}}, .handler = 303, .said = "5/0"},
    {.name = "KeepsThePaper", .state = 6070, .given = {with(DuzItem::kPocketPaper)}, .handler = 308,
     .used = DuzItem::kPocketPaper, .said = "8/0"},
    {.name = "KeepsWhatSheCannotUse", .state = 6070, .given = {with(DuzItem::kWire)}, .handler = 308,
     .used = DuzItem::kWire},
    {.name = "ZuzTakesWhatDuzPasses", .state = 6070, .given = {with(DuzItem::kPaintCan)}, .handler = 308,
    .used = DuzItem::kPaintCan, .then = {without(DuzItem::kPaintCan), with(ZuzItem::kPaintCan, kOwnerZuz)},
     .said = "6/0"}, {.name = "NowItIsZuzsTurn", .state = 6075, .given = {{kHideoutArrivalSeen}}, .handler = 306,
     .picks = {8}, .leadsTo = 7100, .said = "[8 4 5 6 7 9] 98/8 99/8"}, {.name = "TalksAndStays", .state = 6075,
     .given = {{kHideoutArrivalSeen}}, .handler = 306, .picks = {5, 9},
     .said = "[8 4 5 6 7 9] 98/5 99/5 [8 4 6 7 9] 98/9 99/9"},
    {.name = "NoWayToTheGalleryYet", .state = 6070, .handler = 311, .said = ""},
    {.name = "Ambush", .state = 6073, .leadsTo = 6090, .said = "15/0 15/1 15/2 15/3 15/4"},
};
const StoryCase kGalleryCases[] = {
    {.name = "FirstVisit", .state = 6080, .then = {{kGallerySeen}}, .said = ""},
    {.name = "DuzFreesZuz", .state = 6080, .handler = 307, .leadsTo = 6073, .said = "6/0 6/1 6/2 6/3 6/4"},
    {.name = "LaterVisit", .state = 6080, .given = {{kGallerySeen}}, .said = "7/0 7/1 7/2 7/3 7/4"},
};
// With kLairInterruptionSeen given, the rope answers 3/0 and no state follows. The tests of the
// lair further down show the moment at which it gives.
const StoryCase kLairCases[] = {
    {.name = "TheCaptorsGloat", .state = 6090, .given = {restoredContent(false)},
     .then = {{kLairSeen}, without(DuzItem::kWallet), without(DuzItem::kRecorder), without(DuzItem::kTravelMap)},
     .said = "15/6 15/7 15/8 15/9 15/10 15/11 15/12 15/13 15/14 15/15 15/16 15/17 15/18 15/19 15/20 15/21 15/22 15/23"},
    {.name = "TheRopeGivesOnlyWhileTheyTalk", .state = 6090, .given = {{kLairInterruptionSeen}}, .handler = 303,
     .said = "3/0"},
};
// Handler 328 changes nothing with the multi-tool at 7, nor with it at 9 once the plate is off and
// the trap is at 1. In the last case choice 4 opens a second menu, 9 leads back to the first,
// which no longer offers 4, and 5 closes the talk.
const StoryCase kCellCases[] = {
    {.name = "PlateNeedsTheRightTool", .state = 7100, .given = {{kMultiTool, 7}}, .handler = 328,
     .spots = {{5, 5}, {15, 5}, {16, 0}}},
    {.name = "PlateStaysOnTheTrap", .state = 7100, .given = {{kMultiTool, 9}, {kPlateRemoved}, {kMousetrap, 1}},
     .handler = 328, .spots = {{4, 5}, {5, 0}, {15, 15}, {16, 5}}},
    {.name = "NoBaitWithoutATrap", .state = 7100, .handler = 327},
    {.name = "KeepsWhatHeCannotUse", .state = 7100, .given = {with(ZuzItem::kBriefcaseFind)}, .handler = 340,
     .used = ZuzItem::kBriefcaseFind},
    {.name = "RescueFailsWithoutTheFind", .state = 7101, .picks = {4, 9, 5}, .pose = {{540, 369, kUpRight}},
     .said = "97/0 [0 1 2 3 4 5] 96/4 97/5 [6 8 10 11 9] 96/9 97/10 [0 1 2 3 5] 96/5 97/6 40/1 41/1"},
};
// clang-format on
STORY_CASES(Scene6070, kHideoutCases);
STORY_CASES(Scene6080, kGalleryCases);
STORY_CASES(Scene6090, kLairCases);
STORY_CASES(Scene7100, kCellCases);

// Notes the lines of both speech slots, until the actor has said so many.
void overhear(StoryGame &game, Array<String> &lines, unsigned actorsLines) {
  // The script keeps references to game and lines, so both must outlive it. actorsLines must be at
  // least 1, for a 0 would wrap round. The secondary slot is read first, so a primary line is
  // passed over while both are active.
  game.script().until([&game, &lines, actorsLines, last = String()]() mutable {
    const SceneSpeech &speech = game.room().speech();
    const SpeechOverlay &shown = speech.secondary.active() ? speech.secondary.overlay() : speech.primary.overlay();
    const String line = shown.shown() ? shown.lines[0] : "";
    // Takes a line only once, although it is polled on many passes. A pass without text empties
    // last, so the same line counts again after a pause, and repetitions can be noticed.
    if (std::exchange(last, line) == line || line.empty()) return false;
    lines.push_back(line);
    // A line of the primary slot leaves the count alone, so the script ends right on the actor's
    // last wanted line.
    return speech.secondary.active() && --actorsLines == 0;
  });
}

TEST(Scene6070, DuzAnswersAfterFiveLinesOfChatter) {
  StoryGame game(6075);
  game.given({{kHideoutArrivalSeen}});
  Array<String> lines;
  overhear(game, lines, 1);
  game.visit();
  ASSERT_EQ(lines.size(), 6u);
  EXPECT_EQ(lines.back(), "Line 9/5");
  EXPECT_EQ(std::ranges::adjacent_find(lines), lines.end());
}

TEST(Scene7100, ZuzAnswersEveryFourthLineAndTheOneThatProvokesHer) {
  StoryGame game(7100);
  Array<String> lines;
  overhear(game, lines, 4);
  game.visit();
  EXPECT_LE(std::ranges::count(lines, "Line 42/3"), 1);
  unsigned unanswered = 0;
  for (size_t i = 1; i < lines.size(); ++i) {
    unanswered = lines[i - 1] == "Line 42/4" ? 0 : unanswered + 1;
    EXPECT_EQ(lines[i] == "Line 42/4", unanswered == 4 || lines[i - 1] == "Line 42/3") << i;
  }
}

TEST(Scene7100, TheTrapCannotBeSetWhileTheRatIsAway) {
  StoryGame game(7100);
  game.given({with(ZuzItem::kPlate)});
  constexpr uint8 kRatSound = 24;
  game.arrive().until([&] { return game.room().ambience().noise(kRatSound).isPlaying(); });
  game.script().call([&] { game.room().setActiveActorPose({360, 400, kLeft}); }).wait(30'000);
  game.player.untilTurn();
  game.act(326);
  game.watch();
  game.visit();
  EXPECT_NE(game.said.find("25/1"), String::npos) << game.said;
  EXPECT_EQ(game.state().flag(kMousetrap), 0);
}

// Each half saves on one side, plays on past a handover and the change of character, then loads.
// What was handed over after the save must be with its former owner again.
TEST(Scene7100, BothInventoriesSurviveASaveOnEitherSideOfTheChangeOfCharacter) {
  StoryGame game(6070);
  const auto holds = [&](uint8 owner, uint8 item) { return game.state().hasInventoryItem(owner, item); };
  game.untilIdle().call([&] {
    for (uint8 item : {DuzItem::kMultiTool, DuzItem::kPaintCan}) game.room().addInventoryItem(item);
  });
  // Item 45 changes hands before the save and 96 only after it. So the load must leave the
  // multi-tool with Zuz but return the paint can to Duz.
  game.player.follow("enter 6070\n do 303\n give 45 for 308\n lost 45");
  game.save();
  game.player.follow("give 96 for 308\n do 306\n answer 1\n enter 7100\n got 26 32");
  game.loadAndCompare().call([&] {
    EXPECT_TRUE(holds(kOwnerDuz, DuzItem::kPaintCan) && holds(kOwnerZuz, ZuzItem::kMultiTool));
    EXPECT_FALSE(holds(kOwnerZuz, ZuzItem::kPaintCan));
  });

  game.player.follow("enter 6070\n do 306\n answer 1\n enter 7100\n do 305\n got 21");
  game.save();
  game.player.follow("give 21 for 340\n do 303\n answer 1\n enter 6075\n got 96 99");
  game.loadAndCompare().call([&] {
    EXPECT_EQ(game.state().activeCharacter, kOwnerZuz);
    EXPECT_TRUE(holds(kOwnerDuz, DuzItem::kPaintCan) && holds(kOwnerZuz, ZuzItem::kCellFind));
    EXPECT_FALSE(holds(kOwnerDuz, DuzItem::kCellFind));
  });
  game.boot();
}

TEST(Scene6080, DuzIsHiddenWhileTheBallFliesAndZuzLeavesIntoTheShade) {
  StoryGame game(6080);
  game.arrive();
  game.act(307).until([&] { return game.room().layers().layerVisible(1); }).call([&] {
    EXPECT_EQ(game.frame(2), 120);
    EXPECT_TRUE(game.room().actor().hidden);
  });
  game.script().until([&] { return game.frame(1) == 90; }).call([&] {
    EXPECT_FALSE(game.room().actor().hidden);
    const SceneSurfaceState &surfaces = game.room().surfaces();
    // Colours 160 to 165 are 16 darker in each component and stop at 0: a loaded 30 becomes 14, a
    // loaded 10 becomes 0. Their neighbours 159 and 166 must be as loaded, which shows up a range
    // that is too wide.
    for (int i = 3 * 159; i < 3 * 167; ++i)
      EXPECT_EQ(surfaces.palette()[i],
                std::max(0, surfaces.loadedPalette()[i] - (i >= 3 * 160 && i < 3 * 166 ? 16 : 0)));
  });
  game.millisToPlay();
  EXPECT_EQ(game.state().mainFlowState, 6073);
}

// ---- The lair

bool interrupting(StoryGame &game) { return !game.engine().cursor().isInteractiveMode(); }

// Takes the cursor's leaving interactive mode as the start of the interruption. The script is
// returned so that a caller can chain steps onto that moment, as the load test does with a wait.
HostScript &solve(StoryGame &game) {
  return game.script().console("solve").until([&] { return interrupting(game); }, 50);
}

TEST(Scene6090, TheInterruptionFollowsTheEighthExchange) {
  StoryGame game(6090);
  Array<String> lines;
  game.arrive().call([&] { EXPECT_EQ(game.state().inventories[kOwnerDuz].count, 0); });
  overhear(game, lines, 1);
  game.visit();
  Array<String> expected;
  // Eight exchanges of two lines and the two of the interruption make 18. overhear() stops at the
  // actor's first line, so the list must end with 15/25.
  for (int exchange = 0; exchange < 8; ++exchange) expected.insert(expected.end(), {"Line 15/26", "Line 15/27"});
  expected.insert(expected.end(), {"Line 15/24", "Line 15/25"});
  EXPECT_EQ(lines, expected);
}

TEST(Scene6090, AfterSolveTheRopeGivesOnlyWhileTheCaptorsTalk) {
  const struct {
    bool restored;
    const char *interruption, *ending;
  } editions[] = {{true, "15/24 15/25 3/0", "15/35 15/32 15/36 15/37 15/38 15/39 15/40 15/41"},
                  {false, "15/25 3/0", "15/35 15/36 15/37 15/38 15/39 15/40 15/41"}};
  // The first pull at the rope, after the interruption, brings only 3/0; the second leads through
  // the ending to 9150. The restored edition has two lines more, 15/24 and 15/32.
  for (const auto &edition : editions) {
    StoryGame game(6090);
    game.given({restoredContent(edition.restored)});
    game.arrive();
    solve(game);
    game.watch();
    game.act(303).until([&] { return interrupting(game); });
    game.watch().call([&] { EXPECT_TRUE(game.said.starts_with(edition.interruption)) << game.said; });

    // Without this wait the second pull could fall into a silence and be answered with 3/0 again.
    game.script().until([&] { return game.room().isPrimarySpeaking(); });
    game.act(303).until([&] { return interrupting(game); });
    game.watch();
    game.millisToPlay();
    EXPECT_TRUE(game.said.ends_with(edition.ending)) << game.said;
    EXPECT_EQ(game.state().mainFlowState, 9150);
  }
}

TEST(Scene6090, TheLastLinesAreSpokenInTheDark) {
  StoryGame game(6090);
  game.arrive();
  solve(game);
  game.untilIdle().until([&] { return game.room().isPrimarySpeaking(); });
  game.act(303).until([&] {
    const SpeechOverlay &line = game.room().speech().secondary.overlay();
    return line.shown() && line.lines[0] == "Line 15/41";
  });
  game.script().call([&] {
    // The actor's text colour lies outside this range and must keep its light, or the last line
    // could not be read.
    for (uint8 colour = 1; colour <= 232; ++colour) EXPECT_EQ(game.room().surfaces().colour(colour), Rgb6()) << +colour;
    EXPECT_NE(game.room().surfaces().colour(kActorTextColour), Rgb6());
  });
  game.millisToPlay();
  EXPECT_TRUE(game.script().finished());
}

TEST(Scene6090, ASavedGameRemembersTheInterruption) {
  StoryGame game(6090);
  game.arrive();
  solve(game);
  game.save();
  game.loadAndCompare();
  game.act(303);
  // 3/0 is the answer after the interruption. Before it the rope answers with lines of group 1, as
  // the next test expects, so this shows that the save carries the fact.
  game.watch().call([&] { EXPECT_EQ(game.said, "3/0"); });
  game.boot();
}

TEST(Scene6090, ALoadDuringTheInterruptionLeavesNothingOfItBehind) {
  StoryGame game(6090);
  Array<byte> colours;
  game.arrive();
  game.save().call([&] { colours = game.room().surfaces().palette(); });
  solve(game).wait(1000);
  game.loadAndCompare().call([&] {
    // Compares colours 0 to 232, three bytes each, with the palette copied at the moment of the
    // save.
    EXPECT_TRUE(std::ranges::equal(std::span(colours).first(3 * 233),
                                   std::span(game.room().surfaces().palette()).first(3 * 233)));
    EXPECT_FALSE(game.room().isRealtimeSpeechActive());
  });
  game.script().until([&] { return game.room().isPrimarySpeaking(); });
  game.act(303).until([&] { return interrupting(game); });
  // The blank before 1/ matters: a plain search would accept 11/0 or 21/1 too.
  game.watch().call(
      [&] { EXPECT_TRUE(game.said.starts_with("1/") || game.said.find(" 1/") != String::npos) << game.said; });
  game.boot();
}

}  // namespace
}  // namespace Kestravel
