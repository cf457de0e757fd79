// Zariz at her desk. Now and then she puts her magnifier down, and only then can it be taken.
#pragma once

#include "scene/animation/frame_ranges.h"
#include "scene/animation/realtime_tracks.h"

namespace Kestravel {

class Zariz {
public:
  static constexpr uint8 kLayer = 0;
  static SceneLayerSpec layer();

  explicit Zariz(PlayableScene &scene) : _scene(scene) {}

  void advance(uint32 ms);
  void rest();
  void hold(bool held) { _held = held; }        // a script drives her layer meanwhile
  bool play(const AnimationFrameRange &range);  // holds her for that long
  bool isBehindDesk() const;

  bool hasPutMagnifierDown() const { return _magnifierDown; }
  void setMagnifierDown(bool down);
  bool looksAway() const { return _doing == kLookingAway; }
  void keepLookingAway();  // one step, for a script that holds her
  void loseMagnifier();

private:
  enum Doing : uint8 { kResting, kFidgeting, kPuttingMagnifierDown, kLookingAway, kTakingMagnifierUp, kSearching };

  void step();
  void stepResting();
  void begin(Doing doing, uint8 position, unsigned repeats = 0);
  uint8 position() const;
  void show(uint8 position);

  PlayableScene &_scene;
  TimedAnimationChannel _clock{75};
  Doing _doing = kResting;
  unsigned _repeats = 0;
  bool _held = false, _magnifierDown = false;
};

}  // namespace Kestravel
