// Didir's place. He greets the player and answers questions. Once he has his gift, a talk leads on to the town's end.
#include "velmora/chapter4/didirs_place.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

constexpr uint8 kDoor = 2, kFittingSpot = 6, kWayToMap = 7, kKnownDidirName = 8;
enum Cue : uint16 { kGreeting = 0, kGiving = 9, kTakingFitting = 11, kShowing = 12, kAsks = 81, kAnswers = 91 };
constexpr uint16 kFittingGonePatch = 5;
constexpr Clip kDidirClip{6, 113}, kHandOver{7, 29}, kHandOverFront{8, 24};  // chunk, frames

struct Scene6090 final : DidirsPlace {
  using DidirsPlace::DidirsPlace;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(6090, {
      .toStreet = leavesTo(Place::kDidirsStreetFromDidir),
      .toMap = leavesTo(Place::kTownMap),
      .talkWithDidir = runs(&Scene6090::questionDidir),
      .useRightScenery = runs(&Scene6090::tryScenery, 5),
      .useLeftScenery = runs(&Scene6090::tryScenery, 8),
      .wayToMap = kWayToMap,
    });
    // Added to the hotspots that describePlace has filled in, whereas the item uses below replace
    // whatever it set.
    room.hotspots.insert(room.hotspots.end(), {
      {.id = kDoor, .walk = {686, 510}, .lookAt = {668, 390}, .cursor = kExitUpLeft,
       .look = says(2), .use = {kAtOnce, runs(&Scene6090::tryDoor)}},
      {.id = kFittingSpot, .walk = {180, 446}, .facing = kUp, .lookAt = {180, 425},
       .look = runs(&Scene6090::lookAtFitting), .use = {kWalkAndFace, runs(&Scene6090::takeFitting)}},
    });
    room.itemUses = {
      {.items = {kHalfOfDidirsGift}, .on = kDidirSpot, .use = {kWalkAndFace, runs(&Scene6090::showHalfOfGift)}},
      {.items = {kGiftForDidir}, .on = kDidirSpot, .use = {kWalkAndFace, runs(&Scene6090::giveGift)}},
    };
    room.foregrounds = {{.chunk = kForeground}};
    room.clips = {kDidirClip, kHandOver, kHandOverFront};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // exchange sets the flag and hands back its old value, so the first visit alone falls through
    // to the greeting.
    if (std::exchange(town.didirGreeted, 1)) return walkTo(kFromStreet, kUpLeft);
    walkTo(kBeforeDidir, kUpLeft);
    then([this] { talkWithDidir(kGreeting, {0, 14}, kDidir); });
  }

  void tryDoor() {
    face(kDown);
    _gift == kGiftWanted ? say(3, random(1)) : sayStatic(11, 0);
  }

  void tryScenery(uint16 cue) { _gift == kGiftWanted ? say(cue, 0) : sayStock(kNoUse); }

  void lookAtFitting() {
    say(10, 0);
    // Marks the fitting as seen, so that takeFitting does not repeat the description.
    _fitting = kExamined;
  }

  void takeFitting() {
    if (_fitting == kUntouched) lookAtFitting();
    _gift == kGiftWanted ? say(kTakingFitting, 0) : sayStatic(kTakingCue, 0);
    then([this] {
      take(kStrapFitting, _fitting, kTaken);
      say(kTakingFitting, 1);
    });
  }

  void questionDidir() {
    constexpr uint8 kFollowUp = 10;
    // The follow-up needs Kevin's tip and is withdrawn once room 6080 has set scene6082Seen, that
    // is, once the site is ready.
    const bool given = _gift == kGiftGiven, tipToFollow = town.kevinTipHeard && !town.scene6082Seen;
    _didir.setTalking(true);
    say(kAsks, _gift == kGiftWanted ? 0 : 8);
    say(kAnswers, 0, kDidir);
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = 1, .answer = 1, .once = true},
      {.line = 2, .answer = 2, .once = true, .offered = !given},
      {.line = 3, .answer = 3, .once = true},
      {.line = 5, .answer = 5, .once = true, .move = Move::kDeeper, .offered = tipToFollow},
      {.line = 4, .answer = 4, .once = true, .move = Move::kEnd},
      {.page = kFollowUp, .line = 6, .answer = town.didirFollowUpHeard ? 7 : 6, .once = true, .move = Move::kBack,
       .offered = !given, .effect = [this] { hearOfGift(); }},
      {.page = kFollowUp, .line = 6, .answer = 8, .once = true, .move = Move::kEnd,
       .offered = given, .effect = [this] { goToTownsEnd(); }},
    });
    // clang-format on
    afterConversation([this] { _didir.startIdle(); });
  }

  // Moves the gift to wanted, which changes the lines at the door, the scenery and the fitting.
  // The jail reads the same state: its search yields the other half only when that state is not
  // zero.
  void hearOfGift() {
    town.didirFollowUpHeard = 1;
    _gift = kGiftWanted;
  }

  void goToTownsEnd() {
    say(kAsks, 7);
    afterConversation([this] { leaveRoom(Place::kTownsEndFromDidir); });
  }

  void showHalfOfGift() {
    talkWithDidir(kShowing, {0, 1}, kPlayer);
    town.item27ShownToDidir = 1;
  }

  void giveGift() {
    _didir.setTalking(true);
    talk(kGiving, {0, 2}, kPlayer);
    // Six steps on frame 0, 28 moving ones and one back on frame 0 make 35 steps; the front clip
    // runs beside them for the first 25.
    then([this] { play(kHandOver, {times(6, {0}), {1, 28}, {0}}).over(kHandOverFront, {{0}, {0, 23}}); });
    // Inventory and state change together, after the hand-over has been shown and before the next
    // lines.
    then([this] {
      _inventory.remove(kGiftForDidir);
      _gift = kGiftGiven;
      talk(kGiving, {3, 5}, kDidir);
    });
    then([this] {
      _didir.setTalking(false);
      walkTo({718, 543}, kDown);
      say(kGiving, 6);
    });
  }

  // Brackets a talk with Didir's talking and idle animation. giveGift and questionDidir set the
  // talking state themselves, because a clip or a conversation runs in between.
  void talkWithDidir(Cue cue, Lines lines, Speaker first) {
    _didir.setTalking(true);
    talk(cue, lines, first);
    then([this] { _didir.startIdle(); });
  }

  void applyCustomBackgroundPatches() override {
    if (_fitting == kTaken) applyPatch(kFittingGonePatch);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (_fitting == kTaken) map.hotspot(kFittingSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    // The spot gets its known name as soon as the gift state leaves zero.
    if (spot.id == kDidirSpot && _gift) spot.name = kKnownDidirName;
  }
  void advanceCustomGameplayLoop(uint32) override { _didir.update(now(), _random, _audio); }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    // Didir is drawn in just one of the two passes, picked by didirInFront, and left out while a
    // room animation such as the hand-over is being drawn.
    if (front != didirInFront() || drawingRoomAnimation()) return;
    drawClip(surface, kDidirClip, _didir.frame(speaker() == kDidir, speechFrame()));
  }

  // Shared town state: room 6130 reads item31State as well and patches its own background when the
  // fitting is gone.
  uint8 &_gift = town.didirItemState, &_fitting = town.item31State;
  DidirAnimation _didir{DidirAnimation::kInOwnRoom, Chapter::kTown};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6090{Scene6090::describe(), &createVelmoraRoom<Scene6090>, {}};

}  // namespace Kestravel::Velmora
