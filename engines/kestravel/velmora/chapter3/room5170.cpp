// The room before Vuvoz's, with lipsticks and tools. Its door, once the mechanism is mended, uncovers one more.
#include "velmora/chapter3/desert_room.h"
#include "velmora/chapter3/vuvoz.h"
#include "velmora/scene/figure.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;

// clang-format off
enum Spot : uint8 {
    // Ids 8 and 9 are hotspots as well, written as bare numbers below.
    kDoor = 1, kWayToVuvoz = 2, kLipstickSpot = 3, kMechanismSpot = 4, kBehindDoor = 5, kFavourToolSpot = 6,
    kTrickToolSpot = 7, kOtherWayToVuvoz = 10,
    // applyCustomHotspotState() replaces both with real spots whatever the state, so neither has
    // an entry in describe().
    kMechanismWhenOpen = 11, kMechanismWhenClosed = 12,  // only in the mask
};
// Caption numbers that customizeHotspot() puts in spot.name. A hotspot's own id also serves as a
// name there, so these start above 10, the highest id in describe().
enum Name : uint8 {
    kClosedDoorName = 11, kKnownLipstickName = 12, kMendedMechanismName = 13, kKnownTrickToolName = 14,
    kKnownSpot8Name = 15, kKnownSpot9Name = 16,
};
// clang-format on
enum Cue : uint16 { kTakingLipstick = 5, kUsingMechanism = 7, kTakingFittingTool = 9, kMending = 19 };
enum Patch : uint16 { kTrickToolGone = 7, kFavourToolGone = 8, kOneLipstickGone = 9, kBothLipsticksGone = 10 };
enum Sound : uint16 { kClosingSound = 62, kOpeningSound = 63, kShutSound = 64, kAjarSound = 65 };
constexpr uint8 kMended = 2;
constexpr Clip kVuvozClip{4, 50}, kLoop{5, 24}, kDoorClip{6, 25}, kMechanismClip{11, 3};  // chunk, frames
constexpr Clip kMendingClip{12, 42}, kAtMechanism{13, 29};
// The clip runs from shut to open: opening counts up from 0 to 24, closing counts down. The two
// frames between trigger sounds, 5 on the way up and 11 on the way down.
constexpr uint8 kShut = 0, kAjar = 5, kAlmostShut = 11, kWideOpen = 24;  // frames of the door
constexpr Common::Point kAtDoor{339, 512}, kAtLipsticks{727, 436}, kOnLipsticks{800, 400};

// The door has two representations that must agree at rest: desert.doorState, which decides
// hotspots, captions and exits, and the frame of _door, which is drawn. workMechanism() moves the
// figure first and changes the state once it has arrived; prepareCustomGameplayLoop() sets the
// figure from the state.
struct Scene5170 final : DesertRoom {
  using DesertRoom::DesertRoom;

  // clang-format off
  static VelmoraRoom describe() {
    // Both areas lead to the same room, so they share their walk target, line and destination and
    // differ only in id and cursor.
    const auto wayToVuvoz = [](Spot id, Cursor cursor) -> VelmoraHotspot {
      return {.id = id, .walk = {666, 303}, .facing = kUp, .lookAt = {679, 290}, .cursor = cursor,
              .look = says(3), .use = {kWalkAndFace, leavesTo(Place::kVuvozsRoom)}};
    };
    return {
      .number = 5170,
      .entry = kAtDoor,
      .hotspots = {
        {.id = kDoor, .walk = kAtDoor, .facing = kUpLeft, .lookAt = {113, 540},
         .look = runs(&Scene5170::lookAtDoor), .use = runs(&Scene5170::goOut)},
        wayToVuvoz(kWayToVuvoz, kExitUpRight),
        {.id = kLipstickSpot, .walk = kAtLipsticks, .facing = kUpRight, .lookAt = kOnLipsticks,
         .look = {kWalkAndFace, runs(&Scene5170::lookAtLipsticks)},
         .use = {kWalkAndFace, runs(&Scene5170::takeLipstick)}},
        {.id = kMechanismSpot, .walk = {649, 499}, .facing = kDown, .lookAt = {649, 500},
         .look = runs(&Scene5170::lookAtMechanism), .use = {kWalkAndFace, runs(&Scene5170::workMechanism)}},
        {.id = kBehindDoor, .walk = {113, 540}, .facing = kDownLeft, .lookAt = {71, 552},
         .look = {kAtOnce, runs(&Scene5170::lookBehindDoor)}, .use = {kWalkAndFace, runs(&Scene5170::takeFittingTool)}},
        {.id = kFavourToolSpot, .walk = kAtLipsticks, .facing = kUpRight, .lookAt = kOnLipsticks,
         .look = says(10), .use = {kWalkAndFace, runs(&Scene5170::takeFavourTool)}},
        {.id = kTrickToolSpot, .walk = {462, 448}, .facing = kUpLeft, .lookAt = {424, 414},
         .look = {kWalkAndFace, runs(&Scene5170::lookAtTrickTool)},
         .use = {kWalkAndFace, runs(&Scene5170::takeTrickTool)}},
        {.id = 8, .walk = kAtLipsticks, .facing = kUpRight, .lookAt = kOnLipsticks,
         .look = {kWalkAndFace, runs(&Scene5170::lookAtSpot8)}, .use = runs(&Scene5170::trySpot8)},
        {.id = 9, .walk = kAtLipsticks, .facing = kUpRight, .lookAt = kOnLipsticks,
         .look = {kWalkAndFace, runs(&Scene5170::lookAtSpot9)}, .use = runs(&Scene5170::trySpot9)},
        wayToVuvoz(kOtherWayToVuvoz, kExitUpLeft),
      },
      .itemUses = {
        {.items = {kLipstick, kSecondLipstick}, .on = kLipstickSpot, .use = says(18)},
        {.items = {kMechanismPart}, .on = kMechanismSpot, .use = {kWalkAndFace, runs(&Scene5170::mendMechanism)}},
        {.items = {kFittingTool}, .on = kBehindDoor, .use = stock(kNoUse)},
      },
      .lights = {{100, 100, 100}, {80, 72, 80}, {80, 72, 80}, {85, 77, 85}},
      .heights = {{.perY = 0.536585f, .base = 165.2439f}},
      .depth = {0, 0, 0, 599},
      .clips = {kVuvozClip, kLoop, kDoorClip, kMechanismClip, kMendingClip, kAtMechanism},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Coming back from Vuvoz's room he stands at the far passage, not at the room's normal entry
    // by the door.
    if (enteredAs() == Place::kDoorRoomFromVuvoz) placeActor({636, 382}, kDown);
    visit(Site::kDoorRoom, 2);
  }

  void lookAtDoor() { say(1, desert.doorState == kDoorNeverMoved ? 0 : 1); }

  // This door leads out only while it is open, whether it was never moved or has been opened
  // again.
  void goOut() { doorClosed() ? say(2, 0) : leaveRoom(Place::kZivesPlaceFromDoor); }

  // Once both are gone there is nothing left to examine, so a plain line is spoken and the state
  // is not passed to look().
  void lookAtLipsticks() { _lipsticks == kBothLipsticksTaken ? say(4, 2) : look(4, _lipsticks); }

  void takeLipstick() {
    if (_lipsticks == kBothLipsticksTaken) return say(kTakingLipstick, 5);
    if (_lipsticks < kFirstLipstickTaken) {
      take(kLipstick, _lipsticks, kFirstLipstickTaken);
      return monologue(kTakingLipstick, {0, 1});
    }
    if (!_items.lipstickUsed) return say(kTakingLipstick, 2);
    take(kSecondLipstick, _lipsticks, kBothLipsticksTaken);
    monologue(kTakingLipstick, {3, 4});
  }

  void takeFavourTool() {
    take(kFavourTool, desert.favourToolTaken);
    monologue(11, {0, 1});
  }

  void lookAtTrickTool() { look(12, desert.trickToolState); }

  // An untouched tool is looked at before it is taken, so its description is not skipped.
  void takeTrickTool() {
    if (desert.trickToolState == kUntouched) lookAtTrickTool();
    take(kTrickTool, desert.trickToolState, kTaken);
    say(13, 0);
  }

  void lookAtSpot8() { look(14, desert.doorRoomSpot8Seen); }

  // Nothing can be taken here. The first attempt includes the look, and later ones give only the
  // refusal.
  void trySpot8() {
    if (!desert.doorRoomSpot8Seen) lookAtSpot8();
    say(15, 0);
  }

  void lookAtSpot9() { look(16, desert.doorRoomSpot9Seen); }

  void trySpot9() {
    if (!desert.doorRoomSpot9Seen) lookAtSpot9();
    say(17, 0);
  }

  void lookAtMechanism() { look(6, desert.mechanismState); }

  void mendMechanism() {
    say(kMending, 0);
    then([this] { play(kMendingClip); });
    // The part is given up only after the clip has ended. The maps must be rebuilt once the state
    // is kMended, because only then do the mask areas 11 and 12 lead to the mechanism.
    then([this] {
      _inventory.remove(kMechanismPart);
      desert.mechanismState = kMended;
      updateMaps();
      say(kMending, 1);
    });
  }

  // doorState keeps its old value during the whole movement, and the steps below rely on that.
  // With the door closed, the figure goes from 0 to 24, the wait ends at 24, and only then does
  // the state become kDoorOpenAgain.
  void workMechanism() {
    if (!mended()) return say(kUsingMechanism, 0);
    if (doorClosed())
      play(kAtMechanism, {{28, 0}}).sound(10, kOpeningSound).at(10, [this] { moveDoor(kShut, kWideOpen); });
    else
      play(kAtMechanism).sound(15, kClosingSound).at(15, [this] { moveDoor(kWideOpen, kShut); });
    // The target is the opposite of the resting position, so the wait cannot end before the door
    // has started. Changing doorState earlier would make this wait for the position the door has
    // just left.
    waitUntil([this] { return _door.position() == (doorClosed() ? kWideOpen : kShut); });
    then([this] {
      if (desert.doorState == kDoorNeverMoved) say(kUsingMechanism, 1);
      desert.doorState = doorClosed() ? kDoorOpenAgain : kDoorClosed;
      updateMaps();
    });
  }

  // Replacing the figure also discards the pose it was resting in, so the starting frame has to be
  // passed in.
  void moveDoor(uint8 from, uint8 to) {
    _door = Figure();  // its clock starts now
    _door.move(from, to, to);
  }

  void lookBehindDoor() {
    say(8, 0);
    walkTo(kAtDoor, kDownRight, Walk::kStraight);
  }

  // Reachable only while the door is closed, as the spot otherwise maps to kDoor. If he has
  // already looked at the fitting in Vuvoz's room, he makes a remark of his own; if not, the
  // general line for taking is used.
  void takeFittingTool() {
    if (desert.fittingToolTaken) return say(kTakingFittingTool, 2);
    say(kTakingFittingTool, 0);
    take(kFittingTool, desert.fittingToolTaken);
    desert.fittingSpotSeen ? say(kTakingFittingTool, 1) : sayTaking();
    walkTo({340, 511}, kDownRight, Walk::kStraight);
  }

  bool doorClosed() const { return desert.doorState == kDoorClosed; }
  bool mended() const { return desert.mechanismState == kMended; }

  // A new figure knows nothing of the saved state, so it is posed here; kDoorNeverMoved gives the
  // wide open frame.
  void prepareCustomGameplayLoop() override { _door.pose(doorClosed() ? kShut : kWideOpen); }
  void advanceCustomGameplayLoop(uint32) override {
    _vuvoz.update(now(), false, _random);
    // During a movement doorClosed() still tells where the door started, so true means it is
    // opening. Frame 5 therefore sounds only on the way up and frame 11 only on the way down.
    _door.update(now(), _random, [this](unsigned frame) {
      if (doorClosed() && frame == kAjar) playSound(kAjarSound, 255, 1);
      if (!doorClosed() && frame == kAlmostShut) playSound(kShutSound, 255, 1);
    });
  }

  void applyCustomBackgroundPatches() override {
    if (desert.trickToolState == kTaken) applyPatch(kTrickToolGone);
    if (desert.favourToolTaken) applyPatch(kFavourToolGone);
    if (_lipsticks == kFirstLipstickTaken) applyPatch(kOneLipstickGone);
    if (_lipsticks == kBothLipsticksTaken) applyPatch(kBothLipsticksGone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    // With the door open, the area behind it acts as part of the door, which keeps the fitting
    // tool out of reach.
    if (!doorClosed()) map.hotspot(kBehindDoor, kDoor);
    if (desert.favourToolTaken) map.hotspot(kFavourToolSpot, kNoHotspot);
    if (desert.trickToolState == kTaken) map.hotspot(kTrickToolSpot, kNoHotspot);
    // Each mask area is the mechanism in one door position and a way to Vuvoz in the other. Mended
    // and open: 11 becomes the mechanism and 12 kWayToVuvoz. Before mending, both are ways to
    // Vuvoz.
    map.hotspot(kMechanismWhenOpen, mended() && !doorClosed() ? kMechanismSpot : kOtherWayToVuvoz);
    map.hotspot(kMechanismWhenClosed, mended() && doorClosed() ? kMechanismSpot : kWayToVuvoz);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    // A spot that has been examined gets its known name, and looking again needs only a turn, not
    // a walk.
    const auto onceSeen = [&](uint8 id, bool seen, uint8 name) {
      if (spot.id != id || !seen) return;
      spot.name = name;
      spot.look.approach = kTurn;
    };
    // With both lipsticks taken the spot falls back to its plain name, though looking still needs
    // only a turn.
    const bool lipstickShows = _lipsticks == kExamined || _lipsticks == kFirstLipstickTaken;
    onceSeen(kLipstickSpot, _lipsticks != kUntouched, lipstickShows ? uint8(kKnownLipstickName) : spot.id);
    onceSeen(kTrickToolSpot, desert.trickToolState != kUntouched, kKnownTrickToolName);
    onceSeen(8, desert.doorRoomSpot8Seen, kKnownSpot8Name);
    onceSeen(9, desert.doorRoomSpot9Seen, kKnownSpot9Name);
    if (spot.id == kDoor && doorClosed()) spot.name = kClosedDoorName;
    if (spot.id == kMechanismSpot && mended()) spot.name = kMendedMechanismName;
    // The names above hold with an item in hand too; the changes below concern plain use only.
    if (item) return;
    if (spot.id == kDoor && doorClosed()) spot.useVariant = "closed";
    if (spot.id == kLipstickSpot && lipstickShows) spot.useVariant = "lipstick";
    // With the tool gone there is only a line to say, so he does not walk behind the door for it.
    if (spot.id == kBehindDoor && desert.fittingToolTaken) spot.use.approach = kTurn;
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return drawMechanism(surface);
    drawClip(surface, kDoorClip, _door.frame());
    drawLoop(surface, kLoop);
    drawClip(surface, kVuvozClip, _vuvoz.frame(0));
  }
  void drawMechanism(DrawTarget surface) const {
    // Frame 0 is the unmended mechanism, 1 the mended one with the door closed, 2 with it open. It
    // is left out while a room animation is being drawn.
    if (!drawingRoomAnimation()) drawClip(surface, kMechanismClip, !mended() ? 0 : doorClosed() ? 1 : 2);
  }

  // An alias, not a copy: writing it changes the shared state that Scene5160 reads for its
  // lipstick patch.
  uint8 &_lipsticks = desert.lipstickState;
  Figure _door;
  VelmoraVuvozAnimation _vuvoz;
};

}  // namespace

// The listed place is the one Scene5160's exits lead to, and runCustomEntrySequence() tests for it
// to choose where he stands.
extern const VelmoraRoomEntry kVelmoraRoom5170{
    Scene5170::describe(), &createVelmoraRoom<Scene5170>, {Place::kDoorRoomFromVuvoz}};

}  // namespace Kestravel::Velmora
