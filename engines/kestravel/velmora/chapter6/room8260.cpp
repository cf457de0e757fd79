// The street above the boiler room in the finale. Another blast uncovers a gift for Didir.
#include "velmora/chapter4/boiler_street.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/inventory/finale_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace Boiler;
using namespace FinaleItem;

// Handles the street over the boiler room, both as a place to walk and as the view of the blast
// set off below. Entering for the blast plays it and returns to the boiler room. The find then
// goes through the stages uncovered, seen and taken, which decide its text and name. The stage is
// kept in the finale state, where the boiler room's lever reads it too.
enum Cue : uint16 { kTakingFind = 15 };
enum Sound : uint16 { kDownSound = 19, kUpSound = 20, kSteamSound = 31, kBlastSound = 32 };
constexpr uint8 kKnownFindName = 8;

struct Scene8260 final : BoilerStreet {
  using BoilerStreet::BoilerStreet;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8260, {
      .lookToStreet = says(1, 1),
      .toStreet = leavesTo(Place::kFinaleMainStreetFromBoiler),
      .goDown = runs(&BoilerStreet::climbDown, kDownSound, Place::kFinaleBoilerRoom),
      .lookAtFind = runs(&Scene8260::lookAtFind),
      .takeFind = runs(&Scene8260::takeFind),
      .lookToMap = says(16, 1),
      .toMap = leavesTo(Place::kFinaleMap),
    });
    room.ambience = {.effects = {kOutdoorLoop}};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    if (enteredAs() == Place::kFinaleBoilerStreetFromBelow) return climbUp(kUpSound);
    if (enteredAs() == Place::kFinaleBoilerStreetForBlast)
      return showBlast(kSteamSound, kBlastSound, _stage, Place::kFinaleBoilerRoomFromBlast);
    standAtWayIn(enteredAs() == Place::kFinaleBoilerStreetFromMap);
  }

  void lookAtFind() {
    tellViewer(14, _stage == kFindUncovered ? 0 : 1);
    if (_stage == kFindUncovered) _stage = kFindSeen;
  }

  void takeFind() {
    // Taking an unseen find looks at it first, so its description is never skipped and the stage
    // passes through kFindSeen.
    if (_stage == kFindUncovered) lookAtFind();
    say(kTakingFind, 0);
    then([this] {
      face(kDown);
      take(kGiftForDidir, _stage, kFindTaken);
      say(kTakingFind, 1);
    });
  }

  uint8 blastStage() const override { return _stage; }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    BoilerStreet::customizeHotspot(spot, item);
    // Runs after the base class so that this name wins. The comparison also covers the stages
    // after kFindSeen.
    if (spot.id == kFindSpot && _stage >= kFindSeen) spot.name = kKnownFindName;
  }

  // A reference, not a copy: writing to it changes the story state directly.
  uint8 &_stage = finale.finaleSteamBlastStage;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8260{
    Scene8260::describe(),
    &createVelmoraRoom<Scene8260>,
    {Place::kFinaleBoilerStreetFromBelow, Place::kFinaleBoilerStreetForBlast, Place::kFinaleBoilerStreetFromMap}};

}  // namespace Kestravel::Velmora
