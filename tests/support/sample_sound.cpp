/*
 * Computes a sine tone under a squared half-sine envelope, so that it starts and ends near silence
 * without a click.
 */
#include "tests/support/sample_sound.h"

#include <cmath>
#include <numbers>

#include "host/common/stream.h"

Bytes softTone(SampleGame::Look look, int millis, double hertz, int bytesPerSample) {
  if (look == SampleGame::Look::kPlain) return Bytes(2);
  const int samples = 11025 * millis / 1000;
  Common::WriteStream out;
  for (int i = 0; i < samples; ++i) {
    const double swell = std::sin(std::numbers::pi * i / samples);
    const auto level = int16(1500 * swell * swell * std::sin(2 * std::numbers::pi * hertz * i / 11025));
    if (bytesPerSample == 2) {
      out.writeUint16LE(level);
    } else {
      // Unsigned bytes rest at 128: a level of 1500 becomes 133.
      out.writeByte(128 + level / 256);
    }
  }
  return out.bytes();
}
