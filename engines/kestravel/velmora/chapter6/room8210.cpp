// The jail in the finale. After the scene with the picture in the saloon, a search turns up one more thing.
#include "velmora/chapter4/jail.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/finale_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

constexpr uint16 kFrameTime = 60;
constexpr uint32 kShortestSound = 80, kLongestSound = 2000;

// Jail supplies the room and this scene the search: reach in, rummage twice with a different sound
// each time, then find the thing or nothing.
struct Scene8210 final : Jail {
  using Jail::Jail;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8210, {
      .leave = leavesTo(Place::kFinaleBackDoorRoomFromJail),
      .search = runs(&Scene8210::search),
      .toRightSpot = Walk::kLoaded,
    });
    room.walkArea = {.minX = 67, .maxX = 869};
    room.ambience = {.mode = Ambience::kAgain, .cue = kJailMusic, .volume = 191};
    return room;
  }
  // clang-format on

  void search() {
    say(kSearching, 1);
    // Frame 0 is shown twice before the arm goes down, which gives a short pause at the start.
    then([this] { play(kSearchClip, {{0}, {0, kReachingIn}}).ms(kFrameTime); });
    then([this] { rummage(25, 255); });
    then([this] { rummage(26, 204); });
    then([this] { endSearch(); });
  }

  void rummage(uint16 sound, uint8 volume) {
    playSound(sound, volume);
    hold(kSearchClip, kReachingIn);
    wait(kShortestSound);
    // The time is taken when rummage is called, so the 2000 ms include the 80 ms above. The first
    // wait keeps the pose up even if no sound starts, and the limit ends it if one goes on too
    // long. Unsigned subtraction stays right when the clock wraps round.
    waitUntil([this, since = now()] { return !_audio.effectPlaying(0) || now() - since >= kLongestSound; });
  }

  void endSearch() {
    // The order of the two tests matters: the item is not added before the picture scene. If
    // adding it fails, the search ends like one that found nothing.
    if (finale.pictureSceneSeen && _inventory.add(kJailFind)) return say(kSearching, 5);
    findNothing();
    then([this] { play(kSearchClip, {{kReachingIn}, {kReachingIn, 27}}).ms(kFrameTime); });
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8210{Scene8210::describe(), &createVelmoraRoom<Scene8210>, {}};

}  // namespace Kestravel::Velmora
