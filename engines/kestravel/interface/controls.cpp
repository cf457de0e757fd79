/*
 * Turns raw events into the few meanings that menus act on, and keeps the game's cursor in step
 * with the system's mouse. Showing the cursor enters interactive mode, which the guard's
 * destructor leaves again.
 */
#include "interface/controls.h"

#include "core/engine.h"
#include "host/system/osystem.h"
#include "resources/cursor.h"

namespace Kestravel {

// Every result other than an event reads as false, so the caller cannot tell from this why input
// ended.
bool nextEvent(KestravelEngine &engine, Common::Event &event, MainMenu menu) {
  return engine.nextInput(event, menu) == InputResult::kEvent;
}

bool isKeyPress(const Common::Event &event, int key) {
  return event.type == Common::EventType::kKeyDown && event.key == key && !event.kbdRepeat;
}

bool isEscape(const Common::Event &event) { return isKeyPress(event, Common::kKeyEscape); }

bool isPick(const Common::Event &event) {
  return event.type == Common::EventType::kLeftButtonDown || isKeyPress(event, Common::kKeyReturn) ||
         isKeyPress(event, Common::kKeypadEnter) || isKeyPress(event, Common::kKeySpace);
}

bool isClose(const Common::Event &event) {
  return event.type == Common::EventType::kRightButtonDown || isEscape(event);
}

void warpCursor(KestravelEngine &engine, Common::Point to) {
  engine.system().warpMouse(to.x, to.y);
  // Moves the cursor at once instead of relying on a mouse event to follow.
  engine.cursor().updatePosition(to);
}

void showCursorAtMouse(KestravelEngine &engine) {
  engine.cursor().enterInteractiveMode();
  engine.cursor().updatePosition(engine.system().getEventManager().getMousePos());
}

InteractiveCursor::~InteractiveCursor() { _engine.cursor().leaveInteractiveMode(); }

}  // namespace Kestravel
