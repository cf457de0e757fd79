// The main street and its six ways, as both chapters show it.
#pragma once

#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

// Describes the street for both chapters: the hotspots with their fixed texts, and an entrance for
// each way the player can arrive. The chapter passes in where the ways lead and what the strap
// does. Its room number also decides the numbers of the entrances, so one table serves both.
struct MainStreet : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  enum Spot : uint8 {
      kWayToMap = 1, kWayToSaloon = 2, kHotelDoor = 3, kWayToBackDoor = 4, kWayUp = 6, kWayToBoiler = 7, kStrapSpot = 8,
  };
  // kAtHotel is where the player walks to use the door; kBeforeHotel is where he ends up after
  // coming out.
  static constexpr Common::Point kAtHotel{125, 441}, kBeforeHotel{209, 527};

  struct Answers {
    // The strap is looked at after walking up to it, but useStrap is taken as it is, so that
    // answer must bring its own approach. toMap serves two hotspots, one at each end of the
    // street.
    Answer toMap, toSaloon, toHotel, toBackDoor, up, toBoiler, lookAtStrap, useStrap;
    // Ids 1 to 8 are taken by the other hotspots.
    uint8 upperWayToMap;  // the hotspot
  };

  static VelmoraRoom describePlace(uint16 number, const Answers &answers) {
    // Moves an entrance of the town's street to the room described: one that lies 2 after
    // kMainStreet becomes number + 2. Both chapters must therefore number their entrances in the
    // same order and without different gaps.
    const auto like = [number](Place::Id inTown) { return Place::Id(number + inTown - Place::kMainStreet); };
    return {
      .number = number,
      .entry = {188, 599},
      .hotspots = {
        {.id = kWayToMap, .walk = {188, 599}, .facing = kDownLeft, .lookAt = {188, 599}, .cursor = kExitDownLeft,
         .look = says(1), .use = {kWalk, answers.toMap}},
        {.id = kWayToSaloon, .walk = {778, 512}, .facing = kDownRight, .lookAt = {778, 512}, .cursor = kExitDownRight,
         .look = says(2), .use = {kWalkAndFace, answers.toSaloon}},
        {.id = kHotelDoor, .walk = kAtHotel, .facing = kUpLeft, .lookAt = {79, 399}, .cursor = kExitUpLeft,
         .look = says(3), .use = {kWalkAndFace, answers.toHotel}},
        {.id = kWayToBackDoor, .walk = {388, 284}, .facing = kUpLeft, .lookAt = {388, 284}, .cursor = kExitUpLeft,
         .look = says(4), .use = {kWalkAndFace, answers.toBackDoor}},
        {.id = 5, .walk = {574, 242}, .facing = kUpLeft, .lookAt = {526, 216}, .cursor = kExitUpLeft,
         .look = says(5), .use = {kWalkAndFace, says(6)}},
        {.id = kWayUp, .walk = {647, 198}, .lookAt = {646, 195}, .cursor = kExitUpLeft,
         .look = says(7), .use = {kWalk, answers.up}},
        {.id = kWayToBoiler, .walk = {722, 192}, .facing = kUp, .lookAt = {722, 192}, .cursor = kExitUpRight,
         .look = says(8), .use = {kWalkAndFace, answers.toBoiler}},
        {.id = kStrapSpot, .walk = {293, 350}, .facing = kUpLeft, .lookAt = {285, 340},
         .look = {kWalkAndFace, answers.lookAtStrap}, .use = answers.useStrap},
        {.id = answers.upperWayToMap, .walk = {722, 192}, .lookAt = {722, 192}, .cursor = kExitUpRight,
         .look = says(1, 1), .use = {kWalk, answers.toMap}},
      },
      .entrances = {
        {.as = like(Place::kMainStreet),             .from = {188, 599}, .to = {275, 530},   .facing = kUpRight},
        {.as = like(Place::kMainStreetFromSaloon),   .from = {778, 512}, .to = {686, 474},   .facing = kUpLeft},
        {.as = like(Place::kMainStreetFromHotel),    .from = {147, 460}, .to = kBeforeHotel, .facing = kDownRight},
        {.as = like(Place::kMainStreetFromBackDoor), .from = {420, 297}, .to = {470, 330},   .facing = kDownRight},
        {.as = like(Place::kMainStreetFromAbove),    .from = {647, 197}, .to = {652, 209},   .facing = kDownRight},
        {.as = like(Place::kMainStreetFromBoiler),   .from = {718, 194}, .to = {718, 194},   .facing = kDownLeft},
      },
      .lights = {{100, 100, 100}, {95, 90, 70}, {75, 70, 50}, {55, 50, 30}},
      .heights = {{.perY = 0.19483568f, .base = -11.706573f}},
    };
  }
  // clang-format on

  void applyCustomHotspotState(RoomMap &map) override { map.keepZones(2, 4); }
};

}  // namespace Kestravel::Velmora
