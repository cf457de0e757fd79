// The workshop as both chapters show it: a door, three ways to the street, the catapult, and somebody at the bench.
#pragma once

#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

struct Workshop : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  enum Spot : uint8 {
      // kLoadSpot and kArmSpot have no walking point in the table, unlike the other spots named
      // here.
      kDoor = 1, kNearWay = 2, kMiddleWay = 3, kFarWay = 4, kLoaderSpot = 5, kLoadSpot = 6, kCatapultSpot = 7,
      kTriggerSpot = 8, kArmSpot = 9, kWorkbench = 10, kToolSpot = 11, kWorkerSpot = 13,
  };
  // clang-format on
  enum ToolState : uint8 { kToolExplained = 1, kToolThrown = 2 };  // town.wrenchState
  static constexpr uint16 kWorkshopMusic = 24;
  static constexpr Common::Point kAtDoor{1397, 456}, kAtLoader{741, 518}, kBeforeWorker{687, 525}, kOnArm{996, 402};

  // Each chapter has its own places behind the same door and ways, so the destinations come from
  // the caller.
  struct Ways {
    Place::Id door, nearWay, middleWay, farWay;
  };
  struct Verbs {
    Answer look = {}, use = {};
  };
  // load and arm default to empty answers, so a chapter in which those spots do nothing can leave
  // them out.
  struct Answers {
    Answer useLoader;
    Verbs load = {}, catapult, trigger, arm = {}, tool, worker;
  };

  // clang-format off
  static VelmoraRoom describePlace(uint16 number, const Ways &ways, const Answers &answers) {
    // The three ways differ only in id, point and destination. The return type has to be written
    // out, because a braced list gives the lambda nothing to deduce it from.
    const auto way = [](Spot id, Common::Point point, Place::Id to) -> VelmoraHotspot {
      return {.id = id, .walk = point, .facing = kUpLeft, .lookAt = point, .cursor = kExitUpLeft,
              .look = says(2), .use = {kWalkAndFace, leavesTo(to)}};
    };
    // The height mixes two straight lines, ten parts of one that rises with y to one part of one
    // that rises with x, hence the division by 11. At kAtDoor, {1397, 456}, they give about 286
    // and 545, which makes about 310.
    return {
      .number = number,
      .size = {1620, 600},
      .entry = kAtDoor,
      .hotspots = {
        {.id = kDoor, .walk = kAtDoor, .facing = kUpRight, .lookAt = kAtDoor, .cursor = kExitDownRight,
         .look = says(1), .use = {kWalk, leavesTo(ways.door)}},
        way(kNearWay, {40, 436}, ways.nearWay),
        way(kMiddleWay, {389, 381}, ways.middleWay),
        way(kFarWay, {644, 342}, ways.farWay),
        {.id = kLoaderSpot, .walk = kAtLoader, .facing = kUpLeft, .lookAt = {726, 495},
         .look = says(3), .use = answers.useLoader},
        {.id = kLoadSpot, .lookAt = {778, 599},
         .look = answers.load.look, .use = answers.load.use},
        {.id = kCatapultSpot, .walk = {862, 438}, .facing = kUpLeft, .lookAt = {930, 417},
         .look = answers.catapult.look, .use = answers.catapult.use},
        {.id = kTriggerSpot, .walk = {862, 438}, .facing = kUpLeft, .lookAt = {849, 423},
         .look = answers.trigger.look, .use = {kWalkAndFace, answers.trigger.use}},
        {.id = kArmSpot, .lookAt = kOnArm,
         .look = answers.arm.look, .use = answers.arm.use},
        {.id = kWorkbench, .walk = {400, 452}, .facing = kUpLeft, .lookAt = {400, 452},
         .look = says(13), .use = says(14)},
        {.id = kToolSpot, .walk = {274, 489}, .facing = kUpLeft, .lookAt = {233, 457},
         .look = {kWalkAndFace, answers.tool.look}, .use = {kWalkAndFace, answers.tool.use}},
        {.id = 12, .facing = kUpRight, .lookAt = {788, 341},
         .look = saysOneOf(17, {0, 1}), .use = saysOneOf(18, {0, 1})},
        {.id = kWorkerSpot, .walk = kBeforeWorker, .facing = kDownLeft, .lookAt = {494, 548}, .cursor = kTalkCursor,
         .look = answers.worker.look, .use = {kWalkAndFace, answers.worker.use}},
      },
      .lights = {{100, 100, 100}, {90, 90, 90}, {80, 80, 80}, {70, 70, 70}, {60, 60, 60}},
      .heights = {{.perY = 10 * 1.2804878f / 11, .base = (10 * -297.92682f + 333.94736f) / 11,
                   .perX = 0.15131579f / 11}},
      .depth = {450, 508, 522, 424, 358},
      .walkArea = {.minX = 158, .maxX = 1384},
      .parallax = {{.chunk = 4, .offset = 1220, .divisor = 3}, {.chunk = 5, .offset = 230, .divisor = 5}},
      .ambience = {.mode = Ambience::kLoop, .cue = kWorkshopMusic, .restart = true},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Each way back in is listed twice, once for each chapter's place. The points differ from
    // those of the hotspots: the near way is left at x 40, outside the walk area, but entered at x
    // 158, its very edge. Arrivals not listed come through the door.
    switch (enteredAs()) {
    case Place::kWorkshopFromNearWay:
    case Place::kFinaleWorkshopFromNearWay: return placeActor({158, 522}, kDownRight);
    case Place::kWorkshopFromMiddleWay:
    case Place::kFinaleWorkshopFromMiddleWay: return placeActor({492, 425}, kDownRight);
    case Place::kWorkshopFromFarWay:
    case Place::kFinaleWorkshopFromFarWay: return placeActor({719, 359}, kDownRight);
    default: return comeThroughDoor();
    }
  }

  void comeThroughDoor() {
    // The door's x of 1397 lies beyond the walk area, which ends at 1384. The straight walk to x
    // 1369 brings the actor inside it, so later walks start from valid ground.
    placeActor(kAtDoor, kDownLeft);
    walkTo({1369, 459}, kDownLeft, Walk::kStraight);
  }

  // The limit is the y of kBeforeWorker, so an actor who stands there to talk still counts as
  // behind.
  bool behindWorker() const { return actor().y <= 525; }

  void applyCustomHotspotState(RoomMap &map) override { map.blockZones({7, 8, 9}); }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    // The variants below belong to a plain look or use; an item in hand keeps the table's answer.
    if (item) return;
    // kNeverFired is 0, so the variant applies from the first shot or loading on.
    if (spot.id == kTriggerSpot && town.catapultState) spot.useVariant = "catapult";
    // State 1 gives "wrench" and 2 gives "tool"; at 0 the spot keeps its ordinary answer.
    if (spot.id == kToolSpot && town.wrenchState)
      spot.useVariant = town.wrenchState == kToolExplained ? "wrench" : "tool";
  }
};

}  // namespace Kestravel::Velmora
