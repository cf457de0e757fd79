// The upper street, where the catapult's shots land, as both chapters show it.
#pragma once

#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

struct UpperStreet : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // The common table has no hotspot for kFindSpot, so a room that wants it has to add its own.
  enum Spot : uint8 { kWayToStreet = 1, kHoleSpot = 2, kHidingPlace = 4, kFindSpot = 5, kAdditionSpot = 6 };
  enum Patch : uint16 { kFirstHit = 4, kHole = 5, kAdditionGone = 8, kFindGone = 9 };
  static constexpr Clip kClimbingOut{7, 24};  // chunk, frames
  static constexpr Common::Point kAtHole{560, 282}, kOnHole{561, 288}, kMiddle{669, 413};
  // The second point is also where the actor looks when he stands at the first.
  static constexpr Common::Point kAtHidingPlace{778, 314}, kInHidingPlace{747, 290};

  struct Answers {
    Answer toStreet, lookAtHole;
    // A whole Action, so that each chapter also chooses how the actor approaches the hole. For the
    // hiding place and the addition the table fixes the approach to kWalkAndFace and takes only
    // the answer.
    Action useHole;
    Answer useScenery, lookAtHidingPlace, useHidingPlace, takeAddition;
    Approach toForeground;
  };

  // clang-format off
  static VelmoraRoom describePlace(uint16 number, const Answers &answers) {
    // The height is the mean of two straight lines, one rising with y and one with x, hence the
    // halves. At kMiddle, {669, 413}, they give about 193 and 107, so the actor's height there is
    // about 150.
    return {
      .number = number,
      .size = {1460, 600},
      .entry = {1250, 347},
      .hotspots = {
        {.id = kWayToStreet, .walk = {1250, 347}, .facing = kDownRight, .lookAt = {1459, 435}, .cursor = kExitDownRight,
         .look = says(1), .use = {kWalk, answers.toStreet}},
        {.id = kHoleSpot, .walk = kAtHole, .facing = kUp, .lookAt = {550, 255},
         .look = {kWalkAndFace, answers.lookAtHole}, .use = answers.useHole},
        {.id = 3, .walk = {757, 446}, .facing = kDownLeft, .lookAt = {656, 528},
         .look = {kWalkAndFace, says(5)}, .use = answers.useScenery},
        {.id = kHidingPlace, .walk = kAtHidingPlace, .facing = kUpLeft, .lookAt = kInHidingPlace,
         .look = {kWalkAndFace, answers.lookAtHidingPlace}, .use = {kWalkAndFace, answers.useHidingPlace}},
        {.id = kAdditionSpot, .walk = {479, 232}, .facing = kDownLeft, .lookAt = {450, 251},
         .look = {kWalkAndFace, says(11)}, .use = {kWalkAndFace, answers.takeAddition}},
        {.id = 7, .walk = {759, 334}, .facing = kDown, .lookAt = {763, 334},
         .look = says(13), .use = {kWalkAndFace, says(14)}},
        {.id = 8, .walk = {601, 391}, .facing = kDownLeft, .lookAt = {508, 480},
         .look = {answers.toForeground, says(15)}, .use = says(16)},
      },
      .lights = {{100, 100, 100}, {95, 90, 70}, {65, 60, 40}, {65, 60, 40}, {75, 70, 50}, {90, 85, 65}, {95, 90, 70}},
      .heights = {{.perY = 0.42682928f / 2, .base = (16.463415f + 41.764706f) / 2, .perX = 0.098039217f / 2}},
      .depth = {599, 388},
      .actor = ActorKind::kFirst,
      .clips = {kClimbingOut},
    };
  }
  // clang-format on
};

}  // namespace Kestravel::Velmora
