// The active actor's pictures: bodies with their shadows, talking heads, and the light that falls on him.
#pragma once

#include <span>

#include "graphics/actor_runs.h"
#include "scene/scene_config.h"

namespace Kestravel {

class ResidentArchive;

// All that decides which pixels the actor has.
struct ActorFigure {
  static constexpr uint8 kNoHead = 255;

  int16 x = 0, y = 0;
  uint8 facing = 0, cel = 0;
  uint8 head = kNoHead;  // a talking frame in place of the top of the body

  bool operator==(const ActorFigure &) const = default;
};

// Frames that the bank does not have draw nothing.
class ActorSpriteBank {
public:
  static constexpr unsigned kFacings = 6, kCels = 13, kHeadFrames = 5;

  bool load(const ResidentArchive &archive, ActorBank bank, const Common::String &label);  // a failure changes nothing
  // The runs of each facing, then the descriptors. Parts that are missing or unfit change nothing; the heads stay.
  bool replaceBodies(const std::array<std::span<const byte>, kFacings + 1> &parts);

  Common::Rect bounds(const ActorFigure &figure) const;
  void draw(Canvas canvas, const ActorFigure &figure, std::span<const byte> shadows,
            const ActorDepthTest *depth = nullptr) const;

private:
  struct Sprites {
    std::array<Common::Array<byte>, kFacings> runs;
    Common::Array<ActorSpriteDescriptor> descriptors;

    const ActorSpriteDescriptor *find(uint8 facing, uint8 frame, unsigned framesPerFacing) const;
  };
  class Loader;

  Sprites _bodies, _heads;
};

// Writes the actor's colours, from 208 on, into the palette. `light` has a step for each brightness, then a mode and a
// step for each zone; a brightness or zone beyond it changes nothing.
void relightActor(std::span<byte> palette, std::span<const byte> unlit, std::span<const byte> light, uint8 brightness,
                  uint8 zone);

}  // namespace Kestravel
