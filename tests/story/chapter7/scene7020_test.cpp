// Zuz's capture.
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

// clang-format off
const StoryCase kCases[] = {
    {.name = "ZuzIsCaughtAndTakenToTheOffice", .state = 7020, .leadsTo = 9101,
     .said = "1/0 2/0 2/1 1/1 2/2 1/2 2/3 s81/1 s81/2 s81/3 s81/4"},
};
// clang-format on
STORY_CASES(Scene7020, kCases);

TEST(Scene7020, OnlySubtitlesShowInTheDarkAndAQuitDoesNotLeadOn) {
  StoryGame game(7020);
  // The checks need text on the screen, so the script first waits until a subtitle is shown whose
  // first row starts with "Remark".
  game.script().until([&] {
    const SpeechOverlay &subtitle = game.room().speech().primary.overlay();
    return subtitle.shown() && subtitle.lines[0].starts_with("Remark");
  });
  game.script().wait(50).call([&] {
    // Colours 0 to 249 take 3 bytes apiece, so 750 zero components make them all black. Colour 251
    // must keep its red of 63 and still cover some pixels.
    const auto &rgb = game.system().getPalette().rgb;
    EXPECT_EQ(std::count(rgb.begin(), rgb.begin() + 3 * 250, 0), 3 * 250);
    EXPECT_EQ(ScreenProbe::red(251), 63);
    EXPECT_FALSE(ScreenProbe::boxOf(251).isEmpty());
  });
  // The quit comes before the scene is over, so the state must stay 7020 and not become the 9101
  // that a full play leads to.
  game.script().quit();
  ASSERT_TRUE(game.play());
  EXPECT_EQ(game.state().mainFlowState, 7020);
}

TEST(Scene7020, CannotBePlayedWithoutDuzsStaticSpeech) {
  StoryGame game(7020);
  const auto file = game.data().open(kTextArchive);
  Bytes texts(file->size());
  file->read(texts.data(), texts.size());
  // The rest of the archive goes back unchanged, so this zeroed offset alone must make play() fail
  // with the warning below.
  std::fill_n(&texts[kLargeRowSize], 4, 0);  // the offset of his rows
  game.data().set(kTextArchive, texts);
  EXPECT_FALSE(game.play());
  EXPECT_EQ(game.takeWarnings().at(0), "RESOURCE.003 static text rows are out of range");
}

}  // namespace
}  // namespace Kestravel
