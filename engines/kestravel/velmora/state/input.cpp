/*
 * Binds the game's actions to keys and works out which way the room should scroll. The keymap and
 * the queries share the action ids, so a key can change without touching the queries. Scrolling
 * asks for held keys, not key events, and so gives an answer at each call.
 */
#include "velmora/state/input.h"

#include "host/system/osystem.h"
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

int scrollDirection() {
  const Common::EventManager &input = OSystem::current().getEventManager();
  const bool left = input.isHeld(kScrollLeftAction), right = input.isHeld(kScrollRightAction);
  // Both keys together give 1 - 1 = 0 and end here, so a pointer at the edge has no say while a
  // key is held.
  if (left || right) return int(right) - int(left);
  const Common::Point pointer = input.getMousePos();
  if (!kVelmoraViewport.contains(pointer) || !OSystem::current().isMouseInWindow()) return 0;
  if (pointer.x < kScrollEdge) return -1;
  // The last 24 columns of the screen scroll right, as x below 24 scrolls left.
  return pointer.x >= kVelmoraScreenWidth - kScrollEdge ? 1 : 0;
}

}  // namespace Kestravel::Velmora
