// The street before Didir's place; he can be seen from here. The first visit leads straight on to him.
#include "velmora/inventory/town_items.h"
#include "velmora/scene/props.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

enum Spot : uint8 { kWayToMap = 1, kWayToDidir = 2, kPartSpot = 4 };
enum Cue : uint16 { kTakingPart = 6 };
enum Patch : uint16 { kPartGone = 4, kFittingGone = 5 };
constexpr Speaker kDidir = kPartner;
constexpr Clip kDidirClip{6, 106};  // chunk, frames
constexpr Common::Point kTowardsDidir{402, 374};

struct Scene6130 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 6130,
      .entry = {268, 450},
      .hotspots = {
        {.id = kWayToMap, .walk = {0, 599}, .facing = kDownLeft, .lookAt = {-100, 599}, .cursor = kExitDownLeft,
         .look = runs(&Scene6130::lookBack), .use = {kWalk, leavesTo(Place::kTownMap)}},
        {.id = kWayToDidir, .walk = kTowardsDidir, .facing = kUpRight, .lookAt = {637, 237}, .cursor = kExitUpRight,
         .look = says(2), .use = {kWalk, leavesTo(Place::kDidirsPlace)}},
        {.id = 3, .walk = {491, 495}, .facing = kDownRight, .lookAt = {715, 540},
         .look = says(3), .use = saysOneOf(4, {0, 1})},
        {.id = kPartSpot, .walk = {486, 519}, .facing = kDownRight, .lookAt = {527, 550},
         .look = {kWalkAndFace, runs(&Scene6130::lookAtPart)}, .use = {kWalkAndFace, runs(&Scene6130::takePart)}},
        {.id = 5, .lookAt = {323, 544},
         .look = says(7), .use = says(8)},
      },
      .lights = {{100, 100, 100}, {100, 95, 90}, {80, 75, 70}},
      .heights = {{.perY = 1.02767f, .base = -160.573f}},
      .depth = {480, 599},
      .clips = {kDidirClip},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    if (enteredAs() == Place::kDidirsStreetFromDidir) return placeActor({401, 375}, kDownLeft);
    face(kUpRight);
    if (!town.didirMet) goOnToDidir();
  }

  void goOnToDidir() {
    say(0, 0);
    then([this] { walkTo(kTowardsDidir, kUpRight); });
    then([this] {
      town.didirMet = 1;
      leaveRoom(Place::kDidirsPlace);
    });
  }

  void lookBack() { say(1, town.streetEncounterSeen); }

  void lookAtPart() { look(5, _part); }

  void takePart() {
    if (_part == kUntouched) lookAtPart();
    say(kTakingPart, 0);
    then([this] {
      take(kUnfinishedPart, _part, kTaken);
      say(kTakingPart, 1);
    });
  }

  void applyCustomBackgroundPatches() override {
    if (_part == kTaken) applyPatch(kPartGone);
    if (_fitting == kTaken) applyPatch(kFittingGone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (_part == kTaken) map.hotspot(kPartSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    if (spot.id == kPartSpot && _part != kUntouched) spot.look.approach = kTurn;
  }
  void advanceCustomGameplayLoop(uint32) override { _didir.update(now(), _random, _audio); }
  void drawCustomComposite(Graphics::Surface &surface, bool front) override {
    if (!front) drawClip(surface, kDidirClip, _didir.frame(speaker() == kDidir, speechFrame()));
  }

  uint8 &_part = town.item29State, &_fitting = town.item31State;
  DidirAnimation _didir{DidirAnimation::kFromAfar, Chapter::kTown};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6130{
    Scene6130::describe(), &createVelmoraRoom<Scene6130>, {Place::kDidirsStreetFromDidir}};

}  // namespace Kestravel::Velmora
