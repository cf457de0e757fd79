// What the laboratory cuts away to after the first revival: two characters who talk on a picture of their own.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel::LabInterlude {

// The laboratory's layers and speakers begin with these two.
enum : uint8 { kLeftOne, kRightOne };

inline constexpr uint8 kFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 10, 11, 12, 13, 14, 15,
                                    16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31};
inline constexpr SceneLayerSpec kLeftLayer = {SceneAnimationStratum::kTop, 36, 26, {kFrames, 27}, false};
inline constexpr SceneLayerSpec kRightLayer = {SceneAnimationStratum::kTop, 35, 32, kFrames, false};

inline constexpr Speaker kLeftSpeaker = {.anchor = {227, 132}, .colour = {13, 50, 58}, .layer = kLeftOne};
inline constexpr Speaker kRightSpeaker = {.anchor = {121, 134}, .colour = {10, 63, 0}, .layer = kRightOne};

void play(PlayableScene &lab);  // fades out of the room, and back into it
bool isShowing(const PlayableScene &lab);

}  // namespace Kestravel::LabInterlude
