// A room's composed picture, kept as the list of what lies on its background, so that only what changed is repainted.
#pragma once

#include <any>
#include <variant>

#include "graphics/indexed_surface.h"
#include "scene/actor/actor_sprites.h"

namespace Kestravel {

using DepthThresholds = std::array<uint16, 21>;  // for each depth class, the row that an actor must be below to hide it

// Bytes that outlive the list. They are told apart by where they lie, not by what they hold.
struct DataRef : std::span<const byte> {
  DataRef(std::span<const byte> bytes = {}) : std::span<const byte>(bytes) {}
  bool operator==(const DataRef &other) const { return data() == other.data() && size() == other.size(); }
};

class DrawList {
public:
  // Equal marks paint equal pixels.
  struct Sprite {
    DataRef strip;
    uint16 frameCount, frame;
    bool operator==(const Sprite &) const = default;
  };
  struct Blocks {
    DataRef blocks;
    bool operator==(const Blocks &) const = default;
  };
  struct ClipFrames {
    DataRef clip;
    uint16 frameCount, firstFrame, lastFrame;
    bool operator==(const ClipFrames &) const = default;
  };
  struct Cutout {
    const Graphics::Surface *picture;
    Common::Rect box;  // the same there and here
    bool operator==(const Cutout &) const = default;
  };
  struct Fill {
    Common::Rect box;
    byte colour;
    bool operator==(const Fill &) const = default;
  };
  struct Actor {
    const ActorSpriteBank *sprites;
    ActorFigure figure;
    DataRef shadows, depthClasses;  // without classes there is no depth test
    DepthThresholds thresholds;
    bool operator==(const Actor &) const = default;
  };
  // A scene's own kind of mark. The painter is a value with `==` and `paint(part, corner)`, where `part` is the piece
  // of the box that has to be painted and `corner` its place in the room.
  struct Custom {
    template <typename Painter>
    Custom(const Common::Rect &box, const Painter &painter)
        : box(box), painter(painter), paint(paintAs<Painter>), equal(equalAs<Painter>) {}
    bool operator==(const Custom &other) const { return box == other.box && equal(painter, other.painter); }

    Common::Rect box;
    std::any painter;
    void (*paint)(const std::any &painter, Graphics::Surface part, Common::Point corner);
    bool (*equal)(const std::any &painter, const std::any &other);
  };
  using Mark = std::variant<Sprite, Blocks, ClipFrames, Cutout, Fill, Actor, Custom>;

  DrawList(const Graphics::Surface &background, const Graphics::Surface &mask) : _background(background), _mask(mask) {}

  void begin();  // a new frame: nothing but the background
  void add(const Mark &mark);
  void invalidate();  // the background has changed, or data that a mark refers to
  void noteChangedCutout(const Common::Rect &box) { _stale.extend(box); }  // its picture has changed there

  const Graphics::Surface &picture();
  Common::Rect takeChangedBox();  // of the picture, since the last call

  // These three leave the list behind: until the next frame begins the picture stays, and marks are painted at once.
  void leaveList();
  Graphics::Surface &paintByHand();  // all counts as changed, once: ask again for each frame
  bool paintClipFrame(std::span<const byte> clip, uint16 frameCount, uint16 frame);  // false: missing or cut off

private:
  template <typename Painter>
  static void paintAs(const std::any &painter, Graphics::Surface part, Common::Point corner) {
    std::any_cast<const Painter &>(painter).paint(part, corner);
  }
  template <typename Painter>
  static bool equalAs(const std::any &painter, const std::any &other) {
    const Painter *ofSameKind = std::any_cast<Painter>(&other);
    return ofSameKind && *ofSameKind == std::any_cast<const Painter &>(painter);
  }

  struct Painted {
    Mark mark;
    Common::Rect box;
  };

  void noteChangedMarks();
  void repaint();
  static Common::Rect boundsOf(const Mark &mark);
  void paint(const Mark &mark, const Common::Rect &clip);

  const Graphics::Surface &_background, &_mask;
  Graphics::ManagedSurface _picture;
  Common::Array<Mark> _marks;
  Common::Array<Painted> _painted;  // what the picture shows
  Common::Rect _stale = kWholeScene, _changed;
  bool _listLeft = false;
};

}  // namespace Kestravel
