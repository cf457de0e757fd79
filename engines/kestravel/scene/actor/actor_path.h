// Turns a walk between two points of a room into the frames that the actor shows on the way.
#pragma once

#include <functional>
#include <span>

#include "host/common/types.h"
#include "scene/scene_tables.h"

namespace Kestravel {

constexpr uint8 kKeepCel = 255;

// Also the actor's pose at any moment. Cel 0 stands, 1 to 12 walk.
struct ActorPathFrame {
  int16 x = 0, y = 0;
  uint8 facing = kUp, cel = 0, region = 0;

  bool operator==(const ActorPathFrame &) const = default;
};

Common::String describePose(const ActorPathFrame &pose);  // for traces

class ActorPathControllerDelegate {
public:
  virtual ~ActorPathControllerDelegate() = default;
  virtual uint8 paletteRegionAt(int x, int y) const = 0;
  virtual const RouteRule *routeRule(const RouteStretch &stretch) const = 0;
};

class ActorPathController {
public:
  static constexpr unsigned kRegions = 21, kCandidates = 3, kRouteSteps = 19;

  bool loadRouteTables(std::span<const byte> metadata, const Common::String &archiveName);
  void setRoute(uint8 from, uint8 to, std::initializer_list<uint8> regions);
  void setCrossing(uint8 from, uint8 to, uint8 candidate, Common::Point point);

  // At least two frames; the first is the start and is not shown. A target facing above 5 keeps that of the walk.
  Common::Array<ActorPathFrame> findPath(const ActorPathControllerDelegate &room, const StepTable &steps,
                                         ActorPathFrame start, SceneActorPose target, uint8 finalCel) const;

private:
  using Crossings = std::array<Common::Point, kCandidates>;
  using Route = std::array<uint8, kRouteSteps>;

  std::array<std::array<Crossings, kRegions>, kRegions> _crossings{};
  std::array<std::array<Route, kRegions>, kRegions> _routes{};
};

const RouteRule *findRouteRule(std::span<const RouteRule> rules, const RouteStretch &stretch);
uint8 calculateFacingTowardPoint(int x0, int y0, int x1, int y1);

// Brings a point into the area and then, along its column, onto the floor. False when the column has none.
bool findFloor(const WalkArea &area, int &x, int &y, const std::function<bool(int x, int y)> &isFloor);

}  // namespace Kestravel
