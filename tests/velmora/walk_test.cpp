#include "velmora/scene/walk.h"

#include <gtest/gtest.h>

#include "velmora/scene/camera.h"

namespace Kestravel::Velmora {
namespace {

using Common::Point;

// Each letter is a square of 16 pixels. On the right lies an island; 'd' is ground of a doorway that is blocked.
constexpr int kSquare = 16;
constexpr std::string_view kPlan[] = {
    "############",  //
    "...#....#.##",  //
    "...#.##.####",  //
    "...#.##.####",  //
    ".....dd.####",  //
};

class Walking : public testing::Test {
protected:
  Walking() {
    mask.width = int(kPlan[0].size()) * kSquare;
    mask.height = int(std::size(kPlan)) * kSquare;
    mask.table[1] = mask.table[2] = 1;
    table[1] = 1;
    for (int y = 0; y < mask.height; ++y)
      for (int x = 0; x < mask.width; ++x)
        mask.pixels.push_back(byte(std::string_view("#.d").find(kPlan[y / kSquare][x / kSquare])));
  }

  VelmoraMask mask;
  std::array<uint8, 1536> table{};
  VelmoraWalkMap map{mask, table};
};

TEST_F(Walking, PathsKeepToTheGroundAsFarAsThereIsAny) {
  const struct {
    const char *name;
    Point from, to;
    int longest, offGround;  // pixels
  } cases[] = {
      {"straight", {5, 20}, {40, 70}, 62, 0},          {"round two corners", {10, 20}, {120, 70}, 205, 0},
      {"into a wall", {10, 20}, {106, 60}, 205, 12},   {"out of the room", {120, 70}, {-50, 40}, 250, 54},
      {"into the room", {-50, 40}, {70, 20}, 180, 54}, {"within the doorway", {84, 70}, {108, 76}, 25, 25},
  };
  for (const auto &test : cases) {
    SCOPED_TRACE(test.name);
    VelmoraWalkPath path;
    path.reset(test.from);
    ASSERT_TRUE(path.findPath(map, test.to));
    int length = 0, offGround = 0;
    for (Facing facing = kUp; path.advance(1, facing); ++length) {
      // A position is rounded, so it may touch the edge.
      const Point at = path.position();
      offGround += !map.walkable(at) && !map.walkable(at + Point(1, 1)) && !map.walkable(at + Point(-1, -1)) &&
                   !map.walkable(at + Point(1, -1)) && !map.walkable(at + Point(-1, 1));
    }
    EXPECT_EQ(path.position(), test.to);
    EXPECT_LE(length, test.longest);
    EXPECT_LE(offGround, test.offGround);
  }
}

TEST(VelmoraWalkPath, AStraightWayHasOneDirectionWhateverThePixels) {
  for (int16 x = -100; x <= 100; ++x) {
    VelmoraWalkPath path;
    path.reset({});
    path.straightTo({x, 100});
    Facing first = kUp, facing = kUp;
    path.advance(0.7f, first);
    while (path.advance(0.7f, facing)) ASSERT_EQ(facing, first) << x << " at " << path.position().y;
  }
}

TEST_F(Walking, NoPathLeadsToTheIslandOrAcrossAMapWithoutGround) {
  VelmoraWalkPath path;
  path.reset({10, 20});
  path.straightTo({20, 20});
  EXPECT_FALSE(path.findPath(map, {150, 22}));
  EXPECT_FALSE(path.active());
  EXPECT_EQ(path.position(), Point(10, 20));
  mask.table[1] = table[1] = 0;
  EXPECT_FALSE(path.findPath(map, {20, 20}));
}

TEST_F(Walking, AClickSlidesDownElseUpInsideTheArea) {
  EXPECT_EQ(map.groundFor({10, 30}, {}), Point(10, 30));
  EXPECT_EQ(map.groundFor({50, 5}, {}), Point(50, 64));
  EXPECT_EQ(map.groundFor({90, 70}, {}), Point(90, 31));
  EXPECT_EQ(map.groundFor({10, 5}, {.minX = 70}), Point(70, 16));
  EXPECT_EQ(map.groundFor({50, 21}, {.maxY = 40}), Point(44, 20));
  EXPECT_EQ(map.groundFor({50, 5}, {.maxY = 10}), std::nullopt);
}

TEST(VelmoraFacing, CountsClockwiseFromUp) {
  const Point directions[] = {{1, -9}, {9, -8}, {9, 1}, {8, 9}, {-1, 9}, {-9, 8}, {-9, -1}, {-8, -9}};
  for (uint8 facing = 0; facing < 8; ++facing) EXPECT_EQ(velmoraFacingTo({}, directions[facing]), facing);
  EXPECT_EQ(velmoraFacingTo({}, {-1, -9}), 0);
}

TEST(RoomCamera, KeepsToTheLimitsUnlessAScriptMovesIt) {
  RoomCamera camera;
  camera.setRoom({.number = 2020, .size = {1400, 900}, .camera = {.minX = 156}});
  camera.jumpTo({0, 2000});
  EXPECT_EQ(camera.origin(), Point(156, 300));
  camera.follow({1000, 100}, 16);
  EXPECT_EQ(camera.origin(), Point(164, 100));
  camera.scroll(-1, 100);
  EXPECT_EQ(camera.origin(), Point(156, 100));

  camera.pan({-20, 120}, 8, 10);
  camera.advancePan(25);
  EXPECT_EQ(camera.origin(), Point(140, 116));
  camera.advancePan(175);
  camera.follow({1000, 100}, 16);
  EXPECT_EQ(camera.origin(), Point(0, 120));
  EXPECT_FALSE(camera.panning());

  camera.release();
  camera.set({20, 30});
  camera.follow({1000, 100}, 16);
  EXPECT_EQ(camera.origin(), Point(20, 30));
}

}  // namespace
}  // namespace Kestravel::Velmora
