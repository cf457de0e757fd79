// A chamber of the labyrinth in the dark, and the lights that move through it.
#pragma once

#include "scene/picture/scene_surfaces.h"

namespace Kestravel {

struct ChamberLight {
  Common::Point centre;
  int size;         // of its square
  DataRef rings;    // for each pixel 0 to 3 shades darker than day, or 208 for the dark
  bool seenItself;  // any other value is its own colour

  bool operator==(const ChamberLight &) const = default;
  Common::Rect box() const;
};

class DarkChamber {
public:
  explicit DarkChamber(SceneSurfaceState &surfaces) : _surfaces(surfaces) {}

  void putOutDaylight();  // darkens the background, and remembers it as it was

  // A light is painted in two goes, with the actor between them.
  void uncover(const ChamberLight &light);
  void shade(const ChamberLight &light);  // what stands before the light stays dark

private:
  struct Shading;

  static constexpr uint8 kDark = 4;

  SceneSurfaceState &_surfaces;
  IndexedSurfaceBuffer _daylight{kSceneBytes};
  std::array<std::array<byte, 256>, kDark + 1> _shades{};  // each colour, darkened 0 to 4 times
};

}  // namespace Kestravel
