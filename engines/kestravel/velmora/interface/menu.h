// The game menu with its options, and the chapter menu.
#pragma once

#include "host/graphics/surface.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {

class VelmoraStrings;

// Both menus run their own loop, which also ends when the host quits.
class VelmoraMenu {
public:
  enum class Answer : uint8 { kContinue, kSave, kLoad, kChapters, kQuit };

  VelmoraMenu(const VelmoraStrings &strings, VelmoraGameType type) : _strings(strings), _type(type) {}

  Answer run(Graphics::ManagedSurface behind, bool canSave);  // edits the options itself
  uint8 chooseChapter(uint8 reached);                         // 0: closed, or a game was loaded

private:
  Answer chooseCommand(bool canSave);
  uint8 pickChapter(uint8 reached);
  bool confirm(Common::U32String action);
  void editOptions();

  const VelmoraStrings &_strings;
  VelmoraGameType _type;
  Graphics::ManagedSurface _backdrop;  // the dimmed game; empty when no game runs behind the menu
};

}  // namespace Kestravel::Velmora
