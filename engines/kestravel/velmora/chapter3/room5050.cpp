// The site of the first task: a spot that wants grease, and then the finished tool. A helmet lies here too.
#include "velmora/chapter3/desert_room.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;

enum Spot : uint8 { kWayToMap = 1, kHelmetSpot = 2, kToolSpot = 3, kGreaseSpot = 4 };
constexpr uint8 kKnownToolName = 8;
enum Cue : uint16 { kAboutSpot = 6, kTryingSpot = 7, kGreasing = 14, kUsingTool = 17 };
// Each patch goes with one field of the desert state, and applyCustomBackgroundPatches() pairs
// them up.
enum Patch : uint16 { kHelmetGone = 6, kToolGone = 7, kGreaseThere = 8 };
// The order matters, because noticeSpot() passes the state itself as the line number: 0 while the
// spot is dry, 1 once it is greased, 2 when the task is done. A state put in between would shift
// those lines.
enum GreaseState : uint8 { kDry, kGreased, kTaskDone };
constexpr Clip kGreasingClip{11, 46}, kToolClip{12, 37};  // chunk, frames
constexpr Common::Point kAtGreaseSpot{251, 420}, kAside{200, 450};

// Progress is kept in the desert and item state, not in the scene, and the patches, hotspots and
// names are worked out from it. The grease spot runs through a fixed order: noticeSpot() has to
// come before grease(), and grease() before useTool(), which ends the task. Both long actions are
// chains of steps in which the state changes only after the clip.
struct Scene5050 final : DesertRoom {
  using DesertRoom::DesertRoom;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 5050,
      .entry = {130, 461},
      .hotspots = {
        {.id = kWayToMap, .walk = {-100, 510}, .facing = kUp, .lookAt = {0, 495}, .cursor = kExitDownLeft,
         .look = says(1), .use = {kWalkAndFace, leavesTo(Place::kDesertMap)}},
        {.id = kHelmetSpot, .walk = {303, 534}, .facing = kUpRight, .lookAt = {341, 510},
         .look = says(2), .use = {kWalkAndFace, runs(&Scene5050::takeHelmet)}},
        {.id = kToolSpot, .walk = kAtGreaseSpot, .facing = kUpRight, .lookAt = {276, 406},
         .look = runs(&Scene5050::lookAtTool), .use = {kWalkAndFace, runs(&Scene5050::takeTool)}},
        {.id = kGreaseSpot, .walk = kAtGreaseSpot, .facing = kUpRight, .lookAt = {336, 337},
         .look = runs(&Scene5050::noticeSpot, kAboutSpot),
         .use = {kWalkAndFace, runs(&Scene5050::noticeSpot, kTryingSpot)}},
        {.id = 5, .walk = kAside, .facing = kUpRight, .lookAt = {559, 486}, .look = says(8), .use = says(9)},
        {.id = 6, .walk = kAside, .facing = kUpLeft, .lookAt = {497, 428}, .look = says(10), .use = says(11)},
        {.id = 7, .walk = kAside, .facing = kUpRight, .lookAt = {283, 291}, .look = says(12), .use = says(13)},
      },
      .itemUses = {
        {.items = {kLiquid, kHelmetFitting, kHangarFind}, .on = kGreaseSpot, .use = runs(&Scene5050::tryAsGrease)},
        {.items = {kLipstick}, .on = kGreaseSpot, .use = runs(&Scene5050::tryLipstick)},
        {.items = {kSecondLipstick}, .on = kGreaseSpot, .use = runs(&Scene5050::trySecondLipstick)},
        {.items = {kGrease}, .on = kGreaseSpot, .use = {kWalkAndFace, runs(&Scene5050::grease)}},
        {.items = {kGreaseTool}, .on = kGreaseSpot, .use = {kWalkAndFace, runs(&Scene5050::useTool)}},
      },
      .lights = {{100, 100, 100}, {90, 90, 80}},
      .heights = {{.perY = 0.128866f, .base = 197.8093f}},
      .foregrounds = {{.chunk = 4, .where = {.maxX = 313}}, {.chunk = 5, .where = {.minX = 196, .maxY = 464}}},
      .clips = {kGreasingClip, kToolClip},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override { visit(Site::kGreasingSite, 2); }

  // The flag passed to take() is the one that hides the helmet, both in the patches and in the
  // hotspots.
  void takeHelmet() {
    take(kHelmet, desert.helmetTaken);
    say(3, 0);
  }

  void lookAtTool() { look(4, desert.greaseToolSeen); }

  void takeTool() {
    take(kGreaseTool, desert.greaseToolTaken);
    say(5, 0);
  }

  // Looking and trying both end here with their own cue. The flag set here is what grease() asks
  // for, so either of them is enough to let the greasing go ahead.
  void noticeSpot(Cue cue) {
    say(cue, desert.greaseState);
    desert.greaseSpotSeen = 1;
  }

  void tryAsGrease() { say(18, desert.greaseState == kDry ? 0 : 1); }

  void tryLipstick() { say(15, _items.lipstickUsed); }

  void trySecondLipstick() { say(16, _items.secondLipstickUsed); }

  void grease() {
    // This holds for kGreased and kTaskDone alike. The grease is not removed from the inventory in
    // this method, so a second use has to be answered here.
    if (desert.greaseState != kDry) return say(kGreasing, 2);
    if (!desert.greaseSpotSeen) return sayStatic(kRefusalCue, 0);
    say(kGreasing, 0);
    then([this] { play(kGreasingClip); });
    // The state waits for the end of the clip, so the grease does not count as there while it is
    // still being applied. It is set before rebuild(), since the patch for it depends on the new
    // value.
    then([this] {
      desert.greaseState = kGreased;
      rebuild();
      say(kGreasing, 1);
      say(kGreasing, 3);
    });
  }

  void useTool() {
    if (_items.greaseToolStage < kToolComplete) return say(kUsingTool, _items.greaseToolStage);
    if (desert.greaseState == kDry) return say(kUsingTool, 2);
    say(kUsingTool, 3);
    then([this] { play(kToolClip); });
    // The tool leaves the inventory in the same step that sets kTaskDone, so the finished task and
    // the tool are not left side by side.
    then([this] {
      desert.greaseState = kTaskDone;
      _inventory.remove(kGreaseTool);
      say(kUsingTool, 4);
      finishTask(_items.greasingDone);
    });
  }

  void applyCustomBackgroundPatches() override {
    if (desert.helmetTaken) applyPatch(kHelmetGone);
    if (desert.greaseToolTaken) applyPatch(kToolGone);
    // The patch stays for kTaskDone as well, as the test is only against the dry state.
    if (desert.greaseState != kDry) applyPatch(kGreaseThere);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (desert.helmetTaken) map.hotspot(kHelmetSpot, kNoHotspot);
    if (desert.greaseToolTaken) map.hotspot(kToolSpot, kNoHotspot);
  }
  // The items counted as greasy are the grease itself and the three that tryAsGrease() answers.
  // The lipsticks are left out, and without greaseSpotSeen no item gets the variant.
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id == kToolSpot && desert.greaseToolSeen) spot.name = kKnownToolName;
    // The first look at the tool is made from close by. Once it has been seen, the approach from
    // the description stays in force.
    if (spot.id == kToolSpot && !desert.greaseToolSeen) spot.look.approach = kWalkAndFace;
    const bool greasy = item == kLiquid || item == kHelmetFitting || item == kGrease || item == kHangarFind;
    if (spot.id == kGreaseSpot && greasy && desert.greaseSpotSeen) spot.useVariant = "grease";
  }
};

}  // namespace

// The list of special entries is empty, as the entry sequence of this room does not tell one
// arrival from another.
extern const VelmoraRoomEntry kVelmoraRoom5050{Scene5050::describe(), &createVelmoraRoom<Scene5050>, {}};

}  // namespace Kestravel::Velmora
