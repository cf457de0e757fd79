// A presentation's picture and the saved one under its sprites, so that only what was painted is restored and shown.
#pragma once

#include "graphics/canvas.h"
#include "graphics/indexed_surface.h"

namespace Kestravel {

// Every way to its pixels notes a box: the one that was touched, the one that was asked for, or the whole.
class PresentationPicture {
public:
  PresentationPicture(uint32 size, uint32 savedSize) : _picture(size), _saved(savedSize) { paintByHand(); }

  const Graphics::Surface &surface() const { return _picture.surface(); }
  const Graphics::Surface &saved() const { return _saved.surface(); }
  Common::Rect takeChangedBox();  // since the last call

  // `draw` gets a canvas and answers the box that it touched.
  void paint(auto draw) { note(draw(Canvas(_picture.surface()))); }
  Canvas paintIn(const Common::Rect &box);

  // For use at once: what is painted after the next frame or `restore` is not noted.
  IndexedSurfaceBuffer &paintByHand();
  IndexedSurfaceBuffer &paintSavedByHand();

  void save();
  void restore();

private:
  void note(const Common::Rect &painted);

  IndexedSurfaceBuffer _picture, _saved;
  Common::Rect _changed, _unlikeSaved;
};

}  // namespace Kestravel
