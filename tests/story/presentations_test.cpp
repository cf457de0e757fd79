// The first opening scene, the title card of chapter 1 and the first closing cutscene.
#include <gtest/gtest.h>

#include "scene/presentation/presentation_scene.h"
#include "tests/support/first_game.h"
#include "tests/support/screen_probe.h"

namespace Kestravel {
namespace {

using namespace ScreenProbe;

constexpr Common::Point kDot = {10, 100};
// The strips of these tests count their frames in the colour of this pixel, so it tells which
// frame is on the screen.
int dot() { return pixel(kDot.x, kDot.y); }

// Scene 9000 is created from the list of opening scenes and needs its flow state set by hand; the
// others go through the game's own play().
bool play(FirstGame &game, uint16 scene) {
  if (scene != 9000) return game.play(scene);
  game.state().mainFlowState = scene;
  return game.play(*openingScenes().front().create(game.prepare()));
}

// The clock is read around play() alone, so script steps must be queued before. A failed play is
// reported but still gives a time.
uint32 millisToPlay(FirstGame &game, uint16 scene) {
  const uint32 start = game.system().millis();
  EXPECT_TRUE(play(game, scene));
  return game.system().millis() - start;
}

// Lets `check` look at the screen this long after the start of the scene.
void at(FirstGame &game, uint32 ms, std::function<void()> check) {
  // The moment is fixed when at() is called, so call it before playing and with rising times, as
  // the script takes its steps in order. The check runs at the first poll from then on, not
  // exactly at that time.
  const uint32 time = game.system().millis() + ms;
  game.script().until([&game, time] { return game.system().millis() >= time; }).call([=] {
    SCOPED_TRACE(ms);
    check();
  });
}

struct Row {
  uint16 scene, nextState;
  const char *archive, *name;
  int lastChunk;
  uint32 millis;
};
// The lengths are sums of the parts of each scene: 4 * 6200 = 24,800 ms for 9000, 11,880 for 1000
// and 4 * 3070 = 12,280 for 9150.
constexpr Row kRows[] = {
    {9000, 9000, "RESOURCE.I00", "intro scene 9000", 7, 4 * (1100 + 4000 + 1100)},
    {1000, 1012, "RESOURCE.A00", "title front-end", 4, 440 + 11000 + 440},
    {9150, 9090, "RESOURCE.I15", "Scene 9150", 4, 4 * (31 * 30 + 2 * 750 + 640)},
};

class Watched : public testing::TestWithParam<Row> {
protected:
  void expectEndIn(uint16 state) {
    EXPECT_EQ(game.state().mainFlowState, state);
    EXPECT_TRUE(isDark());
  }

  FirstGame game;
  const Row &row = GetParam();
};

TEST_P(Watched, ToItsEnd) {
  EXPECT_EQ(millisToPlay(game, row.scene), row.millis);
  expectEndIn(row.nextState);
}

TEST_P(Watched, WithEnterAgainAndAgain) {
  game.script().skipping(true);
  EXPECT_LT(millisToPlay(game, row.scene), 500u);
  expectEndIn(row.nextState);
}

TEST_P(Watched, UntilEscape) {
  game.script().wait(1500).call([] { EXPECT_FALSE(isDark()); }).key(Common::kKeyEscape);
  EXPECT_LT(millisToPlay(game, row.scene), 1550u);
  expectEndIn(row.nextState);
}

TEST_P(Watched, UntilThePlayerQuits) {
  game.script().wait(1500).quit();
  EXPECT_LT(millisToPlay(game, row.scene), 1550u);
  expectEndIn(row.scene);
}

TEST_P(Watched, NotWithoutItsData) {
  // Both failures must come before the first frame. Emptying the last chunk needed shows whether
  // loading is complete before anything is shown.
  game.data().setChunk(row.archive, row.lastChunk, {});
  EXPECT_FALSE(play(game, row.scene));
  game.data().remove(row.archive);
  EXPECT_FALSE(play(game, row.scene));

  const Common::Array<Common::String> warnings = {
      Common::format("%s is missing %s chunk %d", row.archive, row.name, row.lastChunk),
      Common::format("Failed to read %s header", row.archive)};
  EXPECT_EQ(game.takeWarnings(), warnings);
  EXPECT_EQ(game.state().mainFlowState, row.scene);
  EXPECT_EQ(game.system().framesShown, 0u);
}

INSTANTIATE_TEST_SUITE_P(, Watched, testing::ValuesIn(kRows),
                         [](const auto &info) { return std::to_string(info.param.scene); });

TEST(Scene9000, EachPictureComesStaysAndGoesBackwards) {
  FirstGame game;
  for (int picture : {0, 1}) {
    game.data().setChunk("RESOURCE.I00", 2 * picture, Bytes(kPaletteBytes, 63 - picture));
    game.data().setChunk("RESOURCE.I00", 2 * picture + 1, countingStrip(21, kDot, 1 + 100 * picture));
  }
  // A picture starts to go at 1100 + 4000 = 5100 ms, with frame 20 of 21 and brightness 60; by
  // 6180 it is back at frame 1 and black. At 9000 the second picture stands at 101 + 20, under its
  // palette of 62.
  const struct {
    uint32 ms;
    int dot, brightness;
  } moments[] = {{20, 1, 3}, {520, 11, 33}, {3000, 21, 63}, {5120, 20, 60}, {6180, 1, 0}, {9000, 121, 62}};
  for (const auto &moment : moments) {
    at(game, moment.ms, [moment] {
      EXPECT_EQ(dot(), moment.dot);
      EXPECT_EQ(red(254), moment.brightness);
      EXPECT_EQ(red(255), 0);
    });
  }
  game.script().key(Common::kKeyEscape);
  EXPECT_NEAR(millisToPlay(game, 9000), 9000, 20);
}

TEST(Scene9000, WaitsForTheMusicUnlessAPictureWasCutShort) {
  for (bool enter : {false, true}) {
    FirstGame game;
    game.data().set("RESOURCE.M09", soundBankOf(100, {{13, Bytes(30 * 11025 * 2)}}));
    if (enter) game.script().wait(2000).key(Common::kKeyReturn);
    // With Enter the scene is over at 20,600 ms, although the music would last until 30,000.
    EXPECT_NEAR(millisToPlay(game, 9000), enter ? 2000 + 3 * 6200 : 30'000, 30);
  }
}

TEST(Scene9000, APaletteThatIsTooLongEndsTheRun) {
  FirstGame game;
  game.data().setChunk("RESOURCE.I00", 2, Bytes(kPaletteBytes + 1));
  EXPECT_EQ(game.run().code, Common::Error::kReadingFailed);
  EXPECT_EQ(game.takeWarnings().size(), 1u);
}

TEST(Scene1000, TitleStripAndColoursKeepTheirTimes) {
  constexpr uint32 kFadeIn = 440;
  // A colour outside the strips' numbers, 1 to 71 and 101 to 112, so that boxOf() finds the title
  // alone.
  constexpr uint8 kTitle = 200;
  FirstGame game;
  Graphics::ManagedSurface title(1, 2, Graphics::PixelFormat::createFormatCLUT8());
  title.fillRect(title.bounds(), kTitle);
  Bytes palette(kPaletteBytes);
  // Red of colour 251. It turns up at 240 after 100 ms and at 241 after 180, as the range moves up
  // by one and wraps.
  palette[3 * 251] = 63;
  game.data().setChunk("RESOURCE.A00", 1, palette);
  game.data().setChunk("RESOURCE.A00", 2, blockList(title, {5, 63}));
  game.data().setChunk("RESOURCE.A00", 3, countingStrip(12, {20, 100}, 101));
  game.data().setChunk("RESOURCE.A00", 4, countingStrip(71, kDot));

  at(game, 10, [] { EXPECT_EQ(pixel(20, 100), 101); });
  at(game, kFadeIn + 100, [] { EXPECT_EQ(red(240), 63); });
  at(game, kFadeIn + 180, [] { EXPECT_EQ(red(241), 63); });
  // Times count from the end of the fade. The title is two rows high from about 3000 ms and one
  // from about 7000; the strip at the dot sets in at about 5000 and stands at 28 around the
  // title's change.
  const struct {
    uint32 ms;
    int titleRows, dot;
  } moments[] = {{2980, 0, 0}, {3020, 2, 0}, {4980, 2, 0}, {5020, 2, 2}, {6980, 2, 28}, {7020, 1, 28}, {10900, 1, 71}};
  for (const auto &moment : moments) {
    at(game, kFadeIn + moment.ms, [=] {
      EXPECT_EQ(boxOf(kTitle).height(), moment.titleRows);
      EXPECT_EQ(dot(), moment.dot);
    });
  }
  EXPECT_TRUE(game.play(1000));
  // Without this, a check whose moment never came would pass unnoticed.
  EXPECT_TRUE(game.script().finished());
}

TEST(Scene9150, ClipsAndLinesComeInTheirOrderAndOnlyRestoredContentShowsTheLines) {
  for (bool restored : {true, false}) {
    FirstGame game;
    game.config().setBool("restored_content", restored);
    for (int chunk = 1; chunk <= 4; ++chunk)
      game.data().setChunk("RESOURCE.I15", chunk, countingStrip(31, kDot, 40 * chunk));

    uint32 ms = 1200;
    // The chunks play as 3, 1, 4, 2, not by number. 1200 ms is past the 930 that 31 frames take,
    // so the dot shows the last one, 40 * chunk + 30; each next look comes one clip of 3070 ms
    // later.
    for (const auto &[chunk, line] : {std::pair{3, 224}, {1, 225}, {4, 223}, {2, 226}}) {
      at(game, ms, [&game, restored, chunk = chunk, line = line] {
        const SpeechOverlay &subtitle = game.scene<PresentationScene>().voice().subtitle();
        EXPECT_EQ(dot(), 40 * chunk + 30);
        EXPECT_EQ(subtitle.shown() ? subtitle.lines[0] : "", restored ? Common::format("Remark %d", line) : "");
      });
      ms += 3070;
    }
    EXPECT_TRUE(game.play(9150));
    EXPECT_TRUE(game.script().finished());
  }
}

}  // namespace
}  // namespace Kestravel
