// A side room of the museum, full of exhibits. One of the Mayan bowls can be taken once there is a use for it.
#include "velmora/chapter2/museum.h"
#include "velmora/inventory/museum_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace MuseumItem;

// The named spots are those with methods or demo answers of their own; the remaining ids are
// written out in the table.
enum Spot : uint8 { kWayOut = 1, kBowls = 4, kBucket = 7, kTeapot = 8, kExhibitBowl = 9 };
enum Cue : uint16 { kAboutBowls = 5, kTakingBowl = 6, kAboutBucket = 10, kAboutTeapot = 12, kAboutExhibitBowl = 13 };
constexpr uint16 kBowlGonePatch = 4;

struct Scene4090 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // Read as base + perY * y, the first height row gives 122 + 0.2 * 390 = 200 at its limit, the
    // same as the flat row after it, so the figure crosses without a jump.
    return {
      .number = 4090,
      .size = {1124, 600},
      .entry = {881, 392},
      .hotspots = {
        {.id = kWayOut, .walk = {1100, 204}, .facing = kUpRight, .lookAt = {1023, 251}, .cursor = kExitUpRight,
         .look = says(1), .use = {kWalk, leavesBy({.room = Place::kHall, .point = {1400, 600}})}},
        {.id = 2, .walk = {826, 442}, .facing = kDownRight, .lookAt = {838, 513},
         .look = {kWalkAndFace, says(2)}, .use = says(3)},
        {.id = 3, .walk = {572, 420}, .facing = kUpRight, .lookAt = {657, 380},
         .look = {kWalkAndFace, says(4)}, .use = says(3)},
        {.id = kBowls, .walk = {572, 420}, .facing = kUpRight, .lookAt = {657, 380},
         .look = {kWalkAndFace, runs(&Scene4090::lookAtBowls)}, .use = {kWalkAndFace, runs(&Scene4090::tryBowls)}},
        {.id = 5, .walk = {316, 382}, .facing = kUpLeft, .lookAt = {232, 353},
         .look = says(7), .use = says(8)},
        {.id = 6, .walk = {532, 238}, .lookAt = {510, 208},
         .look = says(9), .use = says(8)},
        {.id = kBucket, .walk = {280, 491}, .facing = kUpLeft, .lookAt = {197, 415},
         .look = {kWalkAndFace, runs(&Scene4090::lookAtBucket)}, .use = says(11)},
        {.id = kTeapot, .walk = {302, 426}, .facing = kUpLeft, .lookAt = {232, 353},
         .look = {kWalkAndFace, runs(&Scene4090::lookAtTeapot)}, .use = says(11)},
        {.id = kExhibitBowl, .walk = {316, 382}, .facing = kUpLeft, .lookAt = {255, 313},
         .look = {kWalkAndFace, runs(&Scene4090::lookAtExhibitBowl)}, .use = says(11)},
      },
      .lights = {{100, 100, 100}, {70, 70, 90}, {60, 60, 80}, {50, 50, 70}},
      .heights = {{.perY = 0.2f, .base = 122, .where = {.maxY = 390}}, {.base = 200}},
      .depth = {599, 374},
      .camera = {.minX = 0, .maxX = 0},
    };
  }

  // Demo looks speak directly and leave the seen flags alone. The names that depend on those flags
  // are not used there either.
  static void describeDemo(HotspotView &spot, uint8 item) {
    answerAsInDemo(spot, item, {
      {.id = kBowls, .look = says(kAboutBowls)},
      {.id = kBucket, .look = says(kAboutBucket)},
      {.id = kTeapot, .look = says(kAboutTeapot)},
      {.id = kExhibitBowl, .look = says(kAboutExhibitBowl)},
    });
  }
  // clang-format on

  void runCustomEntrySequence() override { sayOnce(kArriving, 0, museum.sideRoomEntered); }

  // Like the next two methods, this hands look() a saved flag, which customizeHotspot then uses to
  // give the exhibit its proper name.
  void lookAtBucket() { look(kAboutBucket, museum.bucketSeen); }

  void lookAtTeapot() { look(kAboutTeapot, museum.teapotSeen); }

  void lookAtExhibitBowl() { look(kAboutExhibitBowl, museum.exhibitBowlSeen); }

  // The taken bowl is tested first, since bowlWanted() can stay true afterwards and would hand out
  // a second one. While the bowl is wanted, merely looking takes it.
  void lookAtBowls() {
    if (museum.bowlTaken) return say(kAboutBowls, 2);
    bowlWanted() ? takeBowl() : look(kAboutBowls, museum.bowlsSeen);
  }

  // Works in the same order as looking, but refuses with a line of its own as long as the bowl has
  // no use.
  void tryBowls() {
    if (museum.bowlTaken) return say(kTakingBowl, 3);
    bowlWanted() ? takeBowl() : say(kTakingBowl, 0);
  }

  // The same flag blocks another taking, picks the later remarks and brings in the patch without
  // the bowl.
  void takeBowl() {
    take(kMayanBowl, museum.bowlTaken);
    monologue(kTakingBowl, {1, 2});
  }

  // Two strands must meet: Divor has to be at the laser, and the gift spot on the hall's gallery
  // must have been looked at or tried.
  bool bowlWanted() const { return museum.divorState == kDivorAtLaser && museum.giftSpotSeen; }

  void applyCustomBackgroundPatches() override {
    // The patch follows the saved flag, so the gap is still there when the room is entered again.
    if (museum.bowlTaken) applyPatch(kBowlGonePatch);
  }
  // Exhibits start under the general names of the room and get a specific one after a look. The
  // names apply whether or not an item is held.
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (demo()) return describeDemo(spot, item);
    if (spot.id == kBowls && museum.bowlsSeen) spot.interfaceName = "mayanBowlsAndJars";
    if (spot.id == kBucket && museum.bucketSeen) spot.interfaceName = "exhibitBucket";
    if (spot.id == kTeapot && museum.teapotSeen) spot.interfaceName = "teapot";
    if (spot.id == kExhibitBowl && museum.exhibitBowlSeen) spot.interfaceName = "exhibitBowl";
  }
};

}  // namespace

// No further places lead here, and the entry sequence does not ask how the player came in.
extern const VelmoraRoomEntry kVelmoraRoom4090{Scene4090::describe(), &createVelmoraRoom<Scene4090>, {}};

}  // namespace Kestravel::Velmora
