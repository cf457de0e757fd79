// The questions that the host asks the player, and the console's commands.
#pragma once

#include <functional>
#include <map>

#include "host/graphics/surface.h"

class Engine;

namespace GUI {

class Debugger {
public:
  using Command = std::function<bool(int argc, const char **argv)>;  // true: the console stays open

  virtual ~Debugger() = default;
  void registerCmd(const Common::String &name, Command command);
  [[gnu::format(printf, 2, 3)]] void debugPrintf(const char *format, ...);
  bool execute(const Common::String &line);  // knows "help" and "exit" by itself
  Common::String takeOutput();

private:
  std::map<Common::String, Command> _commands;
  Common::String _output;
};

struct SaveInfo {
  int slot;
  Common::String description = {}, date = {};
  Graphics::ManagedSurface thumbnail = {};
  uint32 playTime = 0;
  Common::String fault = {};  // why the file cannot be read
};

struct Answer {
  enum Kind : uint8 { kResume, kLoad, kSave, kQuit, kDelete } kind = kResume;
  int slot = -1;  // from the main menu, -1: the slot is still to be chosen
  Common::String description = {};
};

struct ExtraGuiOption {
  const char *label, *tooltip, *configKey;
  bool byDefault;
};

inline constexpr char kQuitWarning[] = "Are you sure? What you have not saved is lost.";

// Each call blocks until it is answered.
class Dialogs {
public:
  virtual ~Dialogs() = default;
  virtual Answer mainMenu(Engine &engine, const Common::Array<SaveInfo> &saves) = 0;
  virtual Answer chooseSlot(bool saving, const Common::Array<SaveInfo> &saves) = 0;
  // The action is the label of "yes". Return alone says it only when that is harmless.
  virtual bool confirm(const char *action, const Common::String &text, bool harmless = false) = 0;
  virtual void console(Debugger &debugger) = 0;
  virtual void message(const Common::String &text) = 0;
};

}  // namespace GUI
