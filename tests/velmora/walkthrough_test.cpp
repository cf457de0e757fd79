// The proof that the game can be finished: each file of walkthrough/ is played click by click.
#include <gmock/gmock.h>

#include "tests/support/chapter_driver.h"
#include "tests/support/screen_probe.h"
#include "tests/support/test_files.h"

namespace Kestravel::Velmora {
namespace {

using Common::String;
using testing::IsEmpty;

Common::Array<String> walkthroughs() {
  Common::Array<String> names;
  for (const auto &file : std::filesystem::directory_iterator(testsFolder() / "velmora/walkthrough"))
    names.push_back(file.path().stem());
  std::ranges::sort(names);
  return names;
}

VelmoraGameType editionOf(const String &name) {
  if (name == "shack_demo") return VelmoraGameType::kShackDemo;
  return name == "museum_demo" ? VelmoraGameType::kMuseumDemo : VelmoraGameType::kFull;
}

class VelmoraWalkthrough : public testing::TestWithParam<String> {
protected:
  void play(std::function<void()> meddle = {}) {
    EXPECT_EQ(playChapter(game, walkthroughSteps(GetParam()), std::move(meddle)).code, Common::Error::kNoError);
    EXPECT_THAT(game.system.warnings, IsEmpty());
  }

  SecondGame game{editionOf(GetParam())};
};

TEST_P(VelmoraWalkthrough, IsPlayedToItsEnd) { play(); }

// Conversations and some close-ups allow no saving.
TEST_P(VelmoraWalkthrough, GoesOnFromASavedGameAtEveryStageInTheSecondCut) {
  provideSecondCut(*game.data);
  int stages = 0, saves = 0;
  play([&] {
    ++stages;
    saves += saveAndLoad(game);
  });
  EXPECT_GT(saves, stages / 2);
}

INSTANTIATE_TEST_SUITE_P(Files, VelmoraWalkthrough, testing::ValuesIn(walkthroughs()),
                         [](const auto &file) { return file.param; });

TEST(VelmoraWalkthroughOfTheShack, FitsTheLabelledSampleAndAllowsSavingAtEveryStage) {
  SecondGame game(VelmoraGameType::kShackDemo, SampleGame::Look::kLabelled);
  int saves = 0;
  EXPECT_EQ(playChapter(game, walkthroughSteps("shack_demo"), [&] { saves += !game.save().empty(); }).code,
            Common::Error::kNoError);
  EXPECT_EQ(saves, 14);
  EXPECT_THAT(game.system.warnings, IsEmpty());
}

TEST(VelmoraWalkthroughOfTheShack, LeavesNothingOfAnEarlierFrameOnTheScreen) {
  SecondGame game(VelmoraGameType::kShackDemo, SampleGame::Look::kLabelled);
  int compared = 0, stale = 0;
  game.system.onDelay = [&, frames = 0u]() mutable {
    if (std::exchange(frames, game.system.framesShown) == game.system.framesShown || !game.engine().scene()) return;
    Graphics::ManagedSurface afresh(kVelmoraScreenWidth, kVelmoraScreenHeight, kVelmoraPixelFormat);
    game.engine().draw(afresh);
    ++compared;
    stale += !ScreenProbe::screenShows(afresh);
  };
  playChapter(game, walkthroughSteps("shack_demo"));
  EXPECT_GT(compared, 100);
  EXPECT_EQ(stale, 0);
}

}  // namespace
}  // namespace Kestravel::Velmora
