// A room off the museum's gallery. Books hide the lock of a cabinet, which must be shut again before one may leave.
#include "velmora/inventory/museum_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace MuseumItem;

// clang-format off
enum Spot : uint8 {
    // Hotspots 7, 9 and 10 fill the gaps here; describe() gives them by bare number.
    kWayOut = 1, kBooks = 2, kLock = 3, kOpenCabinet = 4, kDocuments = 5, kFindSpot = 6, kShutCabinet = 8,
};
// clang-format on
enum Cue : uint16 { kAboutBooks = 1, kAboutFind = 9, kAboutExhibits = 11, kFirstOpening = 20 };
enum Sound : uint16 { kKeySound = 36, kOpeningSound = 38, kShuttingSound = 39 };
constexpr uint16 kBookGonePatch = 8;
constexpr Clip kCabinet{14, 13}, kCabinetWithoutFind{15, 13}, kTurningKey{16, 26};  // chunk, frames
constexpr Common::Point kAtBooks{355, 595}, kOnBooks{430, 546}, kAtCabinet{550, 647}, kOnCabinet{492, 600};
constexpr RoomExit kToGallery{.room = Place::kHall, .point = {607, 323}, .upper = true, .door = true};

struct Scene4030 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 4030,
      .size = {1200, 670},
      .entry = {934, 563},
      .hotspots = {
        {.id = kWayOut, .walk = {1165, 594}, .facing = kRight, .lookAt = {1165, 594}, .cursor = kExitDownRight,
         .look = says(22), .use = runs(&Scene4030::tryToLeave)},
        {.id = kBooks, .walk = kAtBooks, .facing = kUpRight, .lookAt = kOnBooks,
         .look = runs(&Scene4030::lookAtBooks), .use = {kWalkAndFace, runs(&Scene4030::takeBook)}},
        {.id = kLock, .walk = kAtBooks, .facing = kUpRight, .lookAt = kOnBooks,
         .look = {kWalkAndFace, runs(&Scene4030::lookAtLock)}, .use = says(4)},
        {.id = kOpenCabinet, .walk = kAtCabinet, .facing = kUpLeft, .lookAt = kOnCabinet,
         .look = {kWalkAndFace, says(5)}, .use = says(6)},
        {.id = kDocuments, .walk = kAtCabinet, .facing = kUpLeft, .lookAt = kOnCabinet,
         .look = {kWalkAndFace, runs(&Scene4030::lookAtDocuments)}, .use = says(8)},
        {.id = kFindSpot, .walk = kAtCabinet, .facing = kUpLeft, .lookAt = kOnCabinet,
         .look = {kWalkAndFace, runs(&Scene4030::lookAtFind)}, .use = {kWalkAndFace, runs(&Scene4030::takeFind)}},
        {.id = 7, .walk = {815, 508}, .facing = kUpRight, .lookAt = {867, 464},
         .look = runs(&Scene4030::lookAtOneExhibit), .use = says(12)},
        {.id = kShutCabinet, .walk = kAtCabinet, .facing = kUpLeft, .lookAt = kOnCabinet,
         .look = says(13), .use = says(14)},
        {.id = 9, .walk = {104, 536}, .facing = kUpLeft, .lookAt = {70, 507},
         .look = runs(&Scene4030::lookAtOtherExhibit), .use = says(16)},
        {.id = 10, .walk = {369, 499}, .facing = kUpLeft, .lookAt = {342, 470},
         .look = {kWalkAndFace, says(17)}, .use = says(18)},
      },
      .itemUses = {
        {.items = {kKey}, .on = kLock, .use = {kWalkAndFace, runs(&Scene4030::turnKey)}},
        {.items = {kAnyItem}, .on = kLock, .use = says(19)},
      },
      .lights = {{100, 100, 100}, {50, 50, 50}, {80, 80, 60}},
      .heights = {{.perY = 0.369863f, .base = 208.30138f, .where = {.maxX = 458}},
                  {.perY = 0.516304f, .base = 110.625f}},
      .clips = {kCabinet, kCabinetWithoutFind, kTurningKey},
      .camera = {.minX = 0, .maxX = 0, .minY = 0, .maxY = 0},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override { sayOnce(kArriving, 0, museum.cabinetRoomEntered); }

  void lookAtOneExhibit() { say(kAboutExhibits, std::exchange(museum.exhibitsSeen, 1) ? random(1) : 0); }

  void lookAtOtherExhibit() { std::exchange(museum.exhibitsSeen, 1) ? say(15, 0) : say(kAboutExhibits, 0); }

  void lookAtBooks() {
    if (roomState.booksState != kUntouched) return describeItem(kAnthropologyBook);
    say(kAboutBooks, 0);
    roomState.booksState = kExamined;
  }

  // A first look already speaks the books' line, so it is spoken here only if that look was
  // skipped. The state must be tested before take() sets it to kTaken.
  void takeBook() {
    if (roomState.booksState == kUntouched) say(kAboutBooks, 0);
    take(kAnthropologyBook, roomState.booksState, kTaken);
    monologue(2, {0, 2});
  }

  // The flag itself is the line number, 0 or 1. The full game asks whether the cabinet was ever
  // opened, the demo whether it is open now.
  void lookAtLock() { say(3, demo() ? roomState.cabinetOpen : museum.cabinetOpenedOnce); }

  void turnKey() {
    putItemAway();
    if (demo()) return turnKeyAtOnce();
    // Both are settled before any step is queued and are copied into the lambdas, so the later
    // steps agree even though the last one changes the fields they come from.
    const bool opens = !roomState.cabinetOpen, firstTime = opens && !museum.cabinetOpenedOnce;
    if (firstTime) say(kFirstOpening, 0);
    then([=, this] {
      // The key clip needs 1 + 26 = 27 frames to get from its still to frame 25, so the cabinet
      // holds for 27 and then moves, with its sound at 27 as well. Its last frame, 12 or 0, is the
      // one the background then paints.
      play(kTurningKey, {{0}, {0, 25}, {24, 0}})
          .over(cabinet(), opens ? FrameList{times(27, {0}), {0, 12}} : FrameList{times(27, {12}), {12, 0}})
          .sound(21, kKeySound)
          .sound(27, opens ? kOpeningSound : kShuttingSound, 77);
    });
    then([=, this] {
      // The state has to change before rebuild(), which paints the cabinet open or shut from it.
      roomState.cabinetOpen = opens;
      if (opens) museum.cabinetOpenedOnce = 1;
      if (firstTime) say(kFirstOpening, 1);
      rebuild();
    });
  }

  // No key clip and no mark in museum.cabinetOpenedOnce: the demo flips the state at once, and
  // both opening lines come at each opening.
  void turnKeyAtOnce() {
    roomState.cabinetOpen = !roomState.cabinetOpen;
    rebuild();
    if (roomState.cabinetOpen) monologue(kFirstOpening, {0, 1});
  }

  void lookAtDocuments() { look(7, roomState.documentsSeen); }

  void lookAtFind() { look(kAboutFind, roomState.findState); }

  // Once the state is kTaken, cabinet() gives the clip without the find, and the spot turns into
  // kOpenCabinet.
  void takeFind() {
    if (roomState.findState == kUntouched) say(kAboutFind, 0);
    take(kCabinetFind, roomState.findState, kTaken);
    monologue(10, {0, 1});
  }

  void tryToLeave() { roomState.cabinetOpen ? say(21, 0) : takeExit(kToGallery); }

  void applyCustomBackgroundPatches() override {
    if (roomState.booksState == kTaken) applyPatch(kBookGonePatch);
    paint(cabinet(), roomState.cabinetOpen ? kCabinet.frames - 1 : 0);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    // While the book is there the lock answers as the books, so the key cannot be used on it until
    // the book is taken.
    roomState.booksState == kTaken ? map.hotspot(kBooks, kNoHotspot) : map.hotspot(kLock, kBooks);
    if (roomState.cabinetOpen) {
      map.hotspot(kShutCabinet, kNoHotspot);
      if (roomState.findState == kTaken) map.hotspot(kFindSpot, kOpenCabinet);
      return;
    }
    // Shut, the cabinet's four areas act as one: kShutCabinet once it has been opened in the full
    // game, no hotspot otherwise.
    const bool known = !demo() && museum.cabinetOpenedOnce;
    for (const Spot spot : {kOpenCabinet, kDocuments, kFindSpot, kShutCabinet})
      map.hotspot(spot, known ? kShutCabinet : kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    // The state is read as true or false here, which needs kUntouched to be zero.
    if (spot.id == kBooks && roomState.booksState) spot.interfaceName = "anthropologyBooks";
    if (spot.id == kDocuments && roomState.documentsSeen) spot.interfaceName = "documents";
    if (spot.id == kFindSpot && roomState.findState) spot.itemName = kCabinetFind;
    if (demo() || item) return;
    // With the cabinet open, leaving is refused, so the approach becomes kWalk just while it is
    // shut.
    if (spot.id == kWayOut && !roomState.cabinetOpen) spot.use.approach = kWalk;
    if (spot.id == kBooks && roomState.booksState == kUntouched) spot.look.approach = kWalkAndFace;
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front) return;
    const uint8 zone = walkZone();
    if (zone == 3) drawForeground(surface, 4);
    if (zone == 4 && !roomState.booksState) drawForeground(surface, 5);
    if (zone == 5) drawForeground(surface, 6);
    drawForeground(surface, 7);
    // Layer 12 is drawn after 7 and can cover it; layer 5, its counterpart for untouched books,
    // goes under 7.
    if (zone == 4 && roomState.booksState) drawForeground(surface, 12);
  }

  // Both clips have 13 frames, so the frame numbers in turnKey() and in the background painting
  // fit either one.
  Clip cabinet() const { return roomState.findState == kTaken ? kCabinetWithoutFind : kCabinet; }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom4030{Scene4030::describe(), &createVelmoraRoom<Scene4030>, {}};

}  // namespace Kestravel::Velmora
