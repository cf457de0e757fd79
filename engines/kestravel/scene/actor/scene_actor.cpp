/*
 * Moves the actor along a finished path: startWalk() takes it over, each step() makes the next
 * frame his pose, and stopWalk() hands out the waiting handler once.
 */
#include "scene/actor/scene_actor.h"

#include <utility>

namespace Kestravel {

constexpr uint8 kLeftFootCel = 4, kRightFootCel = 10;

void SceneActor::startWalk(Walk kind, Common::Array<ActorPathFrame> path, uint32 millis, uint16 handler) {
  _walk = kind;
  _path = std::move(path);
  // Frame 0 is the start.
  _next = 1;
  _channel = {millis};
  _handler = handler;
  _footstepHeard = false;
}

bool SceneActor::step() {
  // at() throws beyond the path's end, so ask arrived() first.
  pose = _path.at(_next++);
  // Even the shortest walk is heard once.
  const bool footstep = pose.cel == kLeftFootCel || pose.cel == kRightFootCel || (arrived() && !_footstepHeard);
  _footstepHeard |= footstep;
  return footstep && _walk != Walk::kConcurrent;
}

void SceneActor::jumpToEnd() {
  if (!_path.empty()) pose = _path.back();
  _next = _path.size();
}

uint16 SceneActor::stopWalk() {
  _walk = Walk::kNone;
  _path.clear();
  _channel = {};
  return std::exchange(_handler, 0);
}

}  // namespace Kestravel
