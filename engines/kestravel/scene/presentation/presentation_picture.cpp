#include "scene/presentation/presentation_picture.h"

#include <utility>

namespace Kestravel {

Common::Rect PresentationPicture::takeChangedBox() { return std::exchange(_changed, {}); }

Canvas PresentationPicture::paintIn(const Common::Rect &box) {
  note(box);
  return Canvas(_picture.surface()).clippedTo(box);
}

IndexedSurfaceBuffer &PresentationPicture::paintByHand() {
  note(surface().bounds());
  return _picture;
}

IndexedSurfaceBuffer &PresentationPicture::paintSavedByHand() {
  _unlikeSaved = surface().bounds();
  return _saved;
}

void PresentationPicture::save() {
  const Common::Rect box = std::exchange(_unlikeSaved, {});
  _saved.surface().copyFrom(surface(), box.left, box.top, box);
}

void PresentationPicture::restore() {
  const Common::Rect box = std::exchange(_unlikeSaved, {});
  _picture.surface().copyFrom(saved(), box.left, box.top, box);
  _changed.extend(box);
}

void PresentationPicture::note(const Common::Rect &painted) {
  _changed.extend(painted);
  _unlikeSaved.extend(painted);
}

}  // namespace Kestravel
