// Before the workshop. From here the pot is thrown after Kevin's wrench, and there is one thing to find.
#include "velmora/chapter4/town_story.h"
#include "velmora/chapter4/workshop_front.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

// Adds the throwing of the pot and one find to the street scene that WorkshopFront supplies.
// describe() ties clicks and items to the methods below, which queue speech, clips and state
// changes with then(). Two references into town carry the progress: _landing tells what has landed
// in the saloon street, and _find runs from untouched through examined to taken. The background
// patch, the hotspot map and the hotspot's name are derived from _find.
enum Cue : uint16 { kThrowing = 23, kTakingFind = 26 };
constexpr uint8 kKnownFindName = 6;
constexpr uint16 kFindGonePatch = 11, kPotSound = 62;
constexpr Clip kThrowingClip{12, 49};  // chunk, frames

struct Scene6226 final : WorkshopFront {
  using WorkshopFront::WorkshopFront;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(6226, {
      .nearWay = Place::kWorkshopFromNearWay,
      .middleWay = Place::kWorkshopFromMiddleWay,
      .farWay = Place::kWorkshopFromFarWay,
      .lookAtStreet = says(21),
    });
    room.entry = kFromNearWay;
    room.hotspots.push_back({.id = kFindSpot, .walk = {857, 326}, .facing = kUpRight, .lookAt = {872, 312},
                             .look = runs(&Scene6226::lookAtFind), .use = {kWalkAndFace, runs(&Scene6226::takeFind)}});
    room.itemUses = {
      {.items = {kPot}, .on = kStreetSpot, .use = {kWalkAndFace, runs(&Scene6226::throwPot)}},
      {.items = {kAnyItem}, .on = kStreetSpot, .use = runs(&Scene6226::keepItem)},
    };
    room.clips = {kThrowingClip};
    room.ambience = {.mode = Ambience::kOnce, .cue = kFirstTownTune, .cues = kTownTunes, .restart = true};
    return room;
  }
  // clang-format on

  void keepItem() { say(24, _landing == kWrenchLanded ? 1 : 0); }

  void throwPot() {
    if (!_landing || !town.saloonStreetObjectRemarked) return say(kThrowing, 0);
    say(kThrowing, 1);
    then([this] { play(kThrowingClip); });
    then([this] {
      playSound(kPotSound);
      // The pot leaves the inventory only in the step after the clip, together with both town
      // states, so its sound, its loss and the new state of the street come as one.
      _inventory.remove(kPot);
      _landing = kPotLanded;
      town.saloonStreetItemState = kWrenchInReach;
      say(kThrowing, 2);
    });
  }

  void lookAtFind() { look(25, _find); }

  void takeFind() {
    // An untouched find is described first, so taking it straight away still brings the remark
    // that looking gives.
    if (_find == kUntouched) lookAtFind();
    say(kTakingFind, 0);
    then([this] {
      face(kDown);
      take(kWorkshopFrontFind, _find, kTaken);
      say(kTakingFind, 1);
    });
  }

  void applyCustomBackgroundPatches() override {
    if (_find == kTaken) applyPatch(kFindGonePatch);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (_find == kTaken) map.hotspot(kFindSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    if (spot.id == kFindSpot && _find == kExamined) spot.name = kKnownFindName;
  }
  // Hands back a reference, so whatever is chosen must outlive the call; a local Ambience would
  // not.
  const Ambience &ambience() const override { return town.kevinLeft ? kMusicLeftAlone : descriptor().ambience; }

  uint8 &_landing = town.saloonStreetObjectState, &_find = town.item30SpotState;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6226{Scene6226::describe(),
                                               &createVelmoraRoom<Scene6226>,
                                               {Place::kWorkshopFrontFromMiddleWay, Place::kWorkshopFrontFromNearWay}};

}  // namespace Kestravel::Velmora
