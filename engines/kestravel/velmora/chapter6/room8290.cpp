// Joshua's place in the finale. The player finds it empty, looks around and goes back.
#include "velmora/chapter4/joshuas_place.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

// Plays one fixed script without any choice: the player walks in, remarks on the empty place,
// looks around and walks back to the map. Each step is queued and starts when the one before is
// done. No story flag is set here; the map sees to it that the place is visited once.
enum Cue : uint16 { kNobodyHere = 0 };
constexpr uint16 kGestureAction = 187, kGestureFrames = 13;
constexpr Common::Point kWayToMap{1739, 451};

struct Scene8290 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  static VelmoraRoom describe() {
    VelmoraRoom room = describeJoshuasPlace(8290, kWayToMap);
    room.ambience = {.effects = {kOutdoorLoop}};
    room.camera = {.minX = 716};
    return room;
  }

  void runCustomEntrySequence() override {
    face(kDownLeft);
    walkTo(kArrivalAtJoshuas, kDownLeft, Walk::kStraight);
    then([this] { say(kNobodyHere, 50); });
    then([this] {
      face(kDown);
      // 13 frames at 60 ms each, about 0.8 seconds.
      playActor(kGestureAction, kGestureFrames).ms(60);
    });
    then([this] { say(kNobodyHere, 51); });
    then([this] { lookAround(); });
    then([this] { say(kNobodyHere, 52); });
    then([this] { walkTo(kWayToMap, kDownRight, Walk::kStraight); });
    leaveRoom(Place::kFinaleMap);
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8290{Scene8290::describe(), &createVelmoraRoom<Scene8290>, {}};

}  // namespace Kestravel::Velmora
