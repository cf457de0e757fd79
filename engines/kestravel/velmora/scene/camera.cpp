/*
 * Moves the view's origin within a room and times the fades. set() and pan() take the camera over,
 * after which follow() and scroll() do nothing until release() or jumpTo() hands it back; the end
 * of a pan alone does not.
 */
#include "velmora/scene/camera.h"

#include <algorithm>
#include <cassert>

#include "velmora/state/types.h"

namespace Kestravel::Velmora {
namespace {

int towards(int from, int to, int step) { return std::clamp(to, from - step, from + step); }

}  // namespace

void RoomCamera::setRoom(const VelmoraRoom &room) {
  // A room smaller than the viewport gets 0 as its furthest origin, so it cannot scroll that way.
  _room = {0, int16(std::max(0, room.size.x - kVelmoraViewport.width())), 0,
           int16(std::max(0, room.size.y - kVelmoraViewport.height()))};
  _limits = room.camera;
}

void RoomCamera::set(Common::Point origin) {
  _origin = _room.nearest(origin);
  _scripted = true;
}

void RoomCamera::pan(Common::Point to, unsigned pixels, uint32 ms) {
  assert(pixels > 0 && ms > 0);
  _pan = Pan{_room.nearest(to), int(pixels), ms};
  _scripted = true;
}

void RoomCamera::advancePan(uint32 ms) {
  if (!_pan) return;
  _pan->time += ms;
  const int step = int(_pan->time / _pan->ms) * _pan->pixels;
  // Time short of a full period is kept: at 2 pixels per 16 ms, 40 ms moves 4 pixels and leaves 8
  // ms.
  _pan->time %= _pan->ms;
  _origin = {towards(_origin.x, _pan->to.x, step), towards(_origin.y, _pan->to.y, step)};
  if (_origin == _pan->to) _pan.reset();
}

void RoomCamera::release() {
  _pan.reset();
  _scripted = false;
}

void RoomCamera::jumpTo(Common::Point origin) {
  release();
  _origin = limited(origin);
}

void RoomCamera::follow(Common::Point origin, uint32 ms) {
  if (_scripted) return;
  // Caps the sideways step at 4 or 8 pixels a call; y is not eased.
  const int step = std::min<int>(fastScrolling ? 8 : 4, ms);
  _origin = limited({towards(_origin.x, origin.x, step), origin.y});
}

void RoomCamera::scroll(int direction, uint32 ms) {
  if (_scripted) return;
  const int step = std::max<int>(1, ms / (fastScrolling ? 2 : 4));
  _origin.x = limited({_origin.x + direction * step, _origin.y}).x;
}

void Fade::start(bool in, uint32 ms) {
  _in = in;
  _time = 0;
  _length = ms;
}

void Fade::advance(uint32 ms) { _time = std::min(_length, _time + ms); }

uint32 Fade::brightness() const {
  // A fade that is not running counts as done, which gives full brightness after fading in and 0
  // after fading out.
  const uint32 done = running() ? _time * kFull / _length : kFull;
  return _in ? done : kFull - done;
}

}  // namespace Kestravel::Velmora
