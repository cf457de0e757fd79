/*
 * Feeds VelmoraMenu a script of clicks, keys and pauses and checks the answer it returns. The
 * script has to be queued before run() or chooseChapter() is called, since these read it while
 * they wait for an answer. One call can lead through several pages, because options and the
 * question before quitting are handled inside it. The menu, the settings and the place of the
 * pointer carry over from one call to the next within a test, so the order of its steps matters.
 */
#include "velmora/interface/menu.h"

#include "tests/velmora/services.h"
#include "velmora/engine/engine.h"
#include "velmora/state/input.h"
#include "velmora/state/settings.h"

namespace Kestravel::Velmora {
namespace {

using Answer = VelmoraMenu::Answer;

constexpr size_t kCommands = 6, kOptionLines = 8, kChapterLines = 8, kQuestionLines = 2;

struct VelmoraMenuTest : testing::Test, Services {
  void click(size_t line, size_t lines) {
    const Common::Point point = layout::menuLine(line, lines).center();
    system.script().click(point.x, point.y);
  }
  void clickWithoutReading(int times, size_t line, size_t lines) {
    for (; times > 0; --times)
      system.script().wait(200).send(
          {.type = Common::EventType::kLeftButtonDown, .mouse = layout::menuLine(line, lines).center()});
  }
  // The event is pushed from within the script, 50 ms after the step before it, so it reaches a
  // page that is already open.
  void cancel() {
    system.script().wait(50).call([this] {
      system.getEventManager().pushEvent({.type = Common::EventType::kActionStart, .action = kCancelAction});
    });
  }

  VelmoraMenu menu{strings, VelmoraGameType::kFull};
  Graphics::ManagedSurface game = plainPicture(kVelmoraScreenWidth, kVelmoraScreenHeight, 0xFFFF);
};

TEST_F(VelmoraMenuTest, EachLineGivesItsAnswer) {
  const std::pair<size_t, Answer> cases[] = {
      {0, Answer::kContinue}, {1, Answer::kSave}, {2, Answer::kLoad}, {3, Answer::kChapters}};
  for (const auto &[line, answer] : cases) {
    click(line, kCommands);
    EXPECT_EQ(menu.run(game, true), answer);
  }
  system.script().key(Common::kKeyReturn);
  EXPECT_EQ(menu.run(game, true), Answer::kChapters) << "the pointer still rests there";
  EXPECT_TRUE(system.isMouseVisible());
  // The game picture is white, 0xFFFF. A value below 0x8000 has lost the top bit of red, and one
  // other than 0 is not plain black.
  const uint16 behind = pixelAt(system.getScreen(), {10, 300});
  EXPECT_TRUE(behind != 0 && behind < 0x8000) << "the game shows dimmed behind the menu";

  click(4, kCommands - 1);
  click(0, kQuestionLines);
  EXPECT_EQ(VelmoraMenu(strings, VelmoraGameType::kShackDemo).run(game, true), Answer::kQuit)
      << "a demo has no chapters";
}

TEST_F(VelmoraMenuTest, SaveIsPassedOverWhileTheGameCannotBeSaved) {
  // The click on the barred line gives no answer, so the script runs on to the cancel, which
  // continues the game.
  click(1, kCommands);
  cancel();
  EXPECT_EQ(menu.run(game, false), Answer::kContinue);
  system.script().key(Common::kKeyDown).key(Common::kKeyReturn);
  EXPECT_EQ(menu.run(game, false), Answer::kLoad);
  // Up and Return open the question behind the last line. Down then moves from the declining line
  // to the agreeing one, and Return quits.
  for (const int key : {Common::kKeyUp, Common::kKeyDown}) system.script().key(key).key(Common::kKeyReturn);
  EXPECT_EQ(menu.run(game, false), Answer::kQuit);
}

TEST_F(VelmoraMenuTest, NeitherADoubleClickNorReturnQuits) {
  click(5, kCommands);
  click(5, kCommands);
  system.script().key(Common::kKeyReturn);
  click(5, kCommands);
  // This click has to land in the question and decline it. In the menu the same place would answer
  // kChapters, and kLoad would not be reached.
  click(3, kCommands);
  click(2, kCommands);
  EXPECT_EQ(menu.run(game, true), Answer::kLoad);
}

TEST_F(VelmoraMenuTest, BackFromAQuestionTheLineUnderTheMouseIsMarked) {
  click(5, kCommands);
  click(1, kQuestionLines);
  system.script().key(Common::kKeyReturn);
  EXPECT_EQ(menu.run(game, true), Answer::kChapters);
}

TEST_F(VelmoraMenuTest, APressMeantForWhatWasThereBeforePicksNothing) {
  VelmoraEngine::registerDefaultSettings();
  // Seven is odd on purpose of the check below: if the later seven presses on the switch counted,
  // it would end up turned over.
  clickWithoutReading(7, 3, kCommands);
  click(4, kCommands);
  clickWithoutReading(7, 5, kOptionLines);
  click(0, kOptionLines);
  clickWithoutReading(2, 0, kOptionLines);
  click(7, kOptionLines);
  click(2, kCommands);
  EXPECT_EQ(menu.run(game, true), Answer::kLoad);
  EXPECT_TRUE(system.config().getBool(kFastScrollingKey));
  // One click and two bare presses make three steps down, from 256 over 192 and 128 to 64.
  EXPECT_EQ(system.config().getInt("music_volume"), 64) << "only what is new has to be read";
  EXPECT_FALSE(system.getEventManager().isCalm()) << "nor does the game take a press meant for the menu";
}

TEST_F(VelmoraMenuTest, AChapterAsksBeforeItReplacesARunningGame) {
  constexpr size_t kLines = kChapterLines - 1;  // a running game is saved and loaded from its menu
  // Going through run() tells the menu that a game is running, which takes one line off the
  // chapter page and brings in the question.
  click(3, kCommands);
  ASSERT_EQ(menu.run(game, true), Answer::kChapters);
  click(1, kLines);
  click(1, kQuestionLines);
  click(2, kLines);
  click(0, kQuestionLines);
  EXPECT_EQ(menu.chooseChapter(6), 3);
}

TEST_F(VelmoraMenuTest, OptionsStepVolumesAndTurnSwitches) {
  Common::ConfigManager &config = system.config();
  VelmoraEngine::registerDefaultSettings();
  // A step goes down to the next multiple of 64, so 100 becomes 64, and 0 starts again at 256.
  config.setInt("sfx_volume", 100);
  config.setInt("speech_volume", 0);
  config.setBool("subtitles", false);
  click(4, kCommands);
  for (const size_t line : {0, 0, 1, 2, 3, 4, 5, 5, 6, 7}) click(line, kOptionLines);
  click(2, kCommands);
  EXPECT_EQ(menu.run(game, true), Answer::kLoad);

  EXPECT_EQ(config.getInt("music_volume"), 128);
  EXPECT_EQ(config.getInt("sfx_volume"), 64);
  EXPECT_EQ(config.getInt("speech_volume"), 256);
  EXPECT_TRUE(config.getBool("subtitles"));
  EXPECT_FALSE(config.getBool(kAntialiasKey));
  EXPECT_TRUE(config.getBool(kFastScrollingKey));
  EXPECT_FALSE(config.getBool(kPointerSoundKey));
}

TEST_F(VelmoraMenuTest, OnlyChaptersThatWereReachedCanBeChosen) {
  click(3, kChapterLines);
  click(2, kChapterLines);
  EXPECT_EQ(menu.chooseChapter(3), 3);
  click(0, kChapterLines);
  EXPECT_EQ(menu.chooseChapter(0), 1);
  click(7, kChapterLines);
  EXPECT_EQ(menu.chooseChapter(6), 0);
}

TEST_F(VelmoraMenuTest, EscapeClosesTheChaptersOnlyWhenAGameRunsBehindThem) {
  cancel();
  click(1, kChapterLines);
  EXPECT_EQ(menu.chooseChapter(6), 2);

  click(3, kCommands);
  // run() returns at the click before it, so this cancel is still waiting when chooseChapter()
  // opens its page.
  cancel();
  ASSERT_EQ(menu.run(game, true), Answer::kChapters);
  EXPECT_EQ(menu.chooseChapter(6), 0);
}

TEST_F(VelmoraMenuTest, QuittingTheHostLeavesEveryPage) {
  click(4, kCommands);
  system.script().wait(50).quit();
  EXPECT_EQ(menu.run(game, true), Answer::kContinue);
  EXPECT_EQ(menu.chooseChapter(6), 0);
}

}  // namespace
}  // namespace Kestravel::Velmora
