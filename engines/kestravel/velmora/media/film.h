// The pictures of a film, and the talking portraits that are laid over it.
#pragma once

#include <memory>

#include "host/video/film_decoder.h"
#include "resources/chunk_archive.h"
#include "velmora/media/pictures.h"

namespace Kestravel::Velmora {

// Part 0 counts as 1; a film's stills are its part 2.
Common::String velmoraFilmName(char letter, unsigned film, unsigned part);
Common::String velmoraPortraitName(char letter, unsigned film);

// Gives a film its "RIFF" back when those four bytes were blanked.
void restoreFilmHeader(Common::Array<uint8> &film);

class VelmoraVideo {
public:
  bool load(const Common::String &name);  // into memory; false: missing, or without pictures
  void close();

  uint32 frameCount() const;                                        // 0 when none is loaded
  uint32 frameAtTime(uint32 ms) const;                              // by the film's own rate, beyond the last frame too
  bool decodeToFrame(uint32 frame);                                 // in any order; the current frame costs nothing
  bool draw(DrawTarget surface, const Common::Rect &target) const;  // false before a frame is decoded

private:
  std::unique_ptr<Video::FilmDecoder> _decoder;
  Common::Path _name;
  uint32 _frame = 0;
  VelmoraPicture _picture;  // of that frame, or null. The decoder reuses its pixels, so each frame gets a new view
};

class VelmoraFilmPortrait {
public:
  bool load(char letter, unsigned film);
  // Frame 0 has the mouth closed; those beyond the stored ones go round the mouth pictures. False: no such portrait.
  bool draw(DrawTarget surface, const Common::Rect &target, unsigned portrait, unsigned frame) const;

private:
  ChunkArchive _archive;
  // Only the portrait last drawn is in memory, as it is stored: never more than the file's size.
  mutable std::optional<unsigned> _portrait;
  mutable Common::Array<uint8> _chunk;
  mutable VelmoraPicture _picture;  // a view into the chunk
};

}  // namespace Kestravel::Velmora
