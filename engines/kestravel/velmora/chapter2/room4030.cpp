// A room off the museum's gallery. Books hide the lock of a cabinet, which must be shut again before one may leave.
#include "velmora/inventory/museum_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace MuseumItem;

// clang-format off
enum Action : uint16 {
    kLeave = 301, kLookAtBooks = 302, kTakeBook = 303, kLookAtLock = 304, kLookAtDocuments = 308, kLookAtFind = 309,
    kTakeFind = 310, kLookAtOneExhibit = 311, kLookAtOtherExhibit = 315, kTurnKey = 321,
};
enum Spot : uint8 { kWayOut = 1, kBooks, kLock, kOpenCabinet, kDocuments, kFindSpot, kShutCabinet = 8 };
constexpr Clip kCabinet{14, 13}, kCabinetWithoutFind{15, 13}, kTurningKey{16, 26};

const VelmoraRoom kRoom{
    .number = 4030,
    .size = {1200, 670},
    .entry = {934, 563},
    .hotspots = {
        {kWayOut, {1165, 594}, 2, 322, kLeave, 0, 0, {1165, 594}, 6},
        {kBooks, {355, 595}, 1, kLookAtBooks, kTakeBook, 0, 1, {430, 546}},
        {kLock, {355, 595}, 1, kLookAtLock, 305, 1, 0, {430, 546}},
        {kOpenCabinet, {550, 647}, 7, 306, 307, 1, 0, {492, 600}},
        {kDocuments, {550, 647}, 7, kLookAtDocuments, 319, 1, 0, {492, 600}},
        {kFindSpot, {550, 647}, 7, kLookAtFind, kTakeFind, 1, 1, {492, 600}},
        {7, {815, 508}, 1, kLookAtOneExhibit, 312, 0, 0, {867, 464}},
        {kShutCabinet, {550, 647}, 7, 313, 314, 0, 0, {492, 600}},
        {9, {104, 536}, 7, kLookAtOtherExhibit, 316, 0, 0, {70, 507}},
        {10, {369, 499}, 7, 317, 318, 1, 0, {342, 470}},
    },
    .lines = {{305, 4, 0}, {306, 5, 0}, {307, 6, 0}, {312, 12, 0}, {313, 13, 0}, {314, 14, 0}, {316, 16, 0},
              {317, 17, 0}, {318, 18, 0}, {319, 8, 0}, {320, 19, 0}, {322, 22, 0}},
    .itemUses = {{kKey, kLock, kTurnKey, 1}, {0, kLock, 320, 0}},
    .exits = {{kLeave, 4060, {607, 323}, true, true}},
    .lights = {{100, 100, 100}, {50, 50, 50}, {80, 80, 60}},
    .heights = {{0.369863f, 208.30138f, {.maxX = 458}}, {0.516304f, 110.625f}},
    .clips = {kCabinet, kCabinetWithoutFind, kTurningKey},
    .camera = {0, 0, 0, 0},
};
// clang-format on

struct Scene4030 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  void runCustomEntrySequence() override {
    if (!std::exchange(museum.room4030Entered, 1)) say(0, 0);
  }

  void applyCustomBackgroundPatches() override {
    if (roomState.booksState == kTaken) applyPatch(8);
    paint(cabinet(), roomState.cabinetOpen ? kCabinet.frames - 1 : 0);
  }

  void applyCustomHotspotState(RoomMap &map) override {
    roomState.booksState == kTaken ? map.hotspot(kBooks, 0) : map.hotspot(kLock, kBooks);
    if (roomState.cabinetOpen) {
      map.hotspot(kShutCabinet, 0);
      if (roomState.item5State == kTaken) map.hotspot(kFindSpot, kOpenCabinet);
      return;
    }
    const bool known = !demo() && museum.cabinetOpenedOnce;
    for (const Spot spot : {kOpenCabinet, kDocuments, kFindSpot, kShutCabinet})
      map.hotspot(spot, known ? kShutCabinet : 0);
  }

  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id == kBooks && roomState.booksState) spot.interfaceName = "anthropologyBooks";
    if (spot.id == kDocuments && roomState.documentsSeen) spot.interfaceName = "documents";
    if (spot.id == kFindSpot && roomState.item5State) spot.itemName = kCabinetFind;
    if (demo() || item) return;
    if (spot.id == kWayOut) spot.useApproach = roomState.cabinetOpen ? 0 : 3;
    if (spot.id == kBooks) spot.lookApproach = roomState.booksState ? 0 : 1;
  }

  void drawCustomComposite(Graphics::Surface &surface, bool front) override {
    if (!front) return;
    const uint8 zone = walkZone();
    if (zone == 3) drawForeground(surface, 4);
    if (zone == 4 && !roomState.booksState) drawForeground(surface, 5);
    if (zone == 5) drawForeground(surface, 6);
    drawForeground(surface, 7);
    if (zone == 4 && roomState.booksState) drawForeground(surface, 12);
  }

  bool dispatchCustomSceneAction(uint16 action) override {
    switch (action) {
    case kLeave:
      if (!roomState.cabinetOpen) return false;
      say(21, 0);
      break;
    case kLookAtBooks:
      roomState.booksState ? sayStatic(111, 0) : say(1, 0);
      if (!roomState.booksState) roomState.booksState = kExamined;
      break;
    case kTakeBook:
      if (!roomState.booksState) say(1, 0);
      take(kAnthropologyBook, roomState.booksState, kTaken);
      for (const uint8 line : {0, 1, 2}) say(2, line);
      break;
    case kLookAtLock: say(3, demo() ? roomState.cabinetOpen : museum.cabinetOpenedOnce); break;
    case kLookAtDocuments: look(7, roomState.documentsSeen); break;
    case kLookAtFind: look(9, roomState.item5State); break;
    case kTakeFind:
      if (!roomState.item5State) say(9, 0);
      take(kCabinetFind, roomState.item5State, kTaken);
      for (const uint8 line : {0, 1}) say(10, line);
      break;
    case kLookAtOneExhibit: say(11, std::exchange(museum.room4030Spot7Seen, 1) ? random(1) : 0); break;
    case kLookAtOtherExhibit: say(std::exchange(museum.room4030Spot7Seen, 1) ? 15 : 11, 0); break;
    case kTurnKey:
      _inventory.select(0);
      demo() ? turnKeyAtOnce() : turnKey();
      break;
    default: return false;
    }
    return true;
  }

  void turnKey() {
    const bool opens = !roomState.cabinetOpen, firstTime = opens && !museum.cabinetOpenedOnce;
    if (firstTime) say(20, 0);
    then([=, this] {
      play(kTurningKey, {{0}, {0, 25}, {24, 0}})
          .over(cabinet(), opens ? FrameList{{0, 0, 27}, {0, 12}} : FrameList{{12, 12, 27}, {12, 0}})
          .sound(21, 36)
          .sound(27, opens ? 38 : 39, 77);
    });
    then([=, this] {
      roomState.cabinetOpen = opens;
      if (opens) museum.cabinetOpenedOnce = 1;
      if (firstTime) say(20, 1);
      rebuild();
    });
  }

  void turnKeyAtOnce() {
    roomState.cabinetOpen = !roomState.cabinetOpen;
    rebuild();
    if (!roomState.cabinetOpen) return;
    for (const uint8 line : {0, 1}) say(20, line);
  }

  Clip cabinet() const { return roomState.item5State == kTaken ? kCabinetWithoutFind : kCabinet; }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom4030{kRoom, &createVelmoraRoom<Scene4030>, {}};

}  // namespace Kestravel::Velmora
