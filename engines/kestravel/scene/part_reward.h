// The talking box that hands out Frankenstein's parts. Three rooms have one; each gives the next part, once.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

inline constexpr uint8 kFrankensteinRewardFrameMap[] = {0,  1,  2,  3,  4,  8,  9,  10, 9, 8, 4,  5, 6, 7, 8, 9, 10, 11,
                                                        12, 13, 14, 15, 16, 17, 18, 4,  8, 9, 10, 9, 8, 4, 3, 2, 1,  0};
constexpr uint8 kPartRewardTalkFrame = 10;

// The box's rows in a room's tables. The layer's frames show the actor too.
constexpr SceneLayerSpec partRewardLayer(SceneAnimationStratum stratum, uint8 chunk) {
  return {.stratum = stratum, .chunk = chunk, .frames = 19, .map = kFrankensteinRewardFrameMap, .visible = false};
}
constexpr Speaker partRewardSpeaker(Common::Point anchor, uint8 layer, uint8 millis) {
  return {anchor, {63, 63, 63}, layer, kPartRewardTalkFrame, 4, millis};
}

struct PartReward {
  StoryFlag given;  // the room's own flag
  uint8 layer, speaker;
  uint16 millis = 75;
  SceneActorPose after = {};  // where he is with the part
  bool walks = false;         // he walks there
  bool brisk = false;         // keys skip the frames, and none is held around the box's line or at the end
};

bool givePartReward(PlayableScene &scene, const PartReward &reward);  // false when he gets nothing

}  // namespace Kestravel
