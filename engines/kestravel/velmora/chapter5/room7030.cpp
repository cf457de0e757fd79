// The passage between village and crypt, seen from afar. The first time, the player is watched all the way down.
#include <span>

#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

enum Spot : uint8 { kWayToVillage = 1, kWayToCrypt = 2 };
constexpr Common::Point kUpperEnd{562, 467}, kLowerEnd{1169, 728}, kViewOfLowerEnd{496, 300};

// clang-format off
constexpr Common::Point kUpperPath[] = {
    {544, 472}, {520, 482}, {495, 496}, {456, 491}, {415, 487}, {377, 488}, {346, 497},
};
// The path ends at kLowerEnd, the point where a player coming from the crypt is placed.
constexpr Common::Point kLowerPath[] = {
    {761, 775}, {797, 760}, {810, 748}, {835, 744}, {870, 751}, {904, 748}, {962, 732}, {986, 754},
    {995, 774}, {1019, 779}, {1041, 777}, {1047, 787}, {1108, 782}, {1115, 770}, {1117, 751}, kLowerEnd,
};
// clang-format on

struct Scene7030 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 7030,
      .size = {1520, 900},
      .entry = kUpperEnd,
      .facing = kDownLeft,
      .hotspots = {
        {.id = kWayToVillage, .cursor = kExitUpLeft,
         .look = runs(&Scene7030::lookAtWay, 1), .use = leavesTo(Place::kVillageFromPassage)},
        {.id = kWayToCrypt, .cursor = kExitDownRight,
         .look = runs(&Scene7030::lookAtWay, 2), .use = leavesTo(Place::kCrypt)},
      },
      .lights = {{100, 100, 100}, {60, 60, 60}, {80, 80, 80}, {70, 70, 70}, {90, 90, 90}},
      .heights = {{.base = 12}},
      .depth = {900},
      .floorClicks = false,
      .parallax = {{.chunk = 4, .offset = -124, .divisor = 6, .origin = kViewOfLowerEnd},
                   {.chunk = 5, .offset = -166, .divisor = 4, .origin = kViewOfLowerEnd},
                   {.chunk = 6, .offset = 0, .divisor = 2, .origin = kViewOfLowerEnd}},
      .loops = {{10, 96}, {11, 96}, {8, 48}, {9, 48}},
      .ambience = {.effects = {{.cue = 12, .volume = 179, .channel = 1}}},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    if (enteredAs() == Place::kPassageFromCrypt) return standAt(kLowerEnd, kViewOfLowerEnd);
    // On the first visit the view starts higher, at 100 instead of 161, before the pan that
    // accompanies the walk.
    standAt(kUpperEnd, {350, hopi.descentWalked ? 161 : 100});
    if (!hopi.descentWalked) walkDown();
  }

  void standAt(Common::Point point, Common::Point view) {
    placeActor(point, kDownLeft);
    setCamera(view);
  }

  // The walk has two parts. After the upper path the player is moved to the bottom edge of the
  // scene, at y 899 of 900, with the view unchanged, and climbs back into sight along the lower
  // path. descentWalked is set only after the last point, so later visits leave the player free at
  // the upper end.
  void walkDown() {
    monologue(kArriving, {0, 1});
    then([this] { follow(kUpperPath, {0, kViewOfLowerEnd.y}); });
    then([this] {
      standAt({718, 899}, camera());
      follow(kLowerPath, kViewOfLowerEnd);
    });
    then([this] { hopi.descentWalked = 1; });
    leaveRoom(Place::kCrypt);
  }

  // The pan is requested once for the whole path, while each point becomes a queued walk of its
  // own. The points are copied into the lambdas, which outlive the loop.
  void follow(std::span<const Common::Point> path, Common::Point view) {
    panCamera(view, 1, 16);
    for (const Common::Point point : path) then([=, this] { walkTo(point, kKeepFacing, Walk::kStraight); });
  }

  void lookAtWay(uint16 cue) { say(cue, actor().x > 899 ? 1 : 0); }

  float actorWalkSpeed() const override { return 5 * VelmoraRoomScene::actorWalkSpeed(); }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom7030{
    Scene7030::describe(), &createVelmoraRoom<Scene7030>, {Place::kPassageFromCrypt}};

}  // namespace Kestravel::Velmora
