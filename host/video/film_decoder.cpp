/*
 * Opens films through a module that is looked up at run time, and hands each question on to the
 * Film it returns. Without a film, the count and the times are 0 and decoding fails.
 */
#include "host/video/film_decoder.h"

#include "host/common/module.h"
#include "host/system/osystem.h"

namespace Video {

bool FilmDecoder::load(Common::Array<byte> film) {
  auto &open =
      Common::functionOfModule<decltype(FILMS_open)>(OSystem::dataFolder() / "kestravel-films.so", "FILMS_open");
  Common::SeekableReadStream stream(std::move(film));
  // The old picture may lie in the old film's memory, so it goes first.
  _frame = {};
  _film.reset(open(stream));
  return _film != nullptr;
}

uint32 FilmDecoder::getFrameCount() const { return _film ? _film->frameCount() : 0; }

uint32 FilmDecoder::frameAtTime(uint32 ms) const { return _film ? _film->frameAtTime(ms) : 0; }

bool FilmDecoder::decodeToFrame(uint32 frame) {
  const auto picture = frame < getFrameCount() ? _film->decode(frame) : std::nullopt;
  _frame = picture.value_or(Graphics::Surface());
  return picture.has_value();
}

}  // namespace Video
