// The credits: a strip that rolls up the screen, then a closing picture where the game has one.
#pragma once

#include "velmora/media/pictures.h"

namespace Kestravel::Velmora {

class VelmoraCredits {
public:
  bool load();
  void start(uint32 now);
  void update(uint32 now) { _time = now - _start; }
  bool finished() const;
  void draw(DrawTarget surface) const;

private:
  uint32 rollMs() const;
  uint32 stripMs() const;

  VelmoraPicture _strip, _picture;
  uint32 _start = 0, _time = 0;
};

}  // namespace Kestravel::Velmora
