// A room's composed picture, kept as the list of what lies on its background, so that only what changed is repainted.
#pragma once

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
    uint16 frameCount, lastFrame;  // from frame 0 on
    bool operator==(const ClipFrames &) const = default;
  };
  struct BareBackground {
    Common::Rect box;
    bool operator==(const BareBackground &) const = default;
  };
  struct Actor {
    const ActorSpriteBank *sprites;
    ActorFigure figure;
    DataRef shadows, depthClasses;  // without classes there is no depth test
    DepthThresholds thresholds;
    bool operator==(const Actor &) const = default;
  };
  using Mark = std::variant<Sprite, Blocks, ClipFrames, BareBackground, Actor>;

  DrawList(const Graphics::Surface &background, const Graphics::Surface &mask) : _background(background), _mask(mask) {}

  void begin();  // a new frame: nothing but the background
  void add(const Mark &mark);
  void invalidate();  // the background has changed, or data that a mark refers to

  const Graphics::Surface &picture();
  Common::Rect takeChangedBox();  // of the picture, since the last call

  // For what no mark can say. Until the next frame begins, marks are painted at once and all counts as changed.
  Graphics::Surface &paintByHand();

private:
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
  bool _byHand = false;
};

}  // namespace Kestravel
