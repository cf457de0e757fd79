// The part of a room that is on the screen, and how bright it is.
#pragma once

#include <optional>

#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

class RoomCamera {
public:
  void setRoom(const VelmoraRoom &room);
  Common::Point origin() const { return _origin; }

  // A script is bound by the room only. After these the camera is the script's until it is released.
  void set(Common::Point origin);
  void pan(Common::Point to, unsigned pixels, uint32 ms);
  void advancePan(uint32 ms);
  bool panning() const { return _pan.has_value(); }
  void release();

  // These keep to the descriptor's limits.
  void jumpTo(Common::Point origin);
  void follow(Common::Point origin, uint32 ms);
  void scroll(int direction, uint32 ms);

  bool fastScrolling = true;

private:
  struct Pan {
    Common::Point to;
    int pixels;
    uint32 ms, time = 0;
  };

  Common::Point limited(Common::Point origin) const { return _room.nearest(_limits.nearest(origin)); }

  Area _room, _limits;
  Common::Point _origin;
  std::optional<Pan> _pan;
  bool _scripted = false;
};

// Faded out, the picture stays black until it is faded in.
class Fade {
public:
  void start(bool in, uint32 ms);
  void advance(uint32 ms);
  bool running() const { return _time < _length; }
  uint32 brightness() const;  // of kFull

  static constexpr uint32 kFull = 256;

private:
  bool _in = true;
  uint32 _time = 0, _length = 0;
};

}  // namespace Kestravel::Velmora
