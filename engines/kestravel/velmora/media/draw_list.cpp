/*
 * Gathers a frame as a list of marks and compares each with the one at the same index in the last
 * frame, so that only areas that differ are painted. begin() must come first, as it lays down the
 * black mark that repaint() falls back on; then DrawTarget adds marks in drawing order, and
 * paintScreen() finishes the frame. A target on a plain surface skips the list and paints at once.
 */
#include "velmora/media/draw_list.h"

#include <algorithm>

#include "host/graphics/repaint_check.h"
#include "host/system/osystem.h"

namespace Kestravel::Velmora {
namespace {

Common::Rect overlapOf(Common::Rect area, const Common::Rect &other) {
  area.clip(other);
  return area;
}

void paintWithin(const Mark &mark, Graphics::Surface &surface, const Common::Rect &clip) {
  const Common::Rect area = overlapOf(mark.place.box, clip);
  Graphics::Surface part = surface.getSubArea(area);
  // The offset leads from the target's origin to the corner of the clipped part. With the origin
  // at 100, 50 and the part at 120, 60 it is -20, -10, so the point 20, 10 lands on the part's
  // first pixel.
  if (!part.empty()) mark.paint(part, mark.place.origin - Common::Point(area.left, area.top));
}

}  // namespace

Common::Rect DrawTarget::placed(Common::Rect area) const {
  // Clipped in the target's own coordinates, then moved to those of the frame: 10 to 40 across, in
  // a target 30 wide that starts at 100, becomes 110 to 130.
  return overlapOf(area, bounds()).movedBy(_area.left, _area.top);
}

DrawTarget DrawTarget::getSubArea(Common::Rect area) const {
  DrawTarget part = *this;
  part._area = placed(area);
  return part;
}

void DrawTarget::fillRect(const Common::Rect &area, uint16 colour) const {
  const auto paint = [](Graphics::Surface &part, Common::Point, uint16 fill) { part.fillRect(part.bounds(), fill); };
  cover(area, paint, colour);
}

void DrawTarget::put(std::unique_ptr<Mark> mark, const Common::Rect &box, bool opaque) const {
  mark->place = {placed(box), {_area.left, _area.top}, opaque};
  _list ? _list->add(std::move(mark)) : paintWithin(*mark, *_surface, _area);
}

DrawTarget DrawList::begin() {
  _drawn = 0;
  const DrawTarget frame(*this, OSystem::current().getScreen().bounds());
  frame.fillRect(frame.bounds(), 0);
  return frame;
}

void DrawList::add(std::unique_ptr<Mark> mark) {
  if (_drawn == _marks.size()) _marks.emplace_back();
  std::unique_ptr<Mark> &last = _marks[_drawn++];
  if (last && last->place == mark->place && last->hasValuesOf(*mark)) return;
  // Both boxes are stale: the old one uncovers what lay beneath, and the new one has to be
  // painted.
  if (last) noteStale(last->place.box);
  noteStale(mark->place.box);
  last = std::move(mark);
}

void DrawList::noteStale(Common::Rect area) {
  if (area.isEmpty()) return;
  const auto touched = std::ranges::find_if(_stale, [&](const Common::Rect &other) { return other.intersects(area); });
  if (touched == _stale.end()) return _stale.push_back(area);
  area.extend(*touched);
  _stale.erase(touched);
  // The joined area may now touch others, so it is tried again. With 0 to 10 and 20 to 30 stale on
  // the same rows, adding 5 to 25 first gives 0 to 25, then 0 to 30. Each round removes an entry,
  // so this ends.
  noteStale(area);
}

void DrawList::paintScreen() {
  OSystem &system = OSystem::current();
  // Marks left over from a longer last frame are dropped here, and their places must be repainted
  // without them.
  for (; _marks.size() > _drawn; _marks.pop_back()) noteStale(_marks.back()->place.box);
  if (_screenVersion != system.pictureVersion()) noteStale(system.getScreen().bounds());
  if (!_stale.empty()) {
    Graphics::Surface screen = system.changeScreen();
    // Read after changeScreen(), so that a new version from that call is not taken for someone
    // else's painting in the next frame.
    _screenVersion = system.pictureVersion();
    for (const Common::Rect &area : _stale) repaint(screen, area);
    _stale.clear();
  }

  Graphics::checkRepaint(system.getScreen(), [&] {
    Graphics::Surface screen = system.getScreen();
    repaint(screen, screen.bounds());
  });
}

// From the topmost mark that hides all of the area; the black of begin() does so at least.
void DrawList::repaint(Graphics::Surface &screen, const Common::Rect &area) const {
  const auto hidesArea = [&](const Mark::Place &place) { return place.opaque && overlapOf(area, place.box) == area; };
  // The list must not be empty, or the subtraction would wrap around. Marks below the one found
  // are skipped, since none of their pixels in the area would remain.
  size_t first = _marks.size() - 1;
  while (first > 0 && !hidesArea(_marks[first]->place)) --first;
  for (size_t i = first; i < _marks.size(); ++i) paintWithin(*_marks[i], screen, area);
}

}  // namespace Kestravel::Velmora
