// The two guests whom Duz overhears in the banquet hall. Chapter 3's laboratory cuts away to them once more.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel::BanquetGuests {

inline constexpr uint8 kFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 10, 11, 12, 13, 14, 15,
                                    16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31};

// Their positions: they gesture together, talk again in the pose that follows, and leave.
inline constexpr uint8 kLeftGesture[] = {0, 0, 0, 0, 5, 6, 7, 8, 9, 10};
inline constexpr uint8 kRightGesture[] = {5, 6, 7, 8, 8, 8, 8, 9, 10, 10};
inline constexpr uint8 kGestureEnds = 10, kPosed = 11, kLeaving = 16, kLeftGone = 26, kRightGone = 32;

constexpr SceneLayerSpec leftLayer(SceneAnimationStratum stratum, uint8 chunk) {
  return {stratum, chunk, 26, std::span(kFrames).first(kLeftGone + 1), false};
}
constexpr SceneLayerSpec rightLayer(SceneAnimationStratum stratum, uint8 chunk) {
  return {stratum, chunk, 32, kFrames, false};
}

constexpr Speaker leftSpeaker(uint8 layer, uint8 restFrame = 0) { return {{227, 132}, {13, 50, 58}, layer, restFrame}; }
constexpr Speaker rightSpeaker(uint8 layer, uint8 restFrame = 0) { return {{121, 134}, {10, 63, 0}, layer, restFrame}; }

}  // namespace Kestravel::BanquetGuests
