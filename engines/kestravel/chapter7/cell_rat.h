// The rat of Duz's cell, scene 7100. It runs between its two holes while Zuz keeps away from them.
#pragma once

#include "scene/animation/realtime_tracks.h"

namespace Kestravel {

class CellRat {
public:
  static constexpr uint8 kChunk = 8, kFrames = 20;  // its run from home, and its way into the trap

  explicit CellRat(PlayableScene &scene) : _scene(scene) {}

  void advance(uint32 ms);
  void drawInTrap() const;
  void drawRunning() const;

  bool away() const { return _place == kAway; }
  void trap() { _place = kTrapped; }
  void take() { _place = kTaken; }

private:
  enum Place : uint8 { kAtHome, kRunningOut, kAway, kRunningHome, kTrapped, kTaken };

  void tick();
  void maybeRun(Place run);

  PlayableScene &_scene;
  TimedAnimationChannel _clock{75};
  Place _place = kAtHome;
  uint8 _step = 0;
};

}  // namespace Kestravel
