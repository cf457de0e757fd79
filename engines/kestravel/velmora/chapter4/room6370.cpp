// The hotel. Sushi comes to the door and answers questions; after the talk the player goes back to the street.
#include "velmora/chapter4/hotel.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

// A question and its answer share a line number, counted from these two cues.
enum Cue : uint16 { kAsks = 80, kAnswers = 90 };
constexpr Speaker kSushi = kPartner;
constexpr Clip kSushiClip{4, 88};  // chunk, frames
constexpr uint8 kAtDoor = 63;      // her frame

struct Scene6370 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  static VelmoraRoom describe() {
    VelmoraRoom room = describeHotel(6370);
    room.clips = {kSushiClip};
    return room;
  }

  void runCustomEntrySequence() override {
    town.streetEncounterSeen = 1;
    walkTo({1292, 689}, kUpLeft, Walk::kStraight);
    then([this] { play(kSushiClip, {{0, kAtDoor}}).showActor().sound(24, 12); });
    // The clip stops at the frame that pose() then takes over, so Sushi stands still when the
    // animation ends. The composite leaves her out while the room animation is drawn, or she would
    // appear twice.
    then([this] {
      _sushi.pose(kAtDoor);
      if (!town.sushiMet) return meetSushi();
      exchange(kAsks, {11, 12});
      questionSushi();
    });
  }

  void meetSushi() {
    say(kAnswers, 0, kSushi);
    exchange(kAsks, 1);
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = 2, .answer = 2, .move = Move::kEnd},
      {.line = 3, .answer = 3, .move = Move::kEnd},
      {.line = 4, .answer = 4, .move = Move::kEnd},
    });
    // clang-format on
    afterConversation([this] {
      exchange(kAsks, {5, 10});
      questionSushi();
    });
  }

  void questionSushi() {
    enum Page : uint8 { kFirstTopic = 10, kSecondTopic = 11, kUpperStreet = 12, kBackDoor = 13 };
    const int opening = town.sushiMet ? 14 : 13;
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = opening, .answer = opening, .once = true, .move = Move::kDeeper},
      {.line = 15, .answer = 15, .once = true,
       .effect = [this] { say(kAnswers, 6, kSushi); exchange(kAsks, {7, 8}); }},
      {.line = 17, .answer = 17, .once = true, .move = Move::kDeeper, .next = 1},
      {.line = 18, .answer = 18, .once = true, .move = Move::kDeeper, .next = 2,
       .offered = town.sushiAnswer22Heard && town.room6190VisitState},
      {.line = 19, .answer = 19, .once = true, .move = Move::kDeeper, .next = 3, .offered = town.backDoorNoticed != 0,
       .effect = [this] { town.sushiAnswer19Heard = 1; }},
      {.line = 20, .answer = 20, .move = Move::kEnd},

      {.page = kFirstTopic, .line = 21, .answer = 21, .once = true},
      {.page = kFirstTopic, .line = 22, .answer = 22, .once = true, .effect = [this] { town.sushiAnswer22Heard = 1; }},
      {.page = kFirstTopic, .line = 23, .answer = 23, .once = true},
      {.page = kFirstTopic, .line = 24, .answer = 24, .move = Move::kBack},

      {.page = kSecondTopic, .line = 25, .answer = 25, .once = true, .move = Move::kBack},

      {.page = kUpperStreet, .line = 26, .answer = 26, .once = true, .move = Move::kBack,
       .offered = !town.item7Findable, .effect = [this] { town.sushiAnswer26Heard = 1; }},
      {.page = kUpperStreet, .line = 27, .answer = 27, .once = true, .move = Move::kBack,
       .offered = town.item7Findable != 0},

      {.page = kBackDoor, .line = 28, .answer = 28, .once = true},
      {.page = kBackDoor, .line = 29, .answer = 29, .once = true},
      {.page = kBackDoor, .line = 30, .answer = 30, .once = true},
      {.page = kBackDoor, .line = 31, .answer = 31, .move = Move::kBack},
    });
    // clang-format on
    afterConversation([this] { takeLeave(); });
  }

  void takeLeave() {
    town.sushiMet = 1;
    _audio.playMusic(20, true);
    // Frame 87 is the last of her 88.
    _sushi.move(79, 87, 87);
    walkTo(kHotelStreetDoor, kUpRight, Walk::kStraight);
    leaveRoom(Place::kMainStreetFromHotel);
  }

  void advanceCustomGameplayLoop(uint32) override { _sushi.update(now(), _random); }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front && !drawingRoomAnimation()) drawClip(surface, kSushiClip, _sushi.frame(mouthOf(kSushi)));
  }

  Figure _sushi;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6370{Scene6370::describe(), &createVelmoraRoom<Scene6370>, {}};

}  // namespace Kestravel::Velmora
