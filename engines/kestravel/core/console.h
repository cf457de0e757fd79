// The first game's console: "get" hands out inventory items, "solve" solves the puzzle of the running scene.
#pragma once

#include "host/gui/dialogs.h"

namespace Kestravel {

class KestravelEngine;

class Console : public GUI::Debugger {
public:
  explicit Console(KestravelEngine &engine);

  void solveScene(int scene);

private:
  bool cmdGet(int argc, const char **argv);
  void getRevivalItems();
  void getCeremonyItems();
  void getItem(unsigned long id);

  bool cmdSolve(int argc, const char **argv);
  void solveMural();
  void solveGlobe();

  KestravelEngine &_engine;
};

}  // namespace Kestravel
