// The ward's bathroom: a cabinet, a wig and a faucet. Once the ward is prepared, the player is called back for a visit.
#include "velmora/inventory/hospital_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace HospitalItem;

enum Spot : uint8 { kCabinetSpot = 1, kFaucet = 2, kDoor = 3, kWigSpot = 4 };
enum Cue : uint16 { kAboutCabinet = 1, kFilling = 4, kAboutFaucet = 5 };
enum Sound : uint16 { kShuttingSound = 30, kOpeningSound = 31, kWaterSound = 38, kDoorSound = 48 };
// Zero means neither seen nor taken. The values are not in order of progress, as taken is 1 and
// seen is 2, so compare them for equality and not by size.
enum Wig : uint8 { kWigTaken = 1, kWigSeen = 2 };
constexpr uint16 kWigGonePatch = 5;
constexpr Clip kFillingGlass{4, 38}, kCabinet{6, 43};  // chunk, frames
// Frame 19 is held while the actor speaks at the open cabinet; 42 is the last of the clip's 43
// frames and is drawn whenever the clip is not playing.
constexpr int kCabinetOpen = 19, kCabinetAtRest = 42;  // frames
constexpr Common::Point kInside{227, 546};

struct Scene2080 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // Builds a row of nine values, one per hotspot, of which just those for the faucet and the wig
    // differ between items: item(17, 24) gives {19, 17, 1, 24, 1, 0, 1, 1, 19}.
    const auto item = [](uint8 onFaucet, uint8 onWig) -> Common::Array<uint8> {
      return {19, onFaucet, 1, onWig, 1, 0, 1, 1, 19};
    };
    // The zeroes in itemActions stand in the column of hotspot 6 and in one faucet value, and
    // these are the two spots for which itemUses has entries.
    return {
      .number = 2080,
      .entry = kInside,
      .hotspots = {
        {.id = kCabinetSpot, .walk = {526, 441}, .facing = kUpRight, .lookAt = {595, 423},
         .look = says(kAboutCabinet), .use = {kWalkAndFace, runs(&Scene2080::searchCabinet)}},
        {.id = kFaucet, .walk = {587, 471}, .facing = kUpRight, .lookAt = {682, 439},
         .look = says(kAboutFaucet), .use = says(kAboutFaucet, 1)},
        {.id = kDoor, .walk = {50, 586}, .facing = kDownLeft, .lookAt = {0, 580}, .cursor = kExitDownLeft,
         .look = runs(&Scene2080::lookAtDoor), .use = {kWalk, runs(&Scene2080::goBackToWard)}},
        {.id = kWigSpot, .walk = {577, 466}, .facing = kUpRight, .lookAt = {647, 429},
         .look = {kWalkAndFace, runs(&Scene2080::lookAtWig)}, .use = {kWalkAndFace, runs(&Scene2080::takeWig)}},
        {.id = 5, .walk = {442, 377}, .lookAt = {442, 377},
         .look = runs(&Scene2080::remarkAndTurn, 6), .use = runs(&Scene2080::remarkByClue, 7)},
        {.id = 6, .walk = {490, 372}, .lookAt = {490, 372},
         .look = says(8), .use = says(9)},
        {.id = 7, .walk = {442, 377}, .lookAt = {442, 377},
         .look = says(10), .use = runs(&Scene2080::remarkByClue, 11)},
        {.id = 8, .walk = {595, 423}, .lookAt = {595, 423},
         .look = says(12), .use = says(13)},
        {.id = 9, .walk = {295, 327}, .lookAt = {295, 327},
         .look = says(14), .use = runs(&Scene2080::remarkAndTurn, 15)},
      },
      .itemUses = {
        {.items = {kGlass}, .on = kFaucet, .use = {kWalkAndFace, runs(&Scene2080::fillGlass)}},
        {.items = {kAnyItem}, .on = 6, .use = says(16)},
      },
      .itemActions = {
        item(20, 5),  item(5, 5),  item(5, 5),  item(5, 5),  item(5, 5),
        item(5, 5),   item(5, 5),  item(5, 5),  item(5, 20), item(5, 5),
        item(17, 24), item(5, 1),  item(0, 17), item(5, 5),  item(17, 24),
        item(20, 5),  item(20, 5), item(20, 5), item(20, 5),
      },
      .lights = {{100, 100, 100}, {90, 90, 100}, {70, 70, 80}},
      .heights = {{.perY = 0.26627219f, .base = 295.50296f}},
      .clips = {kFillingGlass, kCabinet},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    playSound(kDoorSound);
    walkTo(kInside, kUpRight, Walk::kStraight);
    // The visit needs both the moved chart and the decoy in bed, and it happens once.
    if (hospital.visitSeen || !hospital.chartMoved || !hospital.decoyInBed) return;
    // Set before the room is left, so that the next entry stops at the check above and does not
    // start the visit again.
    then([this] { hospital.visitSeen = 1; });
    leaveRoom(Place::kWardForVisit, {1075, 534}, kUpLeft);
  }

  // Opens with frames 0 to 18, holds 19 for the line, then either takes the pen or shuts the
  // cabinet. Each stage is queued with then(), so it starts from where the one before ended.
  void searchCabinet() {
    play(kCabinet, {{0, kCabinetOpen - 1}}).sound(12, kOpeningSound);
    then([this] {
      hold(kCabinet, kCabinetOpen).lips(12);
      say(kAboutCabinet, hospital.cabinetOpened ? 2 : 3);
    });
    // cabinetOpened is still unset on the first search, since takePen() is what sets it; later
    // searches find it set and just shut the cabinet.
    then([this] { hospital.cabinetOpened ? shutCabinet() : takePen(); });
  }

  // Goes on from the held frame 19 and ends at 41, one short of the resting frame 42 that
  // drawCustomComposite() shows afterwards. The flag handed to take() doubles as the mark that the
  // pen is gone.
  void takePen() {
    play(kCabinet, {{kCabinetOpen}, {31, 41}});
    then([this] {
      take(kChartPen, hospital.cabinetOpened);
      say(kAboutCabinet, 1);
    });
  }

  // The range runs backwards, from 19 down to 1, so the opening frames serve for shutting as well.
  void shutCabinet() { play(kCabinet, {{kCabinetOpen, 1}}).sound(2, kShuttingSound, 204); }

  void lookAtWig() { say(3, std::exchange(hospital.wigState, kWigSeen) == kWigSeen); }

  void takeWig() {
    take(kWig, hospital.wigState, kWigTaken);
    sayTaking();
  }

  // A full glass gets a remark and no animation. Otherwise the clip runs 0 to 37 and then back
  // from 22 to 0, and the glass counts as full only after that.
  void fillGlass() {
    if (_inventory.hospital().water == kGlassFull) return say(kFilling, 1);
    play(kFillingGlass, {{0}, {0, 37}, {22, 0}}).sound(20, kWaterSound, 204);
    then([this] {
      _inventory.hospital().water = kGlassFull;
      _inventory.remove(kGlass);  // so that it is announced as new
      _inventory.add(kGlass);
      say(kFilling, 0);
    });
  }

  // The second line is queued behind the first. cue is captured by copy because the lambda runs
  // after this method has returned.
  void remarkAndTurn(uint16 cue) {
    say(cue, 0);
    then([=, this] { tellViewer(cue, 1); });
  }

  // The flag itself is the line number: 0 until the clue is solved.
  void remarkByClue(uint16 cue) { say(cue, hospital.clueSolved); }

  void lookAtDoor() { say(2, hospital.visitSeen); }

  void goBackToWard() { leaveHospitalRoom(Place::kWardFromBathroom, {1265, 546}, kDownLeft); }

  void applyCustomBackgroundPatches() override {
    if (hospital.wigState == kWigTaken) applyPatch(kWigGonePatch);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (hospital.wigState == kWigTaken) map.hotspot(kWigSpot, kNoHotspot);
  }
  // Once seen, the wig has its name, and another look only turns the actor instead of walking over
  // as describe() has it.
  void customizeHotspot(HotspotView &spot, uint8) const override {
    if (spot.id != kWigSpot || hospital.wigState != kWigSeen) return;
    spot.itemName = kWig;
    spot.look.approach = kTurn;
  }
  // Called for the back and the front. The back gets the resting cabinet, unless its clip is
  // drawing it already; the front gets piece 8 left of x 300 and piece 7 right of 350, so from 300
  // to 350 neither is drawn. At kInside, x 227, it is piece 8.
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front && !playing(kCabinet)) drawClip(surface, kCabinet, kCabinetAtRest);
    if (!front || drawingRoomAnimation()) return;
    if (actor().x < 300) drawForeground(surface, 8);
    if (actor().x > 350) drawForeground(surface, 7);
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom2080{Scene2080::describe(), &createVelmoraRoom<Scene2080>, {}};

}  // namespace Kestravel::Velmora
