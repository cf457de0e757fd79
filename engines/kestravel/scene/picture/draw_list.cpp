/*
 * Keeps a picture of the scene up to date by repainting only what differs from the last time.
 * Callers list the marks they want, and asking for the picture or its changed box compares them
 * with the marks already painted. The differences become one stale box, which is filled from the
 * background and then painted over in list order. Painting by hand or from a clip leaves the list:
 * marks then go straight onto the picture until begin() starts a new list and has everything
 * repainted.
 */
#include "scene/picture/draw_list.h"

#include <optional>
#include <utility>

#include "graphics/block_list.h"
#include "graphics/delta_clip.h"
#include "graphics/strip_sprite.h"

namespace Kestravel {
namespace {

// Joins several lambdas into one visitor, so that std::visit picks the one that fits the kind of
// mark.
template <typename... Cases>
struct Overloaded : Cases... {
  using Cases::operator()...;
};

}  // namespace

void DrawList::begin() {
  // What was painted outside the list is in no mark's box, so only a full repaint can remove it.
  if (std::exchange(_listLeft, false)) invalidate();
  _marks.clear();
}

void DrawList::add(const Mark &mark) {
  if (!_listLeft) return _marks.push_back(mark);
  paint(mark, kWholeScene);
  _changed.extend(boundsOf(mark));
}

void DrawList::invalidate() {
  _painted.clear();  // with other data, the same mark has another box
  _stale = kWholeScene;
}

const Graphics::Surface &DrawList::picture() {
  repaint();
  return _picture;
}

Common::Rect DrawList::takeChangedBox() {
  // Repainting first brings pending changes into the box. Taking it empties it, so a second call
  // with nothing new returns an empty box.
  repaint();
  return std::exchange(_changed, {});
}

void DrawList::leaveList() {
  // The pending marks must be on the picture before the list is left, because repaint() does
  // nothing afterwards.
  repaint();
  _listLeft = true;
}

Graphics::Surface &DrawList::paintByHand() {
  leaveList();
  // The caller may write anywhere through the reference, so the whole scene has to count as
  // changed.
  _changed = kWholeScene;
  return _picture;
}

bool DrawList::paintClipFrame(std::span<const byte> clip, uint16 frameCount, uint16 frame) {
  leaveList();
  Common::Rect touched;
  const bool whole = drawResourceDeltaClipFrame(clip, frameCount, frame, _picture, &touched);
  _changed.extend(touched);
  return whole;
}

void DrawList::noteChangedMarks() {
  for (; _painted.size() > _marks.size(); _painted.pop_back()) _stale.extend(_painted.back().box);

  // Marks are compared by position. If A, B, C becomes A, C, the loop above drops the old C and
  // its box; here B gives way to C, and the boxes of both become stale. The old box is needed to
  // erase, the new one to paint.
  for (size_t i = 0; i < _marks.size(); ++i) {
    if (i == _painted.size())
      _painted.emplace_back();
    else if (_painted[i].mark == _marks[i])
      continue;
    _stale.extend(_painted[i].box);
    _painted[i] = {_marks[i], boundsOf(_marks[i])};
    _stale.extend(_painted[i].box);
  }
}

void DrawList::repaint() {
  if (_listLeft) return;
  noteChangedMarks();
  Common::Rect box = std::exchange(_stale, {});
  box.clip(kWholeScene);
  if (box.isEmpty()) return;

  if (_picture.empty()) _picture.create(kSceneWidth, kSceneHeight, Graphics::PixelFormat::createFormatCLUT8());
  paint(Cutout{&_background, box}, box);
  // Unchanged marks that reach into the box are painted again too, as the background has just
  // covered them there. The order of the list decides which lies on top.
  for (const Painted &painted : _painted)
    if (painted.box.intersects(box)) paint(painted.mark, box);
  _changed.extend(box);
}

Common::Rect DrawList::boundsOf(const Mark &mark) {
  const Overloaded bounds = {
      [](const Sprite &sprite) { return stripSpriteBounds(sprite.strip, sprite.frameCount, sprite.frame); },
      [](const Blocks &list) { return blockListBounds(list.blocks); },
      [](const ClipFrames &) { return kWholeScene; },
      [](const Actor &actor) { return actor.sprites->bounds(actor.figure); },
      [](const auto &boxed) { return boxed.box; },
  };
  return std::visit(bounds, mark);
}

void DrawList::paint(const Mark &mark, const Common::Rect &clip) {
  const Canvas canvas = Canvas(_picture).clippedTo(clip);
  const auto clipped = [&](Common::Rect box) {
    box.clip(clip);
    return box;
  };
  const Overloaded painter = {
      [&](const Sprite &sprite) { drawStripSpriteFrame(sprite.strip, sprite.frameCount, sprite.frame, canvas); },
      [&](const Blocks &list) { drawResourceBlockList(list.blocks, canvas); },
      [&](const ClipFrames &frames) {
        // Paints the frames in order, each over the result of the one before, so the picture ends
        // at lastFrame.
        for (unsigned frame = frames.firstFrame; frame <= frames.lastFrame; ++frame)
          drawResourceDeltaClipFrame(frames.clip, frames.frameCount, frame, canvas);
      },
      [&](const Cutout &cutout) {
        const Common::Rect box = clipped(cutout.box);
        _picture.copyFrom(*cutout.picture, box.left, box.top, box);
      },
      [&](const Fill &fill) { _picture.fillRect(clipped(fill.box), fill.colour); },
      [&](const Actor &actor) {
        // Declared outside the condition because the test must live until the draw call below.
        // With no depth classes the actor is drawn without one.
        std::optional<ActorDepthTest> depth;
        if (!actor.depthClasses.empty()) depth.emplace(_mask, actor.depthClasses, actor.thresholds, actor.figure.y);
        actor.sprites->draw(canvas, actor.figure, actor.shadows, depth ? &*depth : nullptr);
      },
      [&](const Custom &custom) {
        const Common::Rect box = clipped(custom.box);
        // The painter gets only the clipped area, whose own corner is 0, 0, and learns from the
        // last argument where that corner lies in the scene: for a box clipped to start at 100,
        // 50, it is told 100, 50.
        custom.paint(custom.painter, _picture.getSubArea(box), {box.left, box.top});
      },
  };
  std::visit(painter, mark);
}

}  // namespace Kestravel
