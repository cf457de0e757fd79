// The hall with the punch bowl: Zuz can take the bone only while the dancer rests.
#include "graphics/indexed_surface.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

// She turns round and round, and rests on the first frame.
void paintDancer(SampleGame::Chunks &chunks, SampleGame::Look look) {
  if (look == SampleGame::Look::kPlain) return;
  constexpr int kChunk = 5, kFrames = 9, kHeight = 120;
  constexpr Common::Point kCorner = {180, 210}, kFeet = {60, kHeight};
  constexpr Common::Rect kPlate = {0, kHeight, 120, kHeight + 41};
  Frames frames(kFrames, FirstSample::blank(kPlate.right, kPlate.bottom));
  for (int n = 0; n < kFrames; ++n) {
    const int degrees = (180 + 45 * n) % 360;
    SampleArt::Canvas canvas(frames[n]);
    canvas.body(kFeet, kHeight, degrees, n ? 100 : 0, SampleArt::kGreen);
    canvas.head(kFeet, kHeight, degrees);
    canvas.sign(kPlate, n ? "dances" : "rests", "Dancer", SampleArt::kSlate);
  }
  chunks[kChunk] = stripSprite(frames, kCorner);
}

const Registered<SampleScene> kBowlHall({.scene = 7030, .paint = paintDancer});

}  // namespace
}  // namespace Kestravel
