// The hospital room next to the ward, where the things for the escape are found.
#include <algorithm>

#include "velmora/inventory/hospital_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace HospitalItem;

// clang-format off
enum Action : uint16 {
    kLeave = 302, kLookAtSyringes = 306, kTakeSyringe = 307, kTakeFilling = 309, kLookAtClue = 310, kTakeClue = 311,
    kLookAtChart = 312, kTakeChart = 313, kLookAtHeadPlace = 314, kTakeHead = 315, kTakeOddment = 328,
};
enum Spot : uint8 {
    kSyringes = 3, kFillingSpot, kClueSpot, kChartSpot, kHeadPlace, kBehindChart, kBehindClue = 11, kOddmentSpot = 15,
    kHeadItself,  // only in the mask
};
constexpr Clip kGoingOut{4, 44}, kComingIn{10, 13};

const VelmoraRoom kRoom{
    .number = 2060,
    .entry = {419, 546},
    .hotspots = {
        {1, {419, 546}, 7, 301, kLeave, 1, 1, {419, 544}, 4},
        {2, {419, 546}, 7, 304, 305, 0, 0, {419, 544}},
        {kSyringes, {347, 563}, 7, kLookAtSyringes, kTakeSyringe, 1, 1, {284, 521}},
        {kFillingSpot, {347, 563}, 7, 308, kTakeFilling, 0, 1, {292, 521}},
        {kClueSpot, {587, 564}, 7, kLookAtClue, kTakeClue, 1, 1, {545, 513}},
        {kChartSpot, {627, 564}, 7, kLookAtChart, kTakeChart, 1, 1, {595, 513}},
        {kHeadPlace, {627, 564}, 1, kLookAtHeadPlace, kTakeHead, 0, 1, {682, 513}},
        {kBehindChart, {627, 564}, 7, 316, 8, 0, 0, {595, 513}},
        {9, {627, 564}, 1, 317, 8, 0, 0, {733, 577}},
        {10, {627, 564}, 1, 318, 319, 0, 0, {733, 577}},
        {kBehindClue, {627, 564}, 7, 320, 321, 0, 0, {595, 513}},
        {12, {627, 564}, 5, 322, 323, 0, 0, {238, 557}},
        {13, {627, 564}, 3, 324, 5, 0, 0, {958, 599}},
        {14, {627, 564}, 3, 325, 326, 0, 0, {958, 599}},
        {kOddmentSpot, {347, 563}, 5, 327, kTakeOddment, 0, 1, {242, 576}},
    },
    .lines = {{301, 1, 0}, {304, 2, 0}, {305, 2, 1}, {308, 4, 0}, {316, 8, 0}, {317, 9, 0}, {318, 10, 0}, {319, 10, 1},
              {320, 11, 0}, {321, 11, 1}, {322, 12, 0}, {323, 12, 1}, {324, 13, 0}, {325, 14, 0}, {326, 14, 1},
              {327, 15, 0}},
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
    .heights = {{3.5555556f, -1550.3334f}},
    .clips = {kGoingOut, kComingIn},
};
// clang-format on

struct Scene2060 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  void runCustomEntrySequence() override {
    if (_inventory.hospital().water == kGlassFull) _inventory.hospital().water = kGlassUsed;
    play(kComingIn, {{3, 12}});
    then([this] {
      if (!std::exchange(hospital.room2060Entered, 1)) say(0, 0);
      face(3);
    });
  }

  void applyCustomBackgroundPatches() override {
    if (hospital.item17Taken) applyPatch(5);
    if (hospital.item16State == kTaken) applyPatch(6);
    if (hospital.item18Taken) applyPatch(7);
    if (hospital.item19State == kTaken) applyPatch(8);
    if (hospital.item14Taken) applyPatch(9);
  }

  void applyCustomHotspotState(RoomMap &map) override {
    if (hospital.item18Taken) map.hotspot(kFillingSpot, 0);
    if (hospital.item14Taken) map.hotspot(kOddmentSpot, 0);
    if (hospital.item19State == kTaken) map.hotspot(kClueSpot, kBehindClue);
    if (hospital.item16State == kTaken) map.hotspot(kChartSpot, kBehindChart);
    map.hotspot(kHeadItself, hospital.item17Taken ? 0 : kHeadPlace);
  }

  void customizeHotspot(HotspotView &spot, uint8) const override {
    if (spot.id == kSyringes && hospital.syringeBoxSeen) spot.interfaceName = "boxOfSyringes";
    if (spot.id == kClueSpot && hospital.item19State) spot.itemName = kClue;
    if (spot.id == kChartSpot && hospital.item16State) spot.interfaceName = "medicalChart";
  }

  bool dispatchCustomSceneAction(uint16 action) override {
    switch (action) {
    case kLeave: goBackToWard(); break;
    case kLookAtSyringes: look(3, hospital.syringeBoxSeen); break;
    case kLookAtClue: look(5, hospital.item19State); break;
    case kLookAtChart: look(6, hospital.item16State); break;
    case kLookAtHeadPlace: say(7, hospital.item17Taken ? 2 : random(1)); break;
    case kTakeSyringe: takeSyringe(); break;
    case kTakeHead: takeHead(); break;
    case kTakeFilling:
      take(kSyringeFilling, hospital.item18Taken);
      sayStatic(18, random(2));
      break;
    case kTakeClue:
      take(kClue, hospital.item19State, kTaken);
      sayStatic(18, random(2));
      break;
    case kTakeChart:
      take(kBlankChart, hospital.item16State, kTaken);
      sayStatic(65, 0);
      break;
    case kTakeOddment:
      say(15, 1);
      take(kOddment, hospital.item14Taken);
      sayStatic(63, 0);
      break;
    default: return false;
    }
    return true;
  }

  void takeSyringe() {
    if (!_inventory.add(kSyringe)) return say(3, 3);
    say(3, 2);
    sayStatic(64, 0);
  }

  void takeHead() {
    if (hospital.item17Taken) return say(7, 4);
    say(7, 3);
    take(kHead, hospital.item17Taken);
    sayStatic(66, 0);
  }

  void goBackToWard() {
    const uint8 volume = uint8(std::clamp(actorHeight() * 255 / VelmoraActor::kFullHeight, 0.f, 255.f));
    play(kGoingOut).footstep(23, 1, actor().x, volume).footstep(36, 1, actor().x, volume);
    leaveRoom(2022, {265, 456});
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom2060{kRoom, &createVelmoraRoom<Scene2060>, {}};

}  // namespace Kestravel::Velmora
