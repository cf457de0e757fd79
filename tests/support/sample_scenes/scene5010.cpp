// The yard's switch panel: a box for each position of the two levers, and one that closes it.
#include "chapter5/switch_panel.h"
#include "graphics/indexed_surface.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

using namespace SampleArt;
using FirstSample::blank;

constexpr uint8 kPanelChunk = 20, kFirstStillChunk = 21;

// In the part of the yard that is in view wherever that has scrolled to.
Common::Rect spotBox(int spot) {
  const int x = 200 + (spot - 1) / 3 * 90, y = 210 + (spot - 1) % 3 * 60;
  return {x, y, x + 80, y + 50};
}

void paintSwitchPanel(SampleGame::Chunks &chunks, SampleGame::Look look) {
  Graphics::ManagedSurface mask = blank(kSceneWidth, kSceneHeight);
  for (int spot = 1; spot <= SwitchPanel::kExitSpot; ++spot) mask.fillRect(spotBox(spot), spot);
  chunks[SwitchPanel::kMaskChunk] = mask.bytes;
  if (look == SampleGame::Look::kPlain) return;

  Graphics::ManagedSurface panel = blank(kSceneWidth, kSceneHeight), knob = blank(25, 25);
  SampleArt::Canvas(knob).disc({12, 12}, 11, kRed);
  for (int spot = 1; spot < SwitchPanel::kExitSpot; ++spot) {
    SampleArt::Canvas(panel).hotspot(spotBox(spot), spot <= 3 ? "Left" : "Right", {});
    chunks[kFirstStillChunk + spot - 1] = blockList(knob, spotBox(spot).center() - Common::Point(12, 4));
  }
  SampleArt::Canvas(panel).hotspot(spotBox(SwitchPanel::kExitSpot), "Done", {});
  chunks[kPanelChunk] = blockList(panel, {});
}

const Registered<SampleScene> kYard({.scene = 5010, .paint = paintSwitchPanel});

}  // namespace
}  // namespace Kestravel
