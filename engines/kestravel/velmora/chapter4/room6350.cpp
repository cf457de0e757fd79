// The map of the town. The chapter begins here with two films, and goes on in the main street.
#include "velmora/chapter4/town_films.h"
#include "velmora/chapter4/town_map.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownMap;

enum Name : uint8 { kKnownMainStreetName = 7, kKnownDidirsStreetName = 8, kKnownJoshuaName = 9 };
constexpr uint16 kArrivalMusic = 11;

struct Scene6350 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    return describePlace(6350, {512, 500}, {
      .townsEnd = leavesTo(Place::kTownsEnd),
      .mainStreet = leavesTo(Place::kMainStreet),
      .didirsStreet = leavesTo(Place::kDidirsStreet),
      .joshua = runs(&Scene6350::goToJoshua),
      .boilerStreet = leavesTo(Place::kBoilerStreetFromMap),
    });
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // The flag is set after both films, in arriveInTown(), so later visits go straight to the map.
    // Each film has its own step, which makes the second wait for the first.
    if (town.chapterStarted) return;
    playFilm(TownFilms::kFirst);
    then([this] { playFilm(TownFilms::kSecond); });
    then([this] { arriveInTown(); });
  }

  void arriveInTown() {
    // Set before rebuild(), since the patches, the name of the main street and the ambience all
    // depend on it. Until then ambience() gives kMusicLeftAlone.
    town.chapterStarted = 1;
    rebuild();
    _audio.playMusic(kArrivalMusic, true);
    say(kArriving, 0);
    leaveRoom(Place::kMainStreet);
  }

  void goToJoshua() {
    // From now on the map shows the known name for Joshua; tallViewSeen alone has the same effect.
    town.tallViewChosen = 1;
    leaveRoom(Place::kWayToJoshua);
  }

  void applyCustomBackgroundPatches() override {
    if (!town.chapterStarted) return;
    applyPatch(5);
    applyPatch(7);
  }
  // A place gets its other name once the player knows it: the main street after the arrival,
  // Didir's street after the meeting with Didir. Otherwise the name from the description stays.
  void customizeHotspot(HotspotView &spot, uint8) const override {
    if (spot.id == kMainStreet && town.chapterStarted) spot.name = kKnownMainStreetName;
    if (spot.id == kDidirsStreet && town.didirMet) spot.name = kKnownDidirsStreetName;
    if (spot.id == kJoshua && (town.tallViewChosen || town.tallViewSeen)) spot.name = kKnownJoshuaName;
  }
  const Ambience &ambience() const override { return town.chapterStarted ? descriptor().ambience : kMusicLeftAlone; }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6350{Scene6350::describe(), &createVelmoraRoom<Scene6350>, {}};

}  // namespace Kestravel::Velmora
