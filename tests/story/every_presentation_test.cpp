// Every opening scene, title card and cutscene of the registry comes to its end, whatever the player does.
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

// Escape and quit come at 300, and a presentation then has 1000 to end.
constexpr uint32 kKeyTime = 300, kMostMillisAfterKey = 1000;
constexpr uint32 kPatience = 60'000;

struct Presentation {
  uint16 state;
  Edition edition = Edition::kFull;
};

// The test names are made from this text, so it has to be a plain number, and a state may appear
// just once among the rows.
void PrintTo(const Presentation &row, std::ostream *out) { *out << row.state; }

// Runs while the tests are being registered, before any fixture exists, so it needs a system and
// an engine of its own.
Common::Array<Presentation> presentations() {
  VirtualSystem system;
  KestravelEngine engine(system, ADGameDescription{});
  // The type of a scene shows only once it is made. Each one is created for the question and
  // destroyed again at once.
  const auto isWatched = [&](SceneFactory create) {
    return dynamic_cast<PresentationScene *>(create(engine).get()) != nullptr;
  };

  Common::Array<Presentation> rows;
  for (const OpeningScene &scene : openingScenes()) {
    // The ending of the Spanish demo can be played in that edition alone; the other rows use the
    // full game.
    const bool endsDemo = scene.editions == OpeningScene::kSpanishDemoEnding;
    if (isWatched(scene.create)) rows.push_back({scene.number, endsDemo ? Edition::kSpanishDemo : Edition::kFull});
  }
  for (const SceneDefinition &scene : sceneDefinitions())
    if (isWatched(scene.create)) rows.push_back({scene.initialState});
  return rows;
}

// The last card of the game stays until a key is pressed.
void pressEnterNowAndThen(StoryGame &game) {
  // The step adds itself again when it has run, so Enter comes once every 60'000 for as long as
  // the game lasts. A shorter patience would cut scenes that are meant to be watched.
  game.script().wait(kPatience).key(Common::kKeyReturn).call([&] { pressEnterNowAndThen(game); });
}

class EveryPresentation : public testing::TestWithParam<Presentation> {
protected:
  struct Ending {
    uint32 millis;
    GameplayState state;
  };

  void SetUp() override {
    // The hurried run also sorts out the scenes that hand over the cursor: reaching idle sets
    // isPuzzle and quits, and the test is skipped. For the rest this run is kept as the measure
    // for the tests below.
    bool isPuzzle = false;
    hurried = endingAfter([&](StoryGame &game) {
      game.script().skipping(true);
      game.untilIdle().call([&] { isPuzzle = true; }).quit();
    });
    if (isPuzzle) GTEST_SKIP() << "it hands the player the cursor";
  }

  Ending endingAfter(const std::function<void(StoryGame &)> &input) {
    StoryGame game(GetParam().state, GetParam().edition);
    input(game);
    const uint32 millis = game.millisToPlay();
    // A scene that refuses to start would also end quickly, so at least one frame must have been
    // shown.
    EXPECT_GT(game.system().framesShown, 0u);
    return {millis, game.state()};
  }

  void expectToLeadOn(const Ending &ending) {
    // A next state that still belongs to the same scene would start it over again.
    EXPECT_FALSE(isGameplayStateInScene(GetParam().state, ending.state.mainFlowState));
  }

  Ending hurried = {};  // with Enter again and again
};

TEST_P(EveryPresentation, EndsWhenWatchedAndSoonerButAlikeUnderEnter) {
  const Ending watched = endingAfter(pressEnterNowAndThen);
  expectToLeadOn(watched);
  EXPECT_LT(hurried.millis, watched.millis);
  EXPECT_EQ(hurried.state.mainFlowState, watched.state.mainFlowState);
  // Haste may change the time and nothing else, so the two stories are compared with no difference
  // allowed.
  expectStory(watched.state, {}, hurried.state);
}

TEST_P(EveryPresentation, EscapeEndsItAndLosesNothingOfTheStory) {
  const Ending escaped = endingAfter([](StoryGame &game) { game.script().wait(kKeyTime).key(Common::kKeyEscape); });
  expectToLeadOn(escaped);
  EXPECT_LT(escaped.millis, kKeyTime + kMostMillisAfterKey);
  // The comparison is with the hurried run, which went through the whole scene, so whatever Escape
  // skips must still have taken effect.
  expectStory(hurried.state, {}, escaped.state);
}

TEST_P(EveryPresentation, AQuitEndsIt) {
  const Ending quit = endingAfter([](StoryGame &game) { game.script().wait(kKeyTime).quit(); });
  EXPECT_LT(quit.millis, kKeyTime + kMostMillisAfterKey);
  // A quit must leave the state at the scene itself and not at the one that would follow.
  EXPECT_EQ(quit.state.mainFlowState, GetParam().state);
}

INSTANTIATE_TEST_SUITE_P(, EveryPresentation, testing::ValuesIn(presentations()), testing::PrintToStringParamName());

}  // namespace
}  // namespace Kestravel
