/*
 * Finds a way over a room's walkable pixels and moves a walker along it. findPath() tries the
 * straight line first. Failing that, it searches a grid of 8-pixel cells between the walkable
 * centres nearest to both ends, and drops the corners that a straight line makes needless. Paths
 * run from goal to start throughout, so advance() takes the next waypoint from the back. The
 * position is kept in fractions of a pixel, and position() rounds it.
 */
#include "velmora/scene/walk.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <queue>

namespace Kestravel::Velmora {
namespace {

using Common::Point;
using Path = Common::Array<Point>;

constexpr int kCell = 8;
constexpr float kFar = std::numeric_limits<float>::max();

float distance(Point a, Point b) {
  const float dx = a.x - b.x, dy = a.y - b.y;
  return std::sqrt(dx * dx + dy * dy);
}

Facing facingAlong(float dx, float dy) {
  // Counts eighths of a turn clockwise from up, with y growing downwards: right (1, 0) gives 2,
  // up-left (-1, -1) gives -1 and so 7. Two equal points give 4, which is down.
  const double eighths = std::atan2(dx, -dy) * 4 / std::numbers::pi;
  return static_cast<Facing>((std::lround(eighths) + 8) % 8);
}

// The map in cells, each standing for its centre.
class Grid {
public:
  explicit Grid(const VelmoraWalkMap &map)
      : _map(map), _columns(map.mask.width / kCell), _cells(_columns * (map.mask.height / kCell)) {}

  std::optional<Point> nearestWalkable(Point point, const Area &area = {}) const {
    std::optional<Point> best;
    float shortest = kFar;
    for (int cell = 0; cell < _cells; ++cell) {
      const Point candidate = centre(cell);
      const float length = distance(candidate, point);
      if (length >= shortest || !_map.walkable(candidate) || !area.contains(candidate)) continue;
      best = candidate;
      shortest = length;
    }
    return best;
  }

  // A* between two centres. The path runs from the goal to the start; empty: there is none.
  Path search(Point start, Point goal) const {
    Common::Array<float> cost(_cells, kFar);
    Common::Array<int> previous(_cells, -1);
    Common::Array<bool> closed(_cells);
    using Open = std::pair<float, int>;
    std::priority_queue<Open, Common::Array<Open>, std::greater<>> open;
    cost[cellOf(start)] = 0;
    open.push({0, cellOf(start)});

    while (!open.empty()) {
      const int cell = open.top().second;
      open.pop();
      if (cell == cellOf(goal)) return trace(cell, previous);
      // A cell is queued again whenever a cheaper way to it turns up; its dearer entries are
      // skipped here.
      if (closed[cell]) continue;
      closed[cell] = true;
      const Point here = centre(cell);
      for (const Point step : kNeighbours) {
        const Point next = Point(here.x + step.x * kCell, here.y + step.y * kCell);
        // The mask can be wider than its whole cells: a width of 646 makes 80 columns, and x = 644
        // would then count as the first cell of the next row.
        if (!_map.walkable(next) || next.x >= _columns * kCell || cellOf(next) >= _cells) continue;
        const float length = cost[cell] + distance(here, next);
        if (length >= cost[cellOf(next)] || !_map.walkable(here, next)) continue;
        cost[cellOf(next)] = length;
        previous[cellOf(next)] = cell;
        // The straight distance to the goal is never more than the way still to go, so the goal
        // first comes off the queue by a shortest way.
        open.push({length + distance(next, goal), cellOf(next)});
      }
    }
    return {};
  }

private:
  static constexpr Point kNeighbours[] = {{0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}};

  int cellOf(Point point) const { return point.y / kCell * _columns + point.x / kCell; }
  Point centre(int cell) const {
    return Point(cell % _columns * kCell + kCell / 2, cell / _columns * kCell + kCell / 2);
  }

  Path trace(int cell, const Common::Array<int> &previous) const {
    Path path;
    for (; cell >= 0; cell = previous[cell]) path.push_back(centre(cell));
    return path;
  }

  const VelmoraWalkMap &_map;
  int _columns, _cells;
};

// Keeps a point only if the line from the last kept corner to the point after it is blocked. A
// target or start on blocked ground fails that test, which keeps the walkable point next to it as
// a corner.
Path withoutNeedlessCorners(const VelmoraWalkMap &map, const Path &path) {
  Path corners{path.front()};
  for (size_t i = 1; i + 1 < path.size(); ++i)
    if (!map.walkable(corners.back(), path[i + 1])) corners.push_back(path[i]);
  corners.push_back(path.back());
  return corners;
}

// The mask's table with only that ground which the room has blocked.
auto blockedGround(const VelmoraWalkMap &map) {
  auto table = map.mask.table;
  for (int value = 0; value < VelmoraMask::kColumnSize; ++value)
    if (map.table[value]) table[value] = 0;
  return table;
}

}  // namespace

bool VelmoraWalkMap::walkable(Point point) const { return mask.contains(point) && table[mask.value(point)] != 0; }

bool VelmoraWalkMap::walkable(Point from, Point to) const {
  const int dx = to.x - from.x, dy = to.y - from.y;
  // One step for each pixel of the longer axis; the 1 avoids a division by zero when both points
  // are the same.
  const int steps = std::max({std::abs(dx), std::abs(dy), 1});
  for (int i = 0; i <= steps; ++i)
    if (!walkable(Point(from.x + dx * i / steps, from.y + dy * i / steps))) return false;
  return true;
}

std::optional<Point> VelmoraWalkMap::groundFor(Point point, const Area &area) const {
  point = area.nearest(point);
  for (const int step : {1, -1})
    for (Point slid = point; mask.contains(slid) && area.contains(slid); slid.y += step)
      if (walkable(slid)) return slid;
  return Grid(*this).nearestWalkable(point, area);
}

bool VelmoraWalkPath::findPath(const VelmoraWalkMap &map, Point target) {
  const Point start = position();
  // Held in a local, as the map made from it keeps only a reference to the table.
  const auto blocked = blockedGround(map);
  if (start == target || map.walkable(start, target) || VelmoraWalkMap{map.mask, blocked}.walkable(start, target)) {
    straightTo(target);
    return true;
  }

  // From here on a failure leaves no waypoints, so the walker stays where it is.
  clear();
  const Grid grid(map);
  const std::optional<Point> first = grid.nearestWalkable(start), last = grid.nearestWalkable(target);
  if (!first || !last) return false;
  Path path = map.walkable(*first, *last) ? Path{*last, *first} : grid.search(*first, *last);
  if (path.empty()) return false;

  path.insert(path.begin(), target);
  path.push_back(start);
  _waypoints = withoutNeedlessCorners(map, path);
  // The start is where he already stands.
  _waypoints.pop_back();
  return true;
}

void VelmoraWalkPath::straightTo(Point target) {
  clear();
  if (target != position()) _waypoints.push_back(target);
}

bool VelmoraWalkPath::advance(float pixels, Facing &facing) {
  // Asked before the loop, which may use up the waypoints: the call that arrives still returns
  // true.
  const bool moves = active() && pixels > 0;
  while (active() && pixels > 0) {
    const Point next = _waypoints.back();
    const float dx = next.x - _x, dy = next.y - _y;
    const float length = std::sqrt(dx * dx + dy * dy);
    if (length > kCell) facing = facingAlong(dx, dy);  // he does not turn for a few pixels
    // With 10 pixels and a waypoint 4 away, the walker lands on it and has 6 left for the next. A
    // waypoint at distance 0 is not longer than the pixels either, so the division never meets a
    // zero.
    if (length > pixels) {
      _x += dx * pixels / length;
      _y += dy * pixels / length;
      break;
    }
    _x = next.x;
    _y = next.y;
    pixels -= length;
    _waypoints.pop_back();
  }
  return moves;
}

void VelmoraWalkPath::reset(Point position) {
  clear();
  _x = position.x;
  _y = position.y;
}

Point VelmoraWalkPath::position() const { return Point(std::lround(_x), std::lround(_y)); }

Facing velmoraFacingTo(Point from, Point to) { return facingAlong(to.x - from.x, to.y - from.y); }

}  // namespace Kestravel::Velmora
