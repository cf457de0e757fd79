// The hospital ward, where the game begins. A faked chart and a decoy in the bed prepare the escape.
#include <algorithm>

#include "velmora/chapter1/ward_films.h"
#include "velmora/inventory/hospital_items.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace HospitalItem;

// clang-format off
enum Spot : uint8 {
    // The hotspot table in describe() and the map in applyCustomHotspotState() share these ids.
    // Ids 6 and 13 to 17 have no name here and stand as plain numbers in the table.
    kBathroomDoor = 1, kPatient = 2, kGlassSpot = 3, kCompanionSpot = 4, kDecoyPartSpot = 5, kFindSpot = 7, kWayOut = 8,
    kOtherChart = 9, kOwnChart = 10, kDecoySpot = 11, kEscapeSpot = 12, kHintSpot = 18, kBed = 19, kCorridor = 23,
    kUnderDecoy = 20, kUnderDecoyAndPart = 21,  // only in the mask
};
enum Cue : uint16 {
    kWakingUp = 0, kAboutFind = 9, kHint = 26, kAboutWayOut = 28, kMovingChart = 31, kChartStillBlank = 34,
    kAboutDecoy = 36, kAboutEscape = 37, kAboutCorridor = 42, kAfterVisit = 81,
};
enum Patch : uint16 {
    kFindGone = 6, kDecoyPartGone = 7, kGlassGone = 8, kCompanionGone = 9, kFront = 11, kDecoyThere = 13,
    kChartGone = 18, kLongBlink = 20, kShortBlink = 21,
};
// clang-format on
enum Sound : uint16 { kUnhookingSound = 45, kHookingSound = 46, kDoorSound = 48 };
constexpr uint16 kWardMusic = 11;
constexpr Clip kClimbingOut{4, 42}, kMovedChart{5, 1}, kPeering{10, 25}, kHangingChart{16, 29};  // chunk, frames
constexpr Clip kChartAtRest{17, 1}, kSwappingCharts{19, 35}, kStirring{22, 19}, kComingBack{23, 13};
constexpr Common::Point kAtPatient{1075, 534}, kAtBathroom{1265, 546}, kAtWayOut{265, 456}, kAtFind{417, 444};
constexpr Common::Point kAtBed{404, 456}, kOnBed{650, 420}, kAtCorridor{313, 532}, kInCorridor{40, 599};

// The flags in hospital and in _inventory.hospital() hold what has happened so far. The actions
// listed in describe() call methods that test and change them, while the patches, the hotspot map
// and the drawing work out the state of the room from them. A new flag must therefore be read in
// each of those places that it affects. Longer scenes are a first action with further steps handed
// to then().
struct Scene2020 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // An action is a fixed cue, says(), or a method, runs(), where the answer depends on the
    // state; a number after the method is its argument. The table ends up in a const entry, so
    // whatever changes during play is left to the overrides below.
    return {
      .number = 2020,
      .size = {1520, 600},
      .entry = kAtPatient,
      .facing = kUpLeft,
      .hotspots = {
        {.id = kBathroomDoor, .walk = kAtBathroom, .facing = kUpRight, .lookAt = {1324, 530}, .cursor = kExitUpRight,
         .look = says(1), .use = {kWalkAndFace, runs(&Scene2020::goToBathroom)}},
        {.id = kPatient, .walk = kAtPatient, .facing = kUpLeft, .lookAt = {1040, 463}, .cursor = kTalkCursor,
         .preferLook = true, .look = runs(&Scene2020::lookAtPatient), .use = runs(&Scene2020::talkToPatient)},
        {.id = kGlassSpot, .walk = {846, 453}, .facing = kUpRight, .lookAt = {902, 421},
         .look = {kWalkAndFace, says(4)}, .use = {kWalkAndFace, runs(&Scene2020::takeGlass)}},
        {.id = kCompanionSpot, .walk = {858, 453}, .facing = kUpRight, .lookAt = {902, 421},
         .look = {kWalkAndFace, says(5)}, .use = {kWalkAndFace, runs(&Scene2020::takeCompanion)}},
        {.id = kDecoyPartSpot, .walk = {622, 457}, .facing = kUpLeft, .lookAt = {620, 436},
         .look = says(6), .use = {kWalkAndFace, runs(&Scene2020::takeDecoyPart)}},
        {.id = 6, .walk = kAtFind, .facing = kUpLeft, .lookAt = {401, 432},
         .look = says(7), .use = says(8)},
        {.id = kFindSpot, .walk = kAtFind, .facing = kUpLeft, .lookAt = {401, 432},
         .look = says(kAboutFind), .use = {kWalkAndFace, runs(&Scene2020::takeFind)}},
        {.id = kWayOut, .walk = kAtWayOut, .facing = kUpLeft, .lookAt = {237, 438},
         .look = {kWalkAndFace, runs(&Scene2020::lookAtWayOut)}, .use = {kWalkAndFace, runs(&Scene2020::climbOut)}},
        {.id = kOtherChart, .walk = {690, 540}, .facing = kUpRight, .lookAt = {748, 517},
         .look = {kWalkAndFace, runs(&Scene2020::remarkOnOtherChart, 11)},
         .use = {kWalkAndFace, runs(&Scene2020::remarkOnOtherChart, 12)}},
        {.id = kOwnChart, .walk = {453, 455}, .facing = kUpRight, .lookAt = kOnBed,
         .look = {kWalkAndFace, runs(&Scene2020::remarkOnOwnChart, 13)},
         .use = {kWalkAndFace, runs(&Scene2020::remarkOnOwnChart, 14)}},
        {.id = kDecoySpot, .walk = {687, 448}, .facing = kUpLeft, .lookAt = kOnBed,
         .look = runs(&Scene2020::remarkByVisit, 15), .use = {kWalkAndFace, says(16)}},
        {.id = kEscapeSpot, .walk = {459, 473}, .facing = kUpLeft, .lookAt = {459, 473},
         .look = says(17), .use = says(18)},
        {.id = 13, .walk = {846, 453}, .facing = kUpLeft, .lookAt = {982, 412},
         .look = says(19), .use = runs(&Scene2020::remarkByVisit, 20)},
        {.id = 14, .walk = {712, 445}, .facing = kDownRight, .lookAt = {666, 407},
         .look = says(19), .use = runs(&Scene2020::remarkByVisit, 20)},
        {.id = 15, .walk = kAtWayOut, .facing = kUpLeft, .lookAt = {237, 438},
         .look = says(21), .use = says(22)},
        {.id = 16, .walk = {713, 533}, .facing = kUpRight, .lookAt = {1046, 489},
         .look = says(23), .use = says(24)},
        {.id = 17, .walk = {454, 455}, .facing = kUpRight, .lookAt = {696, 424},
         .look = says(25), .use = says(24)},
        {.id = kHintSpot, .walk = kAtBathroom, .facing = kUpRight, .lookAt = {1324, 530},
         .look = {kWalkAndFace, runs(&Scene2020::noticeWayOut)}, .use = says(27)},
        {.id = kBed, .walk = kAtBed, .facing = kUpRight, .lookAt = kOnBed,
         .look = says(39), .use = says(40)},
        {.id = kCorridor, .walk = kAtCorridor, .facing = kDownLeft, .lookAt = kInCorridor, .cursor = kExitDownLeft,
         .look = {kAtOnce, runs(&Scene2020::peerIntoCorridor)}, .use = runs(&Scene2020::tryCorridor)},
      },
      .itemUses = {
        {.items = {kWardFind}, .on = 6, .use = says(29)},
        {.items = {kPatientsChart}, .on = kOtherChart, .use = says(30)},
        {.items = {kPatientsChart}, .on = kOwnChart, .use = {kWalkAndFace, runs(&Scene2020::moveChart)}},
        {.items = {kFilledSyringe}, .on = kEscapeSpot, .use = {kWalkAndFace, runs(&Scene2020::trySyringeForEscape)}},
        {.items = {kNeverFound}, .on = kPatient, .use = says(32)},
        {.items = {kGlass}, .on = kPatient, .use = {kWalkAndFace, runs(&Scene2020::offerGlass)}},
        {.items = {kSecondDecoyPart}, .on = kBed, .use = runs(&Scene2020::buildDecoy, 6)},
        {.items = {kSyringe}, .on = kPatient, .use = runs(&Scene2020::trySyringeOnPatient)},
        {.items = {kBlankChart}, .on = kOtherChart, .use = {kWalkAndFace, runs(&Scene2020::swapCharts)}},
        {.items = {kBlankChart}, .on = kOwnChart, .use = runs(&Scene2020::tryBlankChartOnOwn)},
        {.items = {kHead}, .on = kBed, .use = {kWalkAndFace, runs(&Scene2020::buildDecoy, 2)}},
        {.items = {kSyringeFilling}, .on = kEscapeSpot, .use = {kWalkAndFace, runs(&Scene2020::escape)}},
      },
      .itemActions = {
        { 3, 17,  3,  3,  3,  5,  5, 19,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5},
        { 3, 17,  3,  3,  3, 17,  5, 19,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5},
        { 3, 17,  3,  3,  3,  5,  5, 19,  5,  5,  4,  5,  5,  5,  5,  5,  5,  5,  5},
        { 3, 17,  3,  3,  3,  5,  5, 19,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5},
        { 3, 15,  3,  3,  3,  0,  5, 19,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5},
        { 3, 17,  3,  3,  3,  5,  5, 19,  0,  0,  5,  5,  3,  3,  5,  5,  5,  5,  1},
        { 3, 15,  3,  3,  3,  1,  1, 19,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1, 31},
        { 3, 17,  3,  3,  3,  1,  1, 19,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1},
        {29, 15, 29, 29, 29,  5, 29, 19, 29, 29, 29,  0, 29, 29, 29, 29, 29, 29, 29},
        { 3,  0,  3,  3,  3,  5,  5, 19,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5, 17},
        { 5, 17,  3,  3, 15,  5,  5, 19, 17, 17,  5,  5,  5,  5,  5,  5,  5,  5,  5},
        { 5, 17, 17,  3,  3,  5,  5, 19,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5},
        {17,  0,  3,  3,  3,  5,  5, 19, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17},
        { 5, 17,  3,  3,  3,  5,  5, 19,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5,  0},
        { 5,  0, 15,  3,  3,  5,  5, 19,  1,  5,  5,  5,  5,  5,  5,  5,  5,  5,  5},
        { 5, 17,  3,  3,  3,  5,  5, 19,  0,  0,  5,  5,  5,  5,  5,  5,  5,  5, 24},
        { 5, 17,  3,  3,  3,  5,  5, 19,  3,  3,  5,  5,  3,  3,  5,  3,  3,  3,  0},
        { 5, 15,  3,  3, 15,  5,  5, 19,  5,  5,  5,  0,  5,  5,  5,  5,  5,  5,  5},
        { 3, 17,  3,  3,  3,  5,  5, 19,  3,  3,  5,  5,  3,  3,  5,  5,  5,  5,  5},
      },
      .lights = {{100, 100, 100}, {60, 60, 80}, {80, 80, 100}},
      .heights = {{.perY = 1.2638888f, .base = -302.06946f, .where = {.maxX = 863}},
                  {.perY = 0.44444445f, .base = 188.77777f}},
      .clips = {kClimbingOut, kMovedChart, kPeering, kHangingChart, kChartAtRest, kSwappingCharts, kStirring,
                kComingBack},
      .ambience = {.effects = {{.cue = 30, .volume = 3, .channel = 1}}},
      .camera = {.minX = 156},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Stands before the switch, so a full glass becomes a used one whichever way the ward is
    // entered. offerGlass() only tells an empty glass from the rest, so a used one still counts
    // there.
    if (_inventory.hospital().water == kGlassFull) _inventory.hospital().water = kGlassUsed;
    // Coming from the bathroom has no case of its own and gets just the door sound.
    switch (enteredAs()) {
    case Place::kWard: return wakeUp();
    case Place::kWardFromStoreroom: return comeBack();
    case Place::kWardForVisit: return watchVisit();
    default: playSound(kDoorSound);
    }
  }

  void wakeUp() {
    showFilm(WardFilm::kOpening);
    then([this] { say(kWakingUp, 0); });
    then([this] { tellViewer(kWakingUp, 1); });
    then([this] { walkTo({1075, 599}); });
    then([this] { say(kWakingUp, 2); });
    then([this] {
      face(kDownRight);
      say(kWakingUp, 3);
    });
  }

  // The offset of 3 moves the pick past the lines meant for the time before the visit, so the two
  // sets do not mix. talkToPatient() does the same with an offset of 2.
  void lookAtPatient() { say(2, random(2) + (hospital.visitSeen ? 3 : 0)); }

  void talkToPatient() { say(3, random(1) + (hospital.visitSeen ? 2 : 0)); }

  // The comparison serves as the line number: 0 for an empty glass, 1 for any other.
  void offerGlass() { hospital.visitSeen ? say(41, _inventory.hospital().water != kGlassEmpty) : sayStock(kNoUse); }

  void trySyringeOnPatient() { hospital.visitSeen ? say(33, 0) : sayStatic(4, 0); }

  void remarkByVisit(uint16 cue) { say(cue, hospital.visitSeen); }

  void takeGlass() {
    take(kGlass, hospital.glassTaken);
    describeItem(kGlass);
  }

  void takeCompanion() {
    take(kClueCompanion, hospital.companionTaken);
    describeItem(kClueCompanion);
  }

  void takeDecoyPart() {
    take(kDecoyPart, hospital.decoyPartTaken);
    sayTaking();
  }

  void takeFind() {
    take(kWardFind, hospital.wardFindTaken);
    say(kAboutFind, 1);
  }

  void tryCorridor() { say(kAboutCorridor, hospital.visitSeen ? 2 : random(1)); }

  void peerIntoCorridor() {
    // The table runs this look with kAtOnce, so the walk to the corridor has to be the first step
    // here.
    walkTo(kAtCorridor, kDownLeft, Walk::kStraight);
    then([this] { say(kAboutCorridor, 3); });
    then([this] { walkTo(kInCorridor, kDownLeft, Walk::kStraight); });
    // The pairs are first and last frames and may run backwards. The clip rests on frame 19 and
    // later on 24, its last one, before it runs back to 0.
    then([this] { play(kPeering, {{0, 19}, times(4, {19}), {18, 14}, {20, 23}, times(6, {24}), {23, 20}, {14, 0}}); });
    then([this] { walkTo(kAtCorridor, kDown, Walk::kStraight); });
    then([this] { say(kAboutCorridor, hospital.visitSeen ? 5 : 4); });
  }

  void goToBathroom() { leaveHospitalRoom(Place::kBathroom, {0, 596}, kUpRight); }

  void noticeWayOut() {
    // This passes the flag that climbOut() asks for: until the way out has been noticed, the actor
    // will not use it.
    sayOnce(kHint, 0, hospital.wayOutNoticed);
    say(kHint, hospital.wayOutUses ? 2 : 1);
  }

  void lookAtWayOut() { say(10, hospital.wayOutUses > 1); }

  void climbOut() {
    if (!hospital.wayOutNoticed) return say(kAboutWayOut, 0);
    // Must come before the count goes up, because it is meant for the first climb only.
    if (!hospital.wayOutUses) say(kAboutWayOut, 1);
    // The count goes 0, 1, 2 and stays there. Nobody asks for more: lookAtWayOut() wants to know
    // if it is above 1, noticeWayOut() if it is above 0.
    hospital.wayOutUses = std::min(2, hospital.wayOutUses + 1);
    play(kClimbingOut).footsteps({21, 35, 41}, 1, actor().x, footstepVolume());
    then([this] { showFilm(WardFilm::kWayToStoreroom); });
    leaveRoom(Place::kStoreroom, {419, 546});
  }

  void comeBack() {
    // Starts at frame 3 and runs to 12, the last of the clip's 13 frames.
    play(kComingBack, {{3, 12}});
    then([this] { face(kDownRight); });
  }

  void remarkOnOtherChart(uint16 cue) { say(cue, hospital.chartFaked); }

  void remarkOnOwnChart(uint16 cue) { say(cue, hospital.chartMoved); }

  void tryBlankChartOnOwn() { _inventory.hospital().chartWritten ? sayStock(kNoUse) : say(kChartStillBlank, 0); }

  void swapCharts() {
    if (!_inventory.hospital().chartWritten) return say(kChartStillBlank, 0);
    // The clip runs to its end and back, and the numbers below count positions in that whole run,
    // not frames: position 47 is 13 steps after frame 34, so it shows frame 21. The patch comes at
    // position 1, just when drawCustomComposite() stops drawing the chart at rest.
    play(kSwappingCharts, {{0, 34}, {33, 0}})
        .at(1, [this] { applyPatch(kChartGone); })
        .sound(16, kUnhookingSound)
        .sound(47, kHookingSound);
    // The charts change hands only after the clip, so the inventory matches what has been shown.
    then([this] {
      _inventory.remove(kBlankChart);
      take(kPatientsChart, hospital.chartFaked);
      say(35, 0);
    });
  }

  void buildDecoy(uint8 lineWithoutWig) {
    if (!_inventory.contains(kHead)) return say(kAboutDecoy, 5);
    if (!_inventory.hospital().headWig) return say(kAboutDecoy, lineWithoutWig);
    if (!_inventory.contains(kSecondDecoyPart)) return say(kAboutDecoy, 0);
    if (!_inventory.contains(kDecoyPart)) return say(kAboutDecoy, 1);
    say(kAboutDecoy, 3);
    then([this] { walkTo({531, 416}, kDownRight, Walk::kStraight); });
    then([this] { showFilm(WardFilm::kDecoy); });
    then([this] {
      // Set before rebuild(), because the patch for the decoy and the hotspots around the bed are
      // chosen by this flag.
      hospital.decoyInBed = 1;
      for (const uint8 item : {kDecoyPart, kSecondDecoyPart, kHead}) _inventory.remove(item);
      rebuild();
      walkTo(kAtBed, kUpRight, Walk::kStraight);
    });
    then([this] { say(kAboutDecoy, 4); });
  }

  void moveChart() {
    if (!hospital.decoyInBed) return say(kMovingChart, 0);
    play(kHangingChart).sound(15, kHookingSound);
    then([this] {
      // This needs no rebuild(): neither the background patches nor the hotspot map depend on the
      // flag. The moved chart is drawn in drawCustomComposite(), which reads it on each call.
      hospital.chartMoved = 1;
      _inventory.remove(kPatientsChart);
      say(kMovingChart, 1);
    });
  }

  void watchVisit() {
    showFilm(WardFilm::kVisit);
    then([this] { say(kAfterVisit, 5); });
    then([this] { tellViewer(kAfterVisit, 6); });
  }

  // Using the filled syringe itself only brings a remark. The escape starts when kSyringeFilling
  // is used on the same spot, with the filled syringe in the inventory.
  void trySyringeForEscape() { readyToEscape() ? say(38, 0) : say(kAboutEscape, 1); }

  void escape() {
    const bool syringeFilled = _inventory.contains(kFilledSyringe);
    if (!readyToEscape()) return syringeFilled ? say(kAboutEscape, 1) : sayStatic(kRefusalCue, 2);
    if (!syringeFilled) return say(kAboutEscape, 0);
    say(kAboutEscape, 2);
    // Uses playFilm() and not showFilm(), which would start the ward music again just before the
    // chapter ends.
    then([this] { playFilm(WardFilm::kEscape); });
    then([this] { _audio.stopMusic(); });
    endChapter();
  }

  // For films after which the scene goes on in the ward or on the way out; the music is started
  // again after each.
  void showFilm(const Film &film) {
    playFilm(film);
    then([this] { _audio.playMusic(kWardMusic, false); });
  }

  bool readyToEscape() const { return hospital.visitSeen && hospital.clueSolved; }

  void advanceCustomGameplayLoop(uint32) override {
    // One stir() for each step of the clock, so several may follow in a single pass, or none.
    for (unsigned steps = _clock.steps(now()); steps > 0; --steps) stir();
    // A cycle of 26 frame times, 17 with the long blink and 9 with the short one: a count of 60
    // leaves 8 and picks the long, 45 leaves 19 and picks the short.
    applyPatch(now() / kClipFrameTime % 26 < 17 ? kLongBlink : kShortBlink);
  }

  // From one end of the clip to the other, with a long rest at each.
  void stir() {
    const auto atEnd = [this] { return _stirFrame == 0 || _stirFrame == kStirring.frames - 1; };
    // At either end the frame moves on only when the random number is 0; in between it moves at
    // every step.
    if (atEnd() && random(49) != 0) return;
    _stirFrame += _stirDirection;
    // Turning round on arrival keeps the frame within 0 to 18: the step that ends the rest already
    // leads inwards.
    if (atEnd()) _stirDirection = -_stirDirection;
  }

  void applyCustomBackgroundPatches() override {
    if (hospital.glassTaken) applyPatch(kGlassGone);
    if (hospital.companionTaken) applyPatch(kCompanionGone);
    if (hospital.decoyPartTaken) applyPatch(kDecoyPartGone);
    if (hospital.wardFindTaken) applyPatch(kFindGone);
    if (hospital.decoyInBed) applyPatch(kDecoyThere);
    for (const Patch patch : {kFront, kShortBlink, kLongBlink}) applyPatch(patch);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    map.keepZones(1, 4);
    if (hospital.glassTaken) map.hotspot(kGlassSpot, kNoHotspot);
    if (hospital.companionTaken) map.hotspot(kCompanionSpot, kNoHotspot);
    if (hospital.wardFindTaken) map.hotspot(kFindSpot, kNoHotspot);
    if (!hospital.decoyInBed) map.hotspot(kDecoySpot, kNoHotspot);
    // Once the part is taken, its area belongs to the bed beneath it.
    const Spot atPart = hospital.decoyPartTaken ? kBed : kDecoyPartSpot;
    map.hotspot(kDecoyPartSpot, atPart);
    // The two ids that exist only in the mask are always given a real spot here. With the decoy in
    // bed both become the decoy; without it, 20 is the bed, and 21 is the part or, once that is
    // taken, the bed.
    map.hotspot(kUnderDecoy, hospital.decoyInBed ? kDecoySpot : kBed);
    map.hotspot(kUnderDecoyAndPart, hospital.decoyInBed ? kDecoySpot : atPart);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    // The ids stay the same, so the actions in the table still apply; only the names change.
    if (spot.id == kOtherChart && hospital.chartFaked) spot.interfaceName = "fakeChart";
    if (spot.id == kOwnChart && hospital.chartMoved) spot.itemName = kPatientsChart;
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front && hospital.chartMoved) drawClip(surface, kMovedChart, 0);
    // True in exactly one of the two passes, so these are drawn once. With the actor at row 456
    // that is the front pass, at row 534 the other one; row 503 itself belongs to the latter.
    if (front == (actor().y < 503)) {
      drawClip(surface, kStirring, _stirFrame);
      drawForeground(surface, kFront);
      // While the charts are being swapped, the clip shows the chart from position 1 on, and the
      // one at rest would appear twice.
      if (!playing(kSwappingCharts) || animationPosition() == 0) drawClip(surface, kChartAtRest, 0);
    }
    if (!front) return;
    // The spot at 531, 416, where buildDecoy() sends the actor, lies in this area, so the
    // foreground has to follow the decoy.
    if (actor().x <= 599 && actor().y <= 433) drawForeground(surface, hospital.decoyInBed ? 15 : 14);
    if (actor().x > 1000) drawForeground(surface, 12);
  }

  StepClock _clock;
  // The direction must lead inwards from the first frame: from 0 with -1, the first step would
  // leave the clip.
  int _stirFrame = 0, _stirDirection = 1;
};

}  // namespace

// Without extern, a const in a namespace is visible only in its own source file, unless it was
// declared extern before.
extern const VelmoraRoomEntry kVelmoraRoom2020{
    Scene2020::describe(),
    &createVelmoraRoom<Scene2020>,
    {Place::kWardFromBathroom, Place::kWardFromStoreroom, Place::kWardForVisit}};

}  // namespace Kestravel::Velmora
