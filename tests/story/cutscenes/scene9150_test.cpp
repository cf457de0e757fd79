// The first closing cutscene.
#include "tests/story/presentation_case.h"

namespace Kestravel {
namespace {

using namespace ScreenProbe;

// Each of the four parts has 31 frames of 30 ms, two waits of 750 and a fade of 640: 930 + 1500 +
// 640 = 3070, or 12'280 in all.
constexpr PresentationCase kCase = {9150, 9090, "RESOURCE.I15", "Scene 9150", 4, 4 * (31 * 30 + 2 * 750 + 640)};
PRESENTATION_CASE(Scene9150, kCase);

constexpr Common::Point kDot = {10, 100};
int dot() { return pixel(kDot.x, kDot.y); }

TEST(Scene9150, ClipsAndLinesComeInTheirOrderAndOnlyRestoredContentShowsTheLines) {
  for (bool restored : {true, false}) {
    StoryGame game(9150);
    game.config().setBool("restored_content", restored);
    for (int chunk = 1; chunk <= 4; ++chunk)
      game.data().setChunk("RESOURCE.I15", chunk, countingStrip(31, kDot, 40 * chunk));

    // The clip of the first part is over after 930, so at 1200 its last frame stands still while
    // the line is due.
    uint32 ms = 1200;
    for (const auto &[chunk, line] : {std::pair{3, 224}, {1, 225}, {4, 223}, {2, 226}}) {
      // The step runs later, during play(), when the loop's variables are gone, so chunk and line
      // are copied into it.
      game.at(ms, [&game, restored, chunk = chunk, line = line] {
        const SpeechOverlay &subtitle = game.presentation().voice().subtitle();
        // The strip of a chunk starts at colour 40 * chunk, and its last frame is 30 higher: chunk
        // 3 must show 150.
        EXPECT_EQ(dot(), 40 * chunk + 30);
        EXPECT_EQ(subtitle.shown() ? subtitle.lines[0] : "", restored ? Common::format("Remark %d/0", line) : "");
      });
      ms += 3070;
    }
    EXPECT_TRUE(game.play());
    EXPECT_TRUE(game.script().finished());
  }
}

}  // namespace
}  // namespace Kestravel
