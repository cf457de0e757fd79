// The two puzzles under the sphinx: their plain rules, and their screens.
#include <numeric>

#include "chapter2/labyrinth.h"
#include "chapter2/mural_screen.h"
#include "tests/story/story_game.h"
#include "tests/support/sample_art.h"

namespace Kestravel {
namespace {

using Tiles = std::array<uint8, Mural::kTiles + 1>;

// Positions count from 1, so the array has one entry more than there are tiles. All zeros mean
// that nothing has been dealt yet.
TEST(Mural2050, DealsEveryTileOnceAndNoneInItsPlace) {
  Common::RandomSource random("test");
  for (int round = 0; round < 20; ++round) {
    Tiles tiles{};
    Mural mural(tiles);
    EXPECT_FALSE(mural.isDealt());
    mural.deal(random);
    EXPECT_TRUE(mural.isDealt());
    for (uint8 position = 1; position <= Mural::kTiles; ++position) EXPECT_FALSE(mural.liesRight(position));
  }
}

// Position 0 and 49 lie outside the tiles, and a second pick of the same tile lets it go. A guided
// swap is made only if it brings a tile home: 5 is refused for the tile at 1, which stays
// selected, and 4 then takes it.
TEST(Mural2050, SwapsTheSecondPickWithTheFirst) {
  using enum Mural::Pick;
  const struct {
    uint8 position;
    bool guided;
    Mural::Pick outcome;
  } picks[] = {
      {0, false, kMissed},  {49, false, kMissed}, {1, false, kSelected}, {1, false, kDeselected}, {4, false, kSelected},
      {1, false, kSwapped}, {1, true, kSelected}, {5, true, kRefused},   {4, true, kPlaced},      {1, true, kSelected},
      {3, true, kPlaced},   {2, true, kSelected}, {3, true, kPlaced},
  };
  // Tiles 1 to 3 are in a ring and the rest lie right. The free swap of 4 and 1 puts tile 4 at 1
  // and tile 2 at 4; the guided swaps 1-4, 1-3 and 2-3 then undo it all. In 1-3 it is tile 1 that
  // comes home, while tile 2 moves to 3.
  Tiles tiles = {0, 2, 3, 1};
  std::iota(tiles.begin() + 4, tiles.end(), 4);
  Mural mural(tiles);
  for (const auto &pick : picks) {
    EXPECT_FALSE(mural.isSolved());
    EXPECT_EQ(mural.pick(pick.position, pick.guided), pick.outcome) << &pick - picks;
  }
  EXPECT_TRUE(mural.isSolved());
}

constexpr uint16 kPlainView = 304, kGuidedView = 310;

// In the room the view is shifted, so an offset of 0 tells that the mural's screen is up. The
// script is returned so that further steps can be added.
HostScript &openMural(StoryGame &game, uint16 view) {
  return game.act(view).until([&] { return game.room().viewportXOffset() == 0; });
}

HostScript &clickTile(StoryGame &game, uint8 position) {
  return game.script().click(muralPlace(position).center().x, muralPlace(position).center().y);
}

TEST(Scene2050, AMuralLeftUnsolvedKeepsItsOrderAndGivesTheRoomBack) {
  StoryGame game(2051);
  Tiles dealt{};
  // This looks into the game's own bytes, so the comparison at the end sees what the play has made
  // of them.
  const auto tiles = game.state().bytes(kMuralTiles);
  const auto frameColour = [&] { return *game.room().surfaces().scene().getBasePtr(297, 32); };
  // The order is copied only after the mural has opened, because the tiles are dealt by then.
  openMural(game, kGuidedView).call([&] { std::ranges::copy(tiles, dealt.begin()); });
  // The pixel belongs to the frame round a picked tile: it is 240 while tile 1 is selected and 0
  // again once 48 has been picked.
  clickTile(game, 1).wait(20).call([&] { EXPECT_EQ(frameColour(), 240); });
  clickTile(game, 48).wait(20).call([&] { EXPECT_EQ(frameColour(), 0); });
  game.script().rightClick(0, 0).wait(50).call([&] { EXPECT_FALSE(game.system().getEventManager().isCalm()); });
  game.watch().call([&] {
    EXPECT_EQ(game.said, "7/0");
    EXPECT_EQ(game.room().viewportXOffset(), 40);
    EXPECT_EQ(game.state().flag(kMuralState), kMuralUnsolved);
  });
  openMural(game, kPlainView);
  game.visit();
  // The one swap made is repeated on the copy. Opening the mural a second time must therefore
  // neither deal again nor undo it.
  std::swap(dealt[1], dealt[48]);
  EXPECT_TRUE(std::ranges::equal(tiles, dealt));
}

TEST(Scene2050, TheConsoleSolvesTheMuralFromTheRoomAndFromBothViews) {
  // 0 stands for no view at all: the command is then given in the room itself.
  for (const uint16 view : {uint16(0), kPlainView, kGuidedView}) {
    SCOPED_TRACE(view);
    StoryGame game(2051);
    (view ? openMural(game, view) : game.untilIdle()).console("solve");
    game.script().until([&] { return game.state().flag(kSealState) == 1; }, 2000);
    game.watch();
    game.visit();
    EXPECT_EQ(game.said, "6/0 6/1");
    EXPECT_EQ(game.state().flag(kMuralState), kMuralSolved);
    EXPECT_EQ(game.room().actorPose(), (SceneActorPose{393, 285, kRight}));
  }
}

TEST(Scene2050, DuzHasTurnedRoundAlsoWhenEscapeEndsTheSealsClip) {
  // 12 frames of 75 ms are 900 ms, so Escape falls into the middle of his turn.
  constexpr uint32 kHalfTurned = 12 * 75;
  StoryGame game(2051);
  // He is turned to the left first, so that he has to turn round to end facing right as he does
  // when the clip runs through.
  game.untilIdle().call([&] { game.room().turnActor(kLeft); }).console("solve");
  game.script().until([&] { return game.state().flag(kSealState) == 1; }, 2000);
  game.script().wait(kHalfTurned).key(Common::kKeyEscape);
  game.watch().call([&] { EXPECT_EQ(game.room().actorPose(), (SceneActorPose{393, 285, kRight})); });
  game.visit();
}

TEST(Scene2050, AQuitEndsTheMural) {
  StoryGame game(2051);
  uint32 quitAt = 0;
  // The script ends with this step. The game must then come to its end within 50 ms of its own
  // clock, even though the mural is still open.
  openMural(game, kGuidedView).call([&] { quitAt = game.system().millis(); });
  game.boot();
  EXPECT_LT(game.system().millis() - quitAt, 50u);
}

TEST(Scene2050, ALoadInsideTheMuralLeavesNothingOfItBehind) {
  StoryGame game(2050);
  game.save();
  openMural(game, kGuidedView);
  // A tile is left picked, so the load breaks into a half-made swap. The state must still match
  // the one saved in the room.
  clickTile(game, 1);
  game.loadAndCompare();
  game.boot();
}

using namespace Labyrinth;

// wayOn gets the side he came in by and gives the side to leave by; both must be open. Asked with
// the way out as the way in, it gives nothing, so the guide does not lead back.
TEST(Labyrinth2060, TheGuideLeadsThroughOpenPassagesToTheExitAndNeverBack) {
  uint8 cell = kEntranceCell;
  Passage cameIn = kWest;
  for (int moves = 0; moves < 20; ++moves) {
    ASSERT_NE(cell, kOutside);
    const std::optional<Passage> way = wayOn(cell, cameIn);
    ASSERT_TRUE(way && isOpen(cell, *way) && isOpen(cell, cameIn)) << int(cell);
    EXPECT_FALSE(wayOn(cell, *way));
    cell = cellBehind(cell, *way);
    cameIn = opposite(*way);
  }
  // The loop checks before each move that he is still inside, so the way takes exactly 20 moves.
  // He comes out with west behind him, having left eastwards.
  EXPECT_EQ(cell, kOutside);
  EXPECT_EQ(cameIn, kWest);
  // A cell off the guide's way gets no direction.
  EXPECT_FALSE(wayOn(0, kWest));
  EXPECT_EQ(cellBehind(66, kSouthLeft), kExitCell);
}

TEST(Scene2060, TheLampLightsTheFloorAndTheGuideShowsOnlyAfterTheSeal) {
  for (const uint8 seal : {0, 1}) {
    StoryGame game(2062);
    game.given({{kSealState, seal}});
    game.data().setChunk("RESOURCE.B06", 0, Bytes(kSceneBytes, SampleArt::kFloor));
    const auto colourAt = [&](int x, int y) { return *game.room().surfaces().scene().getBasePtr(x, y); };
    // The guide may have gone again by the time the player gets control, so its gold is looked for
    // at each step of the wait and remembered.
    bool guided = false;
    game.script().until([&] {
      guided |= colourAt(378, 68) == SampleArt::kGold;
      return game.engine().cursor().isInteractiveMode();
    });
    game.script().wait(20).call([&] {
      // The lamp stands round (249, 244): 30 below it the floor is lit. The place 70 to the right
      // and 70 down is about 99 away and dark, so the light is round and does not fill its square.
      EXPECT_EQ(colourAt(249, 244 + 30), SampleArt::kFloor);
      EXPECT_EQ(colourAt(249 + 70, 244 + 70), SampleArt::kBox);  // the corner of the lamp's square
      EXPECT_EQ(colourAt(600, 400), SampleArt::kBox);
    });
    game.visit();
    EXPECT_EQ(guided, seal == 1);
  }
}

TEST(Scene2060, ALoadedGameGoesOnInItsCell) {
  StoryGame game(2062);
  game.player.follow("enter 2062\n passages 1 4");
  game.save();
  // After the save he moves on to cell 31, so the load has something to take back.
  game.player.follow("passages 1\n expect kLabyrinthCell 31");
  game.loadAndCompare();
  // 37 is the cell he was saved in. Passage 3 must then lead to 36, which shows that he goes on
  // from there and not from the entrance.
  game.player.follow("expect kLabyrinthCell 37\n passages 3\n expect kLabyrinthCell 36");
  game.boot();
}

}  // namespace
}  // namespace Kestravel
