// Guards the pictures that are kept up to date piece by piece.
#pragma once

#include "host/common/log.h"
#include "host/graphics/surface.h"

namespace Graphics {

// Comparing whole pictures is slow under the sanitizers, and a fault stays for many frames.
inline constexpr unsigned kFramesBetweenChecks = 100;

// In the sanitized build, fails unless painting anew leaves the picture as it is. Elsewhere it does nothing.
void checkRepaint([[maybe_unused]] const Surface &picture, [[maybe_unused]] const auto &paintAnew) {
#ifdef __SANITIZE_ADDRESS__
  static unsigned frames = 0;
  if (++frames % kFramesBetweenChecks) return;

  const size_t size = size_t(picture.h) * picture.pitch;
  const Common::Array<byte> shown(picture.pixels, picture.pixels + size);
  paintAnew();
  if (std::equal(shown.begin(), shown.end(), picture.pixels)) return;
  const int at = std::ranges::mismatch(shown, std::span(picture.pixels, size)).in1 - shown.begin();
  error("The picture is stale at %d, %d", at % picture.pitch / picture.format.bytesPerPixel, at / picture.pitch);
#endif
}

}  // namespace Graphics
