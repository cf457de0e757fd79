// The proof that the game can be finished: each chapter is played from a list of clicks.
#include <gmock/gmock.h>

#include "tests/support/chapter_driver.h"
#include "tests/support/test_files.h"

namespace Kestravel::Velmora {
namespace {

using testing::HasSubstr;

Common::String stepsOf(const char *name) {
  const Bytes file = readFile(testsFolder() / "velmora" / name);
  return {file.begin(), file.end()};
}

TEST(VelmoraChapters, TheShackDemoIsPlayedFromItsOpeningToItsEnding) {
  for (const SampleGame::Look look : {SampleGame::Look::kPlain, SampleGame::Look::kLabelled}) {
    SecondGame game(VelmoraGameType::kShackDemo, look);
    EXPECT_EQ(playChapter(game, stepsOf("shack_demo.txt")).code, Common::Error::kNoError);
    EXPECT_THAT(game.system.warnings, testing::IsEmpty());
  }
}

TEST(VelmoraChapters, TheShackDemoGoesOnFromASavedGameAtEveryStage) {
  SecondGame game(VelmoraGameType::kShackDemo);
  int stages = 0;
  const auto saveAndLoad = [&] {
    Common::SeekableReadStream saved(game.save());
    game.records().shack = {};
    game.inventory().startChapter(Chapter::kDesert);
    EXPECT_EQ(game.engine().loadGameStream(saved).code, Common::Error::kNoError) << "stage " << stages;
    ++stages;
  };
  EXPECT_EQ(playChapter(game, stepsOf("shack_demo.txt"), saveAndLoad).code, Common::Error::kNoError);
  EXPECT_EQ(stages, 14);
  EXPECT_THAT(game.system.warnings, testing::IsEmpty());
}

TEST(VelmoraChapterDriver, NamesTheFirstStepThatCannotBeDone) {
  const std::pair<const char *, const char *> cases[] = {
      {"6090 u4 c1 c4, l6, u6 =31, x31, u1 | 6131 u4 =28", "Step 12, '=28', in room 6131: the item is not received"},
      {"6090 u4 c22", "Step 3, 'c22', in room 6090: the answer is not offered"},
      {"6090 u6, u6", "Step 3, 'u6', in room 6090: the hotspot is not there"},
      {"6090 u1 | 6130", "Step 3, '6130', in room 6131: another room is entered"},
      {"6090 u0*2, 1>3: end", "Step 4, 'end', in room 6090: the chapter goes on"},
      {"6090 u7 | 6350", "Step 3, '6350', in room 6090: the game has ended with code"},
  };
  for (const auto &[steps, complaint] : cases) {
    SecondGame game;
    game.data->remove("RESOURCE.F35");
    EXPECT_THAT([&] { playChapter(game, steps); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr(complaint)));
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
