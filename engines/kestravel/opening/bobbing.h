// A sprite that goes round five frames in short runs, each forwards or backwards at random.
#pragma once

#include "host/common/random.h"

namespace Kestravel {

struct Bobbing {
  static constexpr int kFrames = 5;

  // False when it only chose its next run.
  bool step(Common::RandomSource &random) {
    if (stepsLeft == 0) {
      stepsLeft = 2 + random.getRandomNumber(3);
      direction = random.getRandomBit() ? 1 : -1;
      return false;
    }
    frame = (frame + direction + kFrames) % kFrames;
    --stepsLeft;
    return true;
  }

  int frame = 0, direction = 1, stepsLeft = 0;
};

}  // namespace Kestravel
