/*
 * Keeps a picture and palette for a menu and shows them once a pass, sending input through the
 * engine on the way.
 */
#include "interface/menu_screen.h"

#include "core/engine.h"
#include "graphics/present.h"
#include "interface/style.h"
#include "resources/cursor.h"

namespace Kestravel {

MenuScreen::MenuScreen(KestravelEngine &engine, MainMenu mainMenu)
    : _engine(engine),
      _mainMenu(mainMenu),
      _picture(kScreenWidth, kScreenHeight, Graphics::PixelFormat::createFormatCLUT8()),
      _colours(kPaletteBytes) {
  _engine.drawSceneHotspots(nullptr);
}

void MenuScreen::setPalette(Common::Array<byte> palette6) {
  _colours = std::move(palette6);
  // A short palette is filled up first, so the interface's colours are put into a full-sized one.
  _colours.resize(kPaletteBytes);
  applyInterfaceColours(_colours);
}

Graphics::Surface &MenuScreen::paint() {
  _painted = true;
  return _picture;
}

bool MenuScreen::nextEvent(Common::Event &event) {
  const InputResult result = _engine.nextInput(event, _mainMenu);
  // Another menu has been on the screen, so every colour must be sent again.
  if (result == InputResult::kMenuClosed) _palette.markAllDirty();
  return result == InputResult::kEvent;
}

uint32 MenuScreen::pass() {
  // With nothing painted since the last pass, the changed area is empty.
  presentIndexedFrame(_picture, _colours, _palette, {}, _painted ? kWholeScreen : Common::Rect{});
  _painted = false;
  const uint32 elapsed = _clock.nextPass();
  _engine.cursor().advance(elapsed);
  return elapsed;
}

}  // namespace Kestravel
