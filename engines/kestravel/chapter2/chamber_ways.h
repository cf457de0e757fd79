// The six ways into a chamber of the labyrinth, and where its walls hide whoever takes them.
#pragma once

#include "chapter2/dark_chamber.h"
#include "chapter2/labyrinth.h"
#include "scene/playable_scene.h"

namespace Kestravel::Labyrinth {

// The first of six, one for each passage.
inline constexpr uint8 kFirstRegion = 2, kFirstOpenPatch = 5, kFirstClosedPatch = 11;
inline constexpr uint8 kFloorRegion = 1, kWallDepthClass = 1, kLampBearerChunk = 25;
inline constexpr int16 kBelowThePicture = 483;

struct Doorway {
  SceneActorPose outside;
  Common::Point inside;     // where his way in ends, and the guide light sets out
  Common::Point guideStep;  // outwards
  uint8 guideFrames;
  Common::Point lintel;  // beyond it the wall hides him; only the coordinate along `guideStep` counts
};
inline constexpr Doorway kDoorways[] = {
    /* kNorthLeft */ {{378, 0, kDown}, {378, 118}, {0, -5}, 24, {0, 90}},
    /* kNorthRight */ {{528, 0, kDown}, {528, 118}, {0, -5}, 24, {0, 89}},
    /* kWest */ {{100, 244, kRight}, {249, 244}, {-5, 0}, 30, {218, 0}},
    /* kEast */ {{739, 240, kLeft}, {589, 240}, {5, 0}, 30, {624, 0}},
    /* kSouthLeft */ {{338, kBelowThePicture, kUp}, {338, 364}, {0, 5}, 24, {0, 390}},
    /* kSouthRight */ {{488, kBelowThePicture, kUp}, {488, 364}, {0, 5}, 24, {0, 391}},
};

inline constexpr StepTable kSteps = [] {
  StepTable steps{};
  steps.fill({8, 8, 7, 5, 10, 6, 10, 10, 4, 6, 4, 10});
  return steps;
}();

constexpr uint8 regionBelowThePicture(int x) {
  return kFirstRegion + (x == kDoorways[kSouthLeft].outside.x ? kSouthLeft : kSouthRight);
}

// The walls' depth threshold for the place where the actor stands.
inline uint16 wallDepth(const PlayableScene &scene, uint16 asLoaded) {
  if (scene.actorRegion() == kFloorRegion) return 0;
  const size_t passage = scene.actorRegion() - kFirstRegion;
  if (passage >= std::size(kDoorways)) return asLoaded;

  const Doorway &doorway = kDoorways[passage];
  const Common::Point past = Common::Point(scene.actorPose().x, scene.actorPose().y) - doorway.lintel;
  return past.x * doorway.guideStep.x + past.y * doorway.guideStep.y > 0 ? UINT16_MAX : 0;
}

inline ChamberLight lampOf(PlayableScene &scene) {
  return {{scene.actorPose().x, scene.actorPose().y}, 149, scene.resources().chunk(17), false};
}

}  // namespace Kestravel::Labyrinth
