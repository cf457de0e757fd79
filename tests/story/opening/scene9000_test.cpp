// The first scene of the opening.
#include "tests/story/presentation_case.h"

namespace Kestravel {
namespace {

using namespace ScreenProbe;

// Four pictures take two chunks each, a palette and a strip, so 7 is the last one needed. Each
// comes for 1100 ms, stays 4000 and goes for 1100, which makes 24,800 ms.
constexpr PresentationCase kCase = {9000, 9000, "RESOURCE.I00", "intro scene 9000", 7, 4 * (1100 + 4000 + 1100)};
PRESENTATION_CASE(Scene9000, kCase);

constexpr Common::Point kDot = {10, 100};
int dot() { return pixel(kDot.x, kDot.y); }

TEST(Scene9000, EachPictureComesStaysAndGoesBackwards) {
  StoryGame game(9000);
  for (int picture : {0, 1}) {
    game.data().setChunk("RESOURCE.I00", 2 * picture, Bytes(kPaletteBytes, 63 - picture));
    game.data().setChunk("RESOURCE.I00", 2 * picture + 1, countingStrip(21, kDot, 1 + 100 * picture));
  }
  // While a picture comes, a frame lasts 50 ms: at 520 ms it is the eleventh of 21, with
  // brightness 11 * 63 / 21 = 33. The second picture starts at 6200 and counts from 101.
  const struct {
    uint32 ms;
    int dot, brightness;
  } moments[] = {{20, 1, 3}, {520, 11, 33}, {3000, 21, 63}, {5120, 20, 60}, {6180, 1, 0}, {9000, 121, 62}};
  for (const auto &moment : moments) {
    game.at(moment.ms, [moment] {
      EXPECT_EQ(dot(), moment.dot);
      EXPECT_EQ(red(254), moment.brightness);
      EXPECT_EQ(red(255), 0);
    });
  }
  game.script().key(Common::kKeyEscape);
  EXPECT_NEAR(game.millisToPlay(), 9000, 20);
}

TEST(Scene9000, WaitsForTheMusicUnlessAPictureWasCutShort) {
  for (bool enter : {false, true}) {
    StoryGame game(9000);
    game.data().set("RESOURCE.M09", soundBankOf(100, {{13, Bytes(30 * 11025 * 2)}}));
    if (enter) game.script().wait(2000).key(Common::kKeyReturn);
    // The music outlasts the 24,800 ms of pictures. Enter at 2000 ms drops the rest of the first,
    // and the other three take 6200 each, 20,600 in all.
    EXPECT_NEAR(game.millisToPlay(), enter ? 2000 + 3 * 6200 : 30'000, 30);
  }
}

TEST(Scene9000, APaletteThatIsTooLongEndsTheRun) {
  StoryGame game(9000);
  game.data().setChunk("RESOURCE.I00", 2, Bytes(kPaletteBytes + 1));
  EXPECT_EQ(game.run().code, Common::Error::kReadingFailed);
  EXPECT_EQ(game.takeWarnings().size(), 1u);
}

}  // namespace
}  // namespace Kestravel
