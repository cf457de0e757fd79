// Where the active actor stands, and how far he has come on his walk.
#pragma once

#include "scene/actor/actor_path.h"
#include "scene/animation/realtime_tracks.h"

namespace Kestravel {

class SceneActor {
public:
  static constexpr uint32 kStepMillis = 60;

  enum class Walk : uint8 {
    kNone,
    kBlocking,    // a script takes each step
    kConcurrent,  // the steps come with time, in silence
    kPlayerDirected,
  };

  ActorPathFrame pose;
  bool hidden = false;
  const StepTable *steps = nullptr;

  void startWalk(Walk kind, Common::Array<ActorPathFrame> path, uint32 millis = kStepMillis, uint16 handler = 0);
  bool step();  // takes the next frame; true when a foot comes down
  void jumpToEnd();
  uint16 stopWalk();  // where he is; answers the handler that waited for his arrival

  Walk walk() const { return _walk; }
  bool walking() const { return _walk != Walk::kNone; }
  bool playerDirected() const { return _walk == Walk::kPlayerDirected; }
  bool arrived() const { return _next >= _path.size(); }
  unsigned stepsDue(uint32 ms) { return _channel.consumeFrames(ms); }

private:
  Walk _walk = Walk::kNone;
  Common::Array<ActorPathFrame> _path;
  size_t _next = 0;
  TimedAnimationChannel _channel;
  uint16 _handler = 0;
  bool _footstepHeard = false;
};

}  // namespace Kestravel
