#include "velmora/interface/menu_page.h"

#include <utility>

#include "host/engine/engine.h"
#include "host/system/osystem.h"
#include "velmora/interface/layout.h"
#include "velmora/interface/paint.h"
#include "velmora/media/font.h"

namespace Kestravel::Velmora {
namespace {

using namespace layout;

constexpr int kPadding = 24, kHeadingHeight = 88, kValueWidth = 90;

}  // namespace

std::optional<size_t> MenuPage::pick(Common::Array<MenuLine> lines) {
  OSystem &system = OSystem::current();
  _lines = std::move(lines);
  const Common::Point mouse = system.getEventManager().getMousePos();
  if (std::exchange(_mouse, mouse) != mouse) _marked = lineAt(mouse).value_or(_marked);
  system.showMouse(true);
  draw();
  while (!Engine::shouldQuit()) {
    const size_t markedBefore = _marked;
    for (Common::Event event; system.getEventManager().pollEvent(event);) {
      const Outcome outcome = handleEvent(event);
      if (outcome == Outcome::kPicked) return _marked;
      if (outcome == Outcome::kClosed) return std::nullopt;
    }
    if (_marked != markedBefore) draw();
    system.updateScreen();
    system.delay(kVelmoraFrameTime);
  }
  return std::nullopt;
}

MenuPage::Outcome MenuPage::handleEvent(const Common::Event &event) {
  using enum Common::EventType;
  switch (event.type) {
  case kMouseMove:
  case kLeftButtonDown: {
    _mouse = event.mouse;
    const std::optional<size_t> line = lineAt(event.mouse);
    _marked = line.value_or(_marked);
    return line && event.type == kLeftButtonDown ? Outcome::kPicked : Outcome::kOpen;
  }
  case kKeyDown: return handleKey(event);
  case kActionStart:
    return event.action == kCancelAction || event.action == kGameMenuAction ? Outcome::kClosed : Outcome::kOpen;
  default: return Outcome::kOpen;
  }
}

MenuPage::Outcome MenuPage::handleKey(const Common::Event &event) {
  const int key = event.key;
  if (key == Common::kKeyUp || key == Common::kKeyDown) moveMark(key == Common::kKeyDown);
  const bool picks = key == Common::kKeyReturn || key == Common::kKeypadEnter;
  return picks && !event.kbdRepeat ? Outcome::kPicked : Outcome::kOpen;
}

std::optional<size_t> MenuPage::lineAt(Common::Point point) const {
  for (size_t i = 0; i < _lines.size(); ++i) {
    if (_lines[i].enabled && menuLine(i, _lines.size()).contains(point)) return i;
  }
  return std::nullopt;
}

// The first line of a page is always enabled, so this ends.
void MenuPage::moveMark(bool down) {
  do _marked = (_marked + (down ? 1 : _lines.size() - 1)) % _lines.size();
  while (!_lines[_marked].enabled);
}

void MenuPage::draw() const {
  Graphics::Surface screen = OSystem::current().changeScreen();
  _backdrop.empty() ? screen.fillRect(kScreen, 0) : screen.copyFrom(_backdrop, 0, 0, kScreen);
  const Common::Rect first = menuLine(0, _lines.size());
  const Common::Rect heading = box(first.left, first.top - kHeadingHeight, first.width(), kHeadingHeight - kPadding);
  Common::Rect panel = heading;
  panel.extend(menuLine(_lines.size() - 1, _lines.size()));
  paintBox(screen, inset(panel, -kPadding, -kPadding), kPanel, kEdge);
  drawVelmoraText(screen, _heading, heading, kAccent, VelmoraFontSize::kTitle);
  screen.fillRect(box(heading.left, heading.bottom + kPadding / 3, heading.width(), 1), kEdge);
  for (size_t i = 0; i < _lines.size(); ++i) drawLine(screen, i);
}

void MenuPage::drawLine(DrawTarget screen, size_t index) const {
  const MenuLine &line = _lines[index];
  const Common::Rect area = menuLine(index, _lines.size());
  if (index == _marked) paintBox(screen, inset(area, 0, 3), kTile, kEdge);
  const uint16 colour = index == _marked ? kAccent : line.enabled ? kText : kEdge;
  if (line.value.empty()) return drawVelmoraText(screen, line.label, area, colour);
  paintLine(screen, line.label,
            box(area.left + kPadding, area.top, area.width() - kPadding - kValueWidth, area.height()), colour);
  drawVelmoraText(screen, line.value, box(area.right - kValueWidth, area.top, kValueWidth, area.height()), colour);
}

}  // namespace Kestravel::Velmora
