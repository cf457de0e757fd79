// The inside of the saloon as both chapters show it, with the passage to the workshop and a corner to search.
#pragma once

#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

struct Saloon : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  enum Spot : uint8 { kWayToStreet = 1, kPassageSpot = 2, kCornerSpot = 5, kRenamedSpot = 7 };
  // A caption number that no spot in the table has as its id, so the renamed spot doesn't take
  // over another spot's name.
  static constexpr uint8 kKnownSpotName = 9;
  enum Cue : uint16 { kAboutCorner = 7, kSearching = 8 };
  static constexpr uint16 kPotGonePatch = 9;
  static constexpr Clip kBackdrop{4, 36}, kThroughPassage{5, 19};  // chunk, frames
  static constexpr Common::Point kInside{88, 403}, kAtPassage{782, 408}, kInCorner{742, 332};

  // What differs between the chapters: where the two ways lead, what the passage and the corner
  // answer, and which items get the stock reply on spots 7 and 8. The rest of the table is common
  // to both.
  struct Answers {
    Place::Id street, fromWorkshop;
    Answer lookAtPassage, usePassage, lookAtCorner, searchCorner;
    Common::Array<uint8> triedItems;
  };

  // clang-format off
  static VelmoraRoom describePlace(uint16 number, const Answers &answers) {
    // The table binds members of Saloon through runs(), so a room described by it needs a scene
    // derived from Saloon. An arrival from the workshop starts at kAtPassage and goes one pixel,
    // from x 782 to 783, facing down right. The picture is 1728 wide, but the walk area ends at x
    // 1510.
    return {
      .number = number,
      .size = {1728, 600},
      .entry = {45, 427},
      .hotspots = {
        {.id = kWayToStreet, .walk = {0, 453}, .facing = kDownLeft, .lookAt = {0, 453}, .cursor = kExitDownLeft,
         .look = says(1), .use = {kWalk, leavesTo(answers.street)}},
        {.id = kPassageSpot, .walk = kAtPassage, .facing = kUpLeft, .lookAt = {625, 391}, .cursor = kExitUpLeft,
         .look = answers.lookAtPassage, .use = {kWalkAndFace, answers.usePassage}},
        {.id = 4, .walk = {1286, 435}, .lookAt = {1286, 405},
         .look = says(5), .use = says(6)},
        {.id = kCornerSpot, .walk = kInCorner, .facing = kDownLeft, .lookAt = {821, 340},
         .look = answers.lookAtCorner, .use = answers.searchCorner},
        {.id = 6, .walk = {610, 467}, .facing = kUpRight, .lookAt = {669, 431},
         .look = runs(&Saloon::lookAtScenery), .use = says(10)},
        {.id = kRenamedSpot, .walk = {1393, 427}, .lookAt = {1393, 386},
         .look = runs(&Saloon::lookAtRenamedSpot), .use = runs(&Saloon::tryRenamedSpot)},
        {.id = 8, .walk = {955, 396}, .facing = kUpRight, .lookAt = {1009, 366},
         .look = says(13), .use = says(14)},
      },
      .itemUses = {{.items = answers.triedItems, .on = kRenamedSpot, .use = says(15)},
                   {.items = answers.triedItems, .on = 8, .use = says(15)}},
      .entrances = {{.as = answers.fromWorkshop, .from = kAtPassage, .to = {783, 408}, .facing = kDownRight}},
      .lights = {{100, 100, 100}, {70, 70, 70}, {50, 50, 50}, {40, 40, 40}},
      .heights = {{.perY = 1.0051546f, .base = -83.762886f}},
      .depth = {599, 599, 351, 351},
      .walkArea = {.maxX = 1510},
      .actor = ActorKind::kFirst,
      .parallax = {{.chunk = 8, .offset = 440, .divisor = 3}, {.chunk = 7, .offset = 800, .divisor = 4},
                   {.chunk = 6, .offset = 820, .divisor = 3}},
      .clips = {kBackdrop, kThroughPassage},
    };
  }
  // clang-format on

  void goThroughPassage(Place::Id workshop, uint16 frameTime) {
    play(kThroughPassage).ms(frameTime).footsteps({11, 18}, 3, actor().x, footstepVolume());
    leaveRoom(workshop);
  }

  void goIntoCorner() { walkTo(kInCorner, kDownLeft, Walk::kLoaded); }
  void comeOutOfCorner() { walkTo({855, 347}, kDownRight, Walk::kLoaded); }

  void lookAtScenery() { look(9, town.spot6Examined); }
  void lookAtRenamedSpot() { look(11, town.spot7Examined); }

  void tryRenamedSpot() {
    // While spot7Examined is unset, using the spot goes through the look first and then gives its
    // own line; afterwards the line comes alone.
    if (!town.spot7Examined) lookAtRenamedSpot();
    say(12, random(1));
  }

  void applyCustomHotspotState(RoomMap &map) override { map.blockZones({6, 7, 8}); }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    // The new name holds whatever item is in hand, because the test for an item comes only
    // afterwards.
    if (spot.id == kRenamedSpot && town.spot7Examined) spot.name = kKnownSpotName;
    // An unsearched corner, or an item used on it, keeps the approach and answer of the table.
    // With no item and searchState set, the use is taken at once and in its "searched" variant.
    if (spot.id != kCornerSpot || item || !town.searchState) return;
    spot.use.approach = kAtOnce;
    spot.useVariant = "searched";
  }
};

}  // namespace Kestravel::Velmora
