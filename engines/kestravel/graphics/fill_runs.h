// The run-length form in which the first game keeps its masks: a value and a 16-bit length, again and again.
#pragma once

#include <algorithm>
#include <span>

#include "host/common/stream.h"

namespace Kestravel {

// What the runs do not reach stays as it is.
inline void expandFillRuns(std::span<const byte> fillRuns, std::span<byte> mask) {
  for (Common::ByteReader runs(fillRuns); runs.left() >= 3;) {
    const uint8 value = runs.u8();
    const size_t length = std::min<size_t>(runs.u16(), mask.size());
    std::fill_n(mask.begin(), length, value);
    mask = mask.subspan(length);
  }
}

}  // namespace Kestravel
