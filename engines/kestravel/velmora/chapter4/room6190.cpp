// The upper street, with two things to find. The catapult's loaded shot opens a way down into the basement.
#include "velmora/chapter4/town_story.h"
#include "velmora/chapter4/upper_street.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

enum Cue : uint16 { kTakingFind = 10, kTakingAddition = 12 };
constexpr uint8 kBasementName = 9;
constexpr Clip kClimbingDown{6, 24};  // chunk, frames

struct Scene6190 final : UpperStreet {
  using UpperStreet::UpperStreet;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(6190, {
      .toStreet = leavesTo(Place::kMainStreetFromAbove),
      .lookAtHole = runs(&Scene6190::lookAtHole),
      .useHole = runs(&Scene6190::climbDown),
      .useScenery = runs(&Scene6190::tryScenery),
      .lookAtHidingPlace = runs(&Scene6190::lookAtHidingPlace),
      .useHidingPlace = runs(&Scene6190::searchHidingPlace),
      .takeAddition = runs(&Scene6190::takeAddition),
      .toForeground = kWalkAndFace,
    });
    room.hotspots.push_back({.id = kFindSpot, .walk = kAtHidingPlace, .facing = kUpLeft, .lookAt = kInHidingPlace,
                             .look = says(9), .use = {kWalkAndFace, runs(&Scene6190::takeFind)}});
    room.clips.push_back(kClimbingDown);
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Brings an earlier visit up to date once the catapult has been fired. A first visit, still at
    // zero, is left for lookAboutStreet or discoverHole to mark.
    if (_visit && town.catapultState) _visit = kAfterShot;
    if (enteredAs() == Place::kUpperStreetFromBasement) return climbOut();
    // Comes before the general look round: finding the hole on a first visit replaces it for good,
    // since discoverHole marks the street as visited.
    if (holeOpen() && !town.shotLandingSeen) return discoverHole();
    _visit ? walkTo(kMiddle, kUpLeft) : lookAboutStreet();
  }

  void lookAboutStreet() {
    walkTo({1075, 330}, kUpLeft);
    then([this] { say(kArriving, 0); });
    then([this] { walkTo(kMiddle, kUpLeft); });
    then([this] {
      say(kArriving, 1);
      _visit = town.catapultState ? kAfterShot : kBeforeShot;
    });
  }

  void tryScenery() { say(6, town.sushiAnswer26Heard); }

  void lookAtHidingPlace() {
    // The line is chosen by the find's state before uncoverFind advances it, so the first look
    // gets the line for an untouched find.
    say(7, _find);
    uncoverFind();
  }

  void searchHidingPlace() {
    say(8, _find == kTaken ? 1 : 0);
    uncoverFind();
  }

  void uncoverFind() {
    // Only an untouched find advances, so a taken one is not brought back; updateMaps then lets
    // the find's own hotspot appear.
    if (_find == kUntouched) _find = kExamined;
    updateMaps();
  }

  void takeFind() { pickUp(kTakingFind, kUpperStreetFind, _find, kTaken); }

  void takeAddition() {
    if (town.item32Taken) return say(kTakingAddition, 2);
    take(kFirstAddition, town.item32Taken);
    say(kTakingAddition, 1);
  }

  void discoverHole() {
    walkTo(kAtHole, kUp);
    then([this] {
      town.shotLandingSeen = 1;
      _visit = kAfterShot;
      say(kArriving, 2);
    });
  }

  void lookAtHole() { say(2, holeOpen() ? 1 : 0); }

  // Without a hole there is just a line. Otherwise a remark is made as long as the basement is
  // unvisited, and clip and exit are queued behind it.
  void climbDown() {
    if (!holeOpen()) return say(3, 0);
    if (!town.basementVisited) say(4, 0);
    then([this] { play(kClimbingDown); });
    leaveRoom(Place::kBasement);
  }

  void climbOut() {
    placeActor(kOnHole, kDown);
    play(kClimbingOut).footsteps({4, 14, 19, 22}, 3, 553, 128);
    // Queued behind the clip, so the new tune begins when the actor is out.
    then([this] { _audio.playMusic(anyTownTune(_random), false); });
  }

  // Only a loaded shot makes the hole; any other nonzero state counts as a mere first hit in the
  // patches below.
  bool holeOpen() const { return town.catapultState == kFiredLoaded; }

  void applyCustomBackgroundPatches() override {
    if (town.catapultState) applyPatch(holeOpen() ? kHole : kFirstHit);
    if (town.item32Taken) applyPatch(kAdditionGone);
    if (_find == kTaken) applyPatch(kFindGone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (!town.catapultState) map.hotspot(kHoleSpot, kNoHotspot);
    // The find and its hiding place share one spot: outside the examined state the hiding place
    // answers for it.
    if (_find != kExamined) map.hotspot(kFindSpot, kHidingPlace);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    // Until the hole is open the spot keeps the name and approach from its description. The
    // variant is for a use with no item in hand.
    if (spot.id != kHoleSpot || !holeOpen()) return;
    spot.name = kBasementName;
    spot.use.approach = kWalkAndFace;
    if (!item) spot.useVariant = "basement";
  }

  uint8 &_visit = town.room6190VisitState, &_find = town.item20State;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6190{
    Scene6190::describe(), &createVelmoraRoom<Scene6190>, {Place::kUpperStreetFromBasement}};

}  // namespace Kestravel::Velmora
