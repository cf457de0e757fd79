// The labyrinth's round lights: Duz's lamp, and the guide with a golden core.
#include <cmath>

#include "tests/support/sample_art.h"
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

void paintLights(SampleGame::Chunks &chunks, SampleGame::Look) {
  chunks[17] = light(149, 0);
  for (int guide = 19; guide <= 24; ++guide) chunks[guide] = light(69, SampleArt::kGold);
}

const Registered<SampleScene> kLabyrinth({.scene = 2060, .paint = paintLights});

}  // namespace
}  // namespace Kestravel
