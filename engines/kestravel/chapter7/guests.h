// The party guests of the garden and the punch-bowl hall: two pairs who chat, on a room's first four layers.
#pragma once

#include "scene/playable_scene.h"

namespace Kestravel {

// Guest n has layer n and the four frames from 4 n on.
class Guests {
public:
  Guests(PlayableScene &scene, AlternatingRandomFramePair first, AlternatingRandomFramePair second, uint16 millis = 125)
      : _scene(scene), _pairs{first, second}, _clock{millis} {}

  void begin() {
    for (AlternatingRandomFramePair &pair : _pairs) {
      const uint8 phase = _scene.random(1);
      pair.reset(phase, AlternatingRandomFramePair::randomPhaseTicks(_scene.randomSource()));
      show(pair);
    }
  }

  void advance(uint32 ms) {
    for (unsigned ticks = _clock.consumeFrames(ms); ticks > 0; --ticks) {
      for (AlternatingRandomFramePair &pair : _pairs) {
        pair.advance(_scene.randomSource());
        show(pair);
      }
    }
  }

private:
  static constexpr uint8 kFramesEach = 4;

  void show(const AlternatingRandomFramePair &pair) {
    for (uint8 frame : {pair.frameA(), pair.frameB()}) _scene.layers().setLayerFrame(frame / kFramesEach, frame);
  }

  PlayableScene &_scene;
  std::array<AlternatingRandomFramePair, 2> _pairs;
  TimedAnimationChannel _clock;
};

}  // namespace Kestravel
