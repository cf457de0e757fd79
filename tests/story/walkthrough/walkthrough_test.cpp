// Plays every file of this folder alone, and the story in one piece.
#include "tests/support/walkthrough.h"

#include <gtest/gtest.h>

#include "host/common/text.h"
#include "tests/support/formats.h"
#include "tests/support/sample_first_demo.h"

namespace Kestravel {
namespace {

constexpr int kJoinedLegs = 0;  // so many follow chapter 7 in one game

void playWithEachSeed(const Common::Array<Walkthrough> &parts, bool savesInEveryRoom = false) {
  const char *wanted = std::getenv("SEEDS");
  const int seeds = wanted ? Common::parseInt(wanted).value() : 1;
  for (int seed = 1; seed <= seeds; ++seed) {
    SCOPED_TRACE(Common::format("Seed %d", seed));
    FirstGame game(parts.front().edition());
    if (game.engine().isDemo()) reduceToFirstDemo(game.data(), parts.front().edition());
    game.config().setForThisRun("random_seed", std::to_string(seed));
    // Tunes that last while Zuz walks to the bone.
    game.data().provide("RESOURCE.M07", [] { return soundBank(100, Bytes(200'000)); });
    EXPECT_NO_THROW(Walkthrough::play(game, parts, savesInEveryRoom));
  }
}

Common::Array<Walkthrough> wholeStory() {
  Common::Array<Walkthrough> parts = {Walkthrough("chapter7")};
  for (int leg = 1; leg <= kJoinedLegs; ++leg) parts.emplace_back(Common::format("leg%02d", leg));
  return parts;
}

class WalkthroughFile : public testing::TestWithParam<Common::String> {};

TEST_P(WalkthroughFile, IsPlayedAlone) { playWithEachSeed({Walkthrough(GetParam())}); }

INSTANTIATE_TEST_SUITE_P(, WalkthroughFile, testing::ValuesIn(Walkthrough::names()),
                         [](const auto &test) { return test.param; });

TEST(WholeStory, IsPlayedAsOneGame) { playWithEachSeed(wholeStory()); }

TEST(WholeStory, GoesOnFromASavedGameInEveryRoom) { playWithEachSeed(wholeStory(), true); }

}  // namespace
}  // namespace Kestravel
