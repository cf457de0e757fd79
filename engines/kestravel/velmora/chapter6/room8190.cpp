// The upper street in the finale. Nothing is left to do here.
#include "velmora/chapter4/upper_street.h"
#include "velmora/chapter6/finale_story.h"

namespace Kestravel::Velmora {
namespace {

// Nearly everything here is a spoken reply set in describe. The scene's own work is the two ways
// of arriving, and patches and a hotspot that show things as already taken.
struct Scene8190 final : UpperStreet {
  using UpperStreet::UpperStreet;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8190, {
      .toStreet = leavesTo(Place::kFinaleMainStreetFromAbove),
      .lookAtHole = says(2, 1),
      .useHole = {kWalkAndFace, says(4, 1)},
      .useScenery = says(6, 1),
      .lookAtHidingPlace = says(7, 2),
      .useHidingPlace = says(8, 1),
      .takeAddition = says(12, 2),
      .toForeground = kTurn,
    });
    room.ambience = {.effects = {kOutdoorLoop}};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // The return matters: without it, the walk to the middle would be queued after the climb as
    // well.
    if (enteredAs() == Place::kFinaleUpperStreetFromBasement) return climbOut();
    face(kUpLeft);
    walkTo(kMiddle, kUpLeft);
  }

  void climbOut() {
    placeActor(kOnHole, kDown);
    play(kClimbingOut);
  }

  void applyCustomBackgroundPatches() override {
    // These patches depend on no flag, so the street looks the same on each visit.
    for (const Patch patch : {kHole, kAdditionGone, kFindGone}) applyPatch(patch);
  }
  // With the find patched away, its spot acts as the hiding place behind it.
  void applyCustomHotspotState(RoomMap &map) override { map.hotspot(kFindSpot, kHidingPlace); }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8190{
    Scene8190::describe(), &createVelmoraRoom<Scene8190>, {Place::kFinaleUpperStreetFromBasement}};

}  // namespace Kestravel::Velmora
