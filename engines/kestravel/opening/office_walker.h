// A visitor on the straight way from the office door to the desk.
#pragma once

#include "graphics/actor_runs.h"
#include "scene/animation/realtime_tracks.h"

namespace Kestravel {

class OfficeWalker {
public:
  struct Way {
    uint8 runChunk, descriptorChunk;
    Common::Point from, to;
    uint16 millis;
  };

  explicit OfficeWalker(const Way &way) : _way(way) {}

  bool load(const char *archive);  // false after a warning

  bool advance(uint32 ms);  // true when he has moved
  bool putsFootDown() const { return cel() == 4 || cel() == 10; }
  Common::Point position() const;
  void draw(Canvas canvas, std::span<const byte> shadows) const;

private:
  static constexpr uint32 kStepMillis = 60, kWalkCels = 12;

  unsigned cel() const { return _walked < _way.millis ? _walked / kStepMillis % kWalkCels + 1 : 0; }

  Way _way;
  Common::Array<byte> _runs;
  Common::Array<ActorSpriteDescriptor> _cels;
  TimedAnimationChannel _steps{kStepMillis};
  int _walked = 0;  // milliseconds
};

}  // namespace Kestravel
