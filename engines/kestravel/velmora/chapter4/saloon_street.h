// The street before the saloon as both chapters show it, with the doors that swing when the player passes.
#pragma once

#include "velmora/chapter4/saloon_doors.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

struct SaloonStreet : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  enum Spot : uint8 { kWayToStreet = 1, kDoorsSpot = 2, kLandingSpot = 3, kSpotAtDoors = 4 };
  enum Patch : uint16 { kSeenFromStreet = 6, kSeenFromInside = 7, kWrenchLying = 10, kWrenchGone = 11 };
  static constexpr uint8 kDoorwayZone = 3;
  // The 71 frames must agree with kFrames in saloon_doors.cpp, where the count wraps from 70 to 0.
  static constexpr Clip kDoorsClip{8, 71};  // chunk, frames
  static constexpr Common::Point kAtDoors{780, 527}, kInSaloon{1023, 519}, kOutOfSaloon{586, 534}, kAtLanding{405, 427};

  struct Answers {
    Answer toStreet, enterSaloon, lookAtLanding, useLanding, useSpotAtDoors;
  };

  // clang-format off
  static VelmoraRoom describePlace(uint16 number, const Answers &answers) {
    // Both uses at the doors are taken at once, with no walk beforehand, so their answers find the
    // actor wherever he stands. stepUpToDoors() brings him to the doors, or speaks if he is there
    // already.
    return {
      .number = number,
      .entry = {319, 549},
      .hotspots = {
        {.id = kWayToStreet, .walk = {202, 526}, .facing = kUpLeft, .lookAt = {189, 517}, .cursor = kExitUpLeft,
         .look = says(1), .use = {kWalk, answers.toStreet}},
        {.id = kDoorsSpot, .walk = kAtDoors, .facing = kUpRight, .lookAt = kInSaloon, .cursor = kExitUpRight,
         .look = says(2), .use = {kAtOnce, answers.enterSaloon}},
        {.id = kLandingSpot, .walk = kAtLanding, .facing = kUpLeft, .lookAt = {375, 402},
         .look = answers.lookAtLanding, .use = answers.useLanding},
        {.id = kSpotAtDoors, .walk = kAtDoors, .facing = kUpRight, .lookAt = kInSaloon,
         .look = says(6), .use = {kAtOnce, answers.useSpotAtDoors}},
        {.id = 5, .walk = {643, 457}, .facing = kUpRight, .lookAt = {729, 434},
         .look = says(8), .use = says(9)},
      },
      .lights = {{100, 100, 100}, {80, 75, 65}, {60, 55, 45}, {50, 45, 35}},
      .heights = {{.perY = 1.3565892f, .base = -249.06976f}},
      .foregrounds = {{.chunk = 4, .where = {.maxX = 272}}, {.chunk = 5, .where = {.minX = 715}}},
      .clips = {kDoorsClip},
    };
  }
  // clang-format on

  void stepUpToDoors(Walk walk) { actor() == kAtDoors ? say(7, 0) : walkTo(kAtDoors, kUpRight, walk); }

  // A click on the doorway, or at most `rows` above or below it, is taken as it is.
  bool keepToStreet(Common::Point &target, int rows) const {
    // With `rows` at 2, a click at y 500 tests y 498 to 502 in its own column. One hit is enough,
    // and the target then stays untouched.
    for (int y = target.y - rows; y <= target.y + rows; ++y)
      if (walkZone({target.x, y}) == kDoorwayZone) return true;
    // Other targets are moved into the street's range: x 900 becomes 679 and x 100 becomes 202.
    target = Area{.minX = 202, .maxX = 679}.nearest(target);
    return false;
  }

  // At kAtDoors, x 780, the actor already counts as past the doors; at kOutOfSaloon, x 586, he
  // doesn't. The doors' movement and the choice of their patch both hang on this test, so they
  // change sides together.
  bool pastDoors() const { return actor().x > 726; }
  // Until the first call the doors are drawn at frame 0, shut. Two effects are needed, `sound` for
  // the opening and the number after it for the swing back.
  void swingDoors(uint16 sound) { _doors.update(now(), pastDoors(), _audio, sound); }
  void drawDoors(DrawTarget surface) const {
    drawPatch(surface, pastDoors() ? kSeenFromInside : kSeenFromStreet);
    drawClip(surface, kDoorsClip, _doors.frame());
  }

  SaloonDoors _doors;
};

}  // namespace Kestravel::Velmora
