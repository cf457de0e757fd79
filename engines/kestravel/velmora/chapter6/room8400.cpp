// The wide view around the trailer. The player unlocks it and finds something by its door; once he has the habit, he
// watches two visitors from afar.
#include "velmora/chapter4/town_story.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/inventory/finale_items.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

enum Spot : uint8 { kWayToMap = 1, kTrailerSpot = 2, kDoorSpot = 3, kFindSpot = 4 };
constexpr uint8 kOpenDoorName = 8;
enum Cue : uint16 { kSearching = 7, kUnlocking = 10, kEncounter = 20 };
enum DoorFrame : uint8 { kDoorShut, kDoorAjar, kDoorOpen };
// From kHidingPlace to kVisitors is 1016 pixels: 127 steps, or about 1.3 seconds, at kQuickly and
// twice that at kSlowly.
enum LeftEdge : int16 { kFarEnd = 0, kVisitors = 552, kHidingPlace = 1568 };  // of the view
enum Pace : uint8 { kSlowly = 4, kQuickly = 8 };                              // pixels in 10 ms
constexpr Speaker kFirstVisitor = kPartner, kSecondVisitor = kSecondPartner;
constexpr uint8 kLastTrailerZone = 7;
// Both numbers split a clip. kReachingIn goes in up to 22, waits there and comes out from 23 to
// 41. kWatcher looks out up to 14, speaks on the frames from 14 on and withdraws from 27 to 38.
constexpr int kReachedIn = 22, kWatching = 14;  // frames
// clang-format off
constexpr Clip kDoorClip{4, 3}, kClimbingIn{5, 37}, kClimbingOut{6, 36}, kTryingDoor{7, 33}, kOpeningDoor{8, 47},
               kSwing{9, 123}, kVisitorsSign{10, 2}, kSecondVisitorClip{11, 126}, kFirstVisitorClip{12, 99},
               kPassing{13, 111}, kReachingIn{14, 42}, kWatcher{15, 39};  // chunk, frames
// clang-format on
constexpr unsigned kSwingEnd = kSwing.frames - 1;
constexpr Common::Point kFarAway{2591, 229}, kOnPath{2445, 318}, kAtDoor{1104, 377}, kOnDoor{1063, 351};
constexpr int kStepsX = 1065;

// In the scenes where he watches, the actor is switched off and _watcher holds the frame drawn in
// his place; _visitorsTalking brings up the two visitors in the same way. Clips show the movements
// in between, and the scripts steer the camera from one side to the other.
struct Scene8400 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // The height pieces meet: at x 1013 the first two both give about 199, so his size doesn't
    // jump there. The last one has no range, takes what lies right of x 2473 and goes by y.
    return {
      .number = 8400,
      .size = {2592, 600},
      .entry = kFarAway,
      .hotspots = {
        {.id = kWayToMap, .walk = kFarAway, .lookAt = {2662, 186}, .cursor = kExitUpRight,
         .look = says(1), .use = runs(&Scene8400::walkAway)},
        {.id = kTrailerSpot, .lookAt = kOnDoor,
         .look = says(2), .use = runs(&Scene8400::remarkOnDoor, 3)},
        {.id = kDoorSpot, .walk = kAtDoor, .facing = kUpLeft, .lookAt = kOnDoor,
         .look = runs(&Scene8400::remarkOnDoor, 4), .use = {kAtOnce, runs(&Scene8400::tryDoor)}},
        {.id = kFindSpot, .walk = {1138, 373}, .facing = kUp, .lookAt = {1138, 357},
         .look = {kWalkAndFace, says(6)}, .use = {kWalkAndFace, runs(&Scene8400::search)}},
        {.id = 5, .look = says(8), .use = says(9)},
      },
      .itemUses = {
        {.items = {kTrailerKey}, .on = kDoorSpot, .use = {kAtOnce, runs(&Scene8400::unlockDoor)}},
        {.items = {kAnyItem}, .on = kDoorSpot, .use = runs(&Scene8400::tryItemOnDoor)},
      },
      .entrances = {{.as = Place::kOutsideTrailer, .from = kFarAway, .to = kOnPath, .facing = kDownLeft}},
      .lights = {{100, 100, 100}, {80, 70, 60}, {70, 60, 50}, {90, 80, 70}},
      .heights = {{.base = 276.92307f, .where = {.maxX = 1013}, .perX = -0.076923080f},
                  {.base = 184.49390f, .where = {.maxX = 2473}, .perX = 0.014357502f},
                  {.perY = 0.95505619f, .base = -130.50562f}},
      .depth = {599},
      .walkArea = {.minX = 480, .maxX = 2462},
      .clips = {kDoorClip, kClimbingIn, kClimbingOut, kTryingDoor, kOpeningDoor, kSwing, kVisitorsSign,
                kSecondVisitorClip, kFirstVisitorClip, kPassing, kReachingIn, kWatcher},
      .ambience = {.effects = {kOutdoorLoop}},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    switch (enteredAs()) {
    case Place::kOutsideTrailerFromTrailer: return climbOut();
    case Place::kOutsideTrailerForEncounter: return hideFromVisitors();
    case Place::kOutsideTrailerForOverhearing: return overhearVisitors();
    default:
      // std::exchange() sets the flag and returns the old one, so the remark comes on the first
      // ordinary arrival alone.
      if (!std::exchange(finale.trailerVisited, 1)) then([this] { say(kArriving, 0); });
    }
  }

  void walkAway() {
    walkTo(kOnPath, kUpRight, Walk::kLoaded);
    // kFarAway, at x 2591, lies past the walkArea limit of 2462, so the last stretch is walked
    // straight from kOnPath.
    then([this] { walkTo(kFarAway, kUpRight, Walk::kStraight); });
    leaveRoom(Place::kFinaleMap);
  }

  void remarkOnDoor(uint16 cue) { say(cue, finale.trailerDoorOpen ? 2 : finale.trailerDoorTried); }

  void tryDoor() {
    if (finale.trailerDoorOpen) return climbIn();
    walkTo({1071, 383}, kUpLeft, Walk::kLoaded);
    // Frames 0 to 22 are followed by two repeats of 9 to 22, so that part is seen three times
    // before 23 to 32 end the clip.
    then([this] { play(kTryingDoor, {{0, 22}, times(2, {9, 22}), {23, 32}}).sound(15, 50, 204); });
    then([this] {
      finale.trailerDoorTried = 1;
      say(5, 0);
    });
  }

  void tryItemOnDoor() { finale.trailerDoorOpen ? sayStatic(2, 0) : say(11, 0); }

  void unlockDoor() {
    if (finale.trailerDoorOpen) return tryItemOnDoor();
    walkTo({1040, 378}, kUpLeft, Walk::kLoaded);
    then([this] { say(kUnlocking, 0); });
    then([this] {
      // The numbers given to at() and sound() count played steps, not clip frames. Frame 0, frames
      // 0 to 28 and eleven times frame 29 fill steps 0 to 40, so the door turns ajar at step 41,
      // as frame 30 appears.
      play(kOpeningDoor, {{0}, {0, 28}, times(11, {29}), {30, 46}})
          .sound(20, 52)
          .sound(39, 51, 255, 1)
          .at(41, [this] { _door = kDoorAjar; })
          .at(42, [this] { _door = kDoorOpen; });
    });
    then([this] {
      _audio.playMusic(38, false);
      finale.trailerDoorOpen = 1;
      // Needed once the flag is set: up to here kFindSpot has been acting as kTrailerSpot.
      updateMaps();
      face(kUp);
      say(kUnlocking, 1);
    });
    then([this] { climbIn(); });
  }

  void climbIn() {
    walkTo(kAtDoor, kUpLeft, Walk::kLoaded);
    then([this] { play(kClimbingIn).footsteps({12, 19, 27, 35}, 5, kStepsX, 112); });
    leaveRoom(Place::kTrailer);
  }

  void climbOut() {
    placeActor(kAtDoor, kDownRight);
    play(kClimbingOut).footsteps({7, 17}, 5, kStepsX, 102).footsteps({25, 33}, 2, kStepsX, 102);
  }

  // _findTaken picks the lines: 0, 1 and 2 when the find is still there, 3 and 4 when it is gone.
  // The tests are all made before takeFind() runs, so they agree.
  void search() {
    say(kSearching, _findTaken ? 3 : 0);
    then([this] { play(kReachingIn, {{0}, {0, kReachedIn}}).sound(9, 47, 127); });
    then([this] {
      hold(kReachingIn, kReachedIn);
      say(kSearching, _findTaken ? 4 : 1);
    });
    if (!_findTaken) then([this] { takeFind(); });
    then([this] { play(kReachingIn, {{23, 41}}); });
  }

  void takeFind() {
    hold(kReachingIn, kReachedIn);
    take(kTrailerFind, _findTaken);
    say(kSearching, 2);
  }

  void hideFromVisitors() {
    _visitorsThere = false;
    climbOut();
    then([this] { say(kEncounter, 0); });
    then([this] {
      _audio.playMusic(41, true);
      face(kDownLeft);
      say(kEncounter, 1);
    });
    then([this] {
      face(kDown);
      playSound(66);
      say(kEncounter, 2);
    });
    then([this] { walkTo({1740, 410}, kUpLeft, Walk::kLoaded); });
    then([this] { watchVisitorsArrive(); });
  }

  void watchVisitorsArrive() {
    setActorShown(false);
    play(kPassing, {{30, 109}});
    then([this] { _visitorsThere = true; });
    // Called outside then(), so the camera moves off while the passing clip plays. The pans
    // further down sit inside then() because they must wait their turn.
    panTo(kFarEnd, kSlowly);
    then([this] {
      _watcher = kWatching;
      panTo(kHidingPlace, kQuickly);
    });
    then([this] { say(kEncounter, 3); });
    then([this] { withdraw(); });
    then([this] { watchVisitorsTalk(); });
    then([this] {
      // Zero is a frame here, the first one that lookOut() plays, and not the empty state, which
      // reset() gives.
      _watcher = 0;
      panTo(kHidingPlace, kQuickly);
    });
    then([this] { lookOut(kEncounter, 13); });
    then([this] {
      _audio.playMusic(anyTownTune(_random), false);
      leaveRoom(Place::kFinaleMap);
    });
  }

  void watchVisitorsTalk() {
    play(kFirstVisitorClip, {{0, 30}}).over(kSecondVisitorClip, {{0, 20}});
    then([this] { _visitorsTalking = true; });
    panTo(kVisitors, kSlowly);
    then([this] { letVisitorsSay(kEncounter, {4, 12}); });
    then([this] {
      // Goes off before the clips start, or drawFigures() would add a second pair. Both clips run
      // for 99 steps and end together: 56 frames plus 43 repeats of frame 98 for the first
      // visitor, 5 repeats of frame 20 plus 94 frames for the second.
      _visitorsTalking = false;
      play(kFirstVisitorClip, {{43, 98}, times(43, {98})})
          .over(kSecondVisitorClip, {times(5, {20}), {32, 125}})
          .footsteps({10, 41, 44, 51, 55, 58, 62, 69, 76, 82, 95}, 5, kUnpanned, 191);
    });
  }

  // The first talk is heard once, the other two in turn.
  void overhearVisitors() {
    const uint8 first = 2 + 4 * finale.trailerTalkSet;
    setActorShown(false);
    setCamera({kHidingPlace, 0});
    lookOut(kArriving, 1);
    then([this] { panTo(kVisitors, kQuickly); });
    then([this, first] { letVisitorsSay(kArriving, {first, uint8(first + 2)}); });
    then([this] { panTo(kHidingPlace, kQuickly); });
    then([this, first] {
      say(kArriving, first + 3);
      finale.trailerTalkSet = finale.trailerTalkSet == 1 ? 2 : 1;
    });
    then([this] { withdraw(); });
    leaveRoom(Place::kFinaleMap);
  }

  // Both ends are included. Even lines go to the first visitor and odd ones to the second, so a
  // range such as 4 to 12 opens and closes with the first.
  void letVisitorsSay(uint16 cue, Lines lines) {
    for (int line = lines.first; line <= lines.last; ++line) say(cue, line, line % 2 ? kSecondVisitor : kFirstVisitor);
  }

  void lookOut(uint16 cue, uint8 line) {
    play(kWatcher, {{0, kWatching}});
    then([this, cue, line] {
      _watcher = kWatching;
      say(cue, line);
    });
  }

  void withdraw() {
    // Takes effect at once and not in turn, so callers run withdraw() from a then(). The clip
    // skips frames 15 to 26, which are left to speaking.
    _watcher.reset();
    play(kWatcher, {{kWatching}, {27, 38}});
  }

  // The pan begins at once, and the script waits for it.
  void panTo(LeftEdge edge, Pace pace) {
    panCamera({edge, 0}, pace, 10);
    waitUntil([this] { return !panning(); });
  }

  void applyCustomHotspotState(RoomMap &map) override {
    map.keepZones(kLastTrailerZone + 1, UINT8_MAX);
    if (!finale.trailerDoorOpen) map.hotspot(kFindSpot, kTrailerSpot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id != kDoorSpot || !finale.trailerDoorOpen) return;
    spot.name = kOpenDoorName;
    if (!item) spot.useVariant = "open";
  }
  void setupActorDepth(std::array<int16, 9> &lines) const override {
    if (walkZone() <= kLastTrailerZone) lines[1] = 599;
  }
  void prepareCustomGameplayLoop() override {
    _door = finale.trailerDoorOpen ? kDoorOpen : kDoorShut;
    _visitorsThere = visitorsAtTrailer(finale);
    // A full swing forth and back is 244 steps. Frame 30 becomes step 30 or step 214, which show
    // the same picture but move in opposite directions.
    const unsigned frame = random(kSwingEnd);
    _swing = _random.getRandomBit() ? 2 * kSwingEnd - frame : frame;  // on its way back, or forth
  }
  void advanceCustomGameplayLoop(uint32) override { _swing += _clock.steps(now()); }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return drawFigures(surface);
    drawClip(surface, kDoorClip, _door);
    drawClip(surface, kSwing, forthAndBack(_swing, kSwingEnd));
    drawClip(surface, kVisitorsSign, _visitorsThere ? 0 : 1);
  }
  void drawFigures(DrawTarget surface) const {
    // Between clips the visitors stand on their talking frames: from 31 for the first and from 20
    // for the second, where their arrival clips leave off.
    if (_visitorsTalking) {
      drawClip(surface, kFirstVisitorClip, 31 + mouthOf(kFirstVisitor));
      drawClip(surface, kSecondVisitorClip, 20 + mouthOf(kSecondVisitor));
    }
    if (_watcher && !drawingRoomAnimation()) drawClip(surface, kWatcher, *_watcher + mouthOf(kPlayer));
  }

  uint8 &_findTaken = finale.item14Taken;
  DoorFrame _door = kDoorShut;
  StepClock _clock;
  unsigned _swing = 0;  // steps
  bool _visitorsThere = false, _visitorsTalking = false;
  std::optional<int> _watcher;  // the frame of the player in his hiding place
};

}  // namespace

// kOutsideTrailer isn't listed. Its walk comes from the entrances row in describe(), and
// runCustomEntrySequence() adds just the first remark.
extern const VelmoraRoomEntry kVelmoraRoom8400{
    Scene8400::describe(),
    &createVelmoraRoom<Scene8400>,
    {Place::kOutsideTrailerFromTrailer, Place::kOutsideTrailerForEncounter, Place::kOutsideTrailerForOverhearing}};

}  // namespace Kestravel::Velmora
