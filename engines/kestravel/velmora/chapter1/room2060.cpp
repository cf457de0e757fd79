// The storeroom next to the ward, where the things for the escape are found.
#include "velmora/inventory/hospital_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace HospitalItem;

// clang-format off
enum Spot : uint8 {
    // Ids 1 to 15 each have an entry in describe(); 16 has none, so applyCustomHotspotState() maps
    // it to kHeadPlace or to nothing. Ids 8 and 11 are what 6 and 5 turn into once the chart and
    // the clue are taken.
    kDoor = 1, kSyringes = 3, kFillingSpot = 4, kClueSpot = 5, kChartSpot = 6, kHeadPlace = 7, kBehindChart = 8,
    kBehindClue = 11, kDecoyPartSpot = 15,
    kHeadItself = 16,  // only in the mask
};
// clang-format on
enum Cue : uint16 { kAboutSyringes = 3, kAboutHead = 7, kAboutDecoyPart = 15 };
enum Patch : uint16 { kHeadGone = 5, kChartGone = 6, kFillingGone = 7, kClueGone = 8, kDecoyPartGone = 9 };
// Frames count from 0, so the 13 frames of kComingIn end at 12, the last one that the entry
// sequence plays.
constexpr Clip kGoingOut{4, 44}, kComingIn{10, 13};  // chunk, frames
constexpr Common::Point kAtDoor{419, 546}, kOnTheLeft{347, 563}, kOnTheRight{627, 564};

// The scene has no fields of its own: what was seen or taken is kept in the hospital state, which
// the look and take methods hand on and the overrides at the end read back. Another thing to take
// would need its flag handled both in the patches and in the hotspot map.
struct Scene2060 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // Each row of itemActions has 15 values, as many as there are hotspots, so the two lists have
    // to grow together. For the heights, perY times y plus base comes to 391 at kAtDoor (y 546)
    // and to 455 at kOnTheRight (y 564).
    return {
      .number = 2060,
      .entry = kAtDoor,
      .hotspots = {
        {.id = kDoor, .walk = kAtDoor, .facing = kUpLeft, .lookAt = {419, 544}, .cursor = kExitUpLeft,
         .look = {kWalkAndFace, says(1)}, .use = {kWalkAndFace, runs(&Scene2060::goBackToWard)}},
        {.id = 2, .walk = kAtDoor, .facing = kUpLeft, .lookAt = {419, 544},
         .look = says(2), .use = says(2, 1)},
        {.id = kSyringes, .walk = kOnTheLeft, .facing = kUpLeft, .lookAt = {284, 521},
         .look = {kWalkAndFace, runs(&Scene2060::lookAtSyringes)},
         .use = {kWalkAndFace, runs(&Scene2060::takeSyringe)}},
        {.id = kFillingSpot, .walk = kOnTheLeft, .facing = kUpLeft, .lookAt = {292, 521},
         .look = says(4), .use = {kWalkAndFace, runs(&Scene2060::takeFilling)}},
        {.id = kClueSpot, .walk = {587, 564}, .facing = kUpLeft, .lookAt = {545, 513},
         .look = {kWalkAndFace, runs(&Scene2060::lookAtClue)}, .use = {kWalkAndFace, runs(&Scene2060::takeClue)}},
        {.id = kChartSpot, .walk = kOnTheRight, .facing = kUpLeft, .lookAt = {595, 513},
         .look = {kWalkAndFace, runs(&Scene2060::lookAtChart)}, .use = {kWalkAndFace, runs(&Scene2060::takeChart)}},
        {.id = kHeadPlace, .walk = kOnTheRight, .facing = kUpRight, .lookAt = {682, 513},
         .look = runs(&Scene2060::lookAtHeadPlace), .use = {kWalkAndFace, runs(&Scene2060::takeHead)}},
        {.id = kBehindChart, .walk = kOnTheRight, .facing = kUpLeft, .lookAt = {595, 513},
         .look = says(8), .use = stock(8)},
        {.id = 9, .walk = kOnTheRight, .facing = kUpRight, .lookAt = {733, 577},
         .look = says(9), .use = stock(8)},
        {.id = 10, .walk = kOnTheRight, .facing = kUpRight, .lookAt = {733, 577},
         .look = says(10), .use = says(10, 1)},
        {.id = kBehindClue, .walk = kOnTheRight, .facing = kUpLeft, .lookAt = {595, 513},
         .look = says(11), .use = says(11, 1)},
        {.id = 12, .walk = kOnTheRight, .facing = kDownLeft, .lookAt = {238, 557},
         .look = says(12), .use = says(12, 1)},
        {.id = 13, .walk = kOnTheRight, .facing = kDownRight, .lookAt = {958, 599},
         .look = says(13), .use = stock(5)},
        {.id = 14, .walk = kOnTheRight, .facing = kDownRight, .lookAt = {958, 599},
         .look = says(14), .use = says(14, 1)},
        {.id = kDecoyPartSpot, .walk = kOnTheLeft, .facing = kDownLeft, .lookAt = {242, 576},
         .look = says(kAboutDecoyPart), .use = {kWalkAndFace, runs(&Scene2060::takeDecoyPart)}},
      },
      .itemActions = {
        {19, 5,  5, 20,  5,  5,  5, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5, 20,  5,  5,  5, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5, 20,  5,  5,  5, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5, 20,  5,  5,  5, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5,  5,  5,  5,  5, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5,  5,  5,  1,  5, 5, 5,  3,  5,  5,  5,  3,  5},
        {19, 5,  5,  5,  5,  5,  5, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5,  5, 24,  5,  5, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5, 29, 20, 29, 29, 29, 5, 5,  5, 29, 29,  5, 29, 29},
        {19, 5,  5,  5,  5,  5,  5, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5, 15,  5,  5,  5, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5, 20,  5,  5,  5, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5, 17, 17, 17, 17, 5, 5, 17,  5,  5, 17, 17,  5},
        {19, 5,  5,  5,  3,  3,  5, 5, 5,  5,  5,  5,  5,  3,  1},
        {19, 5,  5, 20,  3,  3,  5, 5, 5,  5,  5,  5,  5, 17,  5},
        {19, 5,  5,  5,  5,  1,  5, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5,  5,  3,  3, 20, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5,  5, 20, 20, 20, 5, 5,  5,  5,  5,  5,  5,  5},
        {19, 5,  5,  5,  1,  1,  1, 3, 5,  5,  5,  5,  5,  5,  5},
      },
      .lights = {{100, 100, 100}, {40, 40, 60}, {60, 60, 80}},
      .heights = {{.perY = 3.5555556f, .base = -1550.3334f}},
      .clips = {kGoingOut, kComingIn},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // A full glass does not outlast this entry. The bathroom's fillGlass() turns away kGlassFull
    // alone, so a used glass can be filled again there.
    if (_inventory.hospital().water == kGlassFull) _inventory.hospital().water = kGlassUsed;
    play(kComingIn, {{3, 12}});
    // The line and the turn wait until the clip is through; storeroomEntered is what lets
    // sayOnce() skip the line on later arrivals.
    then([this] {
      sayOnce(kArriving, 0, hospital.storeroomEntered);
      face(kDownRight);
    });
  }

  // The flag is shared with customizeHotspot(), which names the spot as a box of syringes once it
  // is set.
  void lookAtSyringes() { look(kAboutSyringes, hospital.syringeBoxSeen); }

  void takeSyringe() {
    if (!_inventory.add(kSyringe)) return say(kAboutSyringes, 3);
    say(kAboutSyringes, 2);
    describeItem(kSyringe);
  }

  // No check for a second taking is needed here, because the hotspot map drops this spot once
  // fillingTaken is set.
  void takeFilling() {
    take(kSyringeFilling, hospital.fillingTaken);
    sayTaking();
  }

  // clueState is more than a yes or no: any value but zero makes customizeHotspot() show the
  // item's name, and kTaken also swaps the hotspot.
  void lookAtClue() { look(5, hospital.clueState); }

  // kTaken is passed along because the patch and the hotspot map compare clueState with exactly
  // that value; merely being nonzero would not count as taken.
  void takeClue() {
    take(kClue, hospital.clueState, kTaken);
    sayTaking();
  }

  void lookAtChart() { look(6, hospital.chartState); }

  void takeChart() {
    take(kBlankChart, hospital.chartState, kTaken);
    describeItem(kBlankChart);
  }

  void lookAtHeadPlace() { say(kAboutHead, hospital.headTaken ? 2 : random(1)); }

  // Unlike the other places, this one stays a hotspot after the taking, so the method itself has
  // to turn away a second try, or the head would be taken twice.
  void takeHead() {
    if (hospital.headTaken) return say(kAboutHead, 4);
    say(kAboutHead, 3);
    take(kHead, hospital.headTaken);
    describeItem(kHead);
  }

  void takeDecoyPart() {
    say(kAboutDecoyPart, 1);
    take(kSecondDecoyPart, hospital.secondDecoyPartTaken);
    describeItem(kSecondDecoyPart);
  }

  // The hotspot's use walks to kAtDoor first, so actor().x is already the position at the door
  // when the footsteps take it. Their frames 23 and 36 lie within the clip's 44.
  void goBackToWard() {
    play(kGoingOut).footsteps({23, 36}, 1, actor().x, footstepVolume());
    leaveRoom(Place::kWardFromStoreroom, {265, 456});
  }

  // Works from the saved flags alone, so the picture comes out the same whether a thing was taken
  // just now or on an earlier visit.
  void applyCustomBackgroundPatches() override {
    if (hospital.headTaken) applyPatch(kHeadGone);
    if (hospital.chartState == kTaken) applyPatch(kChartGone);
    if (hospital.fillingTaken) applyPatch(kFillingGone);
    if (hospital.clueState == kTaken) applyPatch(kClueGone);
    if (hospital.secondDecoyPartTaken) applyPatch(kDecoyPartGone);
  }
  // The first argument is the id being replaced, the second the one that answers for it. With the
  // chart taken, 6 becomes 8, and look and use then come from the entry for kBehindChart.
  void applyCustomHotspotState(RoomMap &map) override {
    if (hospital.fillingTaken) map.hotspot(kFillingSpot, kNoHotspot);
    if (hospital.secondDecoyPartTaken) map.hotspot(kDecoyPartSpot, kNoHotspot);
    if (hospital.clueState == kTaken) map.hotspot(kClueSpot, kBehindClue);
    if (hospital.chartState == kTaken) map.hotspot(kChartSpot, kBehindChart);
    // Only the head's own area goes away with it; kHeadPlace is left alone and keeps answering for
    // the empty place.
    map.hotspot(kHeadItself, hospital.headTaken ? kNoHotspot : kHeadPlace);
  }
  // Names appear with knowledge: the syringes, clue and chart get theirs once their state is
  // nonzero, while the head has its name from the start and loses it when taken.
  void customizeHotspot(HotspotView &spot, uint8) const override {
    if (spot.id == kSyringes && hospital.syringeBoxSeen) spot.interfaceName = "boxOfSyringes";
    if (spot.id == kClueSpot && hospital.clueState) spot.itemName = kClue;
    if (spot.id == kChartSpot && hospital.chartState) spot.interfaceName = "medicalChart";
    if (spot.id == kHeadPlace && !hospital.headTaken) spot.itemName = kHead;
  }
};

}  // namespace

// A const at namespace scope is private to its source file unless declared extern. The scene type
// is hidden in the unnamed namespace, so other files reach the room through this entry.
extern const VelmoraRoomEntry kVelmoraRoom2060{Scene2060::describe(), &createVelmoraRoom<Scene2060>, {}};

}  // namespace Kestravel::Velmora
