// The hangar and its stud. Zive provokes him; while he is at his moves, Vuvoz's trick gets him out of the way.
#include "velmora/chapter3/stud_provocation.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;
using namespace Hangar;

// clang-format off
enum Spot : uint8 {
    // The bare ids 9, 10, 11 and 13 in describe() are hotspots that no method refers to. Ids 1 to
    // 13 also index kWalksWithoutStud, so a renumbered spot must move there too.
    kWayToMap = 1, kEntrance = 2, kFindSpot = 3, kWayBack = 4, kMechanismSpot = 5, kStudSpot = 6, kFindsPlace = 7,
    kPartSpot = 8, kTrickSpot = 12, kWayOutside = 14, kLookout = 15,
};
enum Name : uint8 { kKnownTrickSpotName = 16, kKnownFindName = 17, kKnownPartName = 18 };
enum Cue : uint16 {
    kLookingIn = 3, kPlayingTrick = 9, kAboutFind = 11, kStudSays = 12, kAboutMechanism = 15, kFreeingPart = 17,
};
enum Sound : uint16 {
    kTrickSound = 39, kSecondLeavingSound = 42, kThirdLeavingSound = 45, kFirstLeavingSound = 47, kComingOutSound = 48,
    kEntranceSound = 49,
};
// clang-format on
enum Patch : uint16 { kEntranceAfterTask = 5, kFindGone = 6 };
enum Mask : uint16 { kInsideMask = 23, kMaskWithoutStud = 26 };
// goIn passes the state as the line number of cue 4, so the values 0, 1 and 2 must keep their
// order.
enum EntranceState : uint8 { kEntranceUntouched, kEntranceOpened, kEntranceDone };
enum PartState : uint8 { kPartFixed, kPartLoose, kPartTaken };
constexpr Clip kByTrickSpot{4, 1}, kMechanism{7, 27}, kStudClip{9, 151};  // chunk, frames
constexpr Clip kPeering{10, 29}, kLookingInClip{11, 19}, kTrickedStud{12, 126}, kTrickClip{13, 38};
constexpr Clip kFreeingClip{14, 77};
constexpr int kStudTalking = 92, kStudStanding = 150, kTrickedResting = 110, kTrickedTalking = 118;  // frames
constexpr int kPeeringOut = 18, kPeeringOver = 28, kMechanismOpen = 26;
constexpr unsigned kFirstOffTrickSpot = 82, kLastOffTrickSpot = 92;  // frames of the stud
constexpr uint8 kZoneBehindFigures = 7, kZoneNearStud = 3;
constexpr Common::Point kAtEntrance{1259, 354}, kOnEntrance{1101, 298}, kHalfwayIn{680, 355};
constexpr Common::Point kAtLookout{1053, 403}, kBeforeStud{656, 600}, kOnStud{490, 493};
// A range whose first number is the larger runs backwards, and both ends count. Frames 92 down to
// 55 thus take places 0 to 37, the held 55 places 38 to 57, 54 to 52 places 58 to 60, and 99 to
// 150 places 61 to 112. The sounds in watchTrickWork go by place: 37 is the end of the first run,
// while a frame 37 isn't in the list at all.
const FrameList kStudLeaving{{92, 55}, times(20, {55}), {54, 52}, {99, 150}, times(8, {150})};

// Of the hotspots 1 to 13. As long as the stud is there, the player keeps away from most of them.
// clang-format off
constexpr Common::Point kWalksWithoutStud[] = {
    kAtWayToMap, kAtEntrance, {271, 598}, kAtWayToMap, {164, 581}, kBeforeStud, {1326, 459}, {164, 581}, {261, 595},
    {992, 460}, kAtEntrance, kInside, {736, 444},
};
// clang-format on

struct Scene5100 final : StudProvocation {
  using StudProvocation::StudProvocation;

  // clang-format off
  static VelmoraRoom describe() {
    // Walk places given here are defaults; customizeHotspot swaps some of them when the player is
    // inside or the stud is gone. The table is built before any scene exists, so nothing that
    // changes in play can go into it.
    return {
      .number = 5100,
      .size = {1880, 700},
      .entry = kAtWayToMap,
      .hotspots = {
        {.id = kWayToMap, .walk = kAtWayToMap, .facing = kUp, .lookAt = {1449, 255}, .cursor = kExitUpLeft,
         .look = says(2), .use = {kWalkAndFace, runs(&Scene5100::leaveForMap)}},
        {.id = kEntrance, .walk = kAtEntrance, .facing = kUpLeft, .lookAt = kOnEntrance,
         .look = {kWalkAndFace, runs(&Scene5100::lookIn)}, .use = runs(&Scene5100::goIn)},
        {.id = kFindSpot, .facing = kUp, .lookAt = {274, 484},
         .look = {kWalkAndFace, runs(&Scene5100::lookAtFind)}, .use = {kWalkAndFace, runs(&Scene5100::takeFind)}},
        {.id = kWayBack, .walk = kAtWayToMap, .facing = kDown, .use = {kWalkAndFace, runs(&Scene5100::leaveForMap)}},
        {.id = kMechanismSpot, .walk = {164, 581}, .facing = kUp, .lookAt = {164, 570},
         .look = {kWalkAndFace, runs(&Scene5100::lookAtMechanism)}, .use = says(16)},
        {.id = kStudSpot, .facing = kUpLeft, .lookAt = kOnStud, .cursor = kTalkCursor, .preferLook = true,
         .look = {kWalkAndFace, runs(&Scene5100::lookAtStud)}, .use = {kWalkAndFace, runs(&Scene5100::talkToStud)}},
        {.id = kFindsPlace, .facing = kDown, .lookAt = {1329, 514}, .look = says(18), .use = says(19)},
        {.id = kPartSpot, .facing = kUpLeft, .lookAt = {29, 503},
         .look = runs(&Scene5100::lookAtPart), .use = {kWalkAndFace, runs(&Scene5100::takePart)}},
        {.id = 9, .facing = kUpRight, .lookAt = {335, 525},
         .look = {kWalkAndFace, saysOneOf(21, {0, 1})}, .use = says(22)},
        {.id = 10, .facing = kDown, .lookAt = {993, 558}, .look = saysOneOf(23, {0, 2}), .use = says(24)},
        {.id = 11, .facing = kUpLeft, .lookAt = kOnEntrance, .look = says(25), .use = says(26)},
        {.id = kTrickSpot, .walk = kInside, .facing = kDown, .lookAt = {245, 491},
         .look = runs(&Scene5100::lookAtTrickSpot), .use = says(8)},
        {.id = 13, .facing = kUpRight, .lookAt = {786, 403},
         .look = {kWalkAndFace, saysOneOf(27, {0, 1})}, .use = says(28)},
        {.id = kWayOutside, .walk = kInside, .facing = kDown, .lookAt = {253, 600}, .use = runs(&Scene5100::goOut)},
        {.id = kLookout, .walk = kAtLookout, .facing = kDownRight, .lookAt = kOnStud,
         .use = {kWalkAndFace, runs(&Scene5100::spyOnStud)}},
      },
      .itemUses = {
        {.items = {kHatchTool}, .on = kMechanismSpot, .use = {kWalkAndFace, runs(&Scene5100::freePart)}},
        {.items = {kStudTrick}, .on = kStudSpot, .use = stock(16)},
        {.items = {kStudTrick}, .on = kTrickSpot, .use = {kWalkAndFace, runs(&Scene5100::playTrick)}},
      },
      .lights = {{100, 100, 100}, {100, 95, 90}, {60, 55, 50}, {90, 85, 80}},
      .heights = {{.perY = 0.668016f, .base = 87.5911f}},
      .depth = {599, 303, 446, 699},
      .clips = {kByTrickSpot, kMechanism, kMovesClip, kStudClip, kPeering, kLookingInClip, kTrickedStud, kTrickClip,
                kFreeingClip, kWatching, kZiveClip, kSquaringUp},
      .camera = {.maxY = 0},
      .otherMasks = {{kInsideMask}, {kMaskWithoutStud}},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    if (enteredAs() == Place::kHangarFromDance) return watchZive();
    walkTo(kAtLookout, kDownRight);
    then([this] { visit(Site::kHangar, 2); });
  }

  void spyOnStud() {
    peer({{0, kPeeringOut}, {kPeeringOut, kPeeringOver}});
    then([this] { say(1, random(1)); });
  }

  void peer(FrameList frames) {
    // The steps belong to clip frames 10 and 28, not to places in the list. When watchTrickWork
    // plays the clip in halves, 0 to 18 and 19 to 28, each half gets its own step.
    play(kPeering, std::move(frames)).footstepsAtFrames({10, kPeeringOver}, kGround, actor().x, footstepVolume());
  }

  // The upper bound of random counts, as lookAtMechanism shows by testing random(1) for 1. Inside,
  // the line is 0 to 3; outside, 4 or 5.
  void lookAtStud() { say(5, desert.insideHangar ? random(3) : 4 + random(1)); }

  void talkToStud() { say(6, desert.insideHangar ? 0 : 1); }

  void lookAtFind() { look(10, desert.hangarFindState); }

  void takeFind() {
    if (desert.hangarFindState == kUntouched) lookAtFind();
    say(kAboutFind, 0);
    then([this] {
      take(kHangarFind, desert.hangarFindState, kTaken);
      say(kAboutFind, 1);
      say(kStudSays, 0, kStud);
    });
    // The place is looked up rather than written out because customizeHotspot can change it, for
    // example to kBeforeStud once the stud is gone.
    then([this] { walkTo(hotspotView(kStudSpot).walk, kUpLeft); });
    then([this] {
      for (uint8 line = 2; line <= 4; ++line) {
        say(kAboutFind, line);
        say(kStudSays, line - 1, kStud);
      }
      say(kStudSays, 4, kStud);
      say(kAboutFind, 5);
      _items.antsHintHeard = 1;
    });
  }

  void lookAtMechanism() {
    const unsigned line = random(1);
    say(kAboutMechanism, line);
    if (line == 1) desert.mechanismPartHinted = 1;
  }

  void freePart() {
    if (_part != kPartFixed) return say(kFreeingPart, 2);
    sayOnce(kAboutMechanism, 1, desert.mechanismPartHinted);
    say(kFreeingPart, 0);
    then([this] {
      // Both lists are 99 frames long and must stay in step: 1 + 77 + 10 + 11 and 59 + 3 + 2 + 9 +
      // 26. The second ends on kMechanismOpen, the frame drawCustomComposite goes on showing, so
      // the picture doesn't jump.
      play(kFreeingClip, {{0}, {0, 76}, {9, 0}, times(11, {0})})
          .over(kMechanism, {times(59, {0}), {1, 3}, {2, 1}, times(9, {0}), {1, kMechanismOpen}});
    });
    then([this] {
      // The state comes first because applyCustomHotspotState reads it: kPartSpot stays off the
      // map unless the part is loose.
      _part = kPartLoose;
      updateMaps();
      say(kFreeingPart, 1);
    });
  }

  // std::exchange returns the old flag while setting it, so the first look gives cue 20 and later
  // ones describe the item.
  void lookAtPart() { std::exchange(desert.mechanismPartSeen, 1) ? describeItem(kMechanismPart) : say(20, 0); }

  void takePart() {
    if (!desert.mechanismPartSeen) lookAtPart();
    take(kMechanismPart, _part, kPartTaken);
    sayStatic(kTakingCue, 0);
  }

  void lookIn() {
    if (_entrance != kEntranceUntouched) return say(kLookingIn, _entrance == kEntranceOpened ? 3 : 4);
    say(kLookingIn, 0);
    // Leans in to frame 18, holds it for 12 more frames and goes back to 1: 1 + 18 + 12 + 17 = 48
    // frames.
    then([this] { play(kLookingInClip, {{1}, {1, 18}, times(12, {18}), {17, 1}}); });
    then([this] {
      _entrance = kEntranceOpened;
      monologue(kLookingIn, {1, 2});
    });
  }

  void goIn() {
    say(4, _entrance);
    if (_entrance == kEntranceDone) return;
    then([this] {
      // Going in counts as opening, even without a look inside beforehand. insideHangar must be
      // set before updateMaps, as maskChunk picks the inside mask by it.
      _entrance = kEntranceOpened;
      desert.insideHangar = 1;
      updateMaps();
      walkTo(kHalfwayIn, kUp, Walk::kLoaded);
    });
    then([this] { walkTo(kInside, kDown, Walk::kLoaded); });
  }

  void goOut() {
    if (desert.insideHangar && desert.studState == kStudProvoked) return retreat(0);
    walkTo(kHalfwayIn, kUp, Walk::kLoaded);
    then([this] { walkTo({1348, 332}, kDownLeft, Walk::kLoaded); });
    then([this] {
      // Cleared after both walks, the reverse of goIn, so that they still belong to the inside.
      desert.insideHangar = 0;
      updateMaps();
    });
  }

  void leaveForMap() {
    if (desert.insideHangar) goOut();
    leaveRoom(Place::kDesertMap);
  }

  void lookAtTrickSpot() { look(7, desert.trickSpotSeen); }

  void playTrick() {
    // With the stud gone nothing happens. At rest, the attempt is noted and the player keeps the
    // trick, which is removed further down, after its clip.
    if (desert.studState == kStudGone) return;
    if (desert.studState == kStudAtRest) {
      desert.studTrickTried = 1;
      return say(kPlayingTrick, 0);
    }
    say(kPlayingTrick, 1);
    then([this] { playRestOfMove(); });
    then([this] { play(kTrickClip).sound(21, kTrickSound, 204); });
    then([this] {
      _inventory.remove(kStudTrick);
      monologue(kPlayingTrick, {2, 3});
    });
    // goOut can't serve here: inside, with the stud provoked, it leads to retreat(0).
    then([this] { walkTo(kHalfwayIn, kUp, Walk::kLoaded); });
    then([this] { walkTo(kAtWayToMap, kDownRight, Walk::kLoaded); });
    then([this] { stepOutside(kAtLookout, kDownRight); });
    then([this] { watchTrickWork(); });
    then([this] { visitTrickedStud(); });
  }

  void watchTrickWork() {
    say(kPlayingTrick, 4);
    then([this] { peer({{0, kPeeringOut}}); });
    then([this] {
      // The view stays fixed from here until visitTrickedStud releases it, so that method has to
      // follow this one.
      setCamera({0, 0});
      play(kStudClip, kStudLeaving)
          .over(kPeering, {{kPeeringOut}})
          .sound(37, kFirstLeavingSound, 230)
          .sound(79, kSecondLeavingSound, 217)
          .sound(100, kThirdLeavingSound);
    });
    then([this] {
      // Without this, studFrame would fall back to the idle loop once the clip ends. Now it gives
      // 150, the frame on which the clip stopped.
      _studLeft = true;
      hold(kPeering, kPeeringOut);
      say(kStudSays, 6, kStud);
    });
    then([this] {
      // The state must change before updateMaps: it selects the mask without the stud, lifts the
      // block on zone 3 and takes kWayBack off the map.
      desert.studState = kStudGone;
      updateMaps();
      play(kTrickedStud, {{0, kTrickedResting}}).over(kPeering, {{kPeeringOut}}).sound(27, kComingOutSound, 191);
    });
    then([this] { peer({{kPeeringOut + 1, kPeeringOver}}); });
  }

  void visitTrickedStud() {
    releaseCamera();
    walkTo(kBeforeStud, kUpLeft);
    then([this] {
      say(kPlayingTrick, 5);
      say(kStudSays, 5, kStud);
      monologue(kPlayingTrick, {6, 7});
    });
    then([this] { walkTo(kAtEntrance, kUpLeft); });
    then([this] {
      playSound(kEntranceSound);
      // Set before rebuild, so that applyCustomBackgroundPatches finds it and adds the entrance's
      // patch. From now on goIn says its line and stops.
      _entrance = kEntranceDone;
      rebuild();
      finishTask(_items.hangarTaskDone);
    });
  }

  unsigned studFrame() const {
    if (playing(kStudClip)) return kStudLeaving.frameAt(animationPosition());
    return _studLeft ? kStudStanding : Stud::idleFrame(now());
  }
  bool trickSpotFree() const {
    // With the stud at rest, the spot opens just for frames 82 to 92 of his clip. In his other
    // states it is free throughout.
    return desert.studState != kStudAtRest || (studFrame() >= kFirstOffTrickSpot && studFrame() <= kLastOffTrickSpot);
  }

  void advanceCustomGameplayLoop(uint32 ms) override {
    // The maps are redone when the spot opens or closes, not on each tick; applyCustomHotspotState
    // stores the new value, which ends the difference.
    if (trickSpotFree() != _trickSpotShown) updateMaps();
    advanceMoves(ms);
  }

  uint16 maskChunk() const override {
    if (desert.insideHangar) return kInsideMask;
    return desert.studState == kStudGone ? uint16(kMaskWithoutStud) : descriptor().mask;
  }
  void applyCustomBackgroundPatches() override {
    if (_entrance == kEntranceDone) applyPatch(kEntranceAfterTask);
    if (desert.hangarFindState == kTaken) applyPatch(kFindGone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    desert.studState == kStudGone ? map.hotspot(kWayBack, kNoHotspot) : map.blockZones({kZoneNearStud});
    if (_part != kPartLoose) map.hotspot(kPartSpot, kNoHotspot);
    // One of the two remains on the map: the find until it is taken, its place afterwards.
    map.hotspot(desert.hangarFindState == kTaken ? kFindSpot : kFindsPlace, kNoHotspot);
    // A click on the provoked stud counts as one on the way outside, which goOut turns into a
    // retreat.
    if (desert.studState == kStudProvoked) map.hotspot(kStudSpot, kWayOutside);
    _trickSpotShown = trickSpotFree();
    if (!_trickSpotShown) map.hotspot(kTrickSpot, kWayOutside);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (desert.insideHangar && spot.id == kStudSpot) {
      spot.walk = kInside;
      spot.facing = kDown;
    }
    // leaveForMap walks out through goOut itself, so from inside a turn is enough. Uses with an
    // item keep their approach.
    if (desert.insideHangar && !item && (spot.id == kWayToMap || spot.id == kWayBack)) spot.use.approach = kTurn;
    // Ids start at 1 and the table at 0: the stud's spot, 6, reads entry 5, kBeforeStud. The bound
    // leaves spots 14 and 15 with their places from describe().
    if (!desert.insideHangar && desert.studState == kStudGone && spot.id <= std::size(kWalksWithoutStud))
      spot.walk = kWalksWithoutStud[spot.id - 1];
    if (spot.id == kFindSpot && desert.hangarFindState != kUntouched) spot.name = kKnownFindName;
    if (spot.id == kPartSpot && desert.mechanismPartSeen) spot.name = kKnownPartName;
    if (spot.id == kTrickSpot && desert.trickSpotSeen) spot.name = kKnownTrickSpotName;
    if (spot.id != kEntrance || item || _entrance == kEntranceUntouched) return;
    spot.lookVariant = "inside";
    spot.useVariant = _entrance == kEntranceDone ? "open" : "enter";
  }
  bool canSave() const override { return desert.studState != kStudProvoked && StudProvocation::canSave(); }
  bool roomAnimationInForeground() const override { return true; }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    // Of the back and front passes one draws: the front pass when the player is in zone 7, behind
    // these figures, otherwise the back pass.
    if (front != (walkZone() == kZoneBehindFigures)) return;
    // A playing clip shows the stud itself, so the resting picture is left out to keep him from
    // appearing twice.
    if (!playing(kStudClip) && !playing(kTrickedStud)) drawRestingStud(surface);
    if (trickSpotFree() || ziveThere()) drawClip(surface, kByTrickSpot, 0);
    if (_part != kPartTaken && !playing(kFreeingClip))
      drawClip(surface, kMechanism, _part == kPartLoose ? kMechanismOpen : 0);
    drawProvocation(surface);
  }
  void drawRestingStud(DrawTarget surface) const {
    const bool talks = speaker() == kStud;
    const unsigned mouth = mouthOf(kStud) % kMouths;
    // kStudGone means gone from his place, not from view: he is drawn here from kTrickedStud. For
    // the provoked stud this method draws nothing.
    if (desert.studState == kStudGone)
      drawClip(surface, kTrickedStud, talks ? kTrickedTalking + mouth : kTrickedResting);
    if (desert.studState == kStudAtRest)
      drawClip(surface, kStudClip, talks || ziveThere() ? kStudTalking + mouth : studFrame());
  }

  // References into the desert state, so an assignment here changes that state directly. The flags
  // below belong to the scene object and start anew with it.
  uint8 &_entrance = desert.hangarEntranceState, &_part = desert.mechanismPartState;
  bool _studLeft = false, _trickSpotShown = false;
};

}  // namespace

// A const at namespace scope is local to its file by default; extern lets other files link to it.
// The last list holds the extra entry that runCustomEntrySequence asks about.
extern const VelmoraRoomEntry kVelmoraRoom5100{
    Scene5100::describe(), &createVelmoraRoom<Scene5100>, {Place::kHangarFromDance}};

}  // namespace Kestravel::Velmora
