// The main street in the finale. The gangsters' car arrives, Didir waits by it, and in the end the player drives off.
#include "velmora/chapter4/didir.h"
#include "velmora/chapter4/main_street.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/chapter6/gangsters_car.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint8 kDidirSpot = 9, kCarSpot = 10, kUpperWayToMap = 11;
enum Cue : uint16 { kWatchingCar = 12, kWithDidir = 14, kOnTheRoad = 40 };
enum Music : uint16 { kStreetTheme = 20, kFarewellMusic = 29, kCarMusic = 38 };
enum Sound : uint16 { kCarComingSound = 67, kCarLeavingSound = 69 };
constexpr Clip kWatcher{8, 33}, kLeavingExtra{10, 106};  // chunk, frames
constexpr Common::Point kBeforeDidir{450, 345}, kAtCar{456, 271};

// clang-format off
const Ambience kMusicGoesOn{.mode = Ambience::kOutdoor, .cue = kFirstTownTune, .cues = kTownTunes, .volume = 255,
                            .effects = {kOutdoorLoop}};

// Each of the three lines has its own still, 45, 46 and 47, and the drive goes on from 48. As in
// other films, the two ranges match: 63 to 120 and 48 to 105 both span 57 steps.
const Film kDrivingOff{.letter = 'H', .rows = {
    film::load(9), film::play(0, 45),
    film::speak(kOnTheRoad, 0, kFirstPortrait).still2(45),
    film::speak(kOnTheRoad, 1, kSecondPortrait).still2(46),
    film::speak(kOnTheRoad, 2, kThirdPortrait).still2(47),
    film::play(63, 120).cut2(48, 105),
}};
// clang-format on

struct Scene8220 final : MainStreet {
  using MainStreet::MainStreet;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8220, {
      .toMap = runs(&Scene8220::leaveTown),
      .toSaloon = runs(&Scene8220::goElsewhere, Place::kFinaleSaloonStreet),
      .toHotel = leavesTo(Place::kFinaleHotel),
      .toBackDoor = runs(&Scene8220::goElsewhere, Place::kFinaleBackDoorRoom),
      .up = runs(&Scene8220::goElsewhere, Place::kFinaleUpperStreet),
      .toBoiler = runs(&Scene8220::goElsewhere, Place::kFinaleBoilerStreet),
      .lookAtStrap = says(9, 2),
      .useStrap = says(10, 1),
      .upperWayToMap = kUpperWayToMap,
    });
    // These two spots exist at all times, and applyCustomHotspotState turns them into the way to
    // the back door while the gangsters are away.
    room.hotspots.insert(room.hotspots.end(), {
      {.id = kDidirSpot, .walk = kBeforeDidir, .facing = kUpLeft, .lookAt = {404, 302}, .cursor = kTalkCursor,
       .look = says(13), .use = {kWalkAndFace, runs(&Scene8220::talkWithDidir)}},
      {.id = kCarSpot, .walk = kAtCar, .facing = kUpRight, .lookAt = {472, 254},
       .look = says(15), .use = says(16)},
    });
    room.depth = {263, 195, 490, 396, 296, 247, 599, 322, 599};
    room.walkArea = {.minX = 114, .maxX = 722};
    room.clips = {kDidirByCar, kWatcher, kCarClip, kLeavingExtra};
    room.ambience = {.volume = 255, .effects = {kOutdoorLoop}};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    if (enteredAs() == Place::kFinaleMainStreet) comeFromMap();
    if (enteredAs() == Place::kFinaleMainStreetFromHotel) comeFromHotel();
    if (enteredAs() == Place::kFinaleMainStreetForCar) watchCarArrive();
  }

  void comeFromMap() {
    // The exchange sets the flag and returns its old value, so the first arrival always brings the
    // theme. Later ones bring it when random(5) gives 0.
    if (!std::exchange(finale.streetThemePlayed, 1) || random(5) == 0) playMusic(kStreetTheme);
    // Between the seance and the greeting at the desk, the player is sent straight on to the
    // office.
    if (!finale.seanceSeen || finale.sushiDeskGreeted) return;
    then([this] { say(kArriving, 10); });
    then([this] { goToOffice(Place::kOffice); });
  }

  void comeFromHotel() {
    // The first errand that applies returns, so one visit handles one and the others keep their
    // flags for the next time. The farewell comes before the rest, and the talk with Didir is
    // last.
    if (finale.finalMeetingCalled == kErrandBegun) return bidFarewell();
    if (finale.recorderOnDesk == kErrandBegun) {
      finale.recorderOnDesk = kErrandDone;
      return turnBack(Place::kOfficeForPhoneCall);
    }
    // Reading the flag also clears it, so the player is turned back once.
    if (std::exchange(finale.deskReturnPending, 0)) return turnBack(Place::kOfficeForRecorder);
    if (!finale.gangstersInTown || finale.carTalkDone) return;
    walkTo(kBeforeDidir, kUpLeft, Walk::kLoaded);
    then([this] { talkWithDidir(); });
  }

  void turnBack(Place::Id office) {
    placeActor(kBeforeHotel);
    say(kArriving, 20);
    goToOffice(office);
  }

  void goToOffice(Place::Id office) {
    walkTo(kAtHotel, kUpLeft, Walk::kLoaded);
    leaveRoom(office);
  }

  // Meanwhile Sushi looks into what he has left on her desk.
  void goElsewhere(Place::Id place) {
    // Only the ways to the saloon, back door, upper street and boiler pass through here. Going to
    // the hotel or the map does not bring the findings forward.
    if (finale.deskItemState == kFindOnDesk) finale.deskItemState = kFindingsReady;
    leaveRoom(place);
  }

  void leaveTown() {
    // The theme is exchanged for a town tune before the map opens; other music is left as it is.
    if (_audio.musicCue() == kStreetTheme) playMusic(anyTownTune(_random));
    leaveRoom(Place::kFinaleMap);
  }

  void watchCarArrive() {
    // The flag is cleared so that the parked car and Didir are not drawn while the car is still on
    // its way. updateMaps then brings their hotspots into line.
    finale.gangstersInTown = 0;
    updateMaps();
    playMusic(kCarMusic);
    playSound(kCarComingSound, 178);
    hold(kWatcher, 0);
    wait(2000);
    then([this] {
      // The car starts moving 2 seconds after its sound begins, since its frame stays 0 until this
      // is set.
      _carStarted = now();
      hold(kWatcher, 0).lips(12);
      say(kWatchingCar, 0);
    });
    then([this] { play(kWatcher, {{12}, {12, 31}}).ms(60); });
    then([this] {
      hold(kWatcher, 32);
      say(kWatchingCar, 1);
    });
    // The held frame of kWatcher has to last through this wait, because the arriving car is drawn
    // only while that clip plays.
    waitUntil([this] { return arrivingCarFrame() == kCarParked; });
    then([this] {
      finale.gangstersInTown = 1;
      // This puts the gangsters' belonging into the room before the jail.
      finale.saloonPickupState = kBrought;
      placeActor(kBeforeHotel, kDownRight);
      updateMaps();
      leaveRoom(Place::kFinaleHotelUpstairsFromCar);
    });
  }

  unsigned arrivingCarFrame() const {
    // The frame is the time since the start divided by kClipFrameTime: after three and a half such
    // times it is 3. The cap at kCarParked keeps a late frame from passing the end and lets
    // watchCarArrive test for equality.
    return _carStarted ? std::min<unsigned>((now() - *_carStarted) / kClipFrameTime, kCarParked) : 0;
  }

  void talkWithDidir() {
    say(kWithDidir, finale.carTalkDone ? 7 : 0);
    hearDidir(finale.carTalkDone ? Lines{8, 8} : Lines{1, 6});
    then([this] { finale.carTalkDone = 1; });
  }

  void hearDidir(Lines lines) {
    // Didir's idle animation goes on until it reaches its still frame, so he does not jump when he
    // begins to talk. This needs gangstersInTown, as he is not updated without it.
    waitUntil([this] { return _didir.frame(false, 0) == DidirAnimation::kStill; });
    then([this, lines] {
      _didirTalks = true;
      talk(kWithDidir, lines, kDidir);
    });
    then([this] {
      _didirTalks = false;
      _didir.startIdle();
    });
  }

  void bidFarewell() {
    finale.finalMeetingCalled = kErrandDone;
    // This must be set before the music stops. ambience() then leaves the music alone instead of
    // choosing a new town tune.
    _ending = true;
    fallSilent();
    placeActor(kBeforeHotel);
    walkTo(kBeforeDidir, kUpLeft, Walk::kLoaded);
    then([this] {
      playMusic(kFarewellMusic);
      say(kWithDidir, 9);
    });
    hearDidir({10, 14});
    then([this] { walkTo(kAtCar, kUpRight, Walk::kLoaded); });
    then([this] { driveOff(); });
  }

  void driveOff() {
    // Both lists must be equally long: 30 + 102 + 42 makes 174 frames for the car, and 68 + 106
    // makes 174 for the extra clip. The leading repeats delay the extra clip until the car is well
    // under way.
    play(kCarClip, {times(30, {kCarParked}), {59, 160}, times(42, {0})})
        .over(kLeavingExtra, {times(68, {0}), {0, 105}})
        .sound(0, kCarLeavingSound, 178);
    then([this] { playFilm(kDrivingOff); });
    then([this] {
      showView(View::kBlack);
      say(kOnTheRoad, 3, kPartner);
    });
    then([this] {
      fallSilent();
      leaveRoom(Place::kEnding);
    });
  }

  void playMusic(uint16 cue) {
    _audio.playMusic(cue, false);
    _audio.setMusicVolume(255);
  }

  void fallSilent() {
    _audio.stopMusic();
    _audio.stopEffect();
  }

  void applyCustomHotspotState(RoomMap &map) override {
    // The base class goes first, so the changes below are made on top of its own.
    MainStreet::applyCustomHotspotState(map);
    if (finale.gangstersInTown) return;
    map.hotspot(kDidirSpot, kWayToBackDoor);
    map.hotspot(kCarSpot, kWayToBackDoor);
  }
  void advanceCustomGameplayLoop(uint32) override {
    // While he talks his animation stands still, and startIdle sets it going again afterwards.
    if (finale.gangstersInTown && !_didirTalks) _didir.update(now(), _random, _audio);
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return;
    // During the arrival gangstersInTown is 0, so this moving car and the parked one below are not
    // drawn together.
    if (playing(kWatcher)) drawClip(surface, kCarClip, arrivingCarFrame());
    if (!finale.gangstersInTown) return;
    drawClip(surface, kDidirByCar, _didir.frame(false, 0));
    // driveOff plays the same clip as a room animation, so the parked car has to make way for it.
    if (!drawingRoomAnimation()) drawClip(surface, kCarClip, kCarParked);
  }
  const Ambience &ambience() const override {
    if (_ending) return kMusicLeftAlone;
    // The room behind the back door plays the jail music, so coming from there calls for a new
    // tune, as does silence. Otherwise the music already playing goes on.
    const bool newTune = enteredAs() == Place::kFinaleMainStreetFromBackDoor || !_audio.musicPlaying();
    return newTune ? descriptor().ambience : kMusicGoesOn;
  }

  DidirAnimation _didir{DidirAnimation::kFromAfar, Chapter::kFinale};
  // Empty means the car has not started, which leaves 0 free as a valid time.
  std::optional<uint32> _carStarted;
  bool _didirTalks = false, _ending = false;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8220{
    Scene8220::describe(),
    &createVelmoraRoom<Scene8220>,
    {Place::kFinaleMainStreetFromSaloon, Place::kFinaleMainStreetFromHotel, Place::kFinaleMainStreetFromBackDoor,
     Place::kFinaleMainStreetFromAbove, Place::kFinaleMainStreetFromBoiler, Place::kFinaleMainStreetForCar}};

}  // namespace Kestravel::Velmora
