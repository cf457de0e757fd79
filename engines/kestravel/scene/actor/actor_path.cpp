/*
 * Lays out a walk as a list of frames. findPath() sets up a Journey, which follows the stored
 * route from region to region and picks a crossing point for each change; its Walker turns each
 * straight stretch into frames. The Walker's pose carries over between stretches, so position,
 * facing and cel run on without a break. loadRouteTables() overwrites both tables, so setRoute()
 * and setCrossing() must come after it to have a lasting effect.
 */
#include "scene/actor/actor_path.h"

#include <cmath>
#include <utility>

#include "host/common/log.h"
#include "host/common/stream.h"

namespace Kestravel {
namespace {

constexpr size_t kCrossingsOffset = 125;  // in the scene's metadata; the routes follow them
constexpr uint8 kFacings = 6, kLastCel = 12;
constexpr int kLongestStride = 14;
constexpr size_t kMostSteps = 301;  // strides of 0 would never arrive

// The next facing on the way from one (row) to another (column).
constexpr uint8 kTurnTowards[kFacings][kFacings] = {
    {0, 1, 1, 1, 5, 5}, {0, 1, 2, 2, 0, 0}, {1, 1, 2, 3, 3, 1},
    {4, 2, 2, 3, 4, 4}, {5, 5, 3, 3, 4, 5}, {0, 0, 0, 4, 4, 5},
};
// The cel shown on turning into each facing. The walk goes on with the one after it: 12 is
// followed by 1.
constexpr uint8 kTurnCel[kFacings] = {12, 12, 12, 1, 12, 2};
// The direction in which x or y changes when he walks ahead; it lets stride() count distance as
// positive.
constexpr int kAxisSign[kFacings] = {-1, 1, 1, 1, -1, -1};

constexpr float kTan5 = 0.087488f, kTan15 = 0.267949f, kTan75 = 3.732051f;

// Runs 1 to 12 and round again: 0 gives 1, 4 gives 5, 12 gives 1. It never gives 0, so a stride
// can be looked up at cel - 1.
uint8 nextCel(uint8 cel) { return cel % kLastCel + 1; }

// The floor of 1 avoids a division by zero on a vertical line; facingOf() tests dx == 0 for
// itself.
float slope(int dx, int dy) { return float(std::abs(dy)) / std::max(1, std::abs(dx)); }

// There are no diagonals downwards.
uint8 facingOf(int dx, int dy, bool steep, bool slanted) {
  // Screen y grows downwards. Two equal points end here too and give kUp.
  if (dx == 0 || steep) return dy > 0 ? kDown : kUp;
  if (dy < 0 && slanted) return dx > 0 ? kUpRight : kUpLeft;
  return dx > 0 ? kRight : kLeft;
}

uint8 movementFacing(int dx, int dy) {
  const float rise = slope(dx, dy);
  // At exactly 45 degrees the sides differ: (10,-10) gives kUp, but (-10,-10) gives kUpLeft.
  return facingOf(dx, dy, dx > 0 ? rise >= 1 : rise > 1, rise > kTan5);
}

float distanceCost(Common::Point a, Common::Point b) {
  // The roots favour a crossing that lies straight ahead over a diagonal one: an offset of (16,0)
  // costs 4, one of (8,8) about 5.7.
  return std::sqrt(float(std::abs(a.x - b.x))) + std::sqrt(float(std::abs(a.y - b.y)));
}

// Into the target's region, the crossing should suit the target too.
Common::Point chooseCrossing(std::span<const Common::Point, 3> crossings, Common::Point here,
                             const Common::Point *target) {
  const auto cost = [&](int i) {
    return distanceCost(here, crossings[i]) + (target ? distanceCost(*target, crossings[i]) : 0);
  };
  // Ties go to the later crossing between 0 and 1 and between 0 and 2, but to 1 between 1 and 2.
  // Costs 5, 5, 5 choose 1; costs 3, 4, 3 choose 2.
  if (cost(1) <= cost(0)) return crossings[cost(2) < cost(1) ? 2 : 1];
  return crossings[cost(0) < cost(2) ? 0 : 2];
}

// Appends the frames of straight stretches. `pose` is where the walker is, with the cel that he shows next.
class Walker {
public:
  Walker(const StepTable &steps, ActorPathFrame start) : pose(start), _steps(steps) {
    // The facing indexes the turn and stride tables, so one out of range must not get any further.
    if (pose.facing >= kFacings) pose.facing = kUp;
    pose.cel = nextCel(pose.cel);
    // Not append(), which would move the cel on: the first frame after the start has this same
    // cel.
    frames.push_back(pose);
  }

  Common::Point position() const { return {pose.x, pose.y}; }

  // Adds one stretch and puts him exactly on its end, with at least one frame even if he is there
  // already. A final facing above 5 or a final cel above 12 keeps what the walk gave.
  void walkTo(Common::Point end, const RouteRule *rule, uint8 finalFacing, uint8 finalCel) {
    const size_t before = frames.size();
    // Without this case a walk of no length would count as going up and turn him round.
    const bool stays = end == position();
    if (stays)
      debugC(
          3, kDebugPath,
          "ActorPath build zero-distance: pos=(%d,%d) facing=%u cel=%u finalFacing=%u finalCel=%u requestedFacing=%d",
          pose.x, pose.y, pose.facing, pose.cel, finalFacing, finalCel, rule ? rule->facing : -1);
    else
      stride(end, rule);

    // Covers what the whole strides left over.
    pose.x = end.x;
    pose.y = end.y;
    if (finalFacing < kFacings) turnTo(finalFacing);
    // Comes after the turn, which sets a cel of its own.
    if (finalCel <= kLastCel) pose.cel = finalCel;
    append();
    if (stays)
      return debugC(3, kDebugPath, "ActorPath build zero-distance end: addedFrames=%zu", frames.size() - before);
    debugC(3, kDebugPath, "ActorPath build segment end: addedFrames=%zu finalState=%s", frames.size() - before,
           describePose(pose).c_str());
  }

  ActorPathFrame pose;
  Common::Array<ActorPathFrame> frames;

private:
  // Whole strides along the facing's axis, while the other coordinate follows in equal parts.
  void stride(Common::Point end, const RouteRule *rule) {
    // The rule's facing is a wish; where it does not lead to the end, the direction of the line
    // decides.
    const bool forced = rule && rule->facing < kFacings && leadsTo(end, rule->facing);
    turnTo(forced ? rule->facing : movementFacing(end.x - pose.x, end.y - pose.y));
    // A rule can lend other strides than those of the facing that he shows.
    const auto &strides = rule && rule->steps ? (*rule->steps)[rule->stepsOf] : _steps[pose.facing];

    const bool vertical = pose.facing == kUp || pose.facing == kDown;
    // References into the pose, so that append() sees each change.
    int16 &along = vertical ? pose.y : pose.x, &across = vertical ? pose.x : pose.y;
    const int sign = kAxisSign[pose.facing], acrossStart = across;
    const int sideways = (vertical ? end.x : end.y) - across;

    size_t count = 0;
    int distance = sign * ((vertical ? end.y : end.x) - along);
    // A trial run on a copy of the cel; the loop below meets the same strides. A distance of 12 in
    // strides of 5 gives a count of 2 and leaves 2 for walkTo(). A distance of 10 gives 1, as an
    // exact last stride is left to walkTo() too. An end behind him gives 0.
    for (uint8 cel = pose.cel; strides[cel - 1] < distance && count < kMostSteps; cel = nextCel(cel), ++count)
      distance -= strides[cel - 1];
    debugC(3, kDebugPath,
           "ActorPath build segment: from=(%d,%d) target=(%d,%d) movementFacing=%u requestedFacing=%d startCel=%u "
           "stepCount=%zu",
           pose.x, pose.y, end.x, end.y, pose.facing, forced ? rule->facing : -1, pose.cel, count);

    float drift = 0;
    for (size_t step = 0; step < count; ++step) {
      // Rounds the running sum and not each part, so errors do not pile up: 3 aside in 4 strides
      // gives 1, 2, 2, 3. The division is reached only when count is above 0.
      drift += float(sideways) / count;
      along += sign * strides[pose.cel - 1];
      across = acrossStart + std::lrint(drift);  // halves go to the even number
      append();
    }
  }

  // Where no strides lead he would be in one leap. Only a single step back or aside is taken without turning.
  bool leadsTo(Common::Point end, uint8 facing) const {
    const int dx = end.x - pose.x, dy = end.y - pose.y;
    const bool vertical = facing == kUp || facing == kDown;
    const int along = kAxisSign[facing] * (vertical ? dy : dx), across = std::abs(vertical ? dx : dy);
    // The end may lie up to 75 degrees off the facing: 10 ahead and 30 aside passes, 10 ahead and
    // 40 aside does not. Within 14 on both axes, behind him too, any facing will do.
    return across <= kTan75 * along || std::max(std::abs(along), across) <= kLongestStride;
  }

  void turnTo(uint8 facing) {
    // One frame for each facing on the way, all on the same spot: from 0 to 3 he passes 1 and 2.
    // The table leads from every facing to every other, so the loop ends.
    while (pose.facing != facing) {
      pose.facing = kTurnTowards[pose.facing][facing];
      pose.cel = kTurnCel[pose.facing];
      append();
    }
  }

  void append() {
    frames.push_back(pose);
    // From here on pose.cel is the cel of the frame to come, not of the one just added.
    pose.cel = nextCel(pose.cel);
  }

  const StepTable &_steps;
};

// One walk from region to region, each stretch under the room's rule for it.
class Journey {
public:
  Journey(const ActorPathControllerDelegate &room, const StepTable &steps, ActorPathFrame start, SceneActorPose target,
          uint8 finalCel)
      : _room(room),
        _walker(steps, start),
        _origin(start.x, start.y),
        _goal(target.x, target.y),
        _finalFacing(target.facing),
        _finalCel(finalCel) {
    const uint8 rawStart = room.paletteRegionAt(start.x, start.y), rawGoal = room.paletteRegionAt(_goal.x, _goal.y);
    // Region 0 means that the picture has none at this point. The start then keeps the region it
    // came with, and the goal counts as lying in the start's region, which makes the walk direct.
    _region = rawStart ? rawStart : start.region;
    _goalRegion = rawGoal ? rawGoal : _region;
    debugC(2, kDebugPath,
           "ActorPath route begin: start=(%d,%d) rawStartRegion=%u currentRegion=%u target=(%d,%d) rawTargetRegion=%u "
           "targetRegion=%u initialFacing=%u initialCel=%u",
           start.x, start.y, rawStart, _region, _goal.x, _goal.y, rawGoal, _goalRegion, start.facing, start.cel);
  }

  uint8 region() const { return _region; }
  uint8 goalRegion() const { return _goalRegion; }

  // `step` and `routeOffset` are for the trace.
  void cross(uint8 next, std::span<const Common::Point, 3> crossings, unsigned step, unsigned routeOffset) {
    // All frames up to the crossing carry the region that he is leaving.
    _walker.pose.region = _region;
    const Common::Point crossing =
        chooseCrossing(crossings, _walker.position(), next == _goalRegion ? &_goal : nullptr);
    debugC(2, kDebugPath,
           "ActorPath route step %u: routeOffset=%u currentRegion=%u nextRegion=%u targetRegion=%u state=%s "
           "boundary=(%d,%d)",
           step, routeOffset, _region, next, _goalRegion, describePose(_walker.pose).c_str(), crossing.x, crossing.y);

    // Must be asked before the walk and before _region changes, since the rule depends on both.
    const RouteRule *rule = ruleFor(RouteRule::kCrossing, next, crossing);
    // When the crossing is the goal itself, he takes his final pose here; arrive() then adds only
    // a stretch of no length.
    const uint8 facing = crossing == _goal ? _finalFacing : uint8(kKeepFacing);
    const uint8 cel = crossing == _goal ? _finalCel : kKeepCel;
    debugC(3, kDebugPath,
           "ActorPath route step %u customization: requestedFacing=%d restoredStepDeltas=%u segmentFinalFacing=%u "
           "segmentFinalCel=%u",
           step, rule ? rule->facing : -1, rule && rule->steps, facing, cel);
    _walker.walkTo(crossing, rule, facing, cel);
    _before = std::exchange(_region, next);
  }

  Common::Array<ActorPathFrame> arrive() {
    // Also reached when the route broke off early; he then walks straight to the goal from where
    // he is.
    const RouteRule *rule = ruleFor(RouteRule::kLast, _goalRegion, _goal);
    _walker.pose.region = _region;
    debugC(2, kDebugPath,
           "ActorPath route final: currentRegion=%u targetRegion=%u state=%s target=(%d,%d) requestedFacing=%d "
           "finalFacing=%u finalCel=%u",
           _region, _goalRegion, describePose(_walker.pose).c_str(), _goal.x, _goal.y, rule ? rule->facing : -1,
           _finalFacing, _finalCel);
    _walker.walkTo(_goal, rule, _finalFacing, _finalCel);
    debugC(2, kDebugPath, "ActorPath route end: frames=%zu", _walker.frames.size());
    // Empties the walker, so a journey can arrive only once.
    return std::move(_walker.frames);
  }

private:
  const RouteRule *ruleFor(RouteRule::Stretch stretch, uint8 to, Common::Point end) const {
    return _room.routeRule({stretch, _region, to, _before, _origin, _goal, _walker.position(), end});
  }

  const ActorPathControllerDelegate &_room;
  Walker _walker;
  const Common::Point _origin, _goal;
  const uint8 _finalFacing, _finalCel;
  uint8 _region, _goalRegion, _before = 0;
};

// A vertical line is neither leftward nor rightward.
bool fitsHeading(RouteRule::Heading heading, Common::Point from, Common::Point to) {
  switch (heading) {
  case RouteRule::kLeftward: return to.x < from.x;
  case RouteRule::kRightward: return to.x > from.x;
  case RouteRule::kRightAndNotDown: return to.x > from.x && to.y <= from.y;
  default: return true;
  }
}

}  // namespace

bool ActorPathController::loadRouteTables(std::span<const byte> metadata, const Common::String &archiveName) {
  // 125 bytes and then 31 for each of the 441 pairs, 13796 in all. The test comes before any
  // write, so a short chunk leaves the tables alone.
  if (metadata.size() < kCrossingsOffset + kRegions * kRegions * (kCandidates * 4 + kRouteSteps)) {
    warning("%s chunk 4 is too short for path route tables", archiveName.c_str());
    return false;
  }
  Common::ByteReader data(metadata, kCrossingsOffset);
  // All crossings come before the first route. The braces fix the order of the two reads: x, then
  // y.
  for (auto &from : _crossings)
    for (Crossings &crossings : from)
      for (Common::Point &point : crossings) point = {data.s16(), data.s16()};
  for (auto &from : _routes)
    for (Route &route : from) std::ranges::copy(data.bytes(kRouteSteps), route.begin());
  return true;
}

void ActorPathController::setRoute(uint8 from, uint8 to, std::initializer_list<uint8> regions) {
  // Clearing first makes a shorter list end in 0, where findPath() stops.
  Route &route = _routes.at(from).at(to) = {};
  std::copy_n(regions.begin(), std::min(regions.size(), route.size()), route.begin());
}

void ActorPathController::setCrossing(uint8 from, uint8 to, uint8 candidate, Common::Point point) {
  _crossings.at(from).at(to).at(candidate) = point;
}

Common::Array<ActorPathFrame> ActorPathController::findPath(const ActorPathControllerDelegate &room,
                                                            const StepTable &steps, ActorPathFrame start,
                                                            SceneActorPose target, uint8 finalCel) const {
  Journey journey(room, steps, start, target, finalCel);
  const uint8 from = journey.region(), to = journey.goalRegion();
  // Regions outside the table get an empty route, so he walks straight to the goal.
  const Route route = from < kRegions && to < kRegions ? _routes[from][to] : Route{};
  for (unsigned step = 0; step < kRouteSteps && journey.region() != to; ++step) {
    // With the route 5, 7 from region 3 to 7 he crosses from 3 to 5 and from 5 to 7. An entry of 0
    // ends the route.
    const uint8 next = route[step];
    if (next == 0 || next >= kRegions) break;
    journey.cross(next, _crossings[journey.region()][next], step, (from * kRegions + to) * kRouteSteps + step);
  }
  return journey.arrive();
}

Common::String describePose(const ActorPathFrame &pose) {
  return Common::format("(%d,%d f=%u c=%u d=%u)", pose.x, pose.y, pose.facing, pose.cel, pose.region);
}

const RouteRule *findRouteRule(std::span<const RouteRule> rules, const RouteStretch &stretch) {
  const auto fits = [](int wanted, int actual, int any) { return wanted == any || wanted == actual; };
  // The first rule that fits wins, so a narrow rule must stand before a broad one.
  for (const RouteRule &rule : rules)
    if (rule.stretch == stretch.stretch && fits(rule.from, stretch.from, 0) && fits(rule.to, stretch.to, 0) &&
        fits(rule.target.x, stretch.target.x, kAnywhere) && fits(rule.target.y, stretch.target.y, kAnywhere) &&
        fitsHeading(rule.heading, stretch.here, stretch.end))
      return &rule;
  return nullptr;
}

uint8 calculateFacingTowardPoint(int x0, int y0, int x1, int y1) {
  const float rise = slope(x1 - x0, y1 - y0);
  // Up and down need a steeper line here than in movementFacing(): 10 right and 30 up gives
  // kUpRight, where a walk would face kUp.
  return facingOf(x1 - x0, y1 - y0, rise > kTan75, rise > kTan15);
}

bool findFloor(const WalkArea &area, int &x, int &y, const std::function<bool(int x, int y)> &isFloor) {
  x = std::clamp<int>(x, area.minX, area.maxX);
  y = std::clamp<int>(y, area.minY, area.maxY);
  // An area of a single point is taken without asking for floor.
  if (area.minX == area.maxX && area.minY == area.maxY) return true;
  // The gap's edges are allowed themselves. From the exact middle he goes to gapTo: 105 between
  // 100 and 110 becomes 110.
  if (x > area.gapFrom && x < area.gapTo) x = x - area.gapFrom < area.gapTo - x ? area.gapFrom : area.gapTo;

  // Looks downwards first, then from the bottom row up. The last row, minY, is tested by the
  // return, and y stays there when nothing is found.
  for (; y < area.maxY; ++y)
    if (isFloor(x, y)) return true;
  for (; y > area.minY; --y)
    if (isFloor(x, y)) return true;
  return isFloor(x, y);
}

}  // namespace Kestravel
