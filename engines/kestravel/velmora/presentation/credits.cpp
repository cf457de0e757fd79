/*
 * Rolls a tall strip upwards through the viewport, then holds a still picture if one was read.
 * load() must succeed before the rest, because the length of the roll comes from the strip's
 * height. start() sets the clock, update() moves it, and both finished() and draw() work from that
 * one elapsed time.
 */
#include "velmora/presentation/credits.h"

#include <algorithm>

#include "velmora/media/resident.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {
namespace {

constexpr int kStripWidth = 400, kFewestStripRows = 600, kMostStripRows = 20000;
constexpr uint32 kRowTime = 10;
constexpr uint32 kFadeTime = 500;
constexpr uint32 kRestBefore = 2000, kRestAfter = 2500;  // of the strip, with its fades
constexpr uint32 kPictureTime = 61000;

// The nearer end sets the fade: 200 ms after the start and 200 ms before the end both give 200.
void fadeInAndOut(DrawTarget viewport, uint32 time, uint32 length) {
  dimVelmoraViewport(viewport, std::min(time, length - time), kFadeTime);
}

}  // namespace

bool VelmoraCredits::load() {
  VelmoraResidentArchive archive;
  Common::Array<uint8> data;
  if (!archive.open() || !archive.read(resident::kCreditsStrip, data)) return false;
  const size_t rows = data.size() / (kStripWidth * 2);
  if (rows < kFewestStripRows || rows > kMostStripRows) return false;
  _strip = readVelmoraPicture(std::move(data), {kStripWidth, int(rows)});
  // Without this picture the load still succeeds, and the credits end with the strip.
  _picture = archive.readPicture(resident::kCreditsPicture);
  return _strip != nullptr;
}

void VelmoraCredits::start(uint32 now) {
  _start = now;
  _time = 0;
}

bool VelmoraCredits::finished() const { return _time >= stripMs() + (_picture ? kPictureTime : 0); }

uint32 VelmoraCredits::rollMs() const { return (_strip->h - kVelmoraViewport.height()) * kRowTime; }

uint32 VelmoraCredits::stripMs() const { return kRestBefore + rollMs() + kRestAfter; }

void VelmoraCredits::draw(DrawTarget surface) const {
  if (finished()) return;
  const DrawTarget viewport = surface.getSubArea(kVelmoraViewport);
  if (_time >= stripMs()) {
    drawVelmoraPicture(viewport, _picture);
    return fadeInAndOut(viewport, _time - stripMs(), kPictureTime);
  }
  // Held at 0 for the first 2000 ms and at the last position for the final 2500; at 2500 ms it is
  // 50 rows.
  const int top = (std::clamp(_time, kRestBefore, kRestBefore + rollMs()) - kRestBefore) / kRowTime;
  drawVelmoraPicture(viewport, _strip, {(kVelmoraViewport.width() - kStripWidth) / 2, -top});
  fadeInAndOut(viewport, _time, stripMs());
}

}  // namespace Kestravel::Velmora
