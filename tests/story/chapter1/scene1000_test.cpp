// The title card.
#include "tests/story/presentation_case.h"

namespace Kestravel {
namespace {

using namespace ScreenProbe;

// The last field is the expected running time in milliseconds, 440 + 11000 + 440 = 11880. Its
// first 440 is the fade-in that kFadeIn below adds to each moment it checks.
constexpr PresentationCase kCase = {1000, 1012, "RESOURCE.A00", "title front-end", 4, 440 + 11000 + 440};
PRESENTATION_CASE(Scene1000, kCase);

constexpr Common::Point kDot = {10, 100};
int dot() { return pixel(kDot.x, kDot.y); }

TEST(Scene1000, TitleStripAndColoursKeepTheirTimes) {
  constexpr uint32 kFadeIn = 440;
  constexpr uint8 kTitle = 200;
  StoryGame game(1000);
  Graphics::ManagedSurface title(1, 2, Graphics::PixelFormat::createFormatCLUT8());
  title.fillRect(title.bounds(), kTitle);
  Bytes palette(kPaletteBytes);
  // Red of colour 251 is the one bright value, so the colour rotation can be followed. It is
  // expected on 240 at 100 ms after the fade-in and on 241 at 180 ms, so it wraps from 251 to 240.
  palette[3 * 251] = 63;
  game.data().setChunk("RESOURCE.A00", 1, palette);
  game.data().setChunk("RESOURCE.A00", 2, blockList(title, {5, 63}));
  game.data().setChunk("RESOURCE.A00", 3, countingStrip(12, {20, 100}, 101));
  game.data().setChunk("RESOURCE.A00", 4, countingStrip(71, kDot));

  game.at(10, [] { EXPECT_EQ(pixel(20, 100), 101); });
  game.at(kFadeIn + 100, [] { EXPECT_EQ(red(240), 63); });
  game.at(kFadeIn + 180, [] { EXPECT_EQ(red(241), 63); });
  const struct {
    uint32 ms;
    int titleRows, dot;
  } moments[] = {{2980, 0, 0}, {3020, 2, 0}, {4980, 2, 0}, {5020, 2, 2}, {6980, 2, 28}, {7020, 1, 28}, {10900, 1, 71}};
  // The title is two rows high: both rows appear around 3000 ms and one is gone around 7000. The
  // dot's strip starts around 5000 and goes from 2 to 28 in 1960 ms, about 75 ms a frame, then
  // rests on its last value, 71.
  for (const auto &moment : moments) {
    game.at(kFadeIn + moment.ms, [=] {
      EXPECT_EQ(boxOf(kTitle).height(), moment.titleRows);
      EXPECT_EQ(dot(), moment.dot);
    });
  }
  EXPECT_TRUE(game.play());
  EXPECT_TRUE(game.script().finished());
}

}  // namespace
}  // namespace Kestravel
