// A picture that takes the whole screen while a menu is open.
#pragma once

#include "core/input.h"
#include "graphics/palette.h"
#include "host/graphics/surface.h"
#include "host/system/events.h"
#include "interface/slice_clock.h"

namespace Kestravel {

class KestravelEngine;

class MenuScreen {
public:
  MenuScreen(KestravelEngine &engine, MainMenu mainMenu);  // black at first

  void setPalette(Common::Array<byte> palette6);  // the interface's colours are added to it
  Graphics::Surface &paint();                     // the next pass shows what is drawn on it

  bool nextEvent(Common::Event &event);  // false when none is left, and when the menu has to unwind
  uint32 pass();                         // shows the picture and sleeps; answers the time that went by

private:
  KestravelEngine &_engine;
  MainMenu _mainMenu;
  Common::Interlude _interlude;
  Graphics::ManagedSurface _picture;
  bool _painted = true;
  Common::Array<byte> _colours;
  Palette6Bit _palette;
  SliceClock _clock;
};

}  // namespace Kestravel
