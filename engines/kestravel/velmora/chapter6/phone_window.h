// The other end of Sushi's phone call: a film in a corner of the room, and a talking portrait between its passages.
#pragma once

#include <optional>

#include "velmora/media/film.h"

namespace Kestravel::Velmora {

// Whatever cannot be loaded or drawn is a fatal error.
class PhoneWindow {
public:
  PhoneWindow();

  void playNextPassage(uint32 now);  // there are four
  bool playing() const { return _began.has_value(); }
  void update(uint32 now);
  void draw(DrawTarget viewport, uint8 mouth) const;

private:
  struct Frames {
    uint32 first, last;
  };

  VelmoraVideo _video;
  VelmoraFilmPortrait _portraits;
  bool _secondCut;
  unsigned _passagesPlayed = 0, _portrait = 0;
  Frames _frames{};
  std::optional<uint32> _began;
};

}  // namespace Kestravel::Velmora
