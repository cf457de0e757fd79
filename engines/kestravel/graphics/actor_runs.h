// The frames of the first game's actors: image runs {u8 dx, u8 dy, u8 length, pixels}, then shadow runs without pixels.
#pragma once

#include <array>

#include "graphics/canvas.h"

namespace Kestravel {

struct ActorSpriteDescriptor {
  static constexpr size_t kBodyRecordSize = 28, kHeadRecordSize = 16;

  uint32 runOffset = 0;  // within the runs of the frame's facing
  uint32 imageRunCount = 0, shadowRunCount = 0;
  Common::Point hotspot;  // the point of the frame that is put on the actor's position
};

// One descriptor for each whole record. Talking heads have no shadow.
Common::Array<ActorSpriteDescriptor> readBodyDescriptors(std::span<const byte> records);
Common::Array<ActorSpriteDescriptor> readHeadDescriptors(std::span<const byte> records);

// Which pixels of a room lie behind an actor: those whose depth class has a threshold below his `depth`.
class ActorDepthTest {
public:
  ActorDepthTest(const Graphics::Surface &map, std::span<const byte> depthClasses, std::span<const uint16> thresholds,
                 int depth);

  const Graphics::Surface &map() const { return _map; }
  bool isBehindActor(byte mapValue) const { return _behindActor[mapValue]; }

private:
  Graphics::Surface _map;
  std::array<bool, 256> _behindActor{};
};

inline constexpr int kNoRowLimit = -1;

struct ActorPlacement {
  Common::Point position;
  int minRow = kNoRowLimit;            // only rows below it are drawn
  std::span<const byte> shadows = {};  // the darkening table; without one there is no shadow
  const ActorDepthTest *depth = nullptr;
};

struct DrawnActor {
  Common::Rect touched;
  int lastRow;  // of the last image run, drawn or not: the `minRow` of a body under this head
};

// Shadow first, then the image. `runs` are those of the frame's facing.
DrawnActor drawActorSpriteFrame(std::span<const byte> runs, const ActorSpriteDescriptor &frame,
                                const ActorPlacement &placement, Canvas canvas);

// The box around image and shadow.
Common::Rect actorSpriteBounds(std::span<const byte> runs, const ActorSpriteDescriptor &frame, Common::Point position);

}  // namespace Kestravel
