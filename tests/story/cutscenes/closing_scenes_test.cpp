// The scenes from the office to the end of the game, and the interlude 9140.
#include "tests/story/presentation_case.h"

namespace Kestravel {
namespace {

using namespace ScreenProbe;
using Common::Array;

// Times in milliseconds, from which the expected lengths below are added up.
constexpr uint32 kCurtain = 180, kFade = 640, kRow = 750;

// The length is two curtains and 242 frames of 120 ms: 360 + 29'040 = 29'400.
constexpr PresentationCase kClip = {9130, 9170, "RESOURCE.I13", "Scene 9130", 5, 2 * kCurtain + 242 * 120};
PRESENTATION_CASE(Scene9130, kClip);
// Here it is two curtains, four rows, ten steps of 125 and a fade: 360 + 3000 + 1250 + 640 = 5250.
constexpr PresentationCase kInterlude = {9140,         1000, "RESOURCE.I14",
                                         "Scene 9140", 4,    2 * kCurtain + 4 * kRow + 10 * 125 + kFade};
PRESENTATION_CASE(Scene9140, kInterlude);

// Plays the scene to its end.
Common::String linesOf(StoryGame &game) {
  // Watching has to be set up before the scene is played. It joins the script behind the steps
  // that a test has already added, so lines that pass during those steps are not in the result.
  game.watch();
  EXPECT_TRUE(game.play());
  return game.said;
}

TEST(ClosingScenes, PlayIntoEachOtherAndEndTheProgram) {
  StoryGame game(9150);
  game.config().setForThisRun("boot_param", "9150");
  // The states in the order in which they must follow 9150. The music runs on through the changes
  // of scene and has stopped by 9180.
  const struct {
    uint16 state;
    bool musicPlaysOn;
  } chain[] = {{9090, true}, {9130, true}, {9170, true}, {9160, true}, {9180, false}};
  // The bank is made this long so that the music does not run out by itself before the last scene,
  // which would look like a stop.
  game.data().provide("RESOURCE.M09", [] { return soundBank(100, Bytes(4'000'000)); });
  for (const auto &scene : chain) {
    // The look at the music comes 100 after the change of state, when the new scene has had time
    // to start or stop it.
    game.script().until([&] { return game.state().mainFlowState == scene.state; }).wait(100);
    game.script().call([&] { EXPECT_EQ(game.engine().introMusic().isPlaying(), scene.musicPlaysOn) << scene.state; });
  }
  game.script().wait(60'000).call(
      [&] { EXPECT_EQ(game.state().mainFlowState, 9180) << "it waits for a key or a click"; });
  game.script().click(10, 10);

  EXPECT_EQ(game.run().code, Common::Error::kNoError);
  // The story has to arrive at its end state by itself. A request to quit would also end the
  // program, so that is ruled out as well.
  EXPECT_EQ(game.state().mainFlowState, kEndOfGameState);
  EXPECT_FALSE(game.engine().shouldQuit());
}

TEST(Scene9090, ZuzAndDuzSpeakAtOnceAndEscapeSilencesAll) {
  StoryGame game(9090);
  // The whole list is compared, so this waits for exactly one row with this text. Both speakers'
  // colours, 251 and 253, must then have pixels on the screen at the same time.
  game.script().until(
      [&] { return game.presentation().voice().subtitle().lines == Array<Common::String>{"Line 4/6"}; });
  game.script().wait(20).call([] {
    EXPECT_FALSE(boxOf(251).isEmpty());
    EXPECT_FALSE(boxOf(253).isEmpty());
  });
  game.script().key(Common::kKeyEscape);
  EXPECT_TRUE(game.play());
  EXPECT_EQ(game.state().mainFlowState, 9130);
  // When 9090 is left by itself the music plays on into 9130, as the chain above shows. Escape
  // must stop it.
  EXPECT_FALSE(game.engine().introMusic().isPlaying());
}

TEST(Scene9130, EnterCutsARowAndTheClipGoesOn) {
  StoryGame game(9130);
  game.data().provide("RESOURCE.004", [] { return soundBank(4000, Bytes(20'000)); });
  // Enter falls 50 after the curtain, during 5/0. Watching begins 20 later, which is why the
  // expected lines start with 5/1.
  game.script().wait(kCurtain + 50).key(Common::kKeyReturn).wait(20);
  EXPECT_EQ(linesOf(game), "5/1 5/2 5/3 5/4");
  // 240 frames of 120 ms are 28'800, nearly the whole clip of 242. Cutting a row short must not
  // cut the pictures.
  EXPECT_GT(game.system().millis(), 240u * 120);
}

TEST(Scene9130, EnterBetweenTwoLinesDropsNone) {
  StoryGame game(9130);
  const auto lineIs = [&](const char *line) {
    // A hidden overlay has to count as no line, so shown() is asked before the text is read.
    const SpeechOverlay &subtitle = game.presentation().voice().subtitle();
    return subtitle.shown() && subtitle.lines[0] == line;
  };
  game.script().until([&] { return lineIs("Line 5/0"); });
  game.script().until([&] { return lineIs("Line 5/1") || !game.presentation().voice().active(); });
  game.script().key(Common::kKeyReturn);
  EXPECT_EQ(linesOf(game), "5/2 5/3 5/4");
}

TEST(Scene9130, AllIsSaidThoughTheClipIsOver) {
  StoryGame game(9130);
  std::map<int, Bytes> voices;
  // Five voices of 9 seconds take 45 seconds, while the clip lasts only about 29, so the last
  // lines fall after its end.
  for (int voice = 101; voice <= 105; ++voice) voices[voice] = Bytes(200'000);  // 9 seconds each
  game.data().set("RESOURCE.004", soundBankOf(4000, voices));
  EXPECT_EQ(linesOf(game), "5/0 5/1 5/2 5/3 5/4");
}

TEST(Scene9140, HoldsTheNextTalkAndLeadsOnlyToAStateThatCanBePlayed) {
  // The count of visits picks the talk and goes up by one until it is 4; from then on nothing is
  // said and it stays. A wanted state of 0, the scene's own 9140 or the unplayable 8765 gives way
  // to 1000, while 8000 is accepted.
  const struct {
    uint8 visits, visitsAfter;
    uint16 wanted, next;
    const char *said;
  } runs[] = {
      {0, 1, 0, 1000, "0/0 1/0 1/1 1/2"},
      {1, 2, 9140, 1000, "2/0 2/1 2/2 2/3 2/4"},
      {3, 4, 8000, 8000, "4/0 4/1 4/2 4/3"},
      {4, 4, 8765, 1000, ""},
  };
  for (const auto &run : runs) {
    StoryGame game(9140);
    game.state().scene9140Visits = run.visits;
    game.state().scene9140ReturnState = run.wanted;
    EXPECT_EQ(linesOf(game), run.said);
    EXPECT_EQ(game.state().scene9140Visits, run.visitsAfter);
    EXPECT_EQ(game.state().mainFlowState, run.next);
  }
}

// Enter in every fade, scroll and wait must leave the same pictures behind the lines.
TEST(Scene9170, EachLineIsSpokenInItsRoomAlsoUnderEnter) {
  constexpr uint8 kLoneRoom = 1, kTrioRoom = 3;
  // The mark is painted at row 200 of every picture. For the last line it is looked for at row 40,
  // because the picture has by then scrolled 160 rows up.
  const struct {
    const char *line;
    uint8 room;
    int row;
  } sights[] = {{"Line 1/0", kTrioRoom, 200},
                {"Line 4/0", kLoneRoom, 200},
                {"Line 4/2", kLoneRoom, 200},
                {"Line 4/3", kLoneRoom, 40}};
  for (bool hurried : {false, true}) {
    StoryGame game(9170);
    // Each picture carries its own chunk number as the colour of its mark, so one pixel tells
    // which room is on the screen.
    for (uint8 picture : {1, 2, 3, 4}) game.data().setChunk("RESOURCE.I17", picture, dotAt({5, 200}, picture));
    game.script().skipping(hurried);
    for (const auto &sight : sights) {
      game.script().until([&] {
        const SpeechOverlay &subtitle = game.presentation().voice().subtitle();
        return subtitle.shown() && subtitle.lines[0] == sight.line;
      });
      game.script().call([&] {
        EXPECT_EQ(pixel(5, sight.row), sight.room) << sight.line;
        // The palette must equal the base palette when a line begins, which means that no fade is
        // still under way.
        EXPECT_TRUE(
            std::ranges::equal(game.presentation().palette().first(60), game.presentation().basePalette().first(60)));
      });
    }
    EXPECT_TRUE(game.play());
    // A line that never came would leave its checks unrun and the test green, so the script must
    // have got through all its steps.
    EXPECT_TRUE(game.script().finished());
  }
}

TEST(Scene9160, PanelsTakeTurnsUnderTheCreditsAndEscapeEndsTheGame) {
  // A turn takes 8000 + 21 * 50 = 9050 ms.
  constexpr uint32 kTurn = 8000 + 21 * 50;
  StoryGame game(9160);
  // The two panels are filled with different values and each credit has a mark of its own number,
  // so two pixels tell which panel and which credit are up.
  game.data().setChunk("RESOURCE.I16", 0, Bytes(640 * 512, 255));
  game.data().setChunk("RESOURCE.I16", 1, Bytes(640 * 512, 7));
  for (uint8 credit : {3, 4, 5, 6}) game.data().setChunk("RESOURCE.I16", credit, dotAt({5, 200}, credit));
  for (uint8 turn : {0, 1, 2}) {
    // The looks are taken at 740, 9790 and 18'840, each 100 into a turn. Credits 3, 4 and 5 follow
    // one another, and the second panel is seen in the middle turn only.
    game.at(kFade + turn * kTurn + 100, [turn] {
      EXPECT_EQ(pixel(5, 200), 3 + turn);
      EXPECT_EQ(pixel(639, 479), turn == 1 ? 7 : 116);
    });
  }
  // This step comes after the three looks, in the third turn. The scene must therefore end before
  // three whole turns, 27'150 ms, are over.
  game.script().key(Common::kKeyEscape);
  EXPECT_LT(game.millisToPlay(), 3 * kTurn);
  EXPECT_EQ(game.state().mainFlowState, kEndOfGameState);
}

TEST(Scene9160, NeedsTwoCreditsAndWholePanels) {
  StoryGame game(9160);
  // A panel needs 640 * 512 = 327'680 bytes, and this one is a single byte short.
  game.data().setChunk("RESOURCE.I16", 1, Bytes(640 * 512 - 1));
  EXPECT_FALSE(game.play());
  // The short panel is still in place, yet the second warning is about the credits, so they are
  // checked before the panels.
  game.data().setChunk("RESOURCE.I16", 4, {});
  EXPECT_FALSE(game.play());
  const Array<Common::String> warnings = {"Scene 9160 chunk 1 is too small for a 640x512 panel",
                                          "RESOURCE.I16 is missing the initial Scene 9160 credit overlays"};
  EXPECT_EQ(game.takeWarnings(), warnings);
}

TEST(Scene9180, FlashesAndEndsInGrey) {
  StoryGame game(9180);
  Bytes palette(kPaletteBytes);
  // Colour 1 starts at byte 3. Its parts 10, 20 and 54 are chosen so that the flash and the grey
  // both give a value that can be told from the original.
  std::ranges::copy(Bytes{10, 20, 54}, palette.begin() + 3);
  game.data().setChunk("RESOURCE.I18", 1, palette);
  // The strongest part, 54, can rise by 9 before it reaches 63, and red rises by the same 9, from
  // 10 to 19. The flash is gone 85 later.
  game.script().until([] { return red(1) == 10 + 9; }).wait(85).call([] { EXPECT_EQ(red(1), 10); });
  // After the full white the colour settles at the mean of its parts: (10 + 20 + 54) / 3 = 28. The
  // pixel itself keeps its number 1, so the change is in the palette alone.
  game.script().until([] { return red(1) == 63; }).wait(2000).call([] {
    EXPECT_EQ(red(1), 28);
    EXPECT_EQ(pixel(0, 0), 1);
  });
  game.visit();
}

}  // namespace
}  // namespace Kestravel
