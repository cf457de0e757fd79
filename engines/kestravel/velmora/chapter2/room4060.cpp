// The museum's hall, with a gallery above it. Zavur must be lured to the lab's keypad before its code can be read.
#include "velmora/chapter2/hall_floors.h"
#include "velmora/chapter2/museum.h"
#include "velmora/inventory/museum_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace MuseumItem;

// clang-format off
enum Spot : uint8 {
    // Ids 1 to 11 lie on the gallery and 12 to 17 below it. applyCustomHotspotState keeps one run
    // or the other by its end values, so a new spot must join the right run, and the matching last
    // id must move with it.
    kLeftStairsDown = 1, kGiftSpot = 2, kCabinetRoomDoor = 3, kCoffeeSpot = 5, kDivorsDoor = 6, kLabDoor = 7,
    kKeypadSpot = 8, kRightStairsDown = 9, kLureSpot = 10, kLastOnGallery = 11,
    kLeftStairsUp = 12, kRightStairsUp = 13, kZavurSpot = 14, kWayToSideRoom = 15, kLastBelow = 17,
};
// Each value names a group of spoken lines, and the number passed beside it picks the line.
// Several methods pass a flag or a state as that number, so those values double as line numbers.
enum Cue : uint16 {
    kAboutCoffee = 6, kTakingCoffee = 7, kAboutLabDoor = 9, kAboutGiftSpot = 11, kTakingGift = 12, kLabLocked = 13,
    kLuring = 15, kVarnishing = 26, kReadingKeypad = 27, kZavurIsInside = 28, kAboutOffer = 36, kWatchingZavur = 38,
};
// clang-format on
enum Sound : uint16 { kCodeSound = 29, kLabDoorSound = 32 };
enum Music : uint16 { kHallMusic = 12, kWalkInMusic = 21 };
constexpr Clip kLabDoorClip{4, 13}, kZavurAtWork{8, 22}, kFetchingGift{9, 49}, kTypingCode{10, 19};  // chunk, frames
constexpr Clip kWalkIn{11, 21}, kAtLureSpot{13, 27}, kZavurOnGallery{16, 216};
// Frames count from 0, so 12 is the last of the door clip's 13. Zavur's gallery clip is halted at
// 178 while the door moves, then goes on from 179.
constexpr int kLabDoorOpen = 12, kZavurAtLabDoor = 178;  // frames
constexpr Common::Point kAtGiftSpot{218, 379}, kAtCabinetRoom{607, 323}, kAtDivorsDoor{873, 311};
constexpr Common::Point kOnLeftStairs{140, 504}, kBeforeZavur{921, 813}, kLabDoorSource{1138, 200};
constexpr RoomExit kToCabinetRoom{.room = Place::kCabinetRoom, .point = {934, 563}, .upper = true, .door = true};
constexpr RoomExit kToDivor{.room = Place::kDivorsRoom, .point = {382, 529}, .upper = true, .door = true};

struct Scene4060 final : HallFloors {
  using HallFloors::HallFloors;

  // clang-format off
  static VelmoraRoom describe() {
    // The stairs lead back into the hall itself: just the point and the floor flag differ between
    // the two ends.
    const auto stairsTo = [](Common::Point point, bool upper) -> Action {
      return {kWalkAndFace, leavesBy({.room = Place::kHall, .point = point, .upper = upper})};
    };
    // Read as base + perX * x, the gallery's height rows meet where they change: at x = 1119 both
    // neighbours give about 187, at x = 1473 about 180. Moving a boundary means working out new
    // coefficients, or the figure jumps there.
    return {
      .number = 4060,
      .size = {1760, 1200},
      .entry = kAtDivorsDoor,
      .hotspots = {
        {.id = kLeftStairsDown, .walk = {-25, 319}, .facing = kUpLeft, .lookAt = {68, 371}, .cursor = kExitDownLeft,
         .look = says(1), .use = stairsTo({533, 848}, false)},
        {.id = kGiftSpot, .walk = kAtGiftSpot, .facing = kUpLeft, .lookAt = {180, 245},
         .look = {kWalkAndFace, runs(&Scene4060::lookAtGiftSpot)}, .use = {kWalkAndFace, runs(&Scene4060::takeGift)}},
        {.id = kCabinetRoomDoor, .walk = kAtCabinetRoom, .facing = kUpLeft, .lookAt = {606, 322}, .cursor = kExitUpLeft,
         .look = says(5), .use = {kWalkAndFace, runs(&Scene4060::openDoor, kToCabinetRoom)}},
        {.id = 4, .walk = {696, 319}, .facing = kUpLeft, .lookAt = {676, 164},
         .look = says(21), .use = says(22)},
        {.id = kCoffeeSpot, .walk = {696, 319}, .facing = kUpLeft, .lookAt = {668, 280},
         .look = {kWalkAndFace, runs(&Scene4060::lookAtCoffee)}, .use = {kWalkAndFace, runs(&Scene4060::takeCoffee)}},
        {.id = kDivorsDoor, .walk = kAtDivorsDoor, .facing = kUpLeft, .lookAt = {872, 310}, .cursor = kExitUpLeft,
         .look = says(8), .use = {kWalkAndFace, runs(&Scene4060::openDoor, kToDivor)}},
        {.id = kLabDoor, .walk = {1118, 309}, .facing = kUpLeft, .lookAt = {1094, 299},
         .look = {kWalkAndFace, runs(&Scene4060::lookAtLabDoor)}, .use = {kWalkAndFace, runs(&Scene4060::tryLabDoor)}},
        {.id = kKeypadSpot, .walk = {1153, 297}, .facing = kUpLeft, .lookAt = {1152, 296},
         .look = {kWalkAndFace, says(10)}, .use = {kWalkAndFace, runs(&Scene4060::tryKeypad)}},
        {.id = kRightStairsDown, .walk = {1220, 280}, .facing = kUpLeft, .lookAt = {1279, 290}, .cursor = kExitDownLeft,
         .look = says(1), .use = stairsTo({1169, 643}, false)},
        {.id = kLureSpot, .walk = {1473, 312}, .facing = kUpLeft, .lookAt = {1440, 188},
         .look = says(14), .use = {kWalkAndFace, runs(&Scene4060::lureZavur)}},
        {.id = 11, .walk = {1596, 351}, .facing = kUpRight, .lookAt = {1694, 186},
         .look = says(16), .use = says(17)},
        {.id = kLeftStairsUp, .walk = kOnLeftStairs, .facing = kUpLeft, .lookAt = {206, 618}, .cursor = kExitUpLeft,
         .look = says(2), .use = stairsTo({69, 372}, true)},
        {.id = kRightStairsUp, .walk = {1085, 411}, .facing = kUpLeft, .lookAt = {1140, 446}, .cursor = kExitUpLeft,
         .look = says(2), .use = stairsTo({1290, 300}, true)},
        {.id = kZavurSpot, .walk = kBeforeZavur, .facing = kUpLeft, .lookAt = {840, 730}, .cursor = kTalkCursor,
         .look = runs(&Scene4060::lookAtZavur), .use = {kWalkAndFace, runs(&Scene4060::turnToZavur, Place::kZavur)}},
        {.id = kWayToSideRoom, .walk = {1588, 506}, .facing = kUpLeft, .lookAt = {1610, 450}, .cursor = kExitUpRight,
         .look = says(4), .use = {kWalkAndFace, leavesBy({.room = Place::kMuseumSideRoom, .point = {881, 392}})}},
        {.id = 16, .walk = {711, 797}, .facing = kUpLeft, .lookAt = {670, 726},
         .look = {kWalkAndFace, says(18)}, .use = says(19)},
        {.id = 17, .walk = {1060, 730}, .facing = kUpLeft, .lookAt = {984, 638},
         .look = {kWalkAndFace, says(20)}, .use = says(19)},
      },
      .itemUses = {
        {.items = {kCoffee}, .on = kGiftSpot, .use = runs(&Scene4060::tryCoffeeOnGiftSpot)},
        {.items = {kAnyItem}, .on = kCoffeeSpot, .use = stock(19)},
        {.items = {kVarnish}, .on = kKeypadSpot, .use = {kWalkAndFace, runs(&Scene4060::varnishKeypad)}},
        {.items = {kKeypadAid}, .on = kKeypadSpot, .use = {kWalkAndFace, runs(&Scene4060::readKeypad)}},
        {.items = {1, 2, 3, 4, kTakenInSwap, kVarnish, kKeypadAid, kAnthropologyBook, kTankTool}, .on = kZavurSpot,
         .use = stock(11)},
        {.items = {kCabinetFind}, .on = kZavurSpot, .use = runs(&Scene4060::keepFindFromZavur)},
        {.items = {kChamberPart}, .on = kZavurSpot, .use = runs(&Scene4060::keepPartFromZavur)},
        {.items = {kLeftInSwap}, .on = kZavurSpot, .use = says(25)},
        {.items = {kChamberProduct}, .on = kZavurSpot, .use = says(29)},
        {.items = {kVarnishedProduct}, .on = kZavurSpot, .use = says(30)},
        {.items = {kLureForZavur}, .on = kZavurSpot, .use = says(31)},
        {.items = {kMayanBowl}, .on = kZavurSpot, .use = {kWalkAndFace, runs(&Scene4060::showBowl)}},
        {.items = {kGiftForDivor}, .on = kZavurSpot, .use = says(34)},
        {.items = {kKey}, .on = kZavurSpot, .use = says(35)},
        {.items = {kCoffee}, .on = kZavurSpot, .use = {kWalkAndFace, runs(&Scene4060::makeOffer)}},
      },
      .lights = {{100, 100, 100}, {40, 40, 40}, {30, 30, 30}, {60, 60, 60}, {30, 30, 30}, {70, 70, 70}, {20, 20, 25},
                 {50, 50, 50}, {60, 60, 70}, {70, 70, 80}},
      .heights = {{.base = 140, .where = {.maxX = 68}, .perX = 1.289855f},  // on the gallery
                  {.base = 241.64595f, .where = {.maxX = 1119}, .perX = -0.04883463f},
                  {.base = 209.12712f, .where = {.maxX = 1473}, .perX = -0.01977401f},
                  {.base = -280.3125f, .perX = 0.3125f}},
      .actor = ActorKind::kFirst,
      .clips = {kLabDoorClip, kZavurAtWork, kFetchingGift, kTypingCode, kWalkIn, kAtLureSpot, kZavurOnGallery},
    };
  }

  // The demo swaps in simpler answers: doors are left without their animation, and the coffee is
  // taken by looking at it.
  static void describeDemo(HotspotView &spot, uint8 item) {
    answerAsInDemo(spot, item, {
      {.id = kGiftSpot, .look = says(kAboutGiftSpot)},
      {.id = kCabinetRoomDoor, .use = leavesBy(kToCabinetRoom)},
      {.id = kCoffeeSpot, .look = runs(&Scene4060::takeCoffeeAtSight), .use = says(kTakingCoffee)},
      {.id = kDivorsDoor, .use = leavesBy(kToDivor)},
      {.id = kLabDoor, .look = says(kAboutLabDoor), .use = says(kLabLocked)},
      {.id = kKeypadSpot, .use = leavesBy({.room = Place::kKeypad, .point = {}, .upper = true})},
    });
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // These three arrivals stage their own scenes and return, so they skip the reset of Zavur
    // below. That keeps him gone when his own room has just sent him off.
    switch (enteredAs()) {
    case Place::kHallForChapterStart: return arrive();
    case Place::kHallFromZavur: return comeFromZavur();
    case Place::kHallFromKeypad: return comeFromKeypad();
    default: break;
    }
    // Any other arrival puts Zavur back at his post, which ends an absence begun by the call or
    // the lure. The maps are updated afterwards because his hotspot depends on this value.
    museum.zavurAway = kZavurAtHisPlace;
    updateMaps();
    // Played from frame 12 down to 0, the clip shuts the lab door behind the player.
    if (enteredAs() == Place::kHallFromLab) moveLabDoor({{kLabDoorOpen, 0}});
    // Right after Divor has left, the player says one line and is sent straight back into that
    // room.
    if (enteredAs() == Place::kHallFromDivor && museum.divorState == kDivorJustLeft) {
      say(40, 0);
      takeExit(kToDivor);
    }
  }

  void arrive() {
    playFilm(museumFilm(kFirstArrivalFilm));
    then([this] {
      if (!filmSkipped()) playFilm(museumFilm(kSecondArrivalFilm));
    });
    // This step runs whether or not the films were skipped, so the player ends up on the gallery
    // with the hall music playing in either case.
    then([this] {
      changeFloor(true, kAtCabinetRoom);
      _audio.playMusic(kHallMusic, false);
    });
  }

  void openDoor(RoomExit exit) {
    playActor(64, 11, {{0, 5}}).ms(60);
    takeExit(exit);
  }

  // The comparison yields the line: 0 until Zavur has been met, 1 from the first talk on.
  void lookAtZavur() { say(3, museum.zavurState != kZavurUnknown); }

  // The purpose is the place being entered. Scene4070 reads it back through enteredAs() to choose
  // between talking, looking at the bowl and taking the offer.
  void turnToZavur(Place::Id purpose) { leaveRoom(purpose, {548, 580}, kUpLeft); }

  void keepFindFromZavur() { say(23, _items.findShownToDivor); }

  void keepPartFromZavur() { say(24, _items.partTreated); }

  // Scene4070 leaves the outcome of the talk in zavurAway. An offer leads up the stairs, a call
  // leads to the lab, and a plain talk changes nothing.
  void comeFromZavur() {
    if (museum.zavurAway == kZavurAtHisPlace) return;
    changeFloor(false, kBeforeZavur);
    if (museum.zavurAway == kZavurWithOffer) return followZavurUpstairs();
    walkTo({1029, 842}, kUpLeft, Walk::kStraight);
    say(kWatchingZavur, 1);
    watchZavurEnterLab();
    then([this] { say(kWatchingZavur, 2); });
  }

  // Two clips take turns here, each drawn over a still frame of the other: Zavur walks to 178, the
  // door opens to 12, he goes in from 179, the door shuts. Callers must have set zavurAway
  // already, since the closing updateMaps() removes his hotspot by it.
  void watchZavurEnterLab() {
    then([this] {
      // Moving the view to the top brings the gallery into sight, with the horizontal position
      // kept.
      setCamera({camera().x, 0});
      play(kZavurOnGallery, {{0, kZavurAtLabDoor}}).showActor().sound(156, kCodeSound);
    });
    then([this] {
      play(kLabDoorClip).showActor().over(kZavurOnGallery, {{kZavurAtLabDoor}}).sound(0, kLabDoorSound, 204);
    });
    then([this] { play(kZavurOnGallery, {{179, 215}}).showActor().over(kLabDoorClip, {{kLabDoorOpen}}); });
    then([this] { play(kLabDoorClip, {{kLabDoorOpen, 0}}).showActor().sound(0, kLabDoorSound, 204); });
    then([this] {
      placeActor(actor());
      updateMaps();
    });
  }

  // The close-up of the keypad is out of reach while Zavur is in the lab.
  void tryKeypad() { zavurInLab() ? say(kLuring, 5) : leaveRoom(Place::kKeypad); }

  // The varnish needs an untouched keypad, Zavur outside the lab, and an earlier occasion on which
  // he was called away. The checks run in that order of urgency: his presence in the lab first,
  // the keypad's own state last.
  void varnishKeypad() {
    if (zavurInLab()) return say(kZavurIsInside, 0);
    if (!museum.zavurCalledAway) return say(kVarnishing, 0);
    if (museum.keypadState != kKeypadUntouched) return say(kVarnishing, 3);
    say(kVarnishing, 1);
    // Set before the room changes, so that comeFromKeypad finds it on the way back and adds its
    // remark.
    museum.keypadState = kKeypadVarnished;
    leaveRoom(Place::kKeypadForFirstTry);
  }

  // Luring pays off once the keypad is varnished, because Zavur's typing then moves it to
  // kKeypadUsedByZavur. Without varnish the lure still works one time, but leaves the keypad
  // untouched.
  void lureZavur() {
    if (!_inventory.contains(kLureForZavur)) return say(kLuring, 0);
    if (zavurInLab()) return remarkOnLure();
    if (museum.keypadState > kKeypadVarnished) return say(kLuring, 6);
    if (museum.lureFilmSeen && museum.keypadState == kKeypadUntouched) return say(kLuring, 3);
    say(kLuring, museum.lureFilmSeen ? 2 : 1);
    then([this] { play(kAtLureSpot); });
    then([this] { playFilm(museumFilm(kLureFilm)); });
    // The state changes wait for the film to end, yet come before watchZavurEnterLab, whose map
    // update relies on zavurAway.
    then([this] {
      museum.lureFilmSeen = 1;
      museum.zavurAway = kZavurInLab;
      museum.zavurCalledAway = kCalledByLure;
      if (museum.keypadState == kKeypadVarnished) museum.keypadState = kKeypadUsedByZavur;
      // Frame 26 is the clip's last, so this runs the earlier movement backwards.
      play(kAtLureSpot, {{26, 0}});
    });
    then([this] {
      say(kLuring, 4);
      walkTo({1440, 271}, kUpLeft, Walk::kStraight);
    });
    watchZavurEnterLab();
    then([this] { walkTo({1474, 312}, kDownLeft, Walk::kStraight); });
    then([this] { say(kLuring, 5); });
  }

  // Reached when Zavur is already in the lab. If the call sent him there and the lure film is
  // still unseen, the first try gets two extra lines; later tries get the last line alone. The &&
  // leaves lureRemarked alone once the film has been seen.
  void remarkOnLure() {
    if (!museum.lureFilmSeen && !std::exchange(museum.lureRemarked, 1)) {
      say(kLuring, 1);
      say(kLuring, 8);
    }
    say(kLuring, 7);
  }

  void readKeypad() {
    if (zavurInLab()) return say(kZavurIsInside, 0);
    if (!museum.zavurCalledAway) return say(kVarnishing, 0);
    if (museum.keypadState > kKeypadUsedByZavur) return say(kVarnishing, 3);
    // The state itself is the line number, so reordering the keypad states would change what is
    // said here.
    say(kReadingKeypad, museum.keypadState);
    if (museum.keypadState != kKeypadUsedByZavur) return;
    museum.keypadState = kKeypadReadable;
    leaveRoom(Place::kKeypadForTyping);
  }

  // A return with the keypad just varnished brings a remark, while an accepted code leads directly
  // through the lab door.
  void comeFromKeypad() {
    if (museum.keypadState == kKeypadVarnished) say(kVarnishing, 2);
    if (museum.keypadState == kKeypadAccepted) enterLab();
  }

  void lookAtLabDoor() { look(kAboutLabDoor, museum.labDoorSeen); }

  // Once the code has been accepted, the player types it again on each use of the door. Entering
  // is queued as a step so that the door waits for the typing to end.
  void tryLabDoor() {
    if (museum.keypadState != kKeypadAccepted) return say(kLabLocked, 0);
    play(kTypingCode, {{0}, {0, 16}, {15, 6}, {7, 17}}).soundFrom(7, kCodeSound, kLabDoorSource);
    then([this] { enterLab(); });
  }

  void enterLab() {
    moveLabDoor({{0, kLabDoorOpen}});
    then([this] {
      // Painting the open door keeps it open in the picture after its clip ends, while the player
      // walks through.
      paint(kLabDoorClip, kLabDoorOpen);
      walkTo({980, 275}, kUpLeft, Walk::kStraight);
    });
    // With Divor gone, someone is shown entering below before the player reaches the lab.
    // Scene4100 tests the same flag to start the chapter's last scene.
    if (_items.divorGone) showWalkIn();
    leaveRoom(Place::kLab);
  }

  // Sound positions count steps of the playback, not clip frames: the closing run starts at frame
  // 12, yet its sound still belongs at 0.
  void moveLabDoor(FrameList frames) {
    play(kLabDoorClip, std::move(frames)).showActor().soundFrom(0, kLabDoorSound, kLabDoorSource, 204);
  }

  // The seen flag is set ahead of all the returns because other rooms use it: it opens a topic
  // with Zavur and makes the Mayan bowl worth taking. A first look speaks both lines, later looks
  // pick one at random.
  void lookAtGiftSpot() {
    const bool seen = std::exchange(museum.giftSpotSeen, 1);
    if (museum.offerState) return say(kAboutGiftSpot, 2);
    if (seen) return say(kAboutGiftSpot, random(1));
    say(kAboutGiftSpot, 1);
    say(kAboutGiftSpot, 0);
  }

  // A bowl already holding coffee is not shown again. Otherwise Scene4070 decides whether it is
  // still empty.
  void showBowl() { _items.bowlState == kBowlWithCoffee ? say(32, 2) : turnToZavur(Place::kZavurForShowing); }

  void lookAtCoffee() {
    if (!std::exchange(museum.coffeeSpotSeen, 1)) return monologue(kAboutCoffee, {0, 1});
    roomState.coffeeTaken ? say(kTakingCoffee, 0) : say(kAboutCoffee, 2);
  }

  void takeCoffee() {
    if (!museum.coffeeSpotSeen || roomState.coffeeTaken) return say(kTakingCoffee, 0);
    if (!museum.coffeeWanted) return say(kTakingCoffee, 1);
    say(kTakingCoffee, 2);
    take(kCoffee, roomState.coffeeTaken);
    describeItem(kCoffee);
  }

  void takeCoffeeAtSight() {
    if (roomState.coffeeTaken) return say(kTakingCoffee, 0);
    take(kCoffee, roomState.coffeeTaken);
    monologue(kAboutCoffee, {0, 1});
  }

  void tryCoffeeOnGiftSpot() { say(37, _items.offerReady); }

  // Without a finished offer the player stays here with a remark; turning to Zavur for giving
  // removes the coffee.
  void makeOffer() { _items.offerReady ? turnToZavur(Place::kZavurForGiving) : say(kAboutOffer, 0); }

  void followZavurUpstairs() {
    say(kAboutOffer, 3);
    then([this] {
      say(kAboutOffer, 4);
      walkTo(kOnLeftStairs, kUpLeft, Walk::kStraight);
      setCamera({0, 0});
    });
    // Stopping at frame 150 keeps Zavur short of the lab door, which he reaches at 178.
    then([this] { play(kZavurOnGallery, {{0, 150}}).showActor(); });
    // Zavur counts as back at his post from here on. The player is put at the gift spot, where
    // takeGift now succeeds because the offer has been given.
    then([this] {
      museum.zavurAway = kZavurAtHisPlace;
      changeFloor(true, kAtGiftSpot);
      face(kUpLeft);
      say(kAboutOffer, 5);
    });
  }

  void takeGift() {
    museum.giftSpotSeen = 1;
    if (museum.offerState != kOfferGiven) return say(kTakingGift, museum.offerState ? 3 : 0);
    say(kTakingGift, 1);
    // The list holds 1 + 25 + 51 + 24 = 101 steps, with frame 24 standing still for 52 of them.
    then([this] { play(kFetchingGift, {{0}, {0, 24}, times(51, {24}), {25, 48}}); });
    then([this] {
      take(kGiftForDivor, museum.offerState, kGiftTaken);
      say(kTakingGift, 2);
    });
  }

  // The view sweeps down to the hall's left edge, where someone comes in.
  void showWalkIn() {
    // 18 steps of 32 rows bring the view down 576 rows.
    constexpr int kPanSteps = 18, kRowsPerStep = 32;
    then([this] {
      Playback &pan = play(kWalkIn, {times(kPanSteps, {0})}).ms(10);
      for (int step = 1; step < kPanSteps; ++step) {
        // All views are worked out from the starting camera before the playback moves it, then
        // copied into the callbacks. Starting at x = 360, step 9 shows (180, 288). Multiplying
        // before dividing keeps the integer fraction from becoming 0.
        const Common::Point view(camera().x * (kPanSteps - step) / kPanSteps, step * kRowsPerStep);
        pan.at(step, [=, this] { setCamera(view); });
      }
    });
    then([this] {
      // The loop stops at step 17, so the exact end position, (0, 576), is set here.
      setCamera({0, kPanSteps * kRowsPerStep});
      _audio.playMusic(kWalkInMusic, true);
      play(kWalkIn, {{0}, {0, 20}}).ms(60).footstepsAtFrames({1, 3, 8, 10, 14, 17}, 1, 512, 191);
    });
    then([this] { playFilm(museumFilm(kWalkInFilm)); });
  }

  bool zavurInLab() const { return museum.zavurAway == kZavurInLab; }

  // Gallery and hall share one map, so the zones and hotspots of the other floor must be dropped,
  // or clicks would reach them.
  void applyCustomHotspotState(RoomMap &map) override {
    onGallery() ? map.keepZones(5, 6) : map.keepZones(1, 4);
    onGallery() ? map.keepHotspots(kLeftStairsDown, kLastOnGallery) : map.keepHotspots(kLeftStairsUp, kLastBelow);
    // Every value but kZavurAtHisPlace hides him, matching the test in drawCustomComposite.
    if (museum.zavurAway) map.hotspot(kZavurSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (demo()) return describeDemo(spot, item);
    const bool unlocked = spot.id == kLabDoor && museum.keypadState == kKeypadAccepted;
    if (unlocked) spot.cursor = kExitUpLeft;
    if (spot.id == kZavurSpot && museum.zavurState) spot.interfaceName = "zavur";
    // With an item in hand the variants below are skipped, as they describe a bare use. The cursor
    // and Zavur's name above apply in both cases.
    if (item) return;
    if (unlocked) spot.useVariant = "unlocked";
    if (spot.id == kCoffeeSpot && museum.coffeeWanted && !roomState.coffeeTaken) spot.useVariant = "coffee";
    if (spot.id == kLeftStairsDown || spot.id == kRightStairsDown) spot.useVariant = "downstairs";
    if (spot.id == kLeftStairsUp || spot.id == kRightStairsUp) spot.useVariant = "upstairs";
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front || museum.zavurAway) return;
    demo() ? drawClip(surface, kZavurAtWork, 0) : drawLoop(surface, kZavurAtWork);
  }

  VelmoraSaveState::MuseumItems &_items = _inventory.museum();
};

}  // namespace

// These places all open this room; enteredAs() tells them apart, and those without a branch of
// their own get the ordinary arrival.
extern const VelmoraRoomEntry kVelmoraRoom4060{Scene4060::describe(),
                                               &createVelmoraRoom<Scene4060>,
                                               {Place::kHallForChapterStart, Place::kHallFromDivor, Place::kHallFromLab,
                                                Place::kHallFromKeypad, Place::kHallFromZavur, Place::kHallUnused}};

}  // namespace Kestravel::Velmora
