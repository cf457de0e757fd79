// The second game's debugger commands: "get" and "unlock".
#pragma once

#include "host/gui/dialogs.h"

namespace Kestravel::Velmora {

class VelmoraEngine;

class VelmoraConsole : public GUI::Debugger {
public:
  explicit VelmoraConsole(VelmoraEngine &engine);

private:
  bool get(int argc, const char **argv);
  bool unlock(int argc, const char **argv);

  VelmoraEngine &_engine;
};

}  // namespace Kestravel::Velmora
