// The street above the boiler room as both chapters show it, where a blast of steam uncovers a find.
#pragma once

#include "velmora/chapter4/boiler.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

// Base for a scene of this street. blastStage() is what a derived scene must define here, and the
// background patch and the find's hotspot follow from it.
struct BoilerStreet : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  enum Spot : uint8 { kWayToStreet = 1, kWayDown = 2, kTankSpot = 4, kFindSpot = 5, kWayToMap = 7 };
  enum Patch : uint16 { kWithoutFind = 7, kWithFind = 8 };
  static constexpr Clip kClimbingDown{4, 131}, kClimbingUp{5, 88}, kBlastClip{9, 45};  // chunk, frames
  static constexpr Common::Point kFromStreet{123, 469}, kAtWayDown{363, 395};

  struct Answers {
    Answer lookToStreet, toStreet, goDown, lookAtFind, takeFind, lookToMap, toMap;
  };

  // clang-format off
  static VelmoraRoom describePlace(uint16 number, const Answers &answers) {
    // The height rule gives 0.95 * 395 - 175 = 200.25 at the way down and 270.55 at the way in
    // from the street, where y is 469.
    return {
      .number = number,
      .entry = kFromStreet,
      .hotspots = {
        {.id = kWayToStreet, .walk = {0, 510}, .facing = kDownLeft, .lookAt = {0, 510}, .cursor = kExitDownLeft,
         .look = answers.lookToStreet, .use = {kWalk, answers.toStreet}},
        {.id = kWayDown, .walk = kAtWayDown, .facing = kUpLeft, .lookAt = {273, 286}, .cursor = kExitDownLeft,
         .look = says(2), .use = {kWalkAndFace, answers.goDown}},
        {.id = 3, .walk = {495, 433}, .facing = kUpRight, .lookAt = {582, 344},
         .look = says(4), .use = {kWalkAndFace, says(5)}},
        {.id = kTankSpot, .walk = {432, 411}, .facing = kUp, .lookAt = {435, 351},
         .look = says(6), .use = says(7)},
        {.id = kFindSpot, .walk = {413, 485}, .facing = kUpLeft, .lookAt = {392, 465},
         .look = {kWalkAndFace, answers.lookAtFind}, .use = {kWalkAndFace, answers.takeFind}},
        {.id = 6, .walk = {257, 430}, .facing = kUpRight, .lookAt = {257, 397},
         .look = says(10), .use = says(11)},
        {.id = kWayToMap, .walk = {1023, 437}, .lookAt = {1100, 400}, .cursor = kExitUpRight,
         .look = answers.lookToMap, .use = {kWalk, answers.toMap}},
      },
      .lights = {{100, 100, 100}, {100, 90, 80}},
      .heights = {{.perY = 0.95f, .base = -175}},
      .actor = ActorKind::kFirst,
      .foregrounds = {{.chunk = 6}},
      .clips = {kClimbingDown, kClimbingUp, kBlastClip},
    };
  }
  // clang-format on

  void standAtWayIn(bool fromMap) { fromMap ? placeActor({825, 458}, kUpLeft) : placeActor(kFromStreet, kUpRight); }

  void climbDown(uint16 sound, Place::Id boilerRoom) {
    play(kClimbingDown).ms(60).sound(20, sound);
    leaveRoom(boilerRoom);
  }

  void climbUp(uint16 sound) {
    play(kClimbingUp).ms(60).sound(32, sound);
    // He appears at the point from which the way down is used, so climbing up and down line up.
    then([this] { placeActor(kAtWayDown, kDownRight); });
  }

  // Shows the street while the lever in the boiler room is held down, then goes back there. The
  // stage is taken by reference and written in a later step, so it must outlive this call and be
  // the value that blastStage() reads.
  void showBlast(uint16 firstSound, uint16 secondSound, uint8 &stage, Place::Id boilerRoom) {
    play(kBlastClip, {{0}, {0, 44}}).ms(60).sound(3, firstSound, 230).sound(17, secondSound, 255, 1);
    then([this, &stage] {
      // Has to come before rebuild(): the patch and the hotspots depend on the stage, and the find
      // would otherwise stay hidden.
      stage = Boiler::kFindUncovered;
      rebuild();
    });
    leaveRoom(boilerRoom);
  }

  virtual uint8 blastStage() const = 0;
  // Seen or not, the find lies there until it is taken; before the blast and at kFindTaken it is
  // absent.
  bool findLiesThere() const { return blastStage() == Boiler::kFindUncovered || blastStage() == Boiler::kFindSeen; }

  void applyCustomBackgroundPatches() override { applyPatch(findLiesThere() ? kWithFind : kWithoutFind); }
  void applyCustomHotspotState(RoomMap &map) override {
    map.blockZones({2});
    // Without the find its area must not answer as a hotspot.
    if (!findLiesThere()) map.hotspot(kFindSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    // Once he has seen the find he only turns to look at it; taking it still makes him walk there
    // and face it.
    if (spot.id == kFindSpot && blastStage() == Boiler::kFindSeen) spot.look.approach = kTurn;
  }
};

}  // namespace Kestravel::Velmora
