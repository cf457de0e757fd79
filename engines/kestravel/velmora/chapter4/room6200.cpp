// The room before the jail. There is fuel to take, and a key opens the back door.
#include "velmora/chapter4/back_door_room.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

enum Cue : uint16 { kAboutDoor = 2, kTakingFuel = 5, kUnlocking = 12 };
constexpr uint8 kFuelSpot = 4;
constexpr Clip kUnlockingClip{7, 47};  // chunk, frames
// The same cue and volume as the room's own ambience, but with a restart; ambience() picks between
// the two.
const Ambience kNewTune{.mode = Ambience::kLoop, .cue = kJailMusic, .volume = 191, .restart = true};

struct Scene6200 final : BackDoorRoom {
  using BackDoorRoom::BackDoorRoom;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(6200, {
      .fromJail = Place::kBackDoorRoomFromJail,
      .toStreet = leavesTo(Place::kMainStreetFromBackDoor),
      .lookAtDoor = runs(&Scene6200::lookAtDoor),
      .useDoor = runs(&Scene6200::tryDoor),
    });
    room.hotspots.push_back({.id = kFuelSpot, .walk = {536, 504}, .facing = kUp, .lookAt = {536, 425},
                             .look = says(4), .use = {kWalkAndFace, runs(&Scene6200::takeFuel)}});
    room.itemUses = {{.items = {kBackDoorKey}, .on = kDoorSpot, .use = {kWalkAndFace, runs(&Scene6200::unlockDoor)}}};
    room.clips.push_back(kUnlockingClip);
    room.ambience = {.mode = Ambience::kLoop, .cue = kJailMusic, .volume = 191};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Only the plain entrance counts, so a player who comes out of the jail does not notice a door
    // he has just used.
    if (enteredAs() == Place::kBackDoorRoom && !town.backDoorNoticed) noticeDoor();
  }

  void noticeDoor() {
    face(kDownLeft);
    say(kArriving, 0);
    then([this] { walkTo(kAtDoor, kUp); });
    then([this] {
      say(kArriving, 1);
      town.backDoorNoticed = 1;
    });
  }

  void takeFuel() { pickUp(kTakingFuel, kFuel, town.item14Taken); }

  void lookAtDoor() {
    if (!town.sushiAnswer19Heard) return say(kAboutDoor, 2);
    say(kAboutDoor, town.backDoorOpen ? 0 : 1);
  }

  void tryDoor() { town.backDoorOpen ? goThroughDoor(Place::kJail) : say(3, 0); }

  // With the door already open the key acts like a plain use and stays in the inventory.
  void unlockDoor() {
    if (town.backDoorOpen) return goThroughDoor(Place::kJail);
    putItemAway();
    say(kUnlocking, 0);
    then([this] {
      // Both tracks last 47 steps: frame 0 and then 0 to 45, beside 21 steps of frame 0 and then
      // the door's 0 to 25. The door leaves frame 0 at position 22, just where the second sound
      // falls.
      play(kUnlockingClip, {{0}, {0, 45}}).over(kDoorClip, {times(21, {0}), {0, 25}}).sound(13, 58).sound(22, 59);
    });
    // The door counts as open only after the clip; from then on drawCustomComposite shows it so,
    // and the key is used up.
    then([this] {
      town.backDoorOpen = 1;
      _inventory.remove(kBackDoorKey);
      say(kUnlocking, 1);
    });
  }

  void applyCustomBackgroundPatches() override {
    if (town.item14Taken) applyPatch(kFuelGonePatch);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    map.keepZones(kFloorZone, kFloorZone);
    if (town.item14Taken) map.hotspot(kFuelSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id == kDoorSpot && !item && town.backDoorOpen) spot.useVariant = "open";
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    // The unlocking animation draws the door clip itself, so the resting frame must keep out of
    // its way.
    if (!front && !drawingRoomAnimation()) drawClip(surface, kDoorClip, town.backDoorOpen ? kDoorOpen : kDoorShut);
  }
  const Ambience &ambience() const override {
    // By the plain entrance the music starts afresh; from the jail, which has the same cue, the
    // descriptor's ambience asks for no restart.
    return enteredAs() == Place::kBackDoorRoom ? kNewTune : descriptor().ambience;
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6200{
    Scene6200::describe(), &createVelmoraRoom<Scene6200>, {Place::kBackDoorRoomFromJail}};

}  // namespace Kestravel::Velmora
