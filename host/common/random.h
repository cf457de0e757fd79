// Named sources of random numbers whose whole state is one word.
#pragma once

#include "host/common/types.h"

namespace Common {

class RandomSource {
public:
  explicit RandomSource(const String &name);  // starts from the name and "random_seed", else the time

  uint32 getRandomNumber(uint32 max);  // 0 to max, both included
  uint32 getRandomBit() { return getRandomNumber(1); }

  // Restoring the seed repeats the draws.
  uint32 getSeed() const { return _seed; }
  void setSeed(uint32 seed) { _seed = seed; }

private:
  uint32 _seed;
};

}  // namespace Common
