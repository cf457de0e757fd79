// The pictures of the interface: item icons, pointers and the inventory panel. Each may be missing.
#pragma once

#include <optional>

#include "velmora/media/animation.h"

namespace Kestravel::Velmora {

class VelmoraInventory;

class InterfaceArt {
public:
  void load(const VelmoraInventory &inventory);  // reads only when the chapter has changed
  void showPointer(uint8 cursor);
  void drawPanel(DrawTarget screen) const;
  void drawItem(DrawTarget screen, const Common::Rect &place, const VelmoraInventory &inventory, uint8 item,
                bool marked) const;

private:
  uint8 _chapter = 0;
  std::optional<uint8> _pointerShown;
  VelmoraAnimation _icons, _pointers, _panel;
};

}  // namespace Kestravel::Velmora
