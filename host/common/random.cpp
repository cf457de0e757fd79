#include "host/common/random.h"

#include <chrono>

#include "host/system/osystem.h"

namespace Common {
namespace {

uint32 startingSeed() {
  if (!OSystem::exists()) return 0;
  const ConfigManager &config = OSystem::current().config();
  if (config.hasKey("random_seed")) return uint32(config.getInt("random_seed"));
  return uint32(std::chrono::system_clock::now().time_since_epoch().count());
}

}  // namespace

RandomSource::RandomSource(const String &name) : _seed(startingSeed()) {
  for (const byte character : name) _seed = _seed * 31 + character;
}

// A counter, well stirred: so every seed is a good one, also 0 or one from a damaged saved game.
uint32 RandomSource::getRandomNumber(uint32 max) {
  uint32 bits = _seed += 0x9E3779B9;
  bits = (bits ^ bits >> 16) * 0x85EBCA6B;
  bits = (bits ^ bits >> 13) * 0xC2B2AE35;
  bits ^= bits >> 16;
  return uint32(bits * (uint64(max) + 1) >> 32);
}

}  // namespace Common
