// What a running film shows: a frame, a still or a picture, and a talking portrait over it.
#pragma once

#include <optional>

#include "velmora/media/film.h"

namespace Kestravel::Velmora {

// Whatever cannot be loaded or drawn is a fatal error.
class FilmScreen {
public:
  void reset(char letter);  // closes everything; black from here on
  void load(uint16 film, uint16 part);
  const VelmoraVideo &video() const { return _video; }

  // A new picture takes the portrait away.
  void seekFrame(uint32 frame);
  void showFrame(uint32 frame);
  void showStill(uint32 frame, bool stillsFile);
  void showPicture(uint16 resident);
  void showPortrait(uint8 number, bool closed);  // numbered as in the film's rows

  void draw(DrawTarget surface, uint8 mouth) const;
  bool black() const { return _source == Source::kNone && !_portrait; }

private:
  enum class Source : uint8 { kNone, kVideo, kStills, kPicture };

  void show(Source source);

  char _letter = 0;
  uint16 _film = 0;
  Source _source = Source::kNone;
  VelmoraVideo _video;
  VelmoraVideo _stills;  // loaded, like the portraits, when first shown
  VelmoraPicture _picture;
  std::optional<VelmoraFilmPortrait> _portraits;
  std::optional<unsigned> _portrait;
  bool _mouthClosed = false;
};

}  // namespace Kestravel::Velmora
