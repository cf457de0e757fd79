// The street before Didir's place, as both chapters show it.
#pragma once

#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

// Describes the street once for both chapters, which pass in the answers that differ. Besides
// using the two ways, looking along them is also left to the caller, while the scenery has fixed
// texts for looking.
struct DidirsStreet : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // describePlace() makes no hotspot with the id kPartSpot; a scene that wants one adds it under
  // this number, which the others leave free.
  enum Spot : uint8 { kWayToMap = 1, kWayToDidir = 2, kPartSpot = 4 };
  enum Patch : uint16 { kPartGone = 4, kFittingGone = 5 };
  // Frames 0 to 105 are just what DidirAnimation::frame() gives from afar while he isn't talking.
  // Its talking frames start at 107 and lie outside this clip.
  static constexpr Clip kDidirClip{6, 106};  // chunk, frames
  static constexpr Common::Point kEntry{268, 450}, kCorner{0, 599}, kTowardsDidir{402, 374}, kBackFromDidir{401, 375};

  struct Answers {
    Answer lookBack, toMap, lookAhead, toDidir, useRightScenery, useLeftScenery;
  };

  // clang-format off
  static VelmoraRoom describePlace(uint16 number, const Answers &answers) {
    // Hotspot 5 names no walking point, unlike the other three, so an answer that needs the actor
    // there has to bring its own.
    return {
      .number = number,
      .entry = kEntry,
      .hotspots = {
        {.id = kWayToMap, .walk = kCorner, .facing = kDownLeft, .lookAt = {-100, 599}, .cursor = kExitDownLeft,
         .look = answers.lookBack, .use = {kWalk, answers.toMap}},
        {.id = kWayToDidir, .walk = kTowardsDidir, .facing = kUpRight, .lookAt = {637, 237}, .cursor = kExitUpRight,
         .look = answers.lookAhead, .use = {kWalk, answers.toDidir}},
        {.id = 3, .walk = {491, 495}, .facing = kDownRight, .lookAt = {715, 540},
         .look = says(3), .use = answers.useRightScenery},
        {.id = 5, .lookAt = {323, 544},
         .look = says(7), .use = answers.useLeftScenery},
      },
      .lights = {{100, 100, 100}, {100, 95, 90}, {80, 75, 70}},
      .heights = {{.perY = 1.02767f, .base = -160.573f}},
      .depth = {480, 599},
      .clips = {kDidirClip},
    };
  }
  // clang-format on
};

}  // namespace Kestravel::Velmora
