// The crypt. Its door takes the key only once a missing part is fitted, and shuts for good after the player's visit.
#include "velmora/inventory/hopi_items.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace HopiItem;

// clang-format off
enum Spot : uint8 {
    kDoor = 1, kLock = 2, kWayToPassage = 3, kWayIn = 4, kPartSpot = 5, kOpenedDoor = 6,  // the last only in the mask
};
// clang-format on
enum Cue : uint16 { kAboutCrypt = 0, kAboutLock = 3, kTakingPart = 9, kFitting = 10, kUnlocking = 11, kInside = 20 };
// fitPart, unlock and comeOut move the door forward one stage each, and waitForDoor delays the
// last two until the door has stopped moving.
enum DoorStage : uint8 { kLocked, kPartFitted, kOpen, kShutAgain };
constexpr Clip kDoorClip{4, 49}, kPickUp{5, 19}, kTryKey{6, 44}, kUnlock{7, 29}, kFit{8, 27};  // chunk, frames
constexpr uint8 kShutFrame = 0, kOpenFrame = 48;
constexpr Common::Point kAtPassage{0, 599}, kAtDoor{446, 486}, kOnDoor{510, 451}, kBehindDoor{705, 340};

// clang-format off
const Film kVisitFilm{.letter = 'G', .rows = {
    film::load(3), film::effect(32), film::play(0, 511),
    film::speak(kInside, 0, kFirstPortrait).still2(512),
    film::speak(kInside, 1, kSecondPortrait, kMouthClosed).still2(513),
    film::speak(kInside, 2, kSecondPortrait).still2(513),
    film::speak(kInside, 3, kSecondPortrait, kMouthClosed).still2(513),
    film::speak(kInside, 4, kSecondPortrait).still2(513),
    film::effect(33), film::play(524, 608).cut2(514, 598),
    film::speak(kInside, 5, kThirdPortrait).still2(599),
    film::speak(kInside, 6, kThirdPortrait, kMouthClosed).still2(599),
    film::play(627, 686).cut2(600, 659),
    film::lines(kInside, 7, 8), film::play(687, 747).cut2(660, 720), film::waitLines(),
    film::speak(kInside, 9, kSecondPortrait).still2(721),
    film::speak(kInside, 10, kThirdPortrait).still2(722),
    film::speak(kInside, 11, kSecondPortrait).still2(723),
    film::speak(kInside, 12, kThirdPortrait).still2(724),
    film::speak(kInside, 13, kThirdPortrait, kMouthClosed).still2(724),
    film::speak(kInside, 14, kThirdPortrait).still2(724),
    film::speak(kInside, 15, kSecondPortrait).still2(725),
    film::speak(kInside, 16, kSecondPortrait, kMouthClosed).still2(725),
    film::speak(kInside, 17, kSecondPortrait).still2(725),
    film::speak(kInside, 18, kSecondPortrait, kMouthClosed).still2(725),
    film::speak(kInside, 19, kSecondPortrait).still2(725),
    film::speak(kInside, 20, kFourthPortrait).still2(726),
    film::speak(kInside, 21, kSecondPortrait).still2(727),
    film::speak(kInside, 22, kFourthPortrait).still2(728),
    film::effect(34), film::play(760, 933).cut2(729, 902),
}};

const Film kPictureAfterVisit{.letter = 'G', .rows = {
    film::picture(147), film::lines(kAboutCrypt, 2), film::waitLines(),
}};
// clang-format on

struct Scene7040 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // On the lock, the kAnyItem row comes after the rows for the key and the part, which it would
    // match as well.
    return {
      .number = 7040,
      .entry = kAtPassage,
      .hotspots = {
        {.id = kDoor, .walk = kAtDoor, .facing = kUpRight, .lookAt = kOnDoor,
         .look = runs(&Scene7040::remarkOnDoor, 1), .use = runs(&Scene7040::remarkOnDoor, 2)},
        {.id = kLock, .walk = kAtDoor, .facing = kUpRight, .lookAt = kOnDoor,
         .look = runs(&Scene7040::lookAtLock), .use = {kWalkAndFace, runs(&Scene7040::remarkOnLock, 4)}},
        {.id = kWayToPassage, .walk = kAtPassage, .facing = kDownLeft, .lookAt = {-100, 650}, .cursor = kExitDownLeft,
         .look = says(5), .use = {kWalk, leavesTo(Place::kPassageFromCrypt)}},
        {.id = kWayIn, .walk = kBehindDoor, .facing = kUpRight, .lookAt = {524, 438}, .cursor = kExitUpRight,
         .look = says(6), .use = runs(&Scene7040::goIn)},
        {.id = kPartSpot, .walk = {109, 491}, .facing = kUp, .lookAt = {109, 450},
         .look = runs(&Scene7040::lookAtPart), .use = {kWalkAndFace, runs(&Scene7040::takePart)}},
      },
      .itemUses = {
        {.items = {kCryptKey}, .on = kLock, .use = {kWalkAndFace, runs(&Scene7040::useKey)}},
        {.items = {kCryptDoorPart}, .on = kLock, .use = {kWalkAndFace, runs(&Scene7040::fitPart)}},
        {.items = {kAnyItem}, .on = kLock, .use = runs(&Scene7040::tryOtherItem)},
      },
      .entrances = {{.as = Place::kCrypt, .from = kAtPassage, .to = {229, 530}, .facing = kUpRight}},
      .lights = {{100, 100, 100}, {90, 90, 90}, {70, 70, 70}, {55, 55, 55}},
      .heights = {{.perY = 0.9677419f, .base = -124.67742f}},
      .depth = {599, 440},
      .walkArea = {.maxX = 620},
      .clips = {kDoorClip, kPickUp, kTryKey, kUnlock, kFit},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    if (hopi.cryptEntered) return;
    then([this] {
      say(kAboutCrypt, 0);
      hopi.cryptEntered = 1;
    });
  }

  void remarkOnDoor(uint16 cue) { say(cue, _stage == kOpen ? 1 : 0); }

  // The door that has shut again has a line of its own. In the other stages the look shares its
  // choice with remarkOnLock.
  void lookAtLock() { _stage == kShutAgain ? say(kAboutLock, 3) : remarkOnLock(kAboutLock); }

  // Lines run from 0 before the key was tried, through 1 when it was tried and the lock still
  // lacks its part, to 2 once the part is fitted.
  void remarkOnLock(uint16 cue) {
    if (!_keyTried) return say(cue, 0);
    say(cue, _stage == kLocked ? 1 : 2);
  }

  void tryOtherItem() { _keyTried ? say(12, _stage == kLocked ? 0 : 1) : sayStock(kNoReason); }

  void useKey() {
    // Past kLocked the key works. It cannot open the door a second time after the visit, because
    // comeOut takes it from the inventory.
    if (_stage != kLocked) return unlock();
    if (_keyTried) return say(kUnlocking, 5);
    say(kUnlocking, 0);
    then([this] {
      // Single frames are repeated to make pauses: frame 23 stands for seven steps and frame 26
      // for eight, so the 44 frames stretch over 58 steps.
      play(kTryKey, {{0}, {0, 22}, times(7, {23}), {24, 25}, times(8, {26}), {27, 43}}).sound(22, 22, 204);
    });
    then([this] {
      _keyTried = 1;
      tellViewer(kUnlocking, 1);
    });
  }

  void lookAtPart() {
    say(8, 0);
    _partSeen = 1;
  }

  void takePart() {
    // fitPart leaves the item in the inventory, so this check also keeps the part from being taken
    // again after it has been fitted.
    if (_inventory.contains(kCryptDoorPart)) return say(kTakingPart, 3);
    // The player has no reason to take the part before the key has failed. Since it can be had
    // only after that, a fitted part implies that _keyTried is set.
    if (!_keyTried) return say(kTakingPart, 0);
    // Taking the part unseen runs the look first, so its description is heard before the pickup.
    if (!_partSeen) lookAtPart();
    say(kTakingPart, 1);
    then([this] { play(kPickUp).sound(4, 23); });
    then([this] {
      _inventory.add(kCryptDoorPart);
      say(kTakingPart, 2);
    });
  }

  void fitPart() {
    if (_stage != kLocked) return say(kFitting, 2);
    say(kFitting, 0);
    // Ranges whose first number is the larger run backwards, as in the final way back from 13 to
    // 0.
    then([this] { play(kFit, {{0}, {0, 26}, {25, 19}, {20, 26}, {25, 15}, {13, 0}}).sound(19, 24, 204); });
    then([this] {
      setStage(kPartFitted);
      say(kFitting, 1);
    });
  }

  void unlock() {
    say(kUnlocking, 2);
    then([this] {
      _audio.playMusic(20, false);
      // The door starts to open at step 42, while the player's hand is on the way back: frames 0
      // to 28 are over after 30 steps and 27 down to 0 take the other 28.
      play(kUnlock, {{0}, {0, 28}, {27, 0}}).sound(22, 25, 204).sound(42, 28).at(42, [this] {
        _door.move(kShutFrame, kOpenFrame, kOpenFrame);
      });
    });
    then([this] { say(kUnlocking, 3); });
    // The stage becomes kOpen only when the door has come to rest, so the way in cannot be clicked
    // while it is still moving.
    waitForDoor(kOpen);
    then([this] { say(kUnlocking, 4); });
  }

  void goIn() {
    // This flag also matters in the village, where the splint is refused until it is set.
    hopi.cryptFilmStarted = 1;
    say(7, 0);
    then([this] {
      _audio.playMusic(15, true);
      walkTo(kBehindDoor, kUpRight, Walk::kStraight);
    });
    then([this] { playFilm(kVisitFilm); });
    then([this] { comeOut(); });
  }

  // Runs after the film, with the player still placed behind the door. It swaps the key for
  // kCryptFind, puts the player back in front and closes the door, whose stage changes once it is
  // shut.
  void comeOut() {
    _inventory.remove(kCryptKey);
    _inventory.add(kCryptFind);
    placeActor(kAtDoor, kDownLeft);
    _door.move(kOpenFrame, kShutFrame, kShutFrame);
    playSound(29);
    _audio.playMusic(11, false);
    say(kAboutCrypt, 1);
    waitForDoor(kShutAgain);
    then([this] { playFilm(kPictureAfterVisit); });
    then([this] { say(kAboutCrypt, 3); });
  }

  void waitForDoor(DoorStage stage) {
    waitFor(_door);
    // The stage is copied into the lambda because the parameter no longer exists when the step
    // runs.
    then([=, this] { setStage(stage); });
  }

  void setStage(DoorStage stage) {
    _stage = stage;
    // The map depends on the stage, so each change of it has to go through here to keep the
    // clickable spots in step with the door.
    updateMaps();
  }

  // The figure is not part of the saved state, so its frame is set from the stage. Every stage but
  // kOpen shows the door shut.
  void prepareCustomGameplayLoop() override { _door.pose(_stage == kOpen ? kOpenFrame : kShutFrame); }
  void applyCustomHotspotState(RoomMap &map) override {
    map.blockZones({3});
    // With the door closed, the way in answers as the door. When it is open, the door's and lock's
    // own areas go dead and kOpenedDoor stands in for the door.
    if (_stage != kOpen) return map.hotspot(kWayIn, kDoor);
    map.hotspots(kDoor, kLock, kNoHotspot);
    map.hotspot(kOpenedDoor, kDoor);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    // These are the conditions under which takePart would do more than refuse. If they fail, the
    // player merely turns to the part instead of walking to it.
    const bool partWanted = _keyTried && !_inventory.contains(kCryptDoorPart);
    if (spot.id == kPartSpot && !item && !partWanted) spot.use.approach = kTurn;
    if (spot.id == kDoor && _stage == kOpen) spot.lookAt = {323, 427};
  }
  void advanceCustomGameplayLoop(uint32) override { _door.update(now(), _random); }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front) drawClip(surface, kDoorClip, _door.frame());
  }

  // The stage and both flags refer to the chapter's shared state and last beyond the visit. The
  // door figure does not, and prepareCustomGameplayLoop poses it anew.
  uint8 &_stage = hopi.cryptDoorStage, &_keyTried = hopi.cryptItemFourTried, &_partSeen = hopi.cryptHotspotFiveSeen;
  Figure _door;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom7040{Scene7040::describe(), &createVelmoraRoom<Scene7040>, {}};

}  // namespace Kestravel::Velmora
