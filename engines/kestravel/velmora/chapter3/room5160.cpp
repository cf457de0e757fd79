// Vuvoz's room. She sits and drinks; a talk with her leads to the trick for the stud. The helmet's fitting is here.
#include "velmora/chapter3/desert_room.h"
#include "velmora/chapter3/vuvoz.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;

// clang-format off
enum Spot : uint8 {
    // Ids 6, 7 and 8 are hotspots too, but describe() writes them as bare numbers and no method
    // here refers to them.
    kWayBack = 1, kFittingSpot = 2, kVuvozSpot = 3, kGlass = 4, kTrickSpot = 5, kToolPartSpot = 9, kOtherWayBack = 10,
};
enum Patch : uint16 {
    kToolPartGone = 8, kFavourToolGone = 9, kLipsticksThere = 10, kClosedDoor = 11, kMechanismAtClosedDoor = 13,
    kMechanismAtOpenDoor = 14,
};
// clang-format on
enum Cue : uint16 { kGettingFitting = 17, kMakingTrick = 18, kAsks = 80, kAnswers = 90 };
constexpr Speaker kVuvoz = kPartner;
constexpr Clip kFirstLoop{4, 16}, kSecondLoop{5, 24}, kThirdLoop{6, 24}, kVuvozClip{7, 93};  // chunk, frames
constexpr Clip kFittingsSource{12, 1}, kFittingClip{15, 73}, kTrickClip{16, 40};
// getFitting() plays up to this frame, holds it while he speaks and then resumes from it, so the
// three uses have to agree. Frames count from 0: the last of the clip's 73 is 72.
constexpr int kHoldingFitting = 54;  // frame
constexpr Common::Point kAtFitting{629, 403}, kOnFitting{755, 340}, kAtToolPart{229, 475}, kOnToolPart{171, 422};

// Much of what this scene shows depends on flags in desert that Scene5170 also uses. The door,
// lipsticks and favour tool change there and select patches here, while fittingSpotSeen is set
// here and picks a line there. Hotspots are derived from state in applyCustomHotspotState(), so a
// change that affects them needs the maps rebuilt.
struct Scene5160 final : DesertRoom {
  using DesertRoom::DesertRoom;

  // clang-format off
  static VelmoraRoom describe() {
    // Two areas lead to the same exit. Building both here keeps their walk target, line and
    // destination equal; only the id and the cursor differ.
    const auto wayBack = [](Spot id, Cursor cursor) -> VelmoraHotspot {
      return {.id = id, .walk = {556, 310}, .facing = kUp, .lookAt = {566, 252}, .cursor = cursor,
              .look = says(1), .use = {kWalkAndFace, leavesTo(Place::kDoorRoomFromVuvoz)}};
    };
    return {
      .number = 5160,
      .entry = {519, 438},
      .hotspots = {
        wayBack(kWayBack, kExitUpRight),
        {.id = kFittingSpot, .walk = kAtFitting, .facing = kUpRight, .lookAt = kOnFitting,
         .look = runs(&Scene5160::lookAtFitting), .use = runs(&Scene5160::tryFitting)},
        {.id = kVuvozSpot, .walk = {578, 466}, .facing = kDownLeft, .lookAt = {320, 559}, .cursor = kTalkCursor,
         .look = saysOneOf(4, {0, 2}), .use = {kWalkAndFace, runs(&Scene5160::talkToVuvoz)}},
        {.id = kGlass, .walk = {488, 415}, .facing = kDownLeft, .lookAt = {443, 527},
         .look = saysOneOf(5, {0, 1}), .use = says(6)},
        {.id = kTrickSpot, .walk = {536, 417}, .facing = kUp, .lookAt = {536, 388},
         .look = {kWalkAndFace, runs(&Scene5160::lookAtTrickSpot)}, .use = says(8)},
        {.id = 6, .walk = kAtToolPart, .facing = kUpLeft, .lookAt = kOnToolPart, .look = says(9), .use = says(10)},
        {.id = 7, .walk = kAtFitting, .facing = kUpRight, .lookAt = kOnFitting,
         .look = saysOneOf(13, {0, 1}), .use = says(14)},
        {.id = 8, .walk = kAtToolPart, .facing = kUpLeft, .lookAt = kOnToolPart, .look = says(15), .use = says(16)},
        {.id = kToolPartSpot, .walk = kAtToolPart, .facing = kUpLeft, .lookAt = kOnToolPart,
         .look = {kWalkAndFace, runs(&Scene5160::lookAtToolPart)},
         .use = {kWalkAndFace, runs(&Scene5160::takeToolPart)}},
        wayBack(kOtherWayBack, kExitUpLeft),
      },
      .itemUses = {
        {.items = {kHelmetFitting}, .on = kVuvozSpot, .use = says(21)},
        {.items = {kStudTrick}, .on = kVuvozSpot, .use = says(19)},
        {.items = {kStudTrick}, .on = kGlass, .use = says(22)},
        {.items = {kTrickTool}, .on = kTrickSpot, .use = {kWalkAndFace, runs(&Scene5160::makeTrick)}},
        {.items = {kFittingTool}, .on = kFittingSpot, .use = {kWalkAndFace, runs(&Scene5160::getFitting)}},
        {.items = {kFittingTool}, .on = kVuvozSpot, .use = runs(&Scene5160::showFittingTool)},
      },
      .lights = {{100, 100, 100}, {85, 77, 85}},
      .heights = {{.perY = 1.148148f, .base = -90.37037f}},
      .depth = {599},
      .clips = {kFirstLoop, kSecondLoop, kThirdLoop, kVuvozClip, kFittingsSource, kFittingClip, kTrickClip},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override { visit(Site::kVuvozsRoom); }

  void lookAtToolPart() { look(11, desert.toolPartState); }

  // An untouched part is looked at first, so going straight for it does not skip the description.
  // The state kTaken is what removes the hotspot and draws the gap.
  void takeToolPart() {
    if (desert.toolPartState == kUntouched) lookAtToolPart();
    take(kGreaseToolPart, desert.toolPartState, kTaken);
    monologue(12, {0, 1});
  }

  void talkToVuvoz() {
    constexpr uint8 kAboutHer = 10, kAboutFitting = 11;
    exchange(kAsks, 0);
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = 1, .answer = 1, .once = true, .move = Move::kDeeper},
      {.line = 2, .answer = 2, .once = true},
      {.line = 3, .answer = 3, .once = true, .move = Move::kDeeper, .next = 1,
       .offered = desert.fittingSpotSeen && !desert.fittingGiven},
      {.line = 4, .answer = 4, .once = true},
      {.line = 5, .answer = 5, .move = Move::kEnd},
      {.page = kAboutHer, .line = 6, .answer = 6, .once = true},
      {.page = kAboutHer, .line = 7, .answer = 7, .once = true,
       .offered = !desert.studTrickGiven, .effect = [this] { desert.trickDiscussed = 1; }},
      {.page = kAboutHer, .line = 8, .answer = 8, .once = true},
      {.page = kAboutHer, .line = 14, .answer = 14, .once = true},
      {.page = kAboutHer, .line = 9, .answer = 9, .move = Move::kBack},
      {.page = kAboutFitting, .line = 10, .answer = 10, .once = true},
      {.page = kAboutFitting, .line = 11, .answer = 11, .once = true},
      {.page = kAboutFitting, .line = 12, .answer = 12, .once = true},
      {.page = kAboutFitting, .line = 13, .answer = 13, .move = Move::kBack},
    });
    // clang-format on
  }

  void lookAtTrickSpot() { say(7, !desert.trickDiscussed ? 0 : desert.studTrickGiven ? 2 : 1); }

  void makeTrick() {
    if (!desert.trickDiscussed) return say(kMakingTrick, 0);
    if (desert.studTrickGiven) return say(kMakingTrick, 4);
    say(kMakingTrick, 1);
    then([this] { play(kTrickClip); });
    then([this] {
      take(kStudTrick, desert.studTrickGiven);
      _items.studTrickReceived = 1;
      monologue(kMakingTrick, {2, 3});
    });
  }

  // The flag serves as the line number: 0 before he has the fitting, 1 after. Setting
  // fittingSpotSeen opens the question about the fitting in talkToVuvoz() and changes the remark
  // in Scene5170::takeFittingTool().
  void lookAtFitting() {
    say(2, desert.fittingGiven);
    desert.fittingSpotSeen = 1;
  }

  void tryFitting() { say(3, _inventory.contains(kFittingTool)); }

  void showFittingTool() { say(20, desert.fittingGiven); }

  void getFitting() {
    if (!desert.fittingGiven) say(kGettingFitting, 0);
    then([this] { play(kFittingClip, {{0, kHoldingFitting}}); });
    then([this] {
      hold(kFittingClip, kHoldingFitting);
      if (desert.fittingGiven) return say(kGettingFitting, 4);
      _inventory.add(kHelmetFitting);
      monologue(kGettingFitting, {1, 2});
    });
    // Picks up at the held frame, runs on to the last one, and then goes backwards from frame 26
    // to frame 1.
    then([this] { play(kFittingClip, {{kHoldingFitting}, {kHoldingFitting, 72}, {26, 1}}); });
    then([this] { sayOnce(kGettingFitting, 3, desert.fittingGiven); });
  }

  void advanceCustomGameplayLoop(uint32) override {
    // Read before update() can change it. The glass is a hotspot only while she is not holding it,
    // so the maps are rebuilt on the tick when that changes and not on the others.
    const bool heldGlass = _vuvoz.holdsGlass();
    _vuvoz.update(now(), inConversation() || speaker() != kPlayer, _random);
    if (_vuvoz.holdsGlass() != heldGlass) updateMaps();
  }

  // The door room is seen in the background.
  void applyCustomBackgroundPatches() override {
    if (desert.toolPartState == kTaken) applyPatch(kToolPartGone);
    if (desert.favourToolTaken) applyPatch(kFavourToolGone);
    // The patches above show something gone, but this one shows something present, so it is drawn
    // only until the first lipstick is taken.
    if (desert.lipstickState < kFirstLipstickTaken) applyPatch(kLipsticksThere);
    if (desert.doorState == kDoorClosed) {
      applyPatch(kClosedDoor);
      applyPatch(kMechanismAtClosedDoor);
    }
    // A door that has never moved gets no patch at all, so the open door looks different before
    // its first closing and after it has been opened again.
    if (desert.doorState == kDoorOpenAgain) applyPatch(kMechanismAtOpenDoor);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (desert.toolPartState == kTaken) map.hotspot(kToolPartSpot, kNoHotspot);
    if (_vuvoz.holdsGlass()) map.hotspot(kGlass, kNoHotspot);
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return drawClip(surface, kVuvozClip, _vuvoz.frame(mouthOf(kVuvoz)));
    // Left out while the clip runs, so the still frame and the moving picture are not drawn
    // together.
    if (!playing(kFittingClip)) drawClip(surface, kFittingsSource, 0);
    for (const Clip loop : {kFirstLoop, kSecondLoop, kThirdLoop}) drawLoop(surface, loop);
  }

  VelmoraVuvozAnimation _vuvoz;
};

}  // namespace

// A const at namespace scope is private to its source file by default; extern lets other files
// link to it.
extern const VelmoraRoomEntry kVelmoraRoom5160{Scene5160::describe(), &createVelmoraRoom<Scene5160>, {}};

}  // namespace Kestravel::Velmora
