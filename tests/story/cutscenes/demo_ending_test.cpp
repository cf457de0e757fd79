// The Spanish demo's montage and end card.
#include "cutscenes/demo_ending.h"

#include "cutscenes/demo_montage/vignette.h"
#include "tests/story/story_game.h"
#include "tests/support/sample_first_demo.h"

namespace Kestravel {
namespace {

constexpr uint16 kWithMontage = 255, kCardOnly = 9001;
// A fade has 63 steps of 20 ms, 1260 in all.
constexpr uint32 kFadeMillis = 63 * 20, kMillisAfterMusic = 20'000;

struct SpanishDemo : StoryGame {
  // The data are cut down in the constructor, before a test can prepare or play anything.
  explicit SpanishDemo(uint16 state) : StoryGame(state, Edition::kSpanishDemo) {
    reduceToFirstDemo(data(), kSpanishDosDemo);
  }
};

TEST(DemoEnding, EveryVignetteSaysItsLines) {
  // One entry for each vignette, in the order of kDemoMontage. The empty one stands for a vignette
  // in which nothing is said.
  const char *const kLines[] = {"99/1 98/3 99/4", "99/12",     "99/6 98/11 98/12", "",          "0/0 99/0",
                                "3/0 3/1 3/4",    "96/4 97/2", "8/0 8/3 7/2",      "15/0 15/1", "18/0 18/1 99/3"};
  for (size_t i = 0; i < std::size(kDemoMontage); ++i) {
    SpanishDemo game(kCardOnly);
    const VignettePtr vignette = kDemoMontage[i](game.prepare());
    game.watch();
    // The vignette is played alone, without the montage around it. The qualified name picks the
    // base's play(), which takes a scene.
    EXPECT_TRUE(game.FirstGame::play(*vignette));
    EXPECT_EQ(game.said, kLines[i]) << vignette->debugName();
  }
}

TEST(DemoEnding, TheCardOutstaysTheMusicAndFades) {
  // Three fades and the time after the music make 3780 + 20'000 = 23'780 ms, give or take 500.
  EXPECT_NEAR(SpanishDemo(kCardOnly).millisToPlay(), 3 * kFadeMillis + kMillisAfterMusic, 500);
}

TEST(DemoEnding, OneKeyEndsTheMontageAndAClickTheCard) {
  SpanishDemo game(kWithMontage);
  // Space at 1000 must end all the vignettes at once. If it ended just one, the click at 5000
  // would not find the card and the time would not fit.
  game.script().wait(1000).key(Common::kKeySpace).wait(4000).click(10, 10);
  EXPECT_NEAR(game.millisToPlay(), 5000, 200);
}

TEST(DemoEnding, AMissingRoomEndsItAndTheGameIsAsBefore) {
  SpanishDemo game(4060);
  game.data().remove("RESOURCE.G01");
  KestravelEngine &engine = game.prepare();
  game.state().mainFlowState = 4060;
  engine.gameplayMusic().setArchive("RESOURCE.M04");
  // The snapshot is taken after the state and the music archive are set, so both must survive the
  // ending that fails.
  const GameplayState before = game.state();

  EXPECT_FALSE(playSpanishDemoEnding(engine, false));
  EXPECT_FALSE(game.takeWarnings().empty());
  EXPECT_TRUE(game.state() == before);
  EXPECT_EQ(engine.gameplayMusic().archiveName(), "RESOURCE.M04");
}

TEST(DemoEnding, OtherEditionsHaveNone) {
  StoryGame game(4060, Edition::kDemo);
  EXPECT_FALSE(playSpanishDemoEnding(game.prepare(), true));
  // The refusal has to come before anything is drawn.
  EXPECT_EQ(game.system().framesShown, 0u);
}

}  // namespace
}  // namespace Kestravel
