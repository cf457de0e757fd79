// mural: solves the scarab mural, which the step before has opened.
#include "chapter2/mural_screen.h"
#include "tests/support/story_player.h"

namespace Kestravel {
namespace {

void swapTilesIntoPlace(FirstGame &game) {
  const std::span<const uint8> shown = game.state().bytes(kMuralTiles);
  // The clicks are worked out on this copy, which is swapped along with them. Entry n is place n.
  Common::Array<uint8> tiles(shown.begin(), shown.end());
  for (uint8 position = 1; position <= Mural::kTiles; ++position) {
    const uint8 other = std::ranges::find(tiles, position) - tiles.begin();
    if (other == position) continue;
    for (const uint8 place : {position, other})
      game.script().click(muralPlace(place).center().x, muralPlace(place).center().y);
    // This place is now settled: with tile 1 at place 2, clicks on 1 and 2 bring it home, and no
    // later step moves it.
    std::swap(tiles[position], tiles[other]);
  }
}

void solveMural(StoryPlayer &player, const Common::Array<uint16> &) {
  player.await([&] { return player.room() && player.room()->viewportXOffset() == 0; }, "the mural is not shown");
  player.game().script().call([&] { swapTilesIntoPlace(player.game()); });
}

const Registered<PuzzleStep> kMural({"mural", solveMural});

}  // namespace
}  // namespace Kestravel
