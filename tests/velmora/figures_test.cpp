// The player's picture, and the characters that move by themselves.
#include <gmock/gmock.h>

#include <set>

#include "tests/support/room_bench.h"
#include "velmora/chapter3/vuvoz.h"
#include "velmora/chapter4/didir.h"
#include "velmora/chapter4/saloon_doors.h"
#include "velmora/scene/figure.h"

namespace Kestravel::Velmora {
namespace {

using Graphics::rgb565;
using testing::ElementsAre;

// Each case draws the post on a fresh blue surface and checks one pixel. With the feet at {50,
// 500} the post covers x 42 to 57 and y 46 to 500, so the first four cases look just inside and
// just outside its edges.
TEST(VelmoraActor, IsScaledLitAndHiddenBehindNearerZones) {
  constexpr uint16 kWhite = 0xFFFF, kGround = rgb565(0, 0, 255);
  RoomBench bench;  // its figure is a white post, 16 x 455 pixels
  VelmoraResidentArchive archive;
  VelmoraActor actor;
  ASSERT_TRUE(archive.open() && actor.load(archive, 1));
  actor.setFrame(kUp, 0);

  // Row 400 holds mask value 1 and row 401 value 2, which the depth column turns into zones 9 and
  // 10. Other rows stay 0 and hide nothing.
  VelmoraMask mask{.width = 200, .height = 600, .pixels = Common::Array<uint8>(200 * 600)};
  std::fill_n(&mask.pixels[400 * 200], 200, 1);
  std::fill_n(&mask.pixels[401 * 200], 200, 2);
  mask.table[VelmoraMask::kDepth * VelmoraMask::kColumnSize + 1] = 9;
  mask.table[VelmoraMask::kDepth * VelmoraMask::kColumnSize + 2] = 10;

  // Zone 9 reads the ninth entry of `depth`: with the feet at 500, a depth of 499 leaves the post
  // visible and 500 already hides it. Zone 10 hides it with no depth given. At a third of its
  // height the post is 16/3 pixels wide, so its edge falls inside a pixel, which is half white
  // with antialiasing and plain ground without. A light of 50 halves a channel, 255 to 127.
  const struct {
    const char *name;
    VelmoraActor::RenderParams params;
    Common::Point at;
    uint16 colour;
  } cases[] = {
      {"feet", {.feet = {50, 500}}, {42, 500}, kWhite},
      {"beside him", {.feet = {50, 500}}, {41, 500}, kGround},
      {"top", {.feet = {50, 500}}, {57, 46}, kWhite},
      {"above him", {.feet = {50, 500}}, {57, 45}, kGround},
      {"view", {.feet = {150, 500}, .view = {100, 0}}, {50, 300}, kWhite},
      {"cut by the edge", {.feet = {0, 700}}, {0, 599}, kWhite},
      {"half size", {.feet = {50, 500}, .height = 227.5f}, {50, 275}, kWhite},
      {"above half size", {.feet = {50, 500}, .height = 227.5f}, {50, 271}, kGround},
      {"smooth edge", {.feet = {50, 500}, .height = 455 / 3.f}, {47, 380}, rgb565(127, 127, 255)},
      {"hard edge", {.feet = {50, 500}, .height = 455 / 3.f, .antialias = false}, {47, 380}, kGround},
      {"light", {.feet = {50, 500}, .light = {100, 50, 0}}, {50, 300}, rgb565(255, 127, 0)},
      {"before a zone", {.feet = {50, 500}, .depth = {0, 0, 0, 0, 0, 0, 0, 0, 499}}, {50, 400}, kWhite},
      {"behind a zone", {.feet = {50, 500}, .depth = {0, 0, 0, 0, 0, 0, 0, 0, 500}}, {50, 400}, kGround},
      {"zone 10", {.feet = {50, 500}}, {50, 401}, kGround},
  };
  for (const auto &test : cases) {
    Graphics::ManagedSurface view(100, 600, Graphics::PixelFormat::createFormatRGB565());
    view.fillRect(view.bounds(), kGround);
    actor.draw(view, test.params, std::make_shared<VelmoraMask>(mask));
    EXPECT_EQ(view.getPixel(test.at.x, test.at.y), test.colour) << test.name;
  }
}

// Pairs of times one unit apart catch the frame changes. The first look steps every 60: frame 12
// from 60, so 359 still shows 12 + 4 = 16 and 360 shows 17. It ends at 1220, where the look to the
// other side begins.
TEST(VelmoraIdleHead, LooksToBothSidesInTurn) {
  VirtualSystem system;
  Common::RandomSource random("test");
  VelmoraIdleHead head;
  head.lookAround();
  const std::pair<uint32, int> heads[] = {{59, 0},   {60, 12},   {359, 16}, {360, 17},  {919, 17},
                                          {920, 16}, {1219, 12}, {1220, 0}, {1580, 24}, {2439, 19}};
  uint32 now = 0;
  for (const auto &[time, frame] : heads) {
    // The head wants the time passed, the table holds absolute times; exchange() returns the old
    // time while storing the new one.
    head.update(time - std::exchange(now, time), false, random);
    EXPECT_EQ(head.frame(), frame) << time;
  }
  // One more unit makes 2440, twice the 1220 of a single look, and the turn is over.
  head.update(1, false, random);
  EXPECT_FALSE(head.lookingAround());
}

class Props : public testing::Test {
protected:
  // Advances the clock by 80 before each call, so the first frame is taken at 80. The clock
  // belongs to the fixture and runs on from one call to the next.
  template <class NextFrame>
  Common::Array<unsigned> frames(int steps, NextFrame next) {
    Common::Array<unsigned> shown;
    for (; steps > 0; --steps) shown.push_back(next(now += 80));
    return shown;
  }

  RoomBench bench;
  Common::RandomSource random{"test"};
  uint32 now = 0;
};

TEST_F(Props, AFigureIdlesSettlesTalksAndMoves) {
  // The first row runs up from 0 to 1, the second down from 5 to 3. With the base of 100 that
  // gives 100, 101, then 105, 104, 103, and the second row starts over.
  constexpr FigureState kIdle[] = {{0, 1, {{1, 1}}}, {5, 3, {{0, 0}, {1, 1}}}};
  Figure figure({{100, 120}}, kIdle);
  const auto next = [&](uint32 time) { return figure.update(time, random), figure.frame(); };
  EXPECT_THAT(frames(7, next), ElementsAre(100, 101, 105, 104, 103, 105, 104));

  // Settling lets the running row finish with 103, then plays the first row. The figure counts as
  // moving until 101 is shown.
  figure.settle();
  EXPECT_THAT(frames(1, next), ElementsAre(103));
  EXPECT_TRUE(figure.moving());
  EXPECT_THAT(frames(2, next), ElementsAre(100, 101));
  EXPECT_FALSE(figure.moving());

  figure.talk(true);
  EXPECT_THAT(frames(2, next), ElementsAre(100, 100));
  // Runs from 10 to 12 and then rests at 14. During the run the argument of frame() is not added,
  // so frame(2) gives 110; at rest it is: 100 + 14 + 2 = 116.
  figure.move(10, 12, 14);
  EXPECT_EQ(figure.frame(2), 110u);
  figure.talk(false);
  EXPECT_THAT(frames(5, next), ElementsAre(111, 112, 114, 114, 114));
  EXPECT_EQ(figure.frame(2), 116u);

  figure.move(10, 12, 14);
  // A pose breaks the movement off at once instead of letting it run out.
  figure.pose(8);
  EXPECT_FALSE(figure.moving());
  EXPECT_THAT(frames(2, next), ElementsAre(108, 108));
}

TEST_F(Props, DidirIsHeardIdlingUntilHeTalks) {
  bench.audio.setChapter(4);
  DidirAnimation didir(DidirAnimation::kInOwnRoom, Chapter::kTown);
  const auto next = [&](uint32 time) { return didir.update(time, random, bench.audio), didir.frame(true, 8); };
  EXPECT_THAT(frames(3, next), testing::Each(106));
  EXPECT_EQ(bench.audio.loopOn(DidirAnimation::kChannel).cue, 76);
  didir.setTalking(true);
  EXPECT_THAT(frames(3, next), testing::Each(109));
  EXPECT_FALSE(bench.audio.effectPlaying(DidirAnimation::kChannel));
  didir.startIdle();
  const Common::Array<unsigned> idle = frames(5000, next);
  // 107 different unsigned values with none above 106 can only be 0 to 106, so the two checks
  // together prove that every idle frame was shown.
  EXPECT_EQ(std::set(idle.begin(), idle.end()).size(), 107u);
  EXPECT_EQ(std::ranges::max(idle), 106u);
}

TEST_F(Props, VuvozHoldsHerGlassWhileSheDrinksAndTurnsToTalk) {
  VelmoraVuvozAnimation vuvoz;
  bool talking = false;
  std::set<unsigned> withGlass;
  // Captures `talking` by reference, so changing the variable between two runs changes what the
  // next updates are told.
  const auto next = [&](uint32 time) {
    vuvoz.update(time, talking, random);
    if (vuvoz.holdsGlass()) withGlass.insert(vuvoz.frame(0));
    return vuvoz.frame(3);
  };
  EXPECT_EQ(std::ranges::max(frames(5000, next)), 49u);
  EXPECT_THAT(withGlass, ElementsAre(39, 40, 41, 42, 43, 44, 45, 46, 47, 48, 49));
  talking = true;
  EXPECT_EQ(frames(100, next).back(), 84u);
  talking = false;
  // The way back loses one frame per update: 80 on the first, 80 - 30 = 50 on the thirty-first,
  // then 0.
  const Common::Array<unsigned> back = frames(32, next);
  EXPECT_THAT((Common::Array<unsigned>{back[0], back[30], back[31]}), ElementsAre(80, 50, 0));
}

// The doors hold frame 7 while he is inside. If he returns during the swing, they start again from
// 1 and stop at 7. Left alone, they need 63 updates from 7 to 70 and then rest at 0.
TEST_F(Props, TheSaloonDoorsStayOpenAroundThePlayerAndSwingOutBehindHim) {
  SaloonDoors doors;
  bool inside = true;
  const auto next = [&](uint32 time) { return doors.update(time, inside, bench.audio, 20), doors.frame(); };
  EXPECT_THAT(frames(2, next), ElementsAre(7, 7));
  inside = false;
  EXPECT_THAT(frames(3, next), ElementsAre(8, 9, 10));
  inside = true;
  EXPECT_THAT(frames(8, next), ElementsAre(1, 2, 3, 4, 5, 6, 7, 7));
  inside = false;
  EXPECT_EQ(frames(63, next).back(), 70u);
  EXPECT_THAT(frames(2, next), ElementsAre(0, 0));
}

}  // namespace
}  // namespace Kestravel::Velmora
