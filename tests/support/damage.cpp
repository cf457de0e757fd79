/*
 * Both functions leave the good file as it is and return a list of spoiled copies, which is empty
 * for an empty file.
 */
#include "tests/support/damage.h"

#include "host/common/random.h"

Common::Array<Bytes> cutOffCopies(const Bytes &good, size_t most) {
  Common::Array<Bytes> copies;
  const size_t count = std::min(good.size(), most);
  // The lengths run evenly from 0 to one byte short of the whole: 1000 bytes and `most` 64 give 0,
  // 15, 31 and so on up to 999. A single copy is empty, which also avoids a division by 0.
  for (size_t i = 0; i < count; ++i)
    copies.emplace_back(good.begin(), good.begin() + (count == 1 ? 0 : i * (good.size() - 1) / (count - 1)));
  return copies;
}

Common::Array<Bytes> alteredCopies(const Bytes &good, size_t count) {
  constexpr byte kExtremes[] = {0x00, 0x01, 0x7F, 0x80, 0xFF};
  constexpr uint32 kNearTheEnds = 511;
  if (good.empty()) return {};
  Common::RandomSource random("damage");
  const uint32 last = uint32(good.size() - 1);

  Common::Array<Bytes> copies(count, good);
  for (Bytes &copy : copies) {
    for (uint32 changes = 1 + random.getRandomNumber(2); changes > 0; --changes) {
      const uint32 near = random.getRandomNumber(std::min(last, kNearTheEnds));
      // `near` stands here twice, so half of the changes aim at the first 512 bytes, a quarter at
      // the last 512 and a quarter anywhere.
      const uint32 places[] = {near, near, last - near, random.getRandomNumber(last)};
      const uint32 place = places[random.getRandomNumber(3)];
      const byte value =
          random.getRandomBit() ? kExtremes[random.getRandomNumber(4)] : byte(random.getRandomNumber(255));
      std::fill_n(copy.begin() + place, std::min(1 + 3 * random.getRandomBit(), last + 1 - place), value);
    }
  }
  return copies;
}
