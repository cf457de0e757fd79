// The drink mixer: a box for each of its three actions, the strip of drinks, and a glass in the cocktail's colour.
#include "graphics/indexed_surface.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

using FirstSample::blank;

constexpr const char *kActions[] = {"Change", "Tap", "Stop"};
constexpr uint8 kCocktailColour = 208;

Common::Rect actionBox(int action) { return {action * 140 - 10, 200, action * 140 + 90, 260}; }

void paintMixer(SampleGame::Chunks &chunks, SampleGame::Look look) {
  Graphics::ManagedSurface mask = blank(kSceneWidth, kSceneHeight), strip = blank(104, 240);
  chunks[3] = Bytes(512);
  for (int action = 1; action <= 3; ++action) {
    mask.fillRect(actionBox(action), 10 * action);
    chunks[3][256 + 10 * action] = action;
  }
  chunks[2] = fillRuns(mask);

  for (int drink = 1; drink <= 15; ++drink) {
    const int row = (256 - 16 * drink) % 240;
    strip.fillRect({0, row, 8, row + 16}, drink);  // for tests to read
    SampleArt::Canvas(strip).text(Common::format("Drink %d", drink), {20, row + 1}, SampleArt::kWhite);
  }
  chunks[10] = strip.bytes;
  if (look == SampleGame::Look::kPlain) return;

  Graphics::ManagedSurface picture = blank(kSceneWidth, kSceneHeight), glass = blank(40, 70);
  std::ranges::copy(chunks[0], picture.bytes.begin());
  for (int action = 1; action <= 3; ++action)
    SampleArt::Canvas(picture).hotspot(actionBox(action), kActions[action - 1], {});
  chunks[0] = picture.bytes;
  glass.fillRect(glass.bounds(), kCocktailColour);
  chunks[9] = stripSprite(Frames(26, glass), {300, 300});
}

const Registered<SampleScene> kMixer({.scene = 5130, .paint = paintMixer});

}  // namespace
}  // namespace Kestravel
