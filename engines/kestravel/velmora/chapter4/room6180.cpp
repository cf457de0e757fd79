// The street before the saloon. The doors take a push the first time; Kevin's wrench lands here and is picked up.
#include "velmora/chapter4/saloon_street.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

constexpr uint16 kDoorsSound = 13;
constexpr Clip kPushingDoors{9, 42};  // chunk, frames

struct Scene6180 final : SaloonStreet {
  using SaloonStreet::SaloonStreet;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(6180, {
      .toStreet = leavesTo(Place::kMainStreetFromSaloon),
      .enterSaloon = runs(&Scene6180::useDoors),
      .lookAtLanding = runs(&Scene6180::remarkOnLanding, 4),
      .useLanding = runs(&Scene6180::remarkOnLanding, 5),
      .useSpotAtDoors = runs(&Scene6180::stepUpToDoors, Walk::kLoaded),
    });
    room.itemUses = {
      {.items = {kOtherHalfOfDidirsGift, kDevicePartFitting, kGiftForKevin, 16, kBucket, kDevicePart, kSecondDevicePart,
                 kThirdDevicePart, kStrapFitting},
       .on = kLandingSpot, .use = says(10)},
    };
    room.clips.push_back(kPushingDoors);
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Leaving the saloon has its own sequence; the arrival line is for the other entrances, and
    // sayOnce ties it to the visited flag.
    if (enteredAs() == Place::kSaloonStreetFromSaloon) return comeOutOfSaloon();
    sayOnce(kArriving, 0, town.saloonStreetVisited);
  }

  // The first use walks up, pushes and speaks before going in; later ones go straight to
  // enterSaloon.
  void useDoors() {
    if (town.saloonDoorsPassed) return enterSaloon();
    walkTo(kAtDoors, kUpRight, Walk::kLoaded);
    then([this] { play(kPushingDoors, {{0, 24}}); });
    then([this] {
      hold(kPushingDoors, 24).lips(12);
      say(3, 0);
    });
    // Resumes from the held frame 24 and jumps to 36, past the rest of the twelve mouth frames, 24
    // to 35, used while speaking.
    then([this] { play(kPushingDoors, {{24}, {36, 40}}); });
    then([this] {
      town.saloonDoorsPassed = 1;
      // The flag lets kSpotAtDoors exist in applyCustomHotspotState, so the maps must be refreshed
      // after it is set.
      updateMaps();
      enterSaloon();
    });
  }

  void enterSaloon() {
    walkTo(kInSaloon, kUpRight, Walk::kLoaded);
    leaveRoom(Place::kSaloon);
  }

  void comeOutOfSaloon() {
    // The actor starts inside the doors, at the point where enterSaloon ends, and each branch
    // below walks him on from there.
    placeActor(kInSaloon);
    // Tested first, so that picking up a wrench within reach takes precedence over merely noticing
    // one.
    if (_wrench == kWrenchInReach) return pickUpWrench();
    if (_landing == kWrenchLanded && !town.saloonStreetObjectRemarked) return noticeWrench();
    walkTo(kOutOfSaloon, kDownLeft, Walk::kLoaded);
  }

  void noticeWrench() {
    walkTo(kOutOfSaloon, kUpLeft, Walk::kLoaded);
    then([this] {
      say(kArriving, 1);
      walkTo(kAtLanding, kUpLeft, Walk::kLoaded);
    });
    // Set only after the walk to the landing spot; from then on comeOutOfSaloon no longer leads
    // here.
    then([this] {
      town.saloonStreetObjectRemarked = 1;
      tellViewer(kArriving, 2);
    });
  }

  // The landing state itself is the line number, so its values and the order of the lines must
  // stay matched.
  void remarkOnLanding(uint16 cue) { say(cue, _landing); }

  void pickUpWrench() {
    walkTo({434, 433}, kUpLeft, Walk::kLoaded);
    then([this] { say(kArriving, 3); });
    then([this] {
      face(kDown);
      take(kWrench, _wrench, kWrenchTaken);
      say(kArriving, 4);
    });
  }

  void applyCustomBackgroundPatches() override {
    // No patch at zero, the lying wrench while it is in reach, and the emptied spot in any other
    // state.
    if (_wrench) applyPatch(_wrench == kWrenchInReach ? kWrenchLying : kWrenchGone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    map.blockZones({kDoorwayZone});
    if (!town.saloonDoorsPassed) map.hotspot(kSpotAtDoors, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    // The variant applies only to a use without an item, and only once the landing state has left
    // zero.
    if (spot.id == kLandingSpot && !item && _landing) spot.useVariant = _landing == kWrenchLanded ? "wrench" : "pot";
  }
  bool adjustCustomWalkTargetToFloorMask(Common::Point &target) const override { return keepToStreet(target, 0); }
  void advanceCustomGameplayLoop(uint32) override { swingDoors(kDoorsSound); }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front) drawDoors(surface);
  }

  uint8 &_landing = town.saloonStreetObjectState, &_wrench = town.saloonStreetItemState;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6180{
    Scene6180::describe(), &createVelmoraRoom<Scene6180>, {Place::kSaloonStreetFromSaloon}};

}  // namespace Kestravel::Velmora
