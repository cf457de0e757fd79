// The jail as both chapters show it: one place to search, and things that the player would rather not use.
#pragma once

#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

// Describes the jail and holds the reactions that both chapters share. The chapter supplies the
// way out and the search; the other spots lead to the handlers below. These share the town's
// records: a flag for each of two spots already examined, which shortens later reactions, and a
// count that picks the next refusal.
struct Jail : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // The two ways out have the same walking point, text and answer, and differ in id and cursor.
  enum Spot : uint8 { kWayOutRight = 1, kWayOutLeft = 2, kHidingPlace = 3, kRightSpot = 5, kLeftSpot = 8 };
  enum Cue : uint16 { kSearching = 3, kAboutRightSpot = 6, kDeclining = 7 };
  static constexpr Clip kSearchClip{4, 28};  // chunk, frames
  // Within the clip's frames 0 to 27; findNothing() holds the figure here while the line is
  // spoken.
  static constexpr int kReachingIn = 16;     // its frame
  static constexpr Common::Point kAtDoor{430, 540}, kAtRightSpot{757, 508};

  struct Answers {
    Answer leave, search;
    Walk toRightSpot;
  };

  // clang-format off
  static VelmoraRoom describePlace(uint16 number, const Answers &answers) {
    return {
      .number = number,
      .entry = kAtDoor,
      .hotspots = {
        {.id = kWayOutRight, .walk = kAtDoor, .facing = kDown, .lookAt = {430, 599}, .cursor = kExitDownRight,
         .look = says(1), .use = {kWalk, answers.leave}},
        {.id = kWayOutLeft, .walk = kAtDoor, .facing = kDown, .lookAt = {430, 599}, .cursor = kExitDownLeft,
         .look = says(1), .use = {kWalk, answers.leave}},
        {.id = kHidingPlace, .walk = {294, 513}, .facing = kUp, .lookAt = {288, 471},
         .look = {kWalkAndFace, says(2)}, .use = {kWalkAndFace, answers.search}},
        {.id = 4, .walk = {449, 504}, .lookAt = {449, 467},
         .look = says(4), .use = says(5)},
        {.id = kRightSpot, .walk = kAtRightSpot, .facing = kUpRight, .lookAt = {794, 450},
         .look = {kWalkAndFace, runs(&Jail::lookAtRightSpot)}, .use = runs(&Jail::tryRightSpot, answers.toRightSpot)},
        {.id = 6, .walk = {660, 507}, .lookAt = {660, 465},
         .look = says(8), .use = runs(&Jail::decline)},
        {.id = 7, .walk = {449, 504}, .lookAt = {449, 467},
         .look = says(9), .use = runs(&Jail::decline)},
        {.id = kLeftSpot, .walk = {341, 502}, .facing = kUp, .lookAt = {341, 471},
         .look = {kWalkAndFace, runs(&Jail::lookAtLeftSpot)}, .use = runs(&Jail::decline)},
      },
      .lights = {{100, 100, 100}, {65, 60, 65}, {55, 50, 55}},
      .heights = {{.perY = 0.41379312f, .base = 229.48276f}},
      .depth = {599},
      .clips = {kSearchClip},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    face(kUp);
    town.backRoomReplyCount = 0;
  }

  void lookAtRightSpot() {
    face(kDown);
    std::exchange(town.backRoomSpot5Examined, 1) ? say(kAboutRightSpot, 2) : monologue(kAboutRightSpot, {0, 1});
  }

  void tryRightSpot(Walk walk) {
    // Before the first look, trying the spot walks there, examines it and then declines. The look
    // sets the flag, so the next try declines at once.
    if (town.backRoomSpot5Examined) return decline();
    walkTo(kAtRightSpot, kDown, walk);
    then([this] { lookAtRightSpot(); });
    then([this] { decline(); });
  }

  void lookAtLeftSpot() { look(10, town.backRoomSpot8Examined); }

  void decline() { say(kDeclining, town.backRoomReplyCount > 1 ? 2 + random(1) : town.backRoomReplyCount++); }

  void findNothing() {
    hold(kSearchClip, kReachingIn);
    say(kSearching, 2);
  }

  void customizeHotspot(HotspotView &spot, uint8) const override {
    // The hotspot asks for a walk up to the spot. Once it has been examined, turning towards it is
    // enough; the test has to use the flag that the look handler uses.
    if (spot.id == kRightSpot && town.backRoomSpot5Examined) spot.look.approach = kTurn;
    if (spot.id == kLeftSpot && town.backRoomSpot8Examined) spot.look.approach = kTurn;
  }
};

}  // namespace Kestravel::Velmora
