/*
 * Keeps the left edge of the view within limits that are themselves cut to the room, and moves it
 * to centre the actor or to follow him in small steps.
 */
#include "scene/picture/scene_view.h"

#include "graphics/indexed_surface.h"

namespace Kestravel {

constexpr int kLastViewX = kSceneWidth - kScreenWidth;
constexpr int kCentre = kScreenWidth / 2, kLeeway = 4, kScrollStep = 2;

SceneView::SceneView(int x, int minX, int maxX)
    : _minX(std::clamp(minX, 0, kLastViewX)), _maxX(std::clamp(maxX, _minX, kLastViewX)) {
  moveTo(x);
}

void SceneView::moveTo(int x) { _x = std::clamp(x, _minX, _maxX); }

// An actor at 501 gives 181, which is rounded to 180; at or beyond a limit the exact limit is
// used.
void SceneView::centerOn(int actorX) {
  const int x = actorX - kCentre;
  const int nearestFourth = (x + 2) & ~3;
  moveTo(x <= _minX || x >= _maxX ? x : nearestFourth);
}

// With the view at 70 and the actor at 400 he is 10 right of centre; three calls bring the view to
// 76, where the leeway of 4 ends the scrolling. The heading is kept while he stands still.
void SceneView::follow(int actorX, bool walking) {
  if (actorX != _lastActorX) _heading = actorX - _lastActorX;
  _lastActorX = actorX;
  const int offCentre = actorX - _x - kCentre;
  if (offCentre > kLeeway && (!walking || _heading > 0)) moveTo(_x + kScrollStep);
  if (offCentre < -kLeeway && (!walking || _heading < 0)) moveTo(_x - kScrollStep);
}

}  // namespace Kestravel
