// The framework warns once of each slip in a scene's numbers, and never of a gap in the game's data.
#include "tests/scene/table_room.h"

using namespace Kestravel;

namespace {

// The map has three positions, and the last asks for frame 4 of a chunk whose frames are 0 to 3.
// Playing positions 0 to 2 therefore fails on the frame, while playing position 3 fails on the map
// itself.
TEST(SceneSlips, EachIsWarnedOfOnce) {
  static constexpr uint8 kMap[] = {0, 3, 4};
  static constexpr SceneLayerSpec kLayers[] = {{.chunk = 5, .frames = 4, .map = kMap}};
  using Range = AnimationFrameRange;
  const struct {
    void (*slip)(TableRoom &room);
    const char *warning;
  } cases[] = {
      {[](TableRoom &room) { SceneLook(room).patch(9); }, "draws chunk 9, which is not loaded"},
      {[](TableRoom &room) { room.drawBlocks(5); }, "draws chunk 5 as a block list and as a sprite"},
      {[](TableRoom &room) {
         room.runActorReplacement({5, 3, 10});
       },
       "draws chunk 5 with 4 frames and with 3"},
      {[](TableRoom &room) { room.playAnimationFrames(0, Range(3, 10)); }, "draws frame 4 of chunk 5, which has 4"},
      {[](TableRoom &room) { room.playAnimationFrames(0, Range(3, 3, 10)); },
       "draws position 3 of chunk 5, whose map has 3"},
      {[](TableRoom &room) { room.layers().setLayerVisible(1, true); }, "has no layer 1"},
      {[](TableRoom &room) { room.playAnimationFrames(0, Range(1, 0, 10).soundAt(0, 3).soundAt(2, 3)); },
       "has an event at position 2 of an animation from 1 to 0"},
      {[](TableRoom &room) { room.say(cue(200)); }, "asks for cue 200, beyond the table"},
      {[](TableRoom &room) { room.say(staticCue(400)); }, "asks for static cue 400, beyond the table"},
  };
  FirstGame game;
  for (const auto &test : cases) {
    PlayableSceneConfig config = TableRoom::plain();
    config.layers = kLayers;
    TableRoom room(game, config);
    ASSERT_TRUE(room.load());
    // Draws chunk 5 as a sprite with 4 frames before a row uses it in some other way.
    room.drawPlayableComposite();
    test.slip(room);
    // The same slip again: the list compared below has room for one warning only.
    test.slip(room);
    EXPECT_EQ(game.takeWarnings(), Texts{Common::String("Scene 7080 ") + test.warning});
  }
}

TEST(SceneSlips, GapsInTheDataAreNone) {
  FirstGame game;
  for (int chunk : {8, 12}) game.data().setChunk(TableRoom::kArchive, chunk, {});
  PlayableSceneConfig config = TableRoom::plain();
  // Chunk 8 is empty here, which would fail the load if it were among the required chunks.
  config.layout.requiredChunks = 5;
  TableRoom room(game, config);
  ASSERT_TRUE(room.load());

  room.drawBlocks(8);
  // An optional chunk without data still counts as loaded, but the clip made from it reports
  // false.
  EXPECT_TRUE(room.resources().loadOptionalChunk(12));
  EXPECT_FALSE(room.playStripClip(12, 3, 10));
  // 399 is the last static cue within the table, so its missing text is a gap in the data and
  // stays silent.
  room.say(staticCue(399));
  EXPECT_EQ(room.said, Texts{});
  EXPECT_EQ(game.takeWarnings(), Texts{});
}

}  // namespace
