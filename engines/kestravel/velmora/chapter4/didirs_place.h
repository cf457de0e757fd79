// Didir's place before the house, as both chapters show it.
#pragma once

#include "velmora/chapter4/didir.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

// Builds the room that both chapters share and leaves to the caller what differs between them. The
// texts for looking are fixed here, while the ways out, the talk and the use of the scenery come
// in through Answers. The handlers run on the scene itself, so they can move the actor and speak.
struct DidirsPlace : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  enum Spot : uint8 { kWayToStreet = 1, kDidirSpot = 4 };
  static constexpr uint16 kForeground = 4;
  static constexpr Common::Point kFromStreet{837, 550}, kBeforeDidir{676, 510};

  struct Answers {
    Answer toStreet, toMap, talkWithDidir, useRightScenery, useLeftScenery;
    // Must differ from 1, 3, 4 and 5, which the other hotspots here use.
    uint8 wayToMap;  // the hotspot
  };

  // clang-format off
  static VelmoraRoom describePlace(uint16 number, const Answers &answers) {
    // Read as perY * y + base, the two height lines meet at the border: at y = 509 both give about
    // 389, so a figure crossing it doesn't jump in size.
    return {
      .number = number,
      .entry = {838, 551},
      .hotspots = {
        {.id = kWayToStreet, .walk = {910, 599}, .facing = kDownRight, .lookAt = {1023, 599}, .cursor = kExitDownRight,
         .look = says(13), .use = {kWalk, answers.toStreet}},
        {.id = 3, .walk = {846, 509}, .lookAt = {837, 455},
         .look = says(4), .use = answers.useRightScenery},
        {.id = kDidirSpot, .walk = kBeforeDidir, .facing = kUpLeft, .lookAt = {517, 463}, .cursor = kTalkCursor,
         .look = runs(&DidirsPlace::lookAtDidir), .use = {kWalkAndFace, answers.talkWithDidir}},
        {.id = 5, .walk = {244, 416}, .facing = kUpLeft, .lookAt = {216, 394},
         .look = says(7), .use = answers.useLeftScenery},
        {.id = answers.wayToMap, .walk = {50, 599}, .facing = kDownLeft, .lookAt = {0, 599}, .cursor = kExitDownLeft,
         .look = says(1), .use = {kWalk, answers.toMap}},
      },
      .lights = {{100, 100, 100}, {100, 95, 90}, {80, 75, 70}},
      .heights = {{.perY = 0.840708f, .base = -38.7611f, .where = {.maxY = 509}},
                  {.perY = 0.730337f, .base = 17.5281f}},
    };
  }
  // clang-format on

  void lookAtDidir() {
    const unsigned line = random(2);
    if (line == 2) face(kDown);
    say(6, line);
  }

  // Smaller y is further back: at kBeforeDidir (y 510) this is false, at the left scenery's
  // walking point (y 416) it is true.
  bool didirInFront() const { return actor().y < 460; }
};

}  // namespace Kestravel::Velmora
