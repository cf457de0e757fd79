// A figure of a cutscene that moves its mouth while it talks, and blinks now and then while it does not.
#pragma once

#include "scene/animation/realtime_tracks.h"

namespace Kestravel {

// All four are positions of its sprite.
struct TalkingFigure {
  static constexpr uint8 kMouthShapes = 5, kBlinkOdds = 15;

  uint8 resting;
  uint8 blinking = uint8(resting + kMouthShapes - 1);
  uint8 talking = resting;  // the first shape, with the mouth shut
  uint8 pose = resting;

  void talk(Common::RandomSource &random) { pose = pickOther(random, talking, kMouthShapes, pose); }
  void listen(Common::RandomSource &random) {
    pose = pose != blinking && random.getRandomNumber(kBlinkOdds - 1) == 0 ? blinking : resting;
  }
  void rest() { pose = resting; }
};

}  // namespace Kestravel
