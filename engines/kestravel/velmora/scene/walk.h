// Paths across the walkable ground of a room.
#pragma once

#include <array>
#include <optional>

#include "velmora/media/pictures.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

struct VelmoraWalkMap {
  const VelmoraMask &mask;
  const std::array<uint8, 1536> &table;

  bool walkable(Common::Point point) const;
  bool walkable(Common::Point from, Common::Point to) const;  // all of the straight line
  // Ground for a click: straight below the point, else above it, else the nearest; always inside `area`.
  std::optional<Common::Point> groundFor(Common::Point point, const Area &area) const;
};

class VelmoraWalkPath {
public:
  // From the position. A target on blocked ground is reached over the nearest walkable point, then straight; within
  // ground that the room has blocked the way is straight.
  bool findPath(const VelmoraWalkMap &map, Common::Point target);
  void straightTo(Common::Point target);
  bool advance(float pixels, Facing &facing);  // true: it moved
  void reset(Common::Point position);
  void clear() { _waypoints.clear(); }
  bool active() const { return !_waypoints.empty(); }
  Common::Point position() const;

private:
  float _x = 0, _y = 0;
  Common::Array<Common::Point> _waypoints;  // the next one last
};

Facing velmoraFacingTo(Common::Point from, Common::Point to);

}  // namespace Kestravel::Velmora
