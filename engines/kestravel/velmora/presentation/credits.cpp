#include "velmora/presentation/credits.h"

#include <algorithm>

#include "velmora/media/pictures.h"
#include "velmora/media/resident.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {
namespace {

constexpr int kStripWidth = 400, kFewestStripRows = 600, kMostStripRows = 20000;
constexpr uint32 kRowTime = 10;
constexpr uint32 kFadeTime = 500;
constexpr uint32 kRestBefore = 2000, kRestAfter = 2500;  // of the strip, with its fades
constexpr uint32 kPictureTime = 61000;

void fadeInAndOut(Graphics::Surface &viewport, uint32 time, uint32 length) {
  dimVelmoraViewport(viewport, std::min(time, length - time), kFadeTime);
}

}  // namespace

bool VelmoraCredits::load() {
  VelmoraResidentArchive archive;
  Common::Array<uint8> data;
  if (!archive.open() || !archive.read(resident::kCreditsStrip, data)) return false;
  const size_t rows = data.size() / (kStripWidth * 2);
  if (rows < kFewestStripRows || rows > kMostStripRows || !readVelmoraSurface(data, kStripWidth, rows, _strip))
    return false;
  if (!archive.read(resident::kCreditsPicture, data) ||
      !readVelmoraSurface(data, kVelmoraViewport.width(), kVelmoraViewport.height(), _picture))
    _picture.free();
  return true;
}

void VelmoraCredits::start(uint32 now) {
  _start = now;
  _time = 0;
}

bool VelmoraCredits::finished() const { return _time >= stripMs() + (_picture.empty() ? 0 : kPictureTime); }

uint32 VelmoraCredits::rollMs() const { return (_strip.h - kVelmoraViewport.height()) * kRowTime; }

uint32 VelmoraCredits::stripMs() const { return kRestBefore + rollMs() + kRestAfter; }

void VelmoraCredits::draw(Graphics::Surface &surface) const {
  surface.fillRect(surface.bounds(), 0);
  if (finished()) return;
  Graphics::Surface viewport = surface.getSubArea(kVelmoraViewport);
  if (_time >= stripMs()) {
    viewport.copyFrom(_picture, 0, 0, _picture.bounds());
    return fadeInAndOut(viewport, _time - stripMs(), kPictureTime);
  }
  const int top = (std::clamp(_time, kRestBefore, kRestBefore + rollMs()) - kRestBefore) / kRowTime;
  viewport.copyFrom(_strip, (viewport.w - kStripWidth) / 2, -top, _strip.bounds());
  fadeInAndOut(viewport, _time, stripMs());
}

}  // namespace Kestravel::Velmora
