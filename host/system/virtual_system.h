// A system without window, loudspeaker or real time: hours of play take seconds, and each run is the same.
#pragma once

#include "host/system/host_script.h"
#include "host/system/osystem.h"

// The clock starts at 1000 and moves only in delay(). Settings and saved games lie in a temporary folder.
// HostTimeout ends a loop that never waits, and a game that goes on long after its script.
class VirtualSystem : public OSystem, private GUI::Dialogs {
public:
  explicit VirtualSystem(std::shared_ptr<Common::Archive> gameData = {});  // in place of a game folder
  ~VirtualSystem() override;

  HostScript &script() { return _script; }
  GUI::Dialogs &dialogs() override { return *this; }
  void report(const Common::String &warning) override { warnings.push_back(warning); }
  bool writeScreenshot(const Common::FSNode &png);  // picture, cursor, markers and an open dialog

  Common::Array<Common::String> warnings;
  Common::Array<Common::String> messages;  // that the host has shown
  Common::String consoleLog;
  uint32 framesShown = 0;
  std::function<void()> onDelay;  // lets a measurement look on while a script plays

protected:
  uint32 readClock() override;
  void sleep(uint32 ms) override;
  void collectEvents() override;
  void showFrame() override;

private:
  friend HostScript;

  GUI::Answer mainMenu(Engine &engine, const Common::Array<GUI::SaveInfo> &saves) override;
  GUI::Answer chooseSlot(bool saving, const Common::Array<GUI::SaveInfo> &saves) override;
  bool confirm(const char *action, const Common::String &text, bool harmless) override;
  void console(GUI::Debugger &debugger) override;
  void message(const Common::String &text) override;

  void showDialog(std::function<void()> draw, HostScript::Step::Kind reply);
  GUI::Answer ask(std::function<void()> drawDialog);
  void countCall();

  HostScript _script{*this};
  Common::FSNode _temporaryFolder;
  std::deque<GUI::Answer> _answers;
  std::function<void()> _drawDialog;
  uint32 _now = 1000, _lastScripted = 1000, _callsSinceDelay = 0;
  bool _skipping = false;

  // In the last frame that was checked
  uint32 _shownVersion = 0;
  Common::Array<byte> _shownPixels;
  std::array<byte, 768> _shownColours{};
};
