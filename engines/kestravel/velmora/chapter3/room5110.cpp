// The place beyond the ants: the last part of the greasing tool, and a spot where the workpiece can be worked.
#include "velmora/chapter3/desert_room.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;

// clang-format off
enum Spot : uint8 {
    kWayBack = 1, kToolPartSpot = 2, kEmptyPlace = 4, kWorkSpot = 5, kMateSpot = 6, kWorkpieceSpot = 8,
};
// clang-format on
constexpr uint8 kKnownWorkSpotName = 9;
enum Cue : uint16 { kTakingMate = 11, kWorking = 17, kFreeingToolPart = 18, kTakingBack = 20, kPlacing = 21 };
// The state moves forward one step at a time: placeWorkpiece, work and takeWorkpieceBack each
// accept the value the one before has left. Nothing here returns it to kNeverPlaced, so the
// workpiece can be placed once.
enum WorkpieceState : uint8 { kNeverPlaced, kPlaced, kWorked, kTakenBack };
constexpr uint8 kWorkSpotUsed = 2;
constexpr uint16 kWorkedPatch = 13;
constexpr Clip kComingIn{7, 12}, kWorkpieceClip{8, 1}, kToolPartClip{9, 2}, kFreeingClip{10, 49};  // chunk, frames
constexpr Clip kPlacingClip{11, 49}, kWorkingClip{12, 121};
constexpr Common::Point kAtWayBack{327, 441}, kAtWorkSpot{510, 377}, kOnWorkSpot{517, 353};

// Two threads run through the scene. The tool part is freed with kHatchTool and needs nothing
// else. The workpiece has a fixed order: the work spot must first be tried with kOddmentMate or
// kJoinedOddments, then the workpiece can be placed, worked with kJoinedOddments and taken back.
// Both keep their progress in the desert state, from which the map, the patch and the drawing are
// derived.
struct Scene5110 final : DesertRoom {
  using DesertRoom::DesertRoom;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 5110,
      .entry = kAtWayBack,
      .hotspots = {
        {.id = kWayBack, .walk = kAtWayBack, .facing = kUpLeft, .lookAt = {247, 373}, .cursor = kExitUpLeft,
         .look = says(1), .use = {kWalkAndFace, leavesTo(Place::kAntsFromBeyond)}},
        {.id = kToolPartSpot, .walk = {574, 434}, .facing = kUpRight, .lookAt = {618, 400},
         .look = {kWalkAndFace, runs(&Scene5110::lookAtToolPart)}, .use = says(3)},
        {.id = 3, .walk = {801, 441}, .facing = kDownRight, .lookAt = {835, 467}, .look = says(4), .use = says(5)},
        {.id = kEmptyPlace, .walk = {517, 374}, .lookAt = kOnWorkSpot, .look = says(6), .use = says(7)},
        {.id = kWorkSpot, .walk = kAtWorkSpot, .facing = kUp, .lookAt = kOnWorkSpot,
         .look = {kWalkAndFace, runs(&Scene5110::lookAtWorkSpot)},
         .use = {kWalkAndFace, runs(&Scene5110::tryWorkSpot)}},
        {.id = kMateSpot, .walk = {365, 485}, .facing = kDownLeft, .lookAt = {347, 500},
         .look = {kWalkAndFace, runs(&Scene5110::lookAtMate)}, .use = {kWalkAndFace, runs(&Scene5110::takeMate)}},
        {.id = 7, .walk = {801, 441}, .facing = kDownRight, .lookAt = {937, 558}, .look = says(12), .use = says(13)},
        {.id = kWorkpieceSpot, .walk = kAtWorkSpot, .facing = kUp, .lookAt = kOnWorkSpot,
         .look = runs(&Scene5110::lookAtWorkpiece), .use = {kWalkAndFace, runs(&Scene5110::takeWorkpieceBack)}},
      },
      .itemUses = {
        {.items = {kHatchTool}, .on = kToolPartSpot, .use = {kWalkAndFace, runs(&Scene5110::freeToolPart)}},
        {.items = {kHatchTool}, .on = 3, .use = says(15)},
        {.items = {kHatchTool}, .on = kWorkSpot, .use = says(14)},
        {.items = {kHelmetFitting}, .on = kWorkSpot, .use = runs(&Scene5110::tryFitting)},
        {.items = {kHelmet}, .on = kWorkSpot, .use = runs(&Scene5110::tryHelmet)},
        {.items = {kOddmentMate}, .on = kWorkSpot, .use = runs(&Scene5110::learnOfWorkSpot, 16)},
        {.items = {kJoinedOddments}, .on = kWorkSpot, .use = {kWalkAndFace, runs(&Scene5110::work)}},
        {.items = {kWorkpiece}, .on = kWorkSpot, .use = {kWalkAndFace, runs(&Scene5110::placeWorkpiece)}},
      },
      .lights = {{100, 100, 100}, {75, 70, 65}, {65, 60, 55}, {55, 50, 45}, {45, 40, 35}},
      .heights = {{.perY = 1.142857f, .base = -170.5714f}},
      .depth = {599, 408},
      .clips = {kComingIn, kWorkpieceClip, kToolPartClip, kFreeingClip, kPlacingClip, kWorkingClip},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    face(kDownRight);
    play(kComingIn).footsteps({9}, 3, kAtWayBack.x);
    then([this] { visit(Site::kBeyondAnts, 1); });
  }

  // The flag serves as the line number: 0 while the part is there, 1 once it is taken.
  void lookAtToolPart() { say(2, desert.lastToolPartTaken); }

  void freeToolPart() {
    if (desert.lastToolPartTaken) return say(kFreeingToolPart, 3);
    say(kFreeingToolPart, 0);
    then([this] { play(kFreeingClip); });
    then([this] {
      // take also sets the flag. It blocks a second run of this method and moves
      // drawCustomComposite on to the clip's second frame.
      take(kLastGreaseToolPart, desert.lastToolPartTaken);
      monologue(kFreeingToolPart, {1, 2});
    });
  }

  void lookAtMate() { look(10, desert.oddmentMateSeen); }

  void takeMate() {
    // The spot stays on the map after the mate is taken, so a repeated use has to be caught here.
    if (desert.oddmentMateTaken) return say(kTakingMate, 2);
    if (!desert.oddmentMateSeen) lookAtMate();
    take(kOddmentMate, desert.oddmentMateTaken);
    monologue(kTakingMate, {0, 1});
  }

  void lookAtWorkSpot() { examine(8, desert.workSpotState); }

  void tryWorkSpot() {
    if (desert.workSpotState == kUntouched) lookAtWorkSpot();
    say(9, desert.workSpotState == kWorkSpotUsed ? 1 : 0);
  }

  void learnOfWorkSpot(uint16 cue) {
    // Reached with cue 16 from kOddmentMate and with kWorking from work() while nothing has been
    // placed. The flag is what tryFitting, tryHelmet and placeWorkpiece wait for.
    say(cue, 0);
    desert.workSpotTried = 1;
  }

  void tryFitting() { desert.workSpotTried ? say(23, 0) : sayStatic(kShrugCue, 0); }

  void tryHelmet() { desert.workSpotTried ? say(22, _items.helmetState ? 0 : 1) : sayStatic(kShrugCue, 0); }

  void placeWorkpiece() {
    if (!desert.workSpotTried) return say(kPlacing, 0);
    if (_workpiece != kNeverPlaced) return say(kWorking, 3);
    say(kPlacing, 1);
    then([this] { play(kPlacingClip); });
    then([this] {
      // The workpiece leaves the inventory once the clip has run, in the same step that puts it on
      // the spot. Both refusals above leave it with the player.
      _inventory.remove(kWorkpiece);
      _workpiece = kPlaced;
      updateMaps();
    });
  }

  void work() {
    if (_workpiece == kNeverPlaced) return learnOfWorkSpot(kWorking);
    if (_workpiece != kPlaced) return say(kWorking, 3);
    say(kWorking, 1);
    then([this] { play(kWorkingClip); });
    then([this] {
      // Both states come before rebuild, because the patch depends on workSpotState. Placing
      // changes no patch, so placeWorkpiece makes do with updateMaps.
      desert.workSpotState = kWorkSpotUsed;
      _workpiece = kWorked;
      rebuild();
      say(kWorking, 2);
    });
  }

  void lookAtWorkpiece() { say(19, _workpiece == kPlaced ? 0 : 1); }

  void takeWorkpieceBack() {
    // An unworked piece stays where it is. As the spot is on the map for kPlaced and kWorked, what
    // gets past this test is a worked piece.
    if (_workpiece == kPlaced) return say(kTakingBack, 0);
    take(kWorkpiece, _workpiece, kTakenBack);
    _items.workpieceReclaimed = 1;
    say(kTakingBack, 1);
  }

  // The map and the drawing both ask here, so the piece can be clicked exactly when it is seen.
  bool workpieceThere() const { return _workpiece == kPlaced || _workpiece == kWorked; }

  void applyCustomBackgroundPatches() override {
    if (desert.workSpotState == kWorkSpotUsed) applyPatch(kWorkedPatch);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    // With no workpiece there, its area answers as kEmptyPlace instead of going dead.
    if (!workpieceThere()) map.hotspot(kWorkpieceSpot, kEmptyPlace);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    if (spot.id == kWorkSpot && desert.workSpotState != kUntouched) spot.name = kKnownWorkSpotName;
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return;
    if (workpieceThere()) drawClip(surface, kWorkpieceClip, 0);
    // The flag picks the frame: 0 shows the part in place, 1 the spot without it.
    drawClip(surface, kToolPartClip, desert.lastToolPartTaken);
  }

  uint8 &_workpiece = desert.workpieceState;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom5110{Scene5110::describe(), &createVelmoraRoom<Scene5110>, {}};

}  // namespace Kestravel::Velmora
