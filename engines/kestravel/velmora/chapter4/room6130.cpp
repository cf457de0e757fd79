// The street before Didir's place; he can be seen from here. The first visit leads straight on to him.
#include "velmora/chapter4/didir.h"
#include "velmora/chapter4/didirs_street.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

enum Cue : uint16 { kTakingPart = 6 };

struct Scene6130 final : DidirsStreet {
  using DidirsStreet::DidirsStreet;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(6130, {
      .lookBack = runs(&Scene6130::lookBack),
      .toMap = leavesTo(Place::kTownMap),
      .lookAhead = says(2),
      .toDidir = leavesTo(Place::kDidirsPlace),
      .useRightScenery = saysOneOf(4, {0, 1}),
      .useLeftScenery = says(8),
    });
    room.hotspots.push_back({.id = kPartSpot, .walk = {486, 519}, .facing = kDownRight, .lookAt = {527, 550},
                             .look = {kWalkAndFace, runs(&Scene6130::lookAtPart)},
                             .use = {kWalkAndFace, runs(&Scene6130::takePart)}});
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Coming back from Didir only sets the actor down; every other arrival turns him and, before
    // the first meeting, sends him on.
    if (enteredAs() == Place::kDidirsStreetFromDidir) return placeActor(kBackFromDidir, kDownLeft);
    face(kUpRight);
    if (!town.didirMet) goOnToDidir();
  }

  void goOnToDidir() {
    say(kArriving, 0);
    then([this] { walkTo(kTowardsDidir, kUpRight); });
    // The flag is set in the same step that leaves, so the player is sent on just once.
    then([this] {
      town.didirMet = 1;
      leaveRoom(Place::kDidirsPlace);
    });
  }

  // The flag from the meeting on the main street serves as line number, 0 before it and 1 after.
  void lookBack() { say(1, town.streetEncounterSeen); }

  void lookAtPart() { look(5, _part); }

  void takePart() {
    // Taking a part not yet looked at describes it first, through the same method as the look.
    if (_part == kUntouched) lookAtPart();
    pickUp(kTakingPart, kUnfinishedPart, _part, kTaken);
  }

  void applyCustomBackgroundPatches() override {
    if (_part == kTaken) applyPatch(kPartGone);
    // The fitting is taken in room 6090, but it shows from here too, so its absence must be
    // patched in both rooms.
    if (_fitting == kTaken) applyPatch(kFittingGone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (_part == kTaken) map.hotspot(kPartSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    // Once the part is known, a look needs only a turn towards it instead of the walk set in
    // describe.
    if (spot.id == kPartSpot && _part != kUntouched) spot.look.approach = kTurn;
  }
  void advanceCustomGameplayLoop(uint32) override { _didir.update(now(), _random, _audio); }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    // Didir belongs to the back pass here, without the choice of pass that room 6090 makes.
    if (!front) drawClip(surface, kDidirClip, _didir.frame(speaker() == kDidir, speechFrame()));
  }

  uint8 &_part = town.item29State, &_fitting = town.item31State;
  DidirAnimation _didir{DidirAnimation::kFromAfar, Chapter::kTown};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6130{
    Scene6130::describe(), &createVelmoraRoom<Scene6130>, {Place::kDidirsStreetFromDidir}};

}  // namespace Kestravel::Velmora
