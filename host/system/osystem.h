// All that a game has of the machine: clock, screen, input, sound, files and settings.
#pragma once

#include "host/audio/mixer.h"
#include "host/common/archive.h"
#include "host/common/config.h"
#include "host/graphics/hotspots.h"
#include "host/graphics/image.h"
#include "host/system/events.h"

class Engine;
namespace GUI {
class Dialogs;
}

// Current from construction to destruction; there is never a second one.
class OSystem {
public:
  static OSystem &current();
  static bool exists();
  static Common::FSNode dataFolder();  // the program's own: the plug-in and kestravel.dat lie there

  OSystem(const OSystem &) = delete;
  virtual ~OSystem();

  // The only clock and the only wait.
  uint32 millis() { return readClock(); }
  void delay(uint32 ms) { sleep(ms); }

  Common::Error initGraphics(int width, int height, Graphics::PixelFormat format);
  Graphics::PixelFormat getScreenFormat() const { return _screen.format; }
  const Graphics::Surface &getScreen() const { return _screen; }
  const Graphics::Palette &getPalette() const { return _palette; }
  Graphics::ScreenLayout getScreenLayout() const;
  void setPalette(const byte *rgb, uint32 first, uint32 count);  // 8-bit components
  void copyRectToScreen(const void *pixels, int pitch, int x, int y, int w, int h);
  Graphics::Surface changeScreen();  // to draw on in place, until the next updateScreen()
  void updateScreen();
  uint32 pictureVersion() const { return _pictureVersion; }  // grows with every upload of pixels or colours

  void setCursor(const Graphics::CursorImage &image);  // an empty one: the host's arrow
  const Graphics::CursorImage &getCursor() const { return _cursor; }
  bool showMouse(bool visible);  // answers how it was
  bool isMouseVisible() const { return _mouseVisible; }
  void warpMouse(int x, int y);
  virtual bool isMouseInWindow() const { return true; }

  void setHotspotMarkers(Graphics::HotspotMarkers markers) { _markers = std::move(markers); }
  const Graphics::HotspotMarkers &getHotspotMarkers() const { return _markers; }

  Common::EventManager &getEventManager() { return _events; }
  Audio::Mixer &getMixer() { return _mixer; }
  Common::SearchSet &files() { return _files; }
  Common::ConfigManager &config() { return _config; }
  virtual GUI::Dialogs &dialogs() = 0;

  // A loader that fails has warned of its file just before: the cause is what was warned of since the last frame.
  void warn(const Common::String &warning);
  Common::String withCause(Common::String failure);
  virtual void report(const Common::String &warning);

  const Common::FSNode &userFolder() const { return _userFolder; }  // settings and saved games
  void setUserFolder(const Common::FSNode &folder) { _userFolder = folder; }
  Engine *getEngine() const { return _engine; }  // the running one, or null

protected:
  OSystem();

  // What a backend supplies.
  virtual uint32 readClock() = 0;
  virtual void sleep(uint32 ms) = 0;
  virtual void collectEvents() = 0;
  virtual void showFrame() = 0;
  virtual Common::Point overlaySize() const { return {_screen.w, _screen.h}; }
  virtual void movePointer(Common::Point) {}

private:
  friend Engine;
  friend Common::EventManager;

  Graphics::ManagedSurface _screen;
  Graphics::Palette _palette;
  uint32 _pictureVersion = 0;
  Graphics::CursorImage _cursor;
  bool _mouseVisible = false;
  Graphics::HotspotMarkers _markers;

  Common::EventManager _events{*this};
  Audio::Mixer _mixer;
  Common::SearchSet _files;
  Common::ConfigManager _config;
  Common::FSNode _userFolder;
  Common::Array<Common::String> _recentWarnings;
  Engine *_engine = nullptr;
};
