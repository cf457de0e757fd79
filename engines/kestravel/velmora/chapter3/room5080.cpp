// The ants. Lured with the prepared helmet they cross the room, and leave a find behind.
#include "velmora/chapter3/desert_room.h"
#include "velmora/scene/figure.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;

// clang-format off
enum Spot : uint8 {
    kWayToMap = 1, kTarget = 3, kPartOfTarget = 4, kFindSpot = 5, kBeforeWayOn = 7, kWayOn = 8,
    kOpenedTarget = 12,  // a name, and in the second mask the place of the find
};
// clang-format on
enum Cue : uint16 { kAboutWayOn = 11, kTryingScenery = 14, kLuring = 21 };
enum Patch : uint16 { kOpenWithFind = 7, kOpenAndEmpty = 8 };
enum Sound : uint16 { kAntsSound = 60, kLuringSound = 72 };
enum FindState : uint8 { kFindUncovered = 1, kFindTaken = 2 };
// This second mask is used by maskChunk() for as long as antsCrossed is set.
constexpr uint16 kMaskAfterAnts = 4;
constexpr Clip kSwinging{9, 47}, kAntsClip{22, 133}, kGoingOn{23, 35}, kComingBack{24, 20};  // chunk, frames
constexpr Clip kAtTargetClip{25, 28}, kLuringClip{26, 38}, kTrail{27, 13};
// kAntsDone and kWholeTrail are the last frames of their clips, which have 133 and 13 frames. They
// must change along with the clip lengths.
constexpr uint8 kAntsHeard = 36, kAntsDone = 132, kWholeTrail = 12;  // frames
constexpr Common::Point kAtTarget{301, 478}, kOnTarget{243, 446}, kAtWayOn{987, 378}, kOnWayOn{1027, 350};

// The room has two conditions, before and after the ants, and antsCrossed chooses between them for
// mask, patches, names and answers. lureAnts() is the only way from one to the other. While the
// ants are on their way, _ants holds them, and the game loop and the drawing look after them
// beside the queued steps.
struct Scene5080 final : DesertRoom {
  using DesertRoom::DesertRoom;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 5080,
      .size = {1432, 600},
      .entry = {128, 526},
      .hotspots = {
        {.id = kWayToMap, .walk = {-100, 484}, .facing = kUpLeft, .lookAt = {0, 504}, .cursor = kExitUpLeft,
         .look = says(1), .use = {kWalk, leavesTo(Place::kDesertMap)}},
        {.id = 2, .walk = {103, 518}, .facing = kUpRight, .lookAt = {156, 494},
         .look = {kWalkAndFace, says(2)}, .use = says(3)},
        {.id = kTarget, .walk = kAtTarget, .facing = kUpLeft, .lookAt = kOnTarget,
         .look = runs(&Scene5080::lookAtTarget), .use = {kWalkAndFace, runs(&Scene5080::tryTarget)}},
        {.id = kPartOfTarget, .walk = kAtTarget, .facing = kUpLeft, .lookAt = kOnTarget,
         .look = runs(&Scene5080::lookAtPartOfTarget), .use = {kWalkAndFace, runs(&Scene5080::tryTarget)}},
        {.id = kFindSpot, .walk = kAtTarget, .facing = kUpLeft, .lookAt = kOnTarget,
         .look = says(7), .use = {kWalkAndFace, runs(&Scene5080::takeFind)}},
        {.id = 6, .walk = {620, 357}, .facing = kUpLeft, .lookAt = {557, 320}, .look = says(9), .use = says(10)},
        {.id = kBeforeWayOn, .walk = kAtWayOn, .facing = kUpRight, .lookAt = kOnWayOn,
         .look = says(kAboutWayOn), .use = {kWalkAndFace, runs(&Scene5080::goOn)}},
        {.id = kWayOn, .walk = kAtWayOn, .facing = kUpRight, .lookAt = kOnWayOn, .cursor = kExitUpRight,
         .look = {kWalkAndFace, says(kAboutWayOn)}, .use = {kWalkAndFace, runs(&Scene5080::goOn)}},
        {.id = 9, .walk = {67, 512}, .lookAt = {66, 389},
         .look = runs(&Scene5080::lookAtScenery), .use = runs(&Scene5080::tryScenery)},
        {.id = 10, .walk = {255, 546}, .facing = kUpLeft, .lookAt = {212, 495},
         .look = {kWalkAndFace, says(15)}, .use = says(16)},
        {.id = 11, .walk = {620, 357}, .facing = kUpLeft, .lookAt = {610, 339}, .look = says(17), .use = says(18)},
      },
      .itemUses = {
        {.items = {kAnyItem}, .on = 6, .use = says(20)},
        {.items = {kHatchTool}, .on = kPartOfTarget, .use = says(19)},
        {.items = {kHelmet}, .on = kTarget, .use = runs(&Scene5080::lureAnts)},
        {.items = {kHelmet}, .on = kPartOfTarget, .use = runs(&Scene5080::lureAnts)},
      },
      .lights = {{100, 100, 100}, {100, 95, 90}, {80, 75, 70}},
      .heights = {{.perY = 0.905172f, .base = -162.2414f}},
      .foregrounds = {{.chunk = 11}, {.chunk = 12}},
      .loops = {{18, 769}, {17, 672}, {16, 455}, {20, 631}, {19, 533}, {15, 24}},
      .clips = {kSwinging, kAntsClip, kGoingOn, kComingBack, kAtTargetClip, kLuringClip, kTrail},
      .otherMasks = {{kMaskAfterAnts}},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // The visit is left to comeBack(), which makes it after the walk, so it must not run here too.
    if (enteredAs() == Place::kAntsFromBeyond) return comeBack();
    visit(Site::kAnts, 1);
  }

  void goOn() {
    sayOnce(12, 0, desert.wayBeyondUsed);
    then([this] { play(kGoingOn, {{0, 27}}).footsteps({21}, 4, actor().x, 255); });
    leaveRoom(Place::kBeyondAnts);
  }

  void comeBack() {
    // He is placed before the clip, so that he stands at the way on when it ends and the walk
    // starts from there.
    placeActor({987, 379}, kDownLeft);
    play(kComingBack, {{9, 19}}).footstepsAtFrames({15}, 2, 1000);
    then([this] {
      walkTo({1000, 451}, kDownLeft, Walk::kStraight);
      visit(Site::kAnts, 1);
    });
  }

  void lookAtScenery() { say(13, desert.antsCrossed ? 2 : 0); }

  void tryScenery() { desert.antsCrossed ? say(kTryingScenery, 2) : monologue(kTryingScenery, {0, 1}); }

  void lookAtTarget() { say(4, desert.antsCrossed); }

  void lookAtPartOfTarget() { say(5, desert.antsTargetTried); }

  // Once the target is open he only shrugs. Before that, the look follows the clip, and its flag
  // also changes what lookAtPartOfTarget() says.
  void tryTarget() {
    if (desert.antsCrossed) return sayStatic(kShrugCue, 0);
    play(kAtTargetClip);
    then([this] { look(6, desert.antsTargetTried); });
  }

  void lureAnts() {
    // Two things are needed, in this order: the hint must have been heard, and the helmet must be
    // stirred. After the crossing it is kHelmetEmptied, so the second test also keeps the ants
    // from being lured twice.
    if (!_items.antsHintHeard) return sayStatic(3, 0);
    if (_items.helmetState != kHelmetStirred) return sayStatic(17, 0);
    say(kLuring, 0);
    walkTo({564, 497}, kUpLeft, Walk::kStraight);
    then([this] {
      play(kLuringClip, {{0}, {0, 37}, {9, 0}})
          .over(kTrail, {times(27, {0}), {1, kWholeTrail}})
          .sound(23, kLuringSound);
    });
    then([this] {
      // The playback is over by now, so the whole trail is painted in to stay visible while the
      // ants come.
      paint(kTrail, kWholeTrail);
      say(kLuring, 1);
    });
    then([this] { watchAnts(); });
    then([this] { walkTo(kAtTarget, kUpLeft); });
    then([this] { say(kLuring, 4); });
  }

  // The ants move by the game loop, not by a clip in the chain, which leaves him free to speak and
  // walk meanwhile. The figure must exist before the later steps, as they read its position.
  void watchAnts() {
    _ants = Figure();
    _ants->move(0, kAntsDone, kAntsDone);
    wait(4000);
    then([this] { say(kLuring, 2); });
    then([this] { walkTo({906, 450}, kDownLeft, Walk::kStraight); });
    // Speech and walk may take more or less time than the ants do. This holds the chain until they
    // have reached frame 132.
    waitUntil([this] { return _ants->position() == kAntsDone; });
    then([this] { say(kLuring, 3); });
    then([this] {
      // The figure is dropped before rebuild(), and the state is set before it too, since mask,
      // patch and hotspots are all chosen from antsCrossed and antsFindState.
      _ants.reset();
      _audio.stopEffect();
      desert.antsCrossed = 1;
      desert.antsFindState = kFindUncovered;
      _items.helmetState = kHelmetEmptied;
      rebuild();
    });
  }

  void takeFind() {
    // kFindTaken is neither uncovered nor the starting state, so the picture changes to the empty
    // one and the hotspot of the find goes.
    take(kAntsFind, desert.antsFindState, kFindTaken);
    say(8, 0);
  }

  void advanceCustomGameplayLoop(uint32) override {
    if (!_ants) return;
    // The sound hangs on frame 36 of the ants' movement, so it keeps to them however long the
    // speech takes. watchAnts() stops it at the end.
    _ants->update(now(), _random, [this](unsigned frame) {
      if (frame == kAntsHeard) playSound(kAntsSound);
    });
  }

  uint16 maskChunk() const override { return desert.antsCrossed ? kMaskAfterAnts : descriptor().mask; }
  void applyCustomBackgroundPatches() override {
    // Anything but kFindUncovered shows the open target empty. Before the crossing there is no
    // patch at all.
    if (desert.antsCrossed) applyPatch(desert.antsFindState == kFindUncovered ? kOpenWithFind : kOpenAndEmpty);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    const bool findThere = desert.antsFindState == kFindUncovered;
    // In the second mask, number 12 marks the place of the find. It leads to kFindSpot while the
    // find lies there, and to nothing once it is taken.
    if (desert.antsCrossed) map.hotspot(kOpenedTarget, findThere ? kFindSpot : kNoHotspot);
    // With no find there, the area numbered 5 belongs to the target, so a click on it reaches the
    // description of kTarget.
    if (!findThere) map.hotspot(kFindSpot, kTarget);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id != kTarget || !desert.antsCrossed) return;
    spot.name = kOpenedTarget;
    // The variant is for a bare use only. With an item in hand, just the name changes.
    if (!item) spot.useVariant = "open";
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return drawForegroundsOfZone(surface);
    // The swing is drawn from the clock at all times, from frame 0 to 46 and back, whether or not
    // the ants are there. They are drawn after it and so lie on top.
    drawClip(surface, kSwinging, forthAndBack(now() / kClipFrameTime, kSwinging.frames - 1));
    if (_ants) drawClip(surface, kAntsClip, _ants->frame());
  }
  void drawForegroundsOfZone(DrawTarget surface) const {
    // In zone 15 both foregrounds cover him, in zone 16 only chunk 13, and in other zones neither
    // is drawn.
    if (walkZone() == 15 || walkZone() == 16) drawForeground(surface, 13);
    if (walkZone() == 15) drawForeground(surface, 14);
  }

  // It is empty except during the crossing, and both the game loop and the drawing test for that
  // before they use it.
  std::optional<Figure> _ants;
};

}  // namespace

// The one special entry is the way back from beyond the ants, which runCustomEntrySequence() hands
// to comeBack().
extern const VelmoraRoomEntry kVelmoraRoom5080{
    Scene5080::describe(), &createVelmoraRoom<Scene5080>, {Place::kAntsFromBeyond}};

}  // namespace Kestravel::Velmora
