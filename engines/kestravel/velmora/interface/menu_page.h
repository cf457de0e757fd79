// One page of a menu: a heading and a centred list of lines, of which the player picks one.
#pragma once

#include <optional>

#include "host/system/events.h"
#include "velmora/media/draw_list.h"

namespace Kestravel::Velmora {

struct MenuLine {
  Common::U32String label;
  bool enabled = true;
  Common::U32String value = {};  // of an option
};

class MenuPage {
public:
  // An empty backdrop is black. The line under the pointer is marked, or else the given one.
  MenuPage(const Graphics::Surface &backdrop, Common::U32String heading, size_t marked = 0)
      : _backdrop(backdrop), _heading(std::move(heading)), _marked(marked) {}

  // Waits for the mouse or the keys. None: closed, or the host quits. The marked line stays for the next call,
  // unless the mouse has moved in between.
  std::optional<size_t> pick(Common::Array<MenuLine> lines);

private:
  enum class Outcome : uint8 { kOpen, kPicked, kClosed };

  Outcome handleEvent(const Common::Event &event);
  Outcome handleKey(const Common::Event &event);
  std::optional<size_t> lineAt(Common::Point point) const;
  void moveMark(bool down);
  void draw() const;
  void drawLine(DrawTarget screen, size_t index) const;

  const Graphics::Surface &_backdrop;
  Common::U32String _heading;
  Common::Array<MenuLine> _lines;
  size_t _marked;
  Common::Point _mouse;
  Common::Interlude _interlude;
};

}  // namespace Kestravel::Velmora
