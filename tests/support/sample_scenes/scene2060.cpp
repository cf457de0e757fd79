// The labyrinth's round lights, Duz's lamp and the golden guide, and a Duz small enough to stand in his light.
#include <cmath>

#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

Bytes light(int size, byte core) {
  const byte kRings[] = {core, 0, 0, 0, 1, 2, 3, 208, 208, 208};
  Bytes pixels;
  for (int y = -size / 2; y <= size / 2; ++y)
    for (int x = -size / 2; x <= size / 2; ++x) pixels.push_back(kRings[int(14 * std::hypot(x, y) / size)]);
  return pixels;
}

void paintLabyrinth(SampleGame::Chunks &chunks, SampleGame::Look) {
  chunks[17] = light(149, 0);
  for (int guide = 19; guide <= 24; ++guide) chunks[guide] = light(69, SampleArt::kGold);

  Frames figure(1, FirstSample::blank(21, 21));
  SampleArt::Canvas(figure[0]).disc({10, 10}, 10, SampleArt::kShirt);
  for (const auto &[entry, segment] : actorBank(figure, figure, 25))
    if (entry <= 31) chunks[entry] = segment;
}

// The scene takes away the spots of closed passages.
const Registered<SampleScene> kLabyrinth({
    .scene = 2060,
    .paint = paintLabyrinth,
    .handlers = {{1, kWalk, 301}, {2, kWalk, 302}, {3, kWalk, 303}, {4, kWalk, 304}, {5, kWalk, 305}, {6, kWalk, 306}},
    .opensSpots = kLabyrinthCell,
});

}  // namespace
}  // namespace Kestravel
