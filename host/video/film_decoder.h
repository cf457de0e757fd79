// The pictures of a film, in any order.
#pragma once

#include "host/video/film.h"

namespace Video {

class FilmDecoder {
public:
  bool load(Common::Array<byte> film);  // any container and format that FFmpeg recognises; false leaves no film
  uint32 getFrameCount() const;
  uint32 frameAtTime(uint32 ms) const;  // by the film's own rate, beyond the last frame too

  bool decodeToFrame(uint32 frame);                             // a broken frame fails alone
  const Graphics::Surface &getFrame() const { return _frame; }  // RGB565

private:
  std::unique_ptr<Film> _film;
  Graphics::Surface _frame;
};

}  // namespace Video
