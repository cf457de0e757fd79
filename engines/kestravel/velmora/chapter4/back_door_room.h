// The room before the jail, as both chapters show it.
#pragma once

#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

// Base for a scene of this room: layout and geometry are fixed here, and the answers that may
// differ are passed in.
struct BackDoorRoom : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  enum Spot : uint8 { kWayToStreet = 1, kDoorSpot = 2 };
  // The door clip has 26 frames, so the open door is its last, 25.
  enum DoorFrame : uint8 { kDoorShut = 0, kDoorOpen = 25 };
  static constexpr uint8 kFloorZone = 1;
  static constexpr uint16 kFuelGonePatch = 4;
  static constexpr Clip kDoorClip{6, 26};  // chunk, frames
  static constexpr Common::Point kAtDoor{285, 501}, kInDoor{258, 445};

  // Names the place from which one enters through the door, and the replies for the street exit
  // and the door. The replies of hotspots 5 to 7 are fixed below.
  struct Answers {
    Place::Id fromJail;
    Answer toStreet, lookAtDoor, useDoor;
  };

  // clang-format off
  static VelmoraRoom describePlace(uint16 number, const Answers &answers) {
    // The two height rules meet where the first one ends: at y 501 they give about 393.6 and
    // 394.4, so the actor hardly changes size on crossing it.
    return {
      .number = number,
      .size = {1380, 600},
      .entry = {1227, 510},
      .hotspots = {
        {.id = kWayToStreet, .walk = {1379, 491}, .lookAt = {1379, 491}, .cursor = kExitUpRight,
         .look = says(1), .use = {kWalk, answers.toStreet}},
        {.id = kDoorSpot, .walk = kAtDoor, .facing = kUp, .lookAt = {258, 427},
         .look = {kWalkAndFace, answers.lookAtDoor}, .use = answers.useDoor},
        {.id = 5, .walk = {1020, 483}, .lookAt = {1020, 458}, .look = says(6), .use = says(7)},
        {.id = 6, .walk = {1020, 483}, .lookAt = {1020, 458}, .look = says(8), .use = says(9)},
        {.id = 7, .walk = {857, 490}, .lookAt = {857, 435}, .look = says(10), .use = says(11)},
      },
      .entrances = {{.as = answers.fromJail, .from = kInDoor, .to = {211, 506}, .facing = kDownLeft}},
      .lights = {{100, 100, 100}, {85, 80, 80}, {65, 60, 65}, {55, 50, 55}, {45, 40, 45}, {55, 50, 55}},
      .heights = {{.perY = 1.382979f, .base = -299.25531f, .where = {.maxY = 501}},
                  {.perY = 0.6185567f, .base = 84.484535f}},
      .depth = {599},
      .actor = ActorKind::kFirst,
      .clips = {kDoorClip},
    };
  }
  // clang-format on

  void goThroughDoor(Place::Id jail) {
    // Ends at the point where the entrance from the jail begins, so going in and coming out line
    // up.
    walkTo(kInDoor, kUp, Walk::kStraight);
    leaveRoom(jail);
  }
};

}  // namespace Kestravel::Velmora
