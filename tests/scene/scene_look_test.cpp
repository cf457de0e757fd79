/*
 * Checks that a room's look can change its hotspots, regions, patches and palette, and that no
 * change outlives the look that made it. Loading applies the look once and
 * applySceneStateToHotspotsAndPatches() applies it again from the data as loaded. The tests swap
 * the look between such calls and read the result through the room.
 */
#include "tests/scene/table_room.h"
#include "tests/support/typed_picture.h"

using namespace Kestravel;

namespace {

TEST(SceneLook, EachChangeShowsAndIsGoneWithTheNextLook) {
  using Room = TableRoom &;
  using Look = SceneLook &;
  // Packs mode and handler into one number: mode 3 with handler 320 gives 3320.
  const auto verbRecord = [](Room room) {
    const SceneVerbActionRecord record = room.hotspots().verbActionRecord(4, kOpen);
    return 1000 * record.mode + record.handler;
  };
  // Gives every field its own digits: walk y 2, look y 4 and facing 3 make 2 + 40 + 30000 = 30042.
  // The facing is set first and must survive the points set after it.
  const auto targetSum = [](Room room) {
    const SceneActionTarget target = room.hotspots().actionTarget(4);
    return target.walk.y + 10 * target.look.y + 10000 * target.facing;
  };
  // The item and region rows chain two changes where the second names the first one's result. Spot
  // 9 becomes 4 and is not removed with the old 4, and region 1 becomes 2 and not 3, since both
  // look up the number as loaded.
  const struct {
    const char *name;
    std::function<void(Look)> change;
    std::function<int(Room)> observe;
    int changed;
  } cases[] = {
      {"patch", [](Look look) { look.patch(5).patch(30); },
       [](Room room) { return room.surfaces().scene().getPixel(700, 10); }, 'p'},
      {"items go by the mask as loaded", [](Look look) { look.turnItem(9, 4).removeItem(4); },
       [](Room room) { return 100 * room.itemOnSpot(4) + room.itemOnSpot(9); }, 4},
      {"name", [](Look look) { look.name(2, 5); }, [](Room room) { return room.hotspots().itemName(2).back(); }, '5'},
      {"override",
       [](Look look) {
         // The rectangle covers the whole picture, so even the spot of item 1 answers 7.
         look.overrideRect(7, {0, 0, 1024, 480});
       },
       [](Room room) { return room.itemOnSpot(1); }, 7},
      {"region", [](Look look) { look.turnRegion(1, 2).turnRegion(2, 3); },
       [](Room room) { return room.paletteRegionAt(400, 400); }, 2},
      {"walkable", [](Look look) { look.walkable(regionsBut(1)); },
       [](Room room) { return room.surfaces().isWalkable(400, 400); }, false},
      {"depth", [](Look look) { look.depthClass(0, 2).depthThreshold(2, 344); },
       [](Room room) { return room.surfaces().depthThresholds()[room.surfaces().lookUp(MaskRow::kDepthClass, 9, 9)]; },
       344},
      {"verb", [](Look look) { look.verb(4, kOpen, 320, kWalksOn); }, verbRecord, 3320},
      {"one field of a target",
       [](Look look) {
         look.facing(4, kDown).points(4, {1, 2}, {3, 4});
       },
       targetSum, 30042},
      {"gifts", [](Look look) { look.relationHandler(kGive, 9, 4, 0).otherGifts(4, 333); },
       [](Room room) {
         return room.hotspots().relationActionRecord(9, 4, kGiveTo).handler +
                room.hotspots().relationActionRecord(10, 4, kGiveTo).handler;
       },
       333 + 301},
  };

  FirstGame game;
  // An empty chunk 30 lets the patch row draw a piece that has no data; chunk 5 before it must
  // still show.
  game.data().setChunk(TableRoom::kArchive, 30, {});
  game.data().setChunk(TableRoom::kArchive, 5, blockList(typedPicture("p"), {700, 10}));
  TableRoom room(game, TableRoom::plain());
  ASSERT_TRUE(room.load());
  for (const auto &test : cases) {
    SCOPED_TRACE(test.name);
    const int asLoaded = test.observe(room);
    // A row whose expected value is already there before the change would prove nothing.
    ASSERT_NE(asLoaded, test.changed);

    // Asked for before the look is applied, because a patch from a chunk that is not loaded counts
    // as a slip.
    room.resources().loadOptionalChunk(30);
    room.look = test.change;
    room.applySceneStateToHotspotsAndPatches();
    EXPECT_EQ(test.observe(room), test.changed);
    room.look = {};
    room.applySceneStateToHotspotsAndPatches();
    EXPECT_EQ(test.observe(room), asLoaded);
  }
}

TEST(SceneLook, DarkeningNeverAddsUp) {
  FirstGame game;
  game.data().setChunk(TableRoom::kArchive, 1, {9, 9, 9, 20, 5, 2, 9, 9, 9});
  TableRoom room(game, TableRoom::plain());
  room.look = [](SceneLook &look) { look.darken(1, 1, 4); };
  ASSERT_TRUE(room.load());

  room.applySceneStateToHotspotsAndPatches();
  // Loading darkened the palette once and the call above did so again, yet 20 has lost 4 and not
  // 8. The 2 stops at 0, and the colours on either side keep their 9s.
  EXPECT_EQ(cutTo(room.surfaces().palette(), 9), (Bytes{9, 9, 9, 16, 1, 0, 9, 9, 9}));
}

}  // namespace
