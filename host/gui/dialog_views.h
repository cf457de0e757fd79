// How the host's dialogs look. Each draw() is one frame, and answers once the player has.
#pragma once

#include "host/gui/dialogs.h"
#include "host/gui/widgets.h"

namespace GUI {

std::optional<Answer> drawMessage(const Common::String &text);

class MainMenu {
public:
  MainMenu(Engine &engine, const Common::Array<SaveInfo> &saves) : _engine(engine), _saves(saves) {}
  std::optional<Answer> draw();

private:
  bool drawCommand(const char *label, bool enabled = true);
  void drawOption(const ExtraGuiOption &option);

  Engine &_engine;
  const Common::Array<SaveInfo> &_saves;
  KeyboardMark _mark;
  std::optional<Question> _quitting;
};

class SlotChooser {
public:
  SlotChooser(bool saving, const Common::Array<SaveInfo> &saves);
  std::optional<Answer> draw();

private:
  const SaveInfo *saveIn(int slot) const;
  void select(int slot);
  void selectWithArrowKeys();
  bool drawList();
  void drawDetails() const;
  void ask(Answer::Kind kind, const char *action);
  std::optional<Answer> drawQuestion();

  bool _saving;
  const Common::Array<SaveInfo> &_saves;
  Common::Array<int> _slots;  // that can be chosen
  int _selected = -1;
  Common::String _description;
  bool _selectionIsNew = true;
  std::optional<Question> _question;
  Answer::Kind _asksFor = Answer::kResume;
};

class ConsoleWindow {
public:
  ConsoleWindow(Debugger &debugger, Common::String &log) : _debugger(debugger), _log(log) {}
  std::optional<Answer> draw();

private:
  Debugger &_debugger;
  Common::String &_log;
  Common::String _line;
};

}  // namespace GUI
