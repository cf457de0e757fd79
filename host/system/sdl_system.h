// The system that people play on: a window, a loudspeaker and the real clock, through SDL2.
#pragma once

#include "host/gui/dialogs.h"
#include "host/gui/screen_painter.h"
#include "host/gui/widgets.h"
#include "host/system/osystem.h"

class SdlSystem final : public OSystem, private GUI::Dialogs {
public:
  SdlSystem();  // without a display: a FatalError
  ~SdlSystem() override;

  GUI::Dialogs &dialogs() override { return *this; }
  bool isMouseInWindow() const override { return SDL_GetMouseFocus() == _window.get(); }

private:
  struct Library {
    Library();
    ~Library();
  };

  // What the window shows; it is painted again only when this changes.
  struct Shown {
    uint32 pictureVersion = 0;
    std::optional<Common::Point> mouse;
    Graphics::CursorImage cursor;
    Graphics::HotspotMarkers markers;
    bool refusesPresses = false;

    bool operator==(const Shown &) const = default;
  };

  uint32 readClock() override { return SDL_GetTicks(); }
  void sleep(uint32 ms) override;
  void collectEvents() override;
  void showFrame() override;
  Common::Point overlaySize() const override;
  void movePointer(Common::Point point) override;

  GUI::Answer mainMenu(Engine &engine, const Common::Array<GUI::SaveInfo> &saves) override;
  GUI::Answer chooseSlot(bool saving, const Common::Array<GUI::SaveInfo> &saves) override;
  bool confirm(const char *action, const Common::String &text, bool harmless) override;
  void console(GUI::Debugger &debugger) override;
  void message(const Common::String &text) override;

  void openAudio();
  void openWindow();
  void refresh();
  bool handleWindowEvent(const SDL_Event &event);
  std::optional<Common::Event> translate(const SDL_Event &event) const;
  Common::Point toGame(int x, int y) const;
  bool passEventsToDialog();
  bool comesTooEarly(const SDL_Event &event);
  void quitFromDialog();
  void drawQuitQuestion();
  GUI::Answer runDialog(const std::function<std::optional<GUI::Answer>()> &draw);
  void leaveDialog();

  Library _library;
  GUI::SdlOwned<SDL_Window> _window;
  GUI::SdlOwned<SDL_Renderer> _renderer;
  std::optional<GUI::ScreenPainter> _painter;
  SDL_AudioDeviceID _audio = 0;
  uint32 _presentedVersion = 0;
  std::optional<Shown> _shown;
  bool _hasGameSize = false, _dialogClosed = false, _confirming = false;
  bool _signalled = false;                 // to end: nothing is asked any more
  std::optional<GUI::Question> _quitting;  // the window was to be closed; covers the open dialog
  Common::String _consoleLog;
};
