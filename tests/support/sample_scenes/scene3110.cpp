// The labelled pictures of the storm and of the awakening.
#include "graphics/indexed_surface.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

using FirstSample::blank;

Bytes backdrop(const char *name) {
  Graphics::ManagedSurface picture = blank(kSceneWidth, kSceneHeight);
  SampleArt::Canvas(picture).ground(320);
  SampleArt::Canvas(picture).centredText(name, {360, 70}, SampleArt::kGold, 2);
  return picture.bytes;
}

// Each strip has a lane of its own, along which a disc moves.
Bytes lane(int chunk, int count) {
  Frames frames(count, blank(400, 26));
  for (int n = 0; n < count; ++n) {
    SampleArt::Canvas canvas(frames[n]);
    canvas.fill(frames[n].bounds(), SampleArt::kSlate);
    canvas.disc({20 + 360 * n / (count - 1), 13}, 10, SampleArt::kGold);
  }
  return stripSprite(frames, {160, 200 + chunk % 6 * 30});
}

void paintStorm(SampleGame::Chunks &chunks, SampleGame::Look look) {
  if (look == SampleGame::Look::kPlain) return;
  const std::pair<int, const char *> pictures[] = {{0, "Outside"},      {4, "The table"},   {10, "The machines"},
                                                   {19, "Second stir"}, {22, "First stir"}, {27, "Close-up"}};
  const std::pair<int, int> strips[] = {{2, 8},   {3, 5},   {6, 32},  {7, 10}, {8, 10}, {9, 32}, {13, 10}, {14, 31},
                                        {15, 31}, {16, 10}, {17, 10}, {18, 9}, {21, 5}, {24, 8}, {26, 4},  {29, 3}};
  for (const auto &[chunk, name] : pictures) chunks[chunk] = backdrop(name);
  for (const auto &[chunk, count] : strips) chunks[chunk] = lane(chunk, count);

  for (int chunk : {1, 5, 11, 20, 23, 25, 28}) {
    chunks[chunk].resize(360);
    for (size_t i = 0; i < chunks[chunk].size(); ++i) chunks[chunk][i] = SampleArt::palette().rgb[i] / 4;
  }
}

const Registered<SampleScene> kStorm({.scene = 3110, .paint = paintStorm});

}  // namespace
}  // namespace Kestravel
