/*
 * Checks the frame lists that the path finder makes, and then the route rules, the floor search,
 * the sound of steps and the scrolling view around it. The ActorPath fixture is itself the
 * delegate that findPath asks for regions and rules, so a test fills its paths and rules first,
 * calls walk and compares columns of the result. A path opens with the start pose, goes on with
 * turning frames and strides, and closes with the standing cel 0 on the target. The later tests
 * need no fixture and run tables of cases against one function or class.
 */
#include "scene/actor/actor_path.h"

#include <gtest/gtest.h>

#include "scene/actor/scene_actor.h"
#include "scene/picture/scene_view.h"

namespace Kestravel {
namespace {

using Numbers = Common::Array<int>;
using Path = Common::Array<ActorPathFrame>;

// Regions 1, 2 and 3 lie side by side, each 300 pixels wide.
struct ActorPath : testing::Test, ActorPathControllerDelegate {
  // Region 0 means outside. An edge belongs to the region on its right: x 299 gives 1, x 300 gives
  // 2, and 900 gives 0.
  uint8 paletteRegionAt(int x, int) const override { return x < 900 ? 1 + x / 300 : 0; }
  const RouteRule *routeRule(const RouteStretch &stretch) const override { return findRouteRule(rules, stretch); }

  Path walk(ActorPathFrame from, SceneActorPose to, const StepTable &steps = kActorPathStepDeltaTableSetB4) const {
    return paths.findPath(*this, steps, from, to, 0);
  }
  // Sets the three points where a walk may pass in this one direction. The way back has its own
  // entry and stays unset.
  void setCrossings(uint8 from, uint8 to, std::array<Common::Point, 3> points) {
    for (uint8 i = 0; i < points.size(); ++i) paths.setCrossing(from, to, i, points[i]);
  }

  ActorPathController paths;
  Common::Array<RouteRule> rules;
};

// Pulls one field out of the first frames of a path, so that a whole walk can be compared with a
// plain list of numbers.
template <typename Field>
Numbers column(const Path &path, Field ActorPathFrame::*field, size_t count = SIZE_MAX) {
  Numbers numbers;
  for (size_t i = 0; i < std::min(count, path.size()); ++i) numbers.push_back(path[i].*field);
  return numbers;
}

// True only if a frame stands exactly on the point. A stride that jumps over it does not count, so
// a crossing has to be landed on.
bool passes(const Path &path, Common::Point point) {
  return std::ranges::any_of(path, [&](const ActorPathFrame &f) { return Common::Point(f.x, f.y) == point; });
}

TEST_F(ActorPath, StridesAlongOneAxisAndSnapsOntoTheTarget) {
  const Path path = walk({100, 300, kUp}, {100, 200, kKeepFacing});
  // The strides belong to the cels: cel 1 moves 8 pixels, cel 7 moves 10, cels 9 and 10 none, and
  // a round of twelve moves 41. From 204 the next stride reaches 200, which is the target, so the
  // standing frame takes its place.
  EXPECT_EQ(column(path, &ActorPathFrame::y),
            (Numbers{300, 292, 291, 290, 286, 282, 279, 269, 268, 268, 268, 263, 259, 251, 250,
                     249, 245, 241, 238, 228, 227, 227, 227, 222, 218, 210, 209, 208, 204, 200}));
  EXPECT_EQ(column(path, &ActorPathFrame::cel),
            (Numbers{1, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 1, 2, 3, 4, 0}));
  EXPECT_EQ(column(path, &ActorPathFrame::facing), Numbers(30, kUp));
}

TEST_F(ActorPath, TheOtherAxisFollowsInPartsRoundedToEven) {
  const Path path = walk({100, 300, kRight}, {160, 270, kKeepFacing});
  // The longer axis sets the number of strides, here eight, and the 30 pixels of y are shared out
  // among them at 3.75 each. 292.5 becomes 292 and 277.5 becomes 278, because halves go to the
  // even number.
  EXPECT_EQ(column(path, &ActorPathFrame::x), (Numbers{100, 100, 104, 106, 117, 125, 133, 142, 150, 155, 160}));
  EXPECT_EQ(column(path, &ActorPathFrame::y), (Numbers{300, 300, 296, 292, 289, 285, 281, 278, 274, 270, 270}));
  // Facing another way costs a frame on the spot before the first stride, so x and y stand still
  // here.
  EXPECT_EQ(path[1], (ActorPathFrame{100, 300, kUpRight, 12, 1}));
}

TEST_F(ActorPath, TurnsThroughTheFacingsBetween) {
  const Path down = walk({100, 300, kDown}, {100, 200, kKeepFacing});
  // The turning frames show cels 12, 2 and 12. The round of strides then starts at cel 1, as it
  // does without a turn.
  EXPECT_EQ(column(down, &ActorPathFrame::cel, 5), (Numbers{1, 12, 2, 12, 1}));

  // Each string lists the facings shown on the way, the new one included. The rows are not mirror
  // images: 0 to 3 goes through 1 and 2, but 3 to 0 goes through 4 and 5.
  const char *const kTurns[6][6] = {{"", "1", "12", "123", "54", "5"}, {"0", "", "2", "23", "054", "05"},
                                    {"10", "1", "", "3", "34", "105"}, {"450", "21", "2", "", "4", "45"},
                                    {"50", "501", "32", "3", "", "5"}, {"0", "01", "012", "43", "4", ""}};
  for (uint8 from = 0; from < 6; ++from)
    for (uint8 to = 0; to < 6; ++to) {
      const Path path = walk({100, 300, from}, {100, 300, to});
      Common::String turn;
      // Leaves out the first frame, which is the old pose, and the last, which is the standing
      // one.
      for (size_t i = 1; i + 1 < path.size(); ++i) turn += char('0' + path[i].facing);
      EXPECT_EQ(turn, kTurns[from][to]) << int(from) << " to " << int(to);
    }
}

// Walking and looking have separate rules for the same slope. They part on the diagonals to the
// right, where 50,-50 is walked kUp but looked at kUpRight, and near the level, where 100,-9 is
// walked kUpRight but looked at kRight.
TEST_F(ActorPath, FacesByTheSlope) {
  const struct {
    int dx, dy;
    uint8 walks, looks;
  } kCases[] = {{50, -50, kUp, kUpRight},     {-50, -50, kUpLeft, kUpLeft}, {50, 50, kDown, kRight},
                {-50, 50, kLeft, kLeft},      {100, -8, kRight, kRight},    {100, -9, kUpRight, kRight},
                {-10, -38, kUp, kUp},         {10, 38, kDown, kDown},       {0, 5, kDown, kDown},
                {-100, -27, kUpLeft, kUpLeft}};
  for (const auto &c : kCases) {
    const SceneActorPose to{int16(150 + c.dx), int16(300 + c.dy), kKeepFacing};
    // The target asks for kKeepFacing, so the last frame still shows the facing that the walk
    // chose.
    EXPECT_EQ(walk({150, 300}, to).back().facing, c.walks) << c.dx << "," << c.dy;
    EXPECT_EQ(calculateFacingTowardPoint(150, 300, to.x, to.y), c.looks) << c.dx << "," << c.dy;
  }
}

TEST_F(ActorPath, SurvivesFacingsAndStridesThatMakeNoSense) {
  // Neither 77 nor 99 is one of the six facings; the path still ends in a valid one, kUp.
  EXPECT_EQ(walk({100, 300, 77}, {100, 300, 99}).back(), (ActorPathFrame{100, 300, kUp, 0, 1}));
  // Without strides the target is never reached, so the walk has to give up by itself: the start,
  // 301 frames and the last one.
  EXPECT_EQ(walk({100, 300, kUp}, {100, 200, kUp}, StepTable{}).size(), 1u + 301 + 1);
}

// The first crossing takes the point nearest to the actor, 300,310. The last one takes 600,400,
// although 600,290 is nearer to him, because it lies level with the target.
TEST_F(ActorPath, CrossesWhereItIsNearestAndAtLastWhereItSuitsTheTarget) {
  paths.setRoute(1, 3, {2, 3});
  setCrossings(1, 2, {{{300, 100}, {300, 310}, {300, 450}}});
  setCrossings(2, 3, {{{600, 100}, {600, 290}, {600, 400}}});
  const Path path = walk({100, 300, kRight}, {700, 400, kDown});
  EXPECT_TRUE(passes(path, {300, 310}));
  EXPECT_TRUE(passes(path, {600, 400}));
  EXPECT_EQ(path.back(), (ActorPathFrame{700, 400, kDown, 0, 3}));

  Numbers regions = column(path, &ActorPathFrame::region);
  // Collapses runs of equal regions into one entry each. The leading 0 is the start frame, which
  // keeps the region it was given.
  regions.erase(std::unique(regions.begin(), regions.end()), regions.end());
  EXPECT_EQ(regions, (Numbers{0, 1, 2, 3}));

  // At x 950 the delegate answers 0, so the route starts from the region stored in the pose, which
  // is 1.
  EXPECT_TRUE(passes(walk({950, 300, kLeft, 0, 1}, {700, 400}), {300, 310})) << "outside, his last region counts";
  EXPECT_FALSE(passes(walk({100, 300}, {950, 400}), {300, 310})) << "no route leads outside";
}

TEST_F(ActorPath, ARuleForcesTheFacingAndLendsStridesForOneStretch) {
  paths.setRoute(1, 2, {2});
  setCrossings(1, 2, {{{300, 300}, {300, 300}, {300, 300}}});
  // For the stretch from 1 to 2 the actor faces kUpRight and takes the kUp strides of another
  // table, though he moves along x.
  rules = {{.from = 1, .to = 2, .facing = kUpRight, .steps = &kActorPathStepDeltaTableSet5A, .stepsOf = kUp}};
  const Path path = walk({280, 300, kUpRight}, {330, 300, kKeepFacing});
  // The lent strides 4, 1, 1, 2, 2, 2, 5, 1, 0, 0 end at 298, and the next lands on the crossing
  // at 300. The second 300 is the turn to kRight, after which the usual strides of 11 take over.
  EXPECT_EQ(column(path, &ActorPathFrame::x),
            (Numbers{280, 284, 285, 286, 288, 290, 292, 297, 298, 298, 298, 300, 300, 311, 322, 330}));
  EXPECT_EQ(path[10].facing, kUpRight);
  EXPECT_EQ(path.back().facing, kRight);
}

// The rule asks for kRight on each last stretch, but targets far to the left or below are reached
// with the facing of their own slope. The target 10 pixels to the left is near enough for kRight
// to stay.
TEST_F(ActorPath, AForcedFacingThatLeadsElsewhereIsIgnored) {
  constexpr int kLongestStride = 14;
  const struct {
    Common::Point end;
    uint8 facing;
  } kCases[] = {{{290, 300}, kRight}, {{10, 300}, kLeft}, {{205, 450}, kDown}, {{190, 299}, kRight}};
  rules = {{.stretch = RouteRule::kLast, .facing = kRight}};
  for (const auto &c : kCases) {
    const Path path = walk({200, 300, kRight}, {c.end.x, c.end.y, kKeepFacing});
    EXPECT_EQ(path.back().facing, c.facing) << c.end.x;
    // No frame may jump: with a forced facing that leads away from the target, the snap onto it
    // could otherwise cover the whole distance.
    for (size_t i = 1; i < path.size(); ++i) {
      EXPECT_NEAR(path[i].x, path[i - 1].x, kLongestStride);
      EXPECT_NEAR(path[i].y, path[i - 1].y, kLongestStride);
    }
  }
}

TEST(RouteRules, TheFirstThatFitsTheStretchCounts) {
  // The facing of each rule is its own index, so the facing of the result tells which rule was
  // found. Fields left out fit anything, as the second rule shows by fitting region 7.
  constexpr RouteRule kRules[] = {
      {.from = 1, .to = 2, .facing = 0, .heading = RouteRule::kRightAndNotDown},
      {.from = 1, .facing = 1, .heading = RouteRule::kLeftward},
      {.stretch = RouteRule::kLast, .facing = 2, .target = {500, kAnywhere}},
      {.stretch = RouteRule::kLast, .to = 3, .facing = 3, .heading = RouteRule::kRightward},
  };
  const struct {
    RouteRule::Stretch stretch;
    uint8 from, to;
    Common::Point end;
    int rule;
  } kCases[] = {{RouteRule::kCrossing, 1, 2, {150, 100}, 0}, {RouteRule::kCrossing, 1, 2, {150, 101}, -1},
                {RouteRule::kCrossing, 1, 7, {50, 100}, 1},  {RouteRule::kCrossing, 2, 1, {50, 100}, -1},
                {RouteRule::kLast, 3, 3, {500, 7}, 2},       {RouteRule::kLast, 3, 3, {501, 7}, 3},
                {RouteRule::kLast, 1, 3, {100, 7}, -1}};
  for (const auto &c : kCases) {
    // The heading is measured from 100,100 to the end of the stretch. Measured from 900,0, the end
    // at x 150 would lie to the left and rule 0 could not fit.
    const RouteRule *rule = findRouteRule(kRules, {c.stretch, c.from, c.to, 0, {900, 0}, c.end, {100, 100}, c.end});
    EXPECT_EQ(rule ? rule->facing : -1, c.rule) << &c - kCases;
  }
}

// The click is first brought inside the area and out of the gap, and then moved up or down its
// column to the nearest floor. In a gap from 100 to 200, x 130 goes to 100 and x 170 to 200. An
// area of a single point is taken even where isFloor says no.
TEST(Floor, IsFoundInTheClickedColumn) {
  const auto isFloor = [](int x, int y) { return x != 50 && y >= 300 && y <= 400; };
  const struct {
    WalkArea area;
    Common::Point click;
    std::optional<Common::Point> floor;
  } kCases[] = {
      {{}, {10, 350}, {{10, 350}}},
      {{.maxX = 783}, {900, 20}, {{783, 300}}},
      {{}, {10, 450}, {{10, 400}}},
      {{}, {50, 350}, {}},
      {{.minY = 320, .maxY = 380}, {10, 450}, {{10, 380}}},
      {{.gapFrom = 100, .gapTo = 200}, {130, 350}, {{100, 350}}},
      {{.gapFrom = 100, .gapTo = 200}, {170, 350}, {{200, 350}}},
      {{50, 50, 7, 7}, {170, 350}, {{50, 7}}},
  };
  for (const auto &c : kCases) {
    int x = c.click.x, y = c.click.y;
    const bool found = findFloor(c.area, x, y, isFloor);
    EXPECT_EQ(found ? std::optional(Common::Point(x, y)) : std::nullopt, c.floor) << &c - kCases;
  }
}

TEST(SceneActor, IsHeardOnTwoCelsAndAtLeastOnce) {
  const struct {
    SceneActor::Walk walk;
    Numbers cels, heard;
  } kCases[] = {{SceneActor::Walk::kBlocking, {3, 4, 5, 10, 0}, {4, 10}},
                {SceneActor::Walk::kPlayerDirected, {1, 2, 0}, {0}},
                {SceneActor::Walk::kConcurrent, {3, 4, 0}, {}}};
  for (const auto &c : kCases) {
    // The first frame is where the actor already stands, so the cels under test follow it.
    Path path(1);
    for (int cel : c.cels) path.push_back({.cel = uint8(cel)});
    SceneActor actor;
    actor.startWalk(c.walk, path);
    Numbers heard;
    // A blocking walk sounds on cels 4 and 10, and a player's walk too short for either sounds on
    // arrival. A concurrent walk stays silent even on cel 4.
    while (!actor.arrived())
      if (actor.step()) heard.push_back(actor.pose.cel);
    EXPECT_EQ(heard, c.heard);
  }
}

TEST(SceneView, CentresOnAFourthPixelWithinItsLimits) {
  const struct {
    // The view starts 320 pixels left of the actor, rounded to the nearest multiple of 4: 602
    // gives 282 and so 284. Limits hold without rounding, as with 2 and 381. No limit goes beyond
    // 384, and the lower one wins if they are crossed.
    int min, max, actor, x;
  } kCases[] = {{0, 384, 600, 280}, {0, 384, 601, 280},   {0, 384, 602, 284}, {0, 384, 320, 0},  {0, 384, 1000, 384},
                {500, 600, 0, 384}, {200, 100, 900, 200}, {2, 381, 322, 2},   {2, 381, 701, 381}};
  for (const auto &c : kCases) {
    SceneView view(0, c.min, c.max);
    view.centerOn(c.actor);
    EXPECT_EQ(view.x(), c.x) << &c - kCases;
  }
}

TEST(SceneView, IsPulledOnlyTheWayTheActorWalks) {
  SceneView view(100, 0, 384);
  // The step from 431 to 430 goes left, while centring on 430 would pull the view right to 110, so
  // it stays at 100. Without the walk it is pulled, but stops short at 106.
  view.noteActorAt(431);
  view.follow(430, true);
  EXPECT_EQ(view.x(), 100);
  for (int pass = 0; pass < 10; ++pass) view.follow(430, false);
  EXPECT_EQ(view.x(), 106);
  for (int pass = 0; pass < 6; ++pass) view.follow(411, true);
  EXPECT_EQ(view.x(), 94);
}

}  // namespace
}  // namespace Kestravel
