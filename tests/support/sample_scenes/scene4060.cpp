// The card room's poker game: the table, Duz's hand in front of it, and a sign for Vorezuvu after her loss.
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

// A bar fills as the frames go by.
Bytes shots(const char *label, int count, const Common::Rect &area, SampleArt::Colour colour) {
  Frames frames(count, FirstSample::blank(area.width(), area.height()));
  for (int n = 0; n < count; ++n) {
    SampleArt::Canvas canvas(frames[n]);
    canvas.fill(frames[n].bounds(), colour);
    canvas.frame(frames[n].bounds(), SampleArt::kGold);
    canvas.centredText(label, {area.width() / 2, 10}, SampleArt::kWhite, 2);
    canvas.fill({0, area.height() - 6, area.width() * (n + 1) / count, area.height()}, SampleArt::kGold);
  }
  return stripSprite(frames, {area.left, area.top});
}

void paintPoker(SampleGame::Chunks &chunks, SampleGame::Look look) {
  if (look == SampleGame::Look::kPlain) return;
  constexpr Common::Rect kTable(260, 220, 540, 340), kHand(290, 280, 510, 330);
  chunks[12] = shots("Beaten", 25, {400, 200, 540, 270}, SampleArt::kGreen);
  chunks[13] = shots("Poker table", 27, kTable, SampleArt::kSlate);
  chunks[14] = shots("Hand", 11, kHand, SampleArt::kShirt);
  chunks[17] = shots("Winning hand", 12, kHand, SampleArt::kRed);
}

const Registered<SampleScene> kCardRoom({.scene = 4060, .paint = paintPoker});

}  // namespace
}  // namespace Kestravel
