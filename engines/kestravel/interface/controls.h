// The keys, buttons and cursor as every menu of the interface uses them.
#pragma once

#include "core/input.h"
#include "host/system/events.h"

namespace Kestravel {

class KestravelEngine;

// False when no event is left, and when the caller has to unwind.
bool nextEvent(KestravelEngine &engine, Common::Event &event, MainMenu menu);

bool isKeyPress(const Common::Event &event, int key);  // a key repeat is none
bool isEscape(const Common::Event &event);
bool isPick(const Common::Event &event);   // Enter, Space or the left button
bool isClose(const Common::Event &event);  // Escape or the right button

void warpCursor(KestravelEngine &engine, Common::Point to);
void showCursorAtMouse(KestravelEngine &engine);

class InteractiveCursor {  // the cursor shows while this lives
public:
  explicit InteractiveCursor(KestravelEngine &engine) : _engine(engine) { showCursorAtMouse(engine); }
  InteractiveCursor(const InteractiveCursor &) = delete;
  ~InteractiveCursor();

private:
  KestravelEngine &_engine;
};

}  // namespace Kestravel
