// The street before the saloon in the finale. While the gangsters are in town, Didir can be seen waiting.
#include "velmora/chapter4/didir.h"
#include "velmora/chapter4/saloon_street.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/inventory/finale_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

constexpr uint16 kDoorsSound = 16;
constexpr Clip kDidirClip{12, 107};  // chunk, frames

// SaloonStreet supplies the place and the doors, and this scene adds its exits, its two scripted
// entrances and Didir. He is animated and drawn only while gangstersInTown is set.
struct Scene8180 final : SaloonStreet {
  using SaloonStreet::SaloonStreet;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8180, {
      .toStreet = leavesTo(Place::kFinaleMainStreetFromSaloon),
      .enterSaloon = runs(&Scene8180::enterSaloon, Place::kFinaleSaloon),
      .lookAtLanding = says(4, 2),
      .useLanding = says(5, 2),
      .useSpotAtDoors = runs(&Scene8180::stepUpToDoors, Walk::kPath),
    });
    room.itemUses = {
      {.items = {8, kGiftForDidir, kGangstersBelonging, kRecorder}, .on = kLandingSpot, .use = says(10)},
    };
    // This narrows the first height rule to y up to 518. It relies on describePlace having filled
    // the list, since front() on an empty one is undefined.
    room.heights.front().where = {.maxY = 518};
    room.clips.push_back(kDidirClip);
    // The assignment replaces the whole ambience. Only the cue of kOutdoorLoop is taken over, at a
    // volume of 26.
    room.ambience = {.effects = {{.cue = kOutdoorLoop.cue, .volume = 26, .channel = 2}}};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // A visit has one entrance, so at most one of these runs. A plain arrival runs neither.
    if (enteredAs() == Place::kFinaleSaloonStreetFromSaloon) comeOutOfSaloon();
    if (enteredAs() == Place::kFinaleSaloonStreetFromRutger) goBackForVisit();
  }

  // The goal is a parameter because the same walk serves the ordinary way in and the visit that
  // follows the return from Rutger.
  void enterSaloon(Place::Id as) {
    walkTo(kInSaloon, kUpRight);
    leaveRoom(as);
  }

  void comeOutOfSaloon() {
    placeActor(kInSaloon);
    walkTo(kOutOfSaloon, kDownLeft);
  }

  void goBackForVisit() {
    placeActor({637, 535}, kDown);
    say(20, 0);
    // The walk is queued, so the player finishes the line before turning to the doors.
    then([this] { enterSaloon(Place::kFinaleSaloonForVisit); });
  }

  void applyCustomBackgroundPatches() override { applyPatch(kWrenchGone); }
  void applyCustomHotspotState(RoomMap &map) override { map.blockZones({kDoorwayZone}); }
  bool adjustCustomWalkTargetToFloorMask(Common::Point &target) const override { return keepToStreet(target, 2); }
  void advanceCustomGameplayLoop(uint32) override {
    // The doors are kept moving whether or not Didir is there.
    swingDoors(kDoorsSound);
    if (finale.gangstersInTown) _didir.update(now(), _random, _audio);
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return;
    // What is drawn later covers what came before, so the doors lie over Didir wherever the two
    // overlap.
    if (finale.gangstersInTown) drawClip(surface, kDidirClip, _didir.frame(false, 0));
    drawDoors(surface);
  }

  DidirAnimation _didir{DidirAnimation::kFromAfar, Chapter::kFinale};
};

}  // namespace

// Both listed places have a script of their own in runCustomEntrySequence.
extern const VelmoraRoomEntry kVelmoraRoom8180{
    Scene8180::describe(),
    &createVelmoraRoom<Scene8180>,
    {Place::kFinaleSaloonStreetFromSaloon, Place::kFinaleSaloonStreetFromRutger}};

}  // namespace Kestravel::Velmora
