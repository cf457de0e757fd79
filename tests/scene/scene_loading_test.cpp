/*
 * Checks what loading a room demands of the game's data and what it sets in the game's state. Most
 * tests damage or replace a file or chunk in a fresh game before the room loads, then read the
 * warnings or the loaded resources. The mask test needs no game and feeds runs straight to the
 * surfaces.
 */
#include "sound/music_player.h"
#include "tests/scene/table_room.h"

using namespace Kestravel;

namespace {

TEST(SceneLoading, AFailureNamesItsStep) {
  constexpr int kWholeFile = -1;
  // Sizes sit just past a limit or pick the step that fails: 769 is one byte more than 256 colours
  // of 3 bytes, and chunk 3 fails at the mask table with 255 bytes but only at the hotspot table
  // with 511.
  const struct {
    const char *file;
    int chunk;
    size_t size;  // of the zeros that take its place; 0: it is missing
    const char *warning;
  } cases[] = {
      {"RESOURCE.000", kWholeFile, 0, "Scene 7080 load failed: RESOURCE.000 runtime tables"},
      {"RESOURCE.000", 58, 27, "Scene 7080 load failed: RESOURCE.000 actor bank entry 0x00d0"},
      {"RESOURCE.G08", kWholeFile, 100, "Scene 7080 load failed: RESOURCE.G08 chunk table"},
      {"RESOURCE.G08", 8, 0, "Scene 7080 load failed: RESOURCE.G08 required chunk validation"},
      {"RESOURCE.G08", 0, kSceneBytes + 1, "Scene 7080 load failed: RESOURCE.G08 chunk 0 framebuffer"},
      {"RESOURCE.G08", 1, 769, "Scene 7080 load failed: RESOURCE.G08 chunk 1 palette"},
      {"RESOURCE.G08", 3, 255, "RESOURCE.G08 chunk 3 is shorter than the scene palette mask table"},
      {"RESOURCE.G08", 3, 511, "Scene 7080 load failed: hotspot table"},
      {"RESOURCE.G08", 4, 13795, "Scene 7080 load failed: path tables"},
      {"RESOURCE.G08", 4, 14677, "Scene 7080 load failed: hotspot table"},
      {"RESOURCE.003", kWholeFile, 0, "Scene 7080 load failed: RESOURCE.003 stage 708 rows"},
  };
  for (const auto &test : cases) {
    SCOPED_TRACE(test.warning);
    FirstGame game;
    TableRoom room(game, TableRoom::plain());
    if (test.chunk != kWholeFile)
      game.data().setChunk(test.file, test.chunk, Bytes(test.size));
    else if (test.size)
      game.data().set(test.file, Bytes(test.size));
    else
      game.data().remove(test.file);

    EXPECT_FALSE(game.play(room));
    const Texts warnings = game.takeWarnings();
    // Stops the test before end() - 2 could point in front of the first warning.
    ASSERT_GE(warnings.size(), 2u);
    EXPECT_EQ(Texts(warnings.end() - 2, warnings.end()),
              (Texts{test.warning, "Scene 7080 load failed before gameplay loop"}));
  }
}

TEST(SceneLoading, TheDemoGetsByWithTheFirstFiveChunks) {
  FirstGame game(FirstGame::kDemo);
  // Chunk 6 is empty and the room still loads, while chunk 7 is read as usual.
  game.data().setChunk(TableRoom::kArchive, 6, {});
  TableRoom room(game, TableRoom::plain());

  ASSERT_TRUE(room.load());
  EXPECT_TRUE(room.resources().chunk(6).empty());
  EXPECT_FALSE(room.resources().chunk(7).empty());
}

TEST(SceneLoading, TheMaskEndsWithItsRunsOrWithThePicture) {
  SceneSurfaceState surfaces;
  // Each run is a value and a 16-bit count, low byte first: 255 twice, 9 no times, 7 once. The
  // last run lacks a byte and is dropped. With true as second argument 255 is stored as 250.
  const Bytes runs = {255, 2, 0, 9, 0, 0, 7, 1, 0, 8, 1};
  surfaces.setMask(runs, true);
  EXPECT_EQ(Bytes(surfaces.mask().pixels, surfaces.mask().pixels + 4), (Bytes{250, 250, 7, 0}));

  // Nine runs of 65535 make 589815 pixels, more than the 1024 * 480 = 491520 of the picture, so
  // the filling must stop at its last pixel.
  surfaces.setMask(Bytes(3 * 9, 255), false);
  EXPECT_EQ(surfaces.mask().getPixel(1023, 479), 255u);
}

TEST(SceneLoading, ChapterAndCharacterFollowTheSceneNumber) {
  const struct {
    uint16 state;
    uint8 character, audioChapter;
    const char *music;
  } cases[] = {{3020, kOwnerDuz, 3, "RESOURCE.M03"}, {7080, kOwnerZuz, 6, "RESOURCE.M07"}};
  for (const auto &test : cases) {
    FirstGame game;
    // Starts with the other character, so the check passes only if play() switches him.
    game.state().activeCharacter = !test.character;
    game.state().audioChapter = 6;
    game.untilIdle();
    game.stop();

    ASSERT_TRUE(game.play(test.state));
    EXPECT_EQ(game.state().activeCharacter, test.character);
    EXPECT_EQ(game.state().audioChapter, test.audioChapter);
    EXPECT_EQ(game.engine().gameplayMusic().archiveName(), test.music);
  }
}

}  // namespace
