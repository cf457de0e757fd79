// The map of the town in the finale. Joshua's place can be visited once; the trailer appears with the lead to it.
#include "velmora/chapter4/town_map.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownMap;

// Turns story flags into what the town map shows and where it leads. Joshua's mark stays until his
// place has been visited, while the trailer has neither mark nor hotspot until Saturn has given
// the lead. Both are worked out from the finale state, so the map keeps nothing of its own.
enum Cue : uint16 { kGoingToTrailer = 5 };
enum Patch : uint16 { kJoshuaMark = 3, kTrailerMark = 4 };

struct Scene8350 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8350, {512, 300}, {
      .townsEnd = says(3),
      .mainStreet = leavesTo(Place::kFinaleMainStreet),
      .didirsStreet = leavesTo(Place::kFinaleDidirsStreet),
      .joshua = runs(&Scene8350::goToJoshua),
      .boilerStreet = leavesTo(Place::kFinaleBoilerStreetFromMap),
    });
    room.hotspots.push_back({.id = kTrailer, .cursor = kExitUpLeft, .use = runs(&Scene8350::goToTrailer)});
    room.ambience = {.effects = {kOutdoorLoop}};
    return room;
  }
  // clang-format on

  void goToJoshua() {
    // The flag is set before leaving, and its old value decides: the first click goes there, later
    // ones only get a remark.
    if (std::exchange(finale.mapVisit8290Done, 1)) return say(4, 0);
    leaveRoom(Place::kFinaleJoshuasPlace);
  }

  void goToTrailer() {
    if (finale.trailerLead == kLeadHeard) {
      say(kGoingToTrailer, 0);
      finale.trailerLead = kLeadFollowed;
    }
    // Checked after the lead, so a first trip with visitors there has both lines spoken, 0 and
    // then 1.
    if (!visitorsAtTrailer(finale)) return leaveRoom(Place::kOutsideTrailer);
    say(kGoingToTrailer, 1);
    leaveRoom(Place::kOutsideTrailerForOverhearing);
  }

  void applyCustomBackgroundPatches() override {
    if (!finale.mapVisit8290Done) applyPatch(kJoshuaMark);
    if (finale.trailerLead) applyPatch(kTrailerMark);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (!finale.trailerLead) map.hotspot(kTrailer, kNoHotspot);
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8350{Scene8350::describe(), &createVelmoraRoom<Scene8350>, {}};

}  // namespace Kestravel::Velmora
