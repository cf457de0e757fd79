// The village's side room, with a sight that is shown close up and the tool that the player needs on the top ledge.
#include "velmora/inventory/hopi_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace HopiItem;

enum Spot : uint8 { kSight = 1, kToolSpot = 2, kLeftOfPair = 4, kRightOfPair = 5, kWayOut = 6 };
enum Cue : uint16 { kAboutSight = 1, kTakingTool = 4, kAboutPair = 7, kTryingPair = 8 };
enum Patch : uint16 { kCloseUp = 4, kToolGone = 5 };
constexpr Common::Point kAtWayOut{467, 445}, kAtSight{428, 518};

struct Scene7050 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 7050,
      .entry = kAtWayOut,
      .facing = kDownLeft,
      .hotspots = {
        {.id = kSight, .walk = kAtSight, .facing = kUpRight, .lookAt = {531, 472},
         .look = {kWalkAndFace, runs(&Scene7050::sayOverCloseUp, kAboutSight, 0)}, .use = {kWalkAndFace, says(2)}},
        {.id = kToolSpot, .walk = {717, 541}, .facing = kUp, .lookAt = {717, 517},
         .look = {kWalkAndFace, runs(&Scene7050::lookAtTool)}, .use = {kWalkAndFace, runs(&Scene7050::takeTool)}},
        {.id = 3, .walk = {60, 599}, .facing = kDownLeft, .lookAt = {0, 650}, .cursor = kExitDownLeft,
         .look = says(5), .use = says(6)},
        {.id = kLeftOfPair, .walk = {356, 501}, .facing = kUpLeft, .lookAt = {321, 470},
         .look = {kWalkAndFace, runs(&Scene7050::lookAtLeftOfPair)}, .use = says(kTryingPair)},
        {.id = kRightOfPair, .walk = {664, 536}, .facing = kUpRight, .lookAt = {715, 477},
         .look = {kWalkAndFace, runs(&Scene7050::lookAtRightOfPair)}, .use = says(kTryingPair)},
        {.id = kWayOut, .walk = kAtWayOut, .facing = kUpRight, .lookAt = {453, 424}, .cursor = kExitUpRight,
         .look = says(9), .use = {kWalk, leavesTo(Place::kVillageFromSideRoom)}},
      },
      .lights = {{100, 100, 100}, {70, 70, 70}, {50, 50, 50}, {30, 30, 30}, {60, 60, 60}},
      .heights = {{.perY = 0.3649635f, .base = 6.3868613f}},
      .depth = {481, 553},
      .walkArea = {.minX = 60, .maxX = 734},
      .actor = ActorKind::kFirst,
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // On a later visit the player just goes to the sight and nothing is said. The longer sequence
    // below belongs to the first visit and sets the flag itself, in the step that opens the
    // close-up.
    if (hopi.sideRoomVisited) return walkTo(kAtSight, kDownLeft);
    walkTo({415, 509}, kUpRight);
    then([this] { say(kArriving, 0); });
    then([this] {
      hopi.sideRoomVisited = 1;
      sayOverCloseUp(kArriving, 1);
    });
  }

  // The close-up appears as soon as this runs, but the way back to the room's view is queued
  // behind the spoken line. The entry sequence therefore calls it from inside a step, or the
  // close-up would show while the player is still walking.
  void sayOverCloseUp(uint16 cue, uint8 line) {
    showView(View::kPatch, kCloseUp);
    say(cue, line);
    then([this] { showView(View::kRoom); });
  }

  void lookAtTool() { look(3, _tool); }

  // An untouched tool is looked at first, so its description comes before the taking. The rest is
  // queued, and _tool is handed to take() in the last step, after the actor's animation.
  void takeTool() {
    if (_tool == kUntouched) lookAtTool();
    say(kTakingTool, 0);
    then([this] { playActor(147, 8).ms(60); });
    then([this] {
      take(kKnockingTool, _tool, kTaken);
      say(kTakingTool, 1);
    });
  }

  void lookAtLeftOfPair() { compare(_leftSeen, _rightSeen); }

  void lookAtRightOfPair() { compare(_rightSeen, _leftSeen); }

  void compare(uint8 &seen, bool otherSeen) {
    say(kAboutPair, otherSeen ? 1 + seen : 0);
    seen = 1;
  }

  void applyCustomBackgroundPatches() override {
    if (_tool == kTaken) applyPatch(kToolGone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (_tool == kTaken) map.hotspot(kToolSpot, kNoHotspot);
  }
  // What the player already knows is looked at with a mere turn instead of a walk. The tool also
  // gets its item name once its stage has left kUntouched.
  void customizeHotspot(HotspotView &spot, uint8) const override {
    const bool knownTool = spot.id == kToolSpot && _tool != kUntouched;
    if (knownTool) spot.itemName = kKnockingTool;
    if (knownTool || (spot.id == kLeftOfPair && _leftSeen) || (spot.id == kRightOfPair && _rightSeen))
      spot.look.approach = kTurn;
  }

  // These refer straight into the hopi record, so compare() writes its flag there and the scene
  // has no copy to keep in step.
  uint8 &_tool = hopi.sideRoomItemStage;
  uint8 &_leftSeen = hopi.sideRoomHotspotFourSeen, &_rightSeen = hopi.sideRoomHotspotFiveSeen;
};

}  // namespace

// A const at namespace scope is private to its source file by default; extern makes this entry
// visible to others, while the scene itself stays in the unnamed namespace.
extern const VelmoraRoomEntry kVelmoraRoom7050{Scene7050::describe(), &createVelmoraRoom<Scene7050>, {}};

}  // namespace Kestravel::Velmora
