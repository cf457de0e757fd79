// The player in a room: where he stands or walks, where he looks, and which picture shows that.
#pragma once

#include <optional>

#include "host/common/random.h"
#include "velmora/scene/actor.h"
#include "velmora/scene/walk.h"

namespace Kestravel::Velmora {

// Turns the head to one side and back after some seconds of rest, or to both sides when asked.
class VelmoraIdleHead {
public:
  void update(uint32 ms, bool resting, Common::RandomSource &random);
  void lookAround();
  bool lookingAround() const { return _lookingAround; }
  uint8 frame() const;

private:
  enum class Turn : uint8 { kNone, kOneSide, kOtherSide };

  Turn _turn = Turn::kNone;
  bool _lookingAround = false;
  uint32 _time = 0;  // of the turn, or of the rest
  std::optional<uint32> _rest;
};

class Player {
public:
  void place(Common::Point point);
  void face(Facing facing);
  void lookAt(Common::Point point);
  // Without a map the way is straight. Without a way the player has arrived at once.
  void walkTo(Common::Point point, Facing facing, const VelmoraWalkMap *map);
  void stop();
  bool walk(uint32 ms, float speed);  // true: a foot has come down

  Common::Point position() const { return _path.position(); }
  Facing facing() const { return _facing; }
  bool walking() const { return shown && _path.active(); }
  bool turnsOnArrival() const { return walking() && _arrivalFacing != kKeepFacing; }
  void pose(VelmoraActor &actor, std::optional<uint8> mouth) const;

  bool shown = true;  // hidden, he also stands still
  VelmoraIdleHead head;

private:
  VelmoraWalkPath _path;
  Facing _facing = kDownRight, _arrivalFacing = kKeepFacing;
  uint32 _walkTime = 0;
};

}  // namespace Kestravel::Velmora
