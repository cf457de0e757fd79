// Outside the shack's hatch. The first climb out leads on to the bus; the rescue here ends the chapter.
#include "velmora/chapter3/desert_room.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;

// Spots 2 to 5 have no constants and stand as plain numbers in describe().
enum Spot : uint8 { kWayToMap = 1, kHatch = 6, kWorkpieceSpot = 7 };
constexpr uint16 kRescueCue = 50, kRescueMusic = 22, kWorkpieceGonePatch = 9;
// Used both as the hatch's walking point and as the place rescue() walks him to before the film.
constexpr Common::Point kAtHatch{618, 386};

// clang-format off
const Film kRescue{.letter = 'E', .rows = {
    film::load(2), film::play(0, 40),
    film::play(91, 92).cut2(42, 43), film::lines(kRescueCue, 1), film::play(93, 128).cut2(44, 79), film::waitLines(),
    film::speak(kRescueCue, 3, 1), film::speak(kRescueCue, 4, 1, kMouthClosed),

    film::effect(77), film::play(162, 163).cut2(80, 81),
    film::lines(kRescueCue, 5), film::play(164, 253).cut2(82, 171), film::waitLines(),
    film::speak(kRescueCue, 6, 3), film::speak(kRescueCue, 7, 3, kMouthClosed),
    film::still(254).cut2(172),
    film::speak(kRescueCue, 8, 5, kMouthClosed), film::speak(kRescueCue, 9, 5),
    film::speak(kRescueCue, 10, 5, kMouthClosed),
    film::still(40).cut2(173), film::speak(kRescueCue, 11),

    film::loopMusic(23), film::effect(78), film::play(346, 374).cut2(174, 202),
    film::lines(kRescueCue, 12), film::play(375, 430).cut2(203, 258), film::waitLines(),
    film::still(430).cut2(259), film::speak(kRescueCue, 13, 7), film::speak(kRescueCue, 14, 9),

    film::effect(79), film::play(454, 499).cut2(259, 304),
    film::lines(kRescueCue, 17, 19), film::play(500, 699).cut2(305, 504),
    film::lines(kRescueCue, 20), film::play(700, 1173).cut2(505, 978),
    film::lines(kRescueCue, 21, 22), film::play(1174, 1379).cut2(979, 1184),
    film::lines(kRescueCue, 23, 24), film::lines(kRescueCue, 31), film::play(1380, 1524).cut2(1185, 1329),
    film::waitLines(),
    film::speak(kRescueCue, 32), film::speak(kRescueCue, 33), film::speak(kRescueCue, 34), film::waitEffect(5000),
}};
// clang-format on

struct Scene5020 final : DesertRoom {
  using DesertRoom::DesertRoom;

  // clang-format off
  static VelmoraRoom describe() {
    // Spot 2 has no look or use of its own and serves as the target of the one item rule, where an
    // item used on it gets cue 1.
    return {
      .number = 5020,
      .entry = {953, 406},
      .hotspots = {
        {.id = kWayToMap, .walk = {1123, 416}, .facing = kDownRight, .lookAt = {1123, 416}, .cursor = kExitDownRight,
         .look = says(2), .use = {kWalk, leavesTo(Place::kDesertMap)}},
        {.id = 2, .walk = {456, 405}, .facing = kUpLeft},
        {.id = 3, .walk = {573, 400}, .facing = kUpLeft, .lookAt = {533, 379}, .look = says(3), .use = says(4)},
        {.id = 4, .walk = {644, 397}, .facing = kUpRight, .lookAt = {677, 372}, .look = says(9), .use = says(10)},
        {.id = 5, .walk = {456, 405}, .facing = kUpLeft, .lookAt = {428, 336}, .look = says(5), .use = says(6)},
        {.id = kHatch, .walk = kAtHatch, .facing = kUp, .lookAt = {623, 383}, .cursor = kExitUpRight,
         .look = {kWalkAndFace, says(7)}, .use = {kWalkAndFace, runs(&Scene5020::climbIntoShack)}},
        {.id = kWorkpieceSpot, .walk = {605, 399}, .facing = kUpLeft, .lookAt = {576, 384},
         .look = {kWalkAndFace, says(11)}, .use = {kWalkAndFace, runs(&Scene5020::takeWorkpiece)}},
      },
      .itemUses = {{.items = {kAnyItem}, .on = 2, .use = {kWalkAndFace, says(1)}}},
      .lights = {{100, 100, 100}, {90, 85, 80}},
      .heights = {{.perY = -0.14084507f, .base = 264.22534f}},
      .loops = {{7, 947}, {4, 452}, {5, 667}, {6, 47}, {8, 662}},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // The flag test sends just the first climb out to the bus. Later ones fall through to visit(),
    // which here records the site without a line because its line count defaults to 0.
    if (enteredAs() == Place::kOutsideShackFromHatch && !desert.shackLeft) return comeOutToBus();
    if (enteredAs() == Place::kOutsideShackForRescue) return rescue();
    visit(Site::kOutsideShack);
  }

  void comeOutToBus() {
    // Set before leaving, so that the next arrival from the hatch takes the ordinary path.
    desert.shackLeft = 1;
    say(kArriving, 0);
    leaveRoom(Place::kBusArrival);
  }

  void takeWorkpiece() {
    // The same flag drives the patch and the hotspot below, so picture and clickable area change
    // together.
    take(kWorkpiece, desert.workpieceTaken);
    say(12, 0);
  }

  void climbIntoShack() {
    // The remark is guarded by its own flag, apart from shackLeft; the climb itself happens each
    // time.
    sayOnce(8, 0, desert.hatchReturnAnnounced);
    leaveRoom(Place::kShackFromHatch, {1167, 468});
  }

  // The music starts straight away, while the walk, the opening line, the film and the chapter's
  // end follow as a sequence. The line spoken here is number 0 of the cue whose later lines the
  // film runs, so it has to come before the film starts.
  void rescue() {
    _audio.playMusic(kRescueMusic, true);
    _audio.setMusicVolume(255);
    walkTo(kAtHatch, kUp);
    then([this] { say(kRescueCue, 0); });
    then([this] { playFilm(kRescue); });
    endChapter();
  }

  void applyCustomBackgroundPatches() override {
    if (desert.workpieceTaken) applyPatch(kWorkpieceGonePatch);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    // With the workpiece gone its spot maps to no hotspot, so it can't be looked at or taken
    // twice.
    if (desert.workpieceTaken) map.hotspot(kWorkpieceSpot, kNoHotspot);
  }
};

}  // namespace

// Both places tested in runCustomEntrySequence() are listed here.
extern const VelmoraRoomEntry kVelmoraRoom5020{Scene5020::describe(),
                                               &createVelmoraRoom<Scene5020>,
                                               {Place::kOutsideShackFromHatch, Place::kOutsideShackForRescue}};

}  // namespace Kestravel::Velmora
