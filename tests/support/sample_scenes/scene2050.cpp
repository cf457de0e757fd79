// The scarab mural: numbered tiles, the mask of their places, and the colours of those that lie right.
#include <numeric>

#include "chapter2/mural_screen.h"
#include "graphics/indexed_surface.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

void paintMural(SampleGame::Chunks &chunks, SampleGame::Look) {
  Graphics::ManagedSurface picture = FirstSample::blank(kSceneWidth, kSceneHeight);
  Graphics::ManagedSurface mask = FirstSample::blank(kSceneWidth, kSceneHeight);
  SampleArt::Canvas canvas(picture);
  canvas.title("Mural", "Swap the tiles into order", {150, 180});
  for (uint8 tile = 1; tile <= Mural::kTiles; ++tile) {
    const Common::Rect finished = muralPlace(tile).movedBy(kFinishedMuralOffset, 0);
    picture.fillRect(finished, SampleArt::kSlate);
    canvas.centredText(std::to_string(tile), {finished.center().x, finished.top + 12}, SampleArt::kWhite, 2);
    mask.fillRect(muralPlace(tile), tile);
  }

  Bytes rightColours(256);
  std::iota(rightColours.begin(), rightColours.end(), 0);
  rightColours[SampleArt::kWhite] = SampleArt::kGold;

  constexpr int kFirstFrameColour = 240;
  std::fill_n(&chunks[5][3 * kFirstFrameColour], 3 * 3, 63);
  chunks[6] = fillRuns(mask);
  chunks[7] = rightColours;
  chunks[13] = chunks[14] = picture.bytes;
}

const Registered<SampleScene> kMuralRoom({.scene = 2050, .paint = paintMural});

}  // namespace
}  // namespace Kestravel
