/*
 * Names and loads the films and talking portraits, and picks the picture to draw from each. A film
 * is read whole, its header repaired if need be, and handed to a decoder; decodeToFrame() must
 * then succeed before draw() has anything to stretch. A portrait works the other way round: load()
 * just opens the archive, and draw() fetches the chunk when the portrait number changes.
 */
#include "velmora/media/film.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "host/common/stream.h"
#include "velmora/media/pictures.h"

namespace Kestravel::Velmora {
namespace {

constexpr int kLargestPortraitSide = 4096;

}  // namespace

Common::String velmoraFilmName(char letter, unsigned film, unsigned part) {
  // Letter A, film 3, part 0 gives DATAVA03.001.
  return Common::format("DATAV%c%02u.%03u", letter, film, std::max(part, 1u));
}

Common::String velmoraPortraitName(char letter, unsigned film) {
  return Common::format("DATAP%c%02u.000", letter, film);
}

void restoreFilmHeader(Common::Array<uint8> &film) {
  constexpr std::string_view kBlank{"\0\0\0\0", 4}, kContainer = "RIFF", kForm = "AVI ";
  constexpr size_t kFormOffset = 8;
  // Both comparisons below read without further checks, up to byte 11, so twelve bytes must be
  // there.
  if (film.size() < kFormOffset + kForm.size()) return;
  if (!std::equal(kBlank.begin(), kBlank.end(), film.begin())) return;
  // Four zero bytes alone prove little; the form type behind them must fit before anything is
  // written.
  if (!std::equal(kForm.begin(), kForm.end(), film.begin() + kFormOffset)) return;
  std::copy(kContainer.begin(), kContainer.end(), film.begin());
}

bool VelmoraVideo::load(const Common::String &name) {
  close();
  Common::File file;
  if (!file.open(name)) return warnOfBadFile(name);
  Common::Array<uint8> film = file.readAll();
  restoreFilmHeader(film);

  auto decoder = std::make_unique<Video::FilmDecoder>();
  // close() ran first and the members are set only below, so a failed load leaves no film behind.
  if (!decoder->load(std::move(film)) || decoder->getFrameCount() == 0) return warnOfBadFile(name);
  _name = name;
  _decoder = std::move(decoder);
  return true;
}

void VelmoraVideo::close() {
  _decoder.reset();
  _picture.reset();
}

uint32 VelmoraVideo::frameCount() const { return _decoder ? _decoder->getFrameCount() : 0; }

uint32 VelmoraVideo::frameAtTime(uint32 ms) const { return _decoder ? _decoder->frameAtTime(ms) : 0; }

bool VelmoraVideo::decodeToFrame(uint32 frame) {
  if (!_decoder) return false;
  if (frame >= frameCount()) return warnOfBadFile(_name);
  // The number is stored even when decoding fails. The null picture then makes a repeated call try
  // again, and it also forces a decode after close(), which leaves the old number in place.
  if (std::exchange(_frame, frame) != frame || !_picture)
    _picture = _decoder->decodeToFrame(frame) ? std::make_shared<Graphics::Surface>(_decoder->getFrame()) : nullptr;
  return _picture || warnOfBadFile(_name);
}

bool VelmoraVideo::draw(DrawTarget surface, const Common::Rect &target) const {
  if (!_picture) return false;
  stretchVelmoraPicture(surface, _picture, target);
  return true;
}

bool VelmoraFilmPortrait::load(char letter, unsigned film) {
  _portrait.reset();
  return _archive.open(velmoraPortraitName(letter, film));
}

bool VelmoraFilmPortrait::draw(DrawTarget surface, const Common::Rect &target, unsigned portrait,
                               unsigned frame) const {
  // An empty optional differs from any number, so the first draw after load() reads the chunk. If
  // that fails the array stays empty, and later draws of the same number fail without another
  // read.
  if (std::exchange(_portrait, portrait) != portrait) {
    const auto chunk = _archive.openChunk(portrait);
    _chunk = chunk ? chunk->readAll() : Common::Array<uint8>();
    // New bytes may land at the old address; a kept view would then pass the comparison below with
    // the old width and height.
    _picture.reset();
  }
  Common::ByteReader reader(_chunk);
  const int width = reader.u16(), height = reader.u16();
  // Zero sides must go before the size becomes a divisor.
  if (width == 0 || height == 0 || width > kLargestPortraitSide || height > kLargestPortraitSide) return false;
  const int pitch = width * kVelmoraPixelFormat.bytesPerPixel;
  const size_t pictureSize = size_t(pitch) * height;
  if (reader.left() == 0 || reader.left() % pictureSize) return false;

  const size_t mouths = reader.left() / pictureSize - 1;
  // With five pictures stored there are four mouths: frames 1 to 4 take pictures 1 to 4, and frame
  // 5 is picture 1 again. A single picture serves all frames.
  const size_t picture = frame == 0 || mouths == 0 ? 0 : 1 + (frame - 1) % mouths;
  const Graphics::Surface view{width, height, pitch, kVelmoraPixelFormat,
                               &_chunk[reader.pos() + picture * pictureSize]};
  if (!_picture || _picture->pixels != view.pixels) _picture = std::make_shared<Graphics::Surface>(view);
  stretchVelmoraPicture(surface, _picture, target);
  return true;
}

}  // namespace Kestravel::Velmora
