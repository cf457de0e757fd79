// The strip before the workshop, as both chapters show it. It has the main street's picture and a mask of its own.
#pragma once

#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

struct WorkshopFront : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // As in the upper street, kFindSpot isn't in the common table and has to be added by the room
  // that uses it.
  enum Spot : uint8 { kNearWay = 1, kMiddleWay = 2, kFarWay = 3, kStreetSpot = 4, kFindSpot = 5 };
  // These arrival points lie inside the walk area, x 834 to 908. The ways' own hotspots, at x 983
  // to 1023, lie outside it, so they can't serve as places to start from.
  static constexpr Common::Point kFromFarWay{844, 230}, kFromMiddleWay{836, 263}, kFromNearWay{864, 348};

  struct Answers {
    Place::Id nearWay, middleWay, farWay;
    Answer lookAtStreet;
  };

  // clang-format off
  static VelmoraRoom describePlace(uint16 number, const Answers &answers) {
    // Builds the three ways alike: the actor walks to the point, faces down right and leaves for
    // the given place.
    const auto way = [](Spot id, Common::Point point, Place::Id to) -> VelmoraHotspot {
      return {.id = id, .walk = point, .facing = kDownRight, .lookAt = point, .cursor = kExitUpRight,
              .look = says(20), .use = {kWalkAndFace, leavesTo(to)}};
    };
    return {
      .number = number,
      .hotspots = {
        way(kNearWay, {1023, 331}, answers.nearWay),
        way(kMiddleWay, {1001, 245}, answers.middleWay),
        way(kFarWay, {983, 216}, answers.farWay),
        {.id = kStreetSpot, .walk = {834, 370}, .facing = kUpLeft, .look = answers.lookAtStreet, .use = says(22)},
      },
      .lights = {{100, 100, 100}, {95, 90, 70}, {65, 60, 40}, {55, 50, 30}},
      .heights = {{.perY = 1.1445783f, .base = -138.25301f}},
      .depth = {263, 195, 490, 396, 227, 247, 349, 322},
      .walkArea = {.minX = 834, .maxX = 908},
      .mask = 4,
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    switch (enteredAs()) {
    case Place::kWorkshopFrontFromNearWay:
    case Place::kFinaleWorkshopFrontFromNearWay: return placeActor(kFromNearWay, kDownLeft);
    case Place::kWorkshopFrontFromMiddleWay:
    case Place::kFinaleWorkshopFrontFromMiddleWay: return placeActor(kFromMiddleWay, kDownLeft);
    // The far way has no case of its own. It shares this one with arrivals from anywhere else, so
    // a new entrance needs a case above to start elsewhere.
    default: return placeActor(kFromFarWay, kDownLeft);
    }
  }
};

}  // namespace Kestravel::Velmora
