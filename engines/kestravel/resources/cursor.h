// The first game's animated mouse cursor, and where it was last seen.
#pragma once

#include "host/graphics/image.h"

namespace Kestravel {

class KestravelCursor {
public:
  KestravelCursor() = default;
  KestravelCursor(const KestravelCursor &) = delete;
  KestravelCursor &operator=(const KestravelCursor &) = delete;
  ~KestravelCursor() { leaveInteractiveMode(); }

  void enterInteractiveMode();  // shows the cursor, from the start of its animation
  void leaveInteractiveMode();
  bool isInteractiveMode() const { return _interactive; }
  void advance(uint32 millis);

  void updatePosition(Common::Point position);  // kept on the screen
  Common::Point position() const { return _position; }
  int16 surfaceX() const { return _position.x; }
  int16 surfaceY() const { return _position.y; }

private:
  void installCurrentFrame() const;

  Common::Array<Graphics::CursorImage> _frames;
  uint32 _elapsed = 0, _step = 0;
  Common::Point _position = {320, 240};
  bool _interactive = false;
};

}  // namespace Kestravel
