// Which 640 columns of a room are on the screen, and how they follow the actor.
#pragma once

#include "host/common/types.h"

namespace Kestravel {

class SceneView {
public:
  SceneView(int x, int minX, int maxX);

  uint16 x() const { return _x; }
  void moveTo(int x);  // within the limits
  void fixAt(int x) { *this = SceneView(x, x, x); }
  void centerOn(int actorX);

  // One step of scrolling. A walking actor pulls the view only the way he went last.
  void follow(int actorX, bool walking);
  void noteActorAt(int actorX) { _lastActorX = actorX; }  // after a jump, which is no movement

private:
  int _minX, _maxX, _x, _lastActorX = 0, _heading = 0;
};

}  // namespace Kestravel
