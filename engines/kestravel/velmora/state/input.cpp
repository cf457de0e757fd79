#include "velmora/state/input.h"

#include "velmora/state/types.h"

namespace Kestravel::Velmora {
namespace {

constexpr int kScrollEdge = 24;

}  // namespace

bool asksForGameMenu(const Common::Event &event) {
  return event.type == Common::EventType::kActionStart && event.action == kGameMenuAction;
}

Common::Keymap velmoraKeymap() {
  return {"velmora",
          "Velmora",
          {
              {kCancelAction, "CANCEL_ACTION", "Skip cutscene / Cancel action / Menu", {Common::kKeyEscape}},
              {kSkipLineAction, "SKIP_LINE", "Skip line", {Common::kKeySpace}},
              {kGameMenuAction, "GAME_MENU", "Game menu", {Common::kKeyF1}},
              {kInventoryAction, "INVENTORY", "Inventory", {'i'}},
              {kScrollLeftAction, "SCROLL_LEFT", "Scroll left", {Common::kKeyLeft}},
              {kScrollRightAction, "SCROLL_RIGHT", "Scroll right", {Common::kKeyRight}},
          }};
}

bool ScrollInput::handleEvent(const Common::Event &event) {
  const bool pressed = event.type == Common::EventType::kActionStart;
  if (!pressed && event.type != Common::EventType::kActionEnd) return false;
  if (event.action != kScrollLeftAction && event.action != kScrollRightAction) return false;
  (event.action == kScrollLeftAction ? _left : _right) = pressed;
  return true;
}

int ScrollInput::direction(Common::Point pointer) const {
  if (_left || _right) return int(_right) - int(_left);
  if (!kVelmoraViewport.contains(pointer)) return 0;
  if (pointer.x < kScrollEdge) return -1;
  return pointer.x >= kVelmoraScreenWidth - kScrollEdge ? 1 : 0;
}

}  // namespace Kestravel::Velmora
