// The site of the second task, which needs what the ants uncovered. The tool for the favour is made ready here.
#include "velmora/chapter3/desert_room.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;

// clang-format off
enum Spot : uint8 {
    kWayToMap = 1, kResultSpot = 3, kTaskSpot = 4, kReadyingSpot = 7,
    kMoreOfResult = 8,  // only in the mask
};
// clang-format on
enum Cue : uint16 { kTryingResult = 3, kDoingTask = 7, kReadyingTool = 13 };
constexpr Clip kReadyingClip{9, 29}, kTaskClip{11, 40};  // chunk, frames

// Almost everything here turns on two values: antsFindUsed, which doTask() sets, and the state of
// the favour tool, which readyTool() moves on. The first brings up the hotspots of the result. The
// second is what the favour in room 5060 asks for.
struct Scene5070 final : DesertRoom {
  using DesertRoom::DesertRoom;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 5070,
      .size = {1372, 600},
      .entry = {1245, 495},
      .hotspots = {
        {.id = kWayToMap, .walk = {1472, 495}, .facing = kUp, .lookAt = {1472, 495}, .cursor = kExitUpRight,
         .look = says(1), .use = {kWalkAndFace, leavesTo(Place::kDesertMap)}},
        {.id = 2, .facing = kUpLeft},
        {.id = kResultSpot, .walk = {1122, 509}, .facing = kUpLeft, .lookAt = {1076, 456},
         .look = saysOneOf(2, {0, 1}), .use = runs(&Scene5070::tryResult)},
        {.id = kTaskSpot, .walk = {301, 264}, .facing = kUpLeft, .lookAt = {230, 253},
         .look = says(4), .use = says(5)},
        {.id = 5, .lookAt = {620, 268}, .look = says(6), .use = stock(6)},
        {.id = 6, .facing = kUpLeft, .lookAt = {957, 459}, .look = runs(&Scene5070::lookAtScenery), .use = says(10)},
        {.id = kReadyingSpot, .walk = {287, 312}, .facing = kUpLeft, .lookAt = {270, 302},
         .look = {kWalkAndFace, runs(&Scene5070::lookAtReadyingSpot)}, .use = runs(&Scene5070::tryReadyingSpot)},
      },
      .itemUses = {
        {.items = {kAntsFind}, .on = kTaskSpot, .use = {kWalkAndFace, runs(&Scene5070::doTask)}},
        {.items = {kFavourTool}, .on = kReadyingSpot, .use = {kWalkAndFace, runs(&Scene5070::readyTool)}},
        {.items = {kWorkpiece}, .on = kTaskSpot, .use = runs(&Scene5070::tryWorkpiece)},
      },
      .lights = {{100, 100, 100}, {100, 95, 90}, {80, 75, 70}},
      .heights = {{.perY = 1.171429f, .base = -226.0857f}},
      .loops = {{5, 896}, {6, 945}, {7, 953}, {8, 551}, {4, 48}},
      .clips = {kReadyingClip, kTaskClip},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override { visit(Site::kDesertSite, 1); }

  void lookAtScenery() { say(9, desert.antsFindUsed); }

  // Only a reclaimed workpiece gets a remark about this site, and that remark changes once the
  // task is done.
  void tryWorkpiece() { _items.workpieceReclaimed ? say(8, desert.antsFindUsed) : sayStatic(17, 0); }

  void doTask() {
    say(kDoingTask, 0);
    then([this] { play(kTaskClip); });
    then([this] {
      desert.antsFindUsed = 1;
      // The maps are updated after antsFindUsed is set, because applyCustomHotspotState() reads it
      // to bring up the result. The other way round, the result would stay without a hotspot for
      // now.
      updateMaps();
      _inventory.remove(kAntsFind);
      say(kDoingTask, 1);
      finishTask(_items.siteTaskDone);
    });
  }

  void tryResult() { random(1) ? monologue(kTryingResult, {1, 2}) : say(kTryingResult, 0); }

  void lookAtReadyingSpot() { look(11, desert.readyingSpotSeen); }

  void tryReadyingSpot() {
    // Trying the spot before looking at it gives the description first, and then the answer to the
    // try.
    if (!desert.readyingSpotSeen) lookAtReadyingSpot();
    say(12, 0);
  }

  void readyTool() {
    if (_items.favourToolState != kFavourToolAsFound) return say(kReadyingTool, _items.favourToolState + 1);
    say(kReadyingTool, 0);
    then([this] { play(kReadyingClip); });
    then([this] {
      // doFavour() in room 5060 goes ahead only with a tool that is neither as found nor used, and
      // this is the step that makes it so.
      _items.favourToolState = kFavourToolReady;
      putItemAway();
      say(kReadyingTool, 1);
    });
  }

  void applyCustomHotspotState(RoomMap &map) override {
    // The mask holds two numbers for the result, but only kResultSpot has a description. Both are
    // therefore led to it once the find is used, and to no hotspot before that.
    for (const Spot stored : {kResultSpot, kMoreOfResult})
      map.hotspot(stored, desert.antsFindUsed ? kResultSpot : kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    // After the first look he need not walk up again and only turns towards the spot.
    if (spot.id == kReadyingSpot && desert.readyingSpotSeen) spot.look.approach = kTurn;
  }
};

}  // namespace

// Nothing is listed at the end, since every arrival in this room runs the same entry sequence.
extern const VelmoraRoomEntry kVelmoraRoom5070{Scene5070::describe(), &createVelmoraRoom<Scene5070>, {}};

}  // namespace Kestravel::Velmora
