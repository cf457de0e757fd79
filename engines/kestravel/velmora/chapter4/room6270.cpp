// The way from the town to Joshua's place. The player walks up into the picture, has a word to say and goes on.
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

struct Scene6270 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 6270,
      .size = {1024, 700},
      .entry = {133, 699},
      .lights = {{100, 100, 100}, {80, 70, 70}},
      .heights = {{.perY = 0.14925373f, .base = 225.67165f}},
      .pictureHeight = 600,
      .camera = {.maxY = 0},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    walkTo({341, 498}, kUpRight);
    then([this] { town.tallViewSeen ? remarkNowAndThen() : takeInView(); });
    then([this] { walkTo({336, 503}); });
    leaveRoom(Place::kJoshuasPlaceFromTown);
  }

  void takeInView() {
    say(kArriving, 0);
    then([this] {
      tellViewer(kArriving, 1);
      town.tallViewSeen = 1;
    });
  }

  void remarkNowAndThen() {
    if (random(4) == 0) say(kArriving, 2);
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6270{Scene6270::describe(), &createVelmoraRoom<Scene6270>, {}};

}  // namespace Kestravel::Velmora
