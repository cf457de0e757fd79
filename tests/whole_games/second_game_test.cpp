// The second game from its opening to the chapter menu after its epilogue, and each chapter from that menu.
#include <gmock/gmock.h>

#include "tests/support/chapter_driver.h"
#include "velmora/state/settings.h"

namespace Kestravel::Velmora {
namespace {

class WholeSecondGame : public testing::Test {
protected:
  void play(const Common::String &steps, std::function<void()> meddle = {}) {
    EXPECT_EQ(playChapter(game, steps, std::move(meddle)).code, Common::Error::kNoError);
    EXPECT_THAT(game.system.warnings, testing::IsEmpty());
    EXPECT_EQ(velmoraChapterReached(), kVelmoraLastChapter);
  }

  SecondGame game;
};

TEST_F(WholeSecondGame, IsPlayedToItsEnd) { play(wholeGameSteps()); }

// As `./play --velmora` starts it.
TEST(WholeLabelledSecondGame, IsPlayedToItsEndWithEveryFrameShown) {
  SecondGame game(VelmoraGameType::kFull, SampleGame::Look::kLabelled);
  EXPECT_EQ(playEveryFrame(game, wholeGameSteps()).code, Common::Error::kNoError);
  EXPECT_THAT(game.system.warnings, testing::IsEmpty());
  EXPECT_EQ(velmoraChapterReached(), kVelmoraLastChapter);
}

// Conversations and some close-ups allow no saving.
TEST_F(WholeSecondGame, GoesOnFromASavedGameAtEveryStageInTheSecondCut) {
  provideSecondCut(*game.data);
  int stages = 0, saves = 0;
  play(wholeGameSteps(), [&] {
    ++stages;
    saves += saveAndLoad(game);
  });
  EXPECT_GT(saves, stages / 2);
}

class ChapterOfTheSecondGame : public WholeSecondGame, public testing::WithParamInterface<int> {};

TEST_P(ChapterOfTheSecondGame, IsPlayedFromTheChapterMenu) {
  setVelmoraChapterReached(kVelmoraLastChapter);
  play(walkthroughSteps(Common::format("chapter%d", GetParam())));
}

INSTANTIATE_TEST_SUITE_P(, ChapterOfTheSecondGame, testing::Range(1, kVelmoraLastChapter + 1),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace Kestravel::Velmora
