// The basement with the safe. It opens when the player comes back from the dial with the combination set.
#include "velmora/chapter4/dial.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

// Plays the basement scene around the safe, whose dial is a place of its own. goToDial() and
// listenToDial() leave for it, and the way the player comes back decides which clip comeFromDial()
// runs backwards. If Dial::complete() then holds, openSafe() shows the opening, the first-time
// emptying and the closing, and resets the dial. During this _firstFrame links the player's clip
// with the safe drawn in drawCustomComposite().
enum Spot : uint8 { kWayUp = 2, kSafeSpot = 3, kDialSpot = 5 };
using enum Dial::Cue;
enum SafeFrame : uint8 { kShut = 0, kOpen = 44, kEmptied = 64 };
constexpr Clip kClimbingUp{5, 61}, kClimbingDown{6, 79}, kTryingSafe{7, 33};  // chunk, frames
constexpr Clip kToDial{8, 24}, kToDialWithAid{9, 36};
constexpr Clip kPlayerAtSafe{10, 112}, kSafe{11, 145};  // these two go frame by frame together
constexpr Common::Point kBelowHole{516, 314}, kOnWayUp{564, 286}, kAtSafe{462, 312};

const Film kShowingFind{.letter = 'F', .rows = {film::picture(146), film::lines(kListening, 10), film::waitSkip()}};

struct Scene6250 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // The walk area runs from x 462 to 516, which are the x values of kAtSafe and kBelowHole, so
    // moving either point outward needs new limits too.
    return {
      .number = 6250,
      .entry = kBelowHole,
      .hotspots = {
        {.id = 1, .walk = kBelowHole, .facing = kUpRight, .lookAt = kOnWayUp,
         .look = says(1), .use = says(2)},
        {.id = kWayUp, .walk = kBelowHole, .facing = kUpRight, .lookAt = kOnWayUp, .cursor = kExitUpRight,
         .look = says(5), .use = {kWalkAndFace, runs(&Scene6250::climbUp)}},
        {.id = kSafeSpot, .walk = kAtSafe, .facing = kUpLeft,
         .look = says(3), .use = {kWalkAndFace, runs(&Scene6250::trySafe)}},
        {.id = 4, .facing = kDown, .lookAt = {512, 599},
         .look = says(6), .use = says(6)},
        {.id = kDialSpot, .walk = kAtSafe, .facing = kUpLeft, .lookAt = {512, 599},
         .look = says(7), .use = {kWalkAndFace, runs(&Scene6250::goToDial)}},
      },
      .itemUses = {
        {.items = {kDialAid}, .on = kSafeSpot, .use = {kWalkAndFace, runs(&Scene6250::listenToDial)}},
        {.items = {kDialAid}, .on = kDialSpot, .use = {kWalkAndFace, runs(&Scene6250::listenToDial)}},
      },
      .lights = {{100, 100, 100}, {40, 40, 40}, {70, 70, 70}},
      .heights = {{.base = 190}},
      .walkArea = {.minX = 462, .maxX = 516},
      .actor = ActorKind::kFirst,
      .foregrounds = {{.chunk = 4}},
      .clips = {kClimbingUp, kClimbingDown, kTryingSafe, kToDial, kToDialWithAid, kPlayerAtSafe, kSafe},
      .ambience = {.mode = Ambience::kLoop, .cue = 21, .restart = true},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Every arrival other than plain kBasement counts as a return from the dial, so a further way
    // in would need its own test ahead of this.
    if (enteredAs() != Place::kBasement) return comeFromDial(enteredAs() == Place::kBasementFromListening);
    face(kDownLeft);
    play(kClimbingDown).sound(7, 45, 153);
    then([this] { sayOnce(kArriving, 0, town.basementVisited); });
  }

  void climbUp() {
    play(kClimbingUp);
    leaveRoom(Place::kUpperStreetFromBasement);
  }

  void trySafe() {
    play(kTryingSafe);
    then([this] { say(4, 0); });
  }

  void goToDial() {
    play(kToDial);
    leaveRoom(Place::kDial);
  }

  void listenToDial() {
    if (town.safeOpened) return say(kListening, 11);
    sayOnce(kListening, 0, town.safeItem7Tried);
    putItemAway();
    play(kToDialWithAid);
    leaveRoom(Place::kDialForListening);
  }

  void comeFromDial(bool listened) {
    placeActor(kAtSafe, kUpLeft);
    const Clip way = listened ? kToDialWithAid : kToDial;
    // Runs the clip that led to the dial backwards: frames 35 down to 0 with the aid, 23 down to 0
    // without.
    play(way, {{way.frames - 1, 0}});
    then([this, listened] {
      if (Dial::complete(town)) return openSafe();
      if (listened) return say(kListening, 7);
      if (!town.safeOpened) say(kByHand, 4);
    });
  }

  void openSafe() {
    moveSafe(kShut, kOpen).sound(24, 63);
    then([this] {
      holdSafe(kOpen).lips(12);
      town.safeOpened ? say(kByHand, 5) : say(kListening, 8);
    });
    // Checked while the steps are being queued, before the one in emptySafe() hands the flag to
    // take(). A later opening skips the emptying and goes from the held frame 44 straight to 65.
    if (!town.safeOpened) emptySafe();
    then([this] { moveSafe(65, 111).sound(23, 66); });
    then([this] {
      // Puts the dial back to its start, so the next visit to it begins anew.
      town.dialProgress = 0;
      town.dialPosition = VelmoraSaveState::kDialAtRest;
      say(kListening, 12);
    });
  }

  void emptySafe() {
    then([this] { moveSafe(56, kEmptied); });
    then([this] {
      take(kSafeFind, town.safeOpened);
      _audio.playMusicEffect(kFindTune, 255, 0);
      holdSafe(kEmptied);
      say(kListening, 9);
    });
    then([this] { playFilm(kShowingFind); });
  }

  Playback &moveSafe(uint8 first, uint8 last) {
    _firstFrame = first;
    return play(kPlayerAtSafe, {{first, last}});
  }

  Playback &holdSafe(SafeFrame frame) {
    _firstFrame = frame;
    return hold(kPlayerAtSafe, frame);
  }

  unsigned safeFrame() const {
    if (!playing(kPlayerAtSafe)) return kShut;
    // While the safe is held open the player's mouth picks the frame: lips(12) leaves room for 44
    // to 55, and emptySafe() goes on at 56. Other movements add the position in the clip, so 65 at
    // position 46 gives 111. A movement that started at 44 would be taken for speech.
    return _firstFrame + (_firstFrame == kOpen ? mouthOf(kPlayer) : animationPosition());
  }

  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front) drawClip(surface, kSafe, safeFrame());
  }

  uint8 _firstFrame = kShut;  // of what the player does at the safe
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6250{
    Scene6250::describe(), &createVelmoraRoom<Scene6250>, {Place::kBasementFromDial, Place::kBasementFromListening}};

}  // namespace Kestravel::Velmora
