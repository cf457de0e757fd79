// The character at the town's end, seen close for the length of one line.
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

// The last twelve frames, 29 to 40, serve the mouth through lips(12), which is why the approach
// stops at 29.
constexpr Clip kCloseUp{1, 41};  // chunk, frames
constexpr int kNearest = 29;

struct Scene6030 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  static VelmoraRoom describe() {
    return {
        .number = 6030,
        .entry = {512, 500},
        .actor = ActorKind::kNone,
        .clips = {kCloseUp},
        .archive = 3,
        .texts = 608,
        .mask = 0,
    };
  }

  void runCustomEntrySequence() override {
    play(kCloseUp, {{0, kNearest}}).ms(60);
    then([this] {
      // Both talk entrances lead to the one fixed line of cue 3; the remaining ones get a random
      // pick from cue 2.
      const bool talking = enteredAs() == Place::kCloseUpForTalk || enteredAs() == Place::kCloseUpForTalkUnused;
      talking ? say(3, 0) : say(2, random(3));
      hold(kCloseUp, kNearest).lips(12);
    });
    // Backs out through the same frames in reverse, starting at the held one so that the picture
    // does not jump.
    then([this] { play(kCloseUp, {{kNearest, 0}}).ms(60); });
    leaveRoom(Place::kTownsEndFromCloseUp);
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6030{
    Scene6030::describe(),
    &createVelmoraRoom<Scene6030>,
    {Place::kCloseUpForTalk, Place::kCloseUpUnused, Place::kCloseUpForTalkUnused}};

}  // namespace Kestravel::Velmora
