// Didir's place in the finale. The player arrives here with Gina; Didir keeps the door of the house until a gift
// sends him off to wait for the gangsters.
#include "velmora/chapter4/didirs_place.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/inventory/finale_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

constexpr uint8 kHouseSpot = 2, kDoorSpot = 6, kHouseBehindDidir = 7, kWayToMap = 8;
// clang-format off
enum Cue : uint16 {
    kGiving = 20, kReport = 40, kNoMoreVisits = 41, kOldAsks = 81, kAsks = 82, kOldAnswers = 91, kAnswers = 92,
};
// clang-format on
enum Patch : uint16 { kHouseOpen = 5, kHouseShut = 6 };
constexpr uint8 kLateReports = 3;
constexpr Clip kDidirClip{7, 113}, kGoingIn{8, 15}, kComingOut{9, 16}, kPlayersFace{10, 7};  // chunk, frames
constexpr Clip kDidirAtDoor{11, 33}, kHandOver{12, 36}, kDidirWithGift{13, 100}, kDidirSettingOut{14, 53};
constexpr Common::Point kAtDoor{696, 510}, kOnDoor{668, 390};

// Didir as one of his animations has left him.
struct Pose {
  Clip clip;
  // While he speaks, the mouth shape is added to talking: with 60, a shape of 2 shows frame 62.
  // When he is silent, the other frame is shown as it is.
  uint8 silent, talking;  // frames
};

// Three things can show Didir, in this order: a running animation of his, the frame in _pose where
// an animation left him, and the idle figure. Steps that end an animation in mid-scene set _pose,
// or he would jump back to idling.
struct Scene8090 final : DidirsPlace {
  using DidirsPlace::DidirsPlace;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8090, {
      .toStreet = leavesTo(Place::kFinaleDidirsStreetFromDidir),
      .toMap = leavesTo(Place::kFinaleMap),
      .talkWithDidir = runs(&Scene8090::questionDidir),
      .useRightScenery = runs(&Scene8090::tryScenery, 5),
      .useLeftScenery = runs(&Scene8090::tryScenery, 8),
      .wayToMap = kWayToMap,
    });
    room.facing = kUpLeft;
    // The house and its door are added to the hotspots that the shared description of the place
    // already supplies.
    room.hotspots.insert(room.hotspots.end(), {
      {.id = kHouseSpot, .walk = kAtDoor, .facing = kUp, .lookAt = kOnDoor, .cursor = kExitUpLeft,
       .look = says(2), .use = runs(&Scene8090::tryHouse)},
      {.id = kDoorSpot, .walk = kAtDoor, .facing = kUp, .lookAt = kOnDoor, .cursor = kExitUpRight,
       .use = {kWalkAndFace, runs(&Scene8090::visitDorita)}},
    });
    room.itemUses = {{.items = {kGiftForDidir}, .on = kDidirSpot, .use = {kWalkAndFace, runs(&Scene8090::giveGift)}}};
    room.clips = {kDidirClip, kGoingIn, kComingOut, kPlayersFace, kDidirAtDoor, kHandOver, kDidirWithGift,
                  kDidirSettingOut};
    room.ambience = {.effects = {{.cue = 40, .volume = 26, .channel = 2}}, .street = 102};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    switch (enteredAs()) {
    case Place::kFinaleDidirsPlaceForArrival: return arrive();
    case Place::kFinaleDidirsPlaceFromHouse: return comeFromDorita();
    case Place::kFinaleDidirsPlaceFromHotel: return convinceDidir();
    case Place::kFinaleDidirsPlaceFromWalkIn: return goUpToHotel();
    default: walkTo(kFromStreet, kUpLeft);
    }
  }

  // The last scene of the Hopi chapter, with its sounds. It is skipped like a film.
  void arrive() {
    _audio.setChapter(Chapter::kHopi);
    _audio.stopAll();
    setActorShown(false);
    hold(kDidirClip, DidirAnimation::kTalking);
    fadeIn(500);
    wait(2000);
    then([this] {
      hold(kDidirClip, DidirAnimation::kTalking).lips(kMouths, kDidir);
      talk(kArriving, {20, 21}, kPlayer);
    });
    then([this] {
      setHouseOpen(true);
      play(kDidirAtDoor, {{0}, {0, 32}}).sound(14, 27, 230);
    });
    then([this] {
      hold(kDidirAtDoor, 32);
      fadeOut(500);
    });
    leaveRoom(Place::kDoritasHouse);
  }

  // This depends on how the room was entered, so it holds for the whole visit. It keeps the scene
  // busy, lets it be skipped, and replaces the normal drawing.
  bool arriving() const { return enteredAs() == Place::kFinaleDidirsPlaceForArrival; }
  bool busy() const override { return arriving() || DidirsPlace::busy(); }
  bool playingVideo() const override { return arriving(); }
  void skipVideo() override {
    if (!arriving()) return;
    _audio.stopAll();
    // The destination is set directly, because leaveRoom() would wait behind the steps that are
    // being skipped.
    _transition.room = Place::kDoritasHouse;
  }

  // The flag serves as the line number: 0 while Didir is here, 1 when he is away.
  void tryScenery(uint16 cue) { say(cue, _didirAway); }

  void tryHouse() {
    if (_didirAway) return visitGina();
    tellViewer(3, 1);
  }

  void questionDidir() {
    _didir.setTalking(true);
    exchange(kAsks, 0);
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = 1, .answer = 1, .once = true, .move = Move::kEnd,
       .effect = [this] { afterConversation([this] { visitDorita(); }); }},
      {.line = 2, .answer = 2, .once = true, .move = Move::kEnd,
       .effect = [this] { afterConversation([this] { visitGina(); }); }},
      {.line = 3, .answer = 3, .playerCue = kOldAsks, .answerCue = kOldAnswers, .once = true},
      {.line = 3, .answer = 3, .once = true, .offered = leadWanted(finale)},
      {.line = 4, .answer = 4, .once = true, .move = Move::kEnd},
    });
    // clang-format on
    afterConversation([this] { _didir.startIdle(); });
  }

  void visitDorita() {
    goIntoHouse();
    leaveRoom(Place::kDoritasHouse);
  }

  // Before all tests are passed, this leads to Gina's room. Afterwards it depends on the recorder:
  // without it she is visited unseen and the player comes straight out with a report; with it he
  // goes to the nightmare, unless she is already recorded, and then he stays outside.
  void visitGina() {
    const bool proven = mediumProven(finale);
    if (proven && finale.recorderReceived && (finale.recordings & kGinaRecorded)) return leaveGinaInPeace();
    goIntoHouse();
    if (!proven) return leaveRoom(Place::kGinasRoom);
    if (finale.recorderReceived) return leaveRoom(Place::kGinasRoomForNightmare);
    then([this] { comeFromGina(); });
  }

  void leaveGinaInPeace() {
    _didir.startIdle();
    tellViewer(kNoMoreVisits, finale.recordings & kGangstersRecorded ? 1 : 0);
  }

  // Only queues the way in; the caller adds what follows. If Didir is here, he has to open the
  // door before the player's clip starts.
  void goIntoHouse() {
    _didir.startIdle();
    walkTo(kAtDoor, kUp);
    if (!_didirAway) then([this] { letDidirOpenDoor(); });
    then([this] { play(kGoingIn).footsteps({9}, 1, kAtDoor.x); });
  }

  void letDidirOpenDoor() {
    _audio.stopEffect(DidirAnimation::kChannel);
    play(kDidirAtDoor).showActor();
    then([this] {
      setHouseOpen(true);
      // Frame 32 is the last of the clip's 33, so Didir stays at the open door while the player
      // goes in.
      _pose = {kDidirAtDoor, 32, 32};
    });
  }

  void comeFromDorita() {
    // Reading the flag also clears it, so a later exit from Dorita's house is an ordinary one.
    const bool ledToGina = std::exchange(finale.doritaFollows, 0);
    ledToGina ? comeFromGina() : comeOutOfHouse();
  }

  void comeFromGina() {
    comeOutOfHouse();
    then([this] { reportOnGina(); });
  }

  // Used with and without Didir. If he is here, his door clip runs backwards from 32 to 0 over the
  // player's own clip. The house stays open until both are done, and clearing _pose lets Didir
  // idle again.
  void comeOutOfHouse() {
    placeActor(kAtDoor, kDown);
    setHouseOpen(true);
    _pose.reset();
    _audio.stopEffect(DidirAnimation::kChannel);
    Playback &steps = _didirAway ? play(kComingOut) : play(kDidirAtDoor, {{32, 0}}).over(kComingOut);
    steps.footsteps({5, 9}, 2, kAtDoor.x);
    then([this] {
      setHouseOpen(false);
      _didir.startIdle();
    });
  }

  void reportOnGina() {
    if (finale.recorderReceived) return say(kReport, finale.recordings & kGangstersRecorded ? 5 : 4);
    if (finale.ginaReportStage >= kLateReports) return reportOnce(finale.habitState < kTaken ? 1 : 2);
    finale.trailerLead ? reportOnce(3) : say(kReport, 0);
  }

  void reportOnce(uint8 line) {
    const uint8 bit = 1 << (line - 1);
    say(kReport, finale.ginaReportsGiven & bit ? 0 : line);
    finale.ginaReportsGiven |= bit;
  }

  // Until the habit is taken the gift is refused and stays in the inventory. After that the scene
  // runs in pieces: the clip plays to frame 60, Didir talks in that pose, it goes on from 67 to
  // 94, and he talks again with 94 as his base.
  void giveGift() {
    if (finale.habitState < kTaken) return tellViewer(kGiving, 24);
    _inventory.remove(kGiftForDidir);
    _didir.setTalking(true);
    talk(kGiving, {0, 4}, kPlayer);
    then([this] { play(kHandOver); });
    then([this] { play(kDidirWithGift, {{0, 60}}).showActor(); });
    then([this] {
      _pose = {kDidirWithGift, 60, 60};
      talk(kGiving, {5, 6}, kDidir);
      talk(kGiving, {7, 11}, kPlayer);
    });
    then([this] { play(kDidirWithGift, {{67, 94}}).showActor(); });
    then([this] {
      _pose = {kDidirWithGift, 0, 94};
      talk(kGiving, {12, 17}, kDidir);
      monologue(kGiving, {18, 19});
    });
    leaveRoom(Place::kFinaleHotelUpstairsFromDidir);
  }

  // Works like the gift scene: the clip stops at 13 for the talk and goes on at 20. The stage is
  // stored in the last step, just before leaving.
  void convinceDidir() {
    placeActor(kBeforeDidir, kUpLeft);
    play(kDidirSettingOut, {{0, 13}}).showActor();
    then([this] {
      _pose = {kDidirSettingOut, 13, 13};
      talk(kGiving, {20, 22}, kDidir);
    });
    then([this] { play(kDidirSettingOut, {{20, 52}}).showActor(); });
    then([this] {
      finale.seanceStage = kDidirConvinced;
      leaveRoom(Place::kFinaleDidirsStreetForWalkIn);
    });
  }

  void goUpToHotel() {
    placeActor(kBeforeDidir, kDownRight);
    say(kGiving, 23);
    leaveRoom(Place::kFinaleHotelUpstairsForCar);
  }

  // The flag alone changes nothing on screen; the rebuild makes applyCustomBackgroundPatches()
  // choose the other patch.
  void setHouseOpen(bool open) {
    _houseOpen = open;
    rebuild();
  }

  // These clips already contain Didir, so while one of them plays he is neither drawn separately
  // nor moved on in his idling.
  bool didirInAnimation() const {
    return playing(kDidirAtDoor) || playing(kDidirWithGift) || playing(kDidirSettingOut);
  }

  void applyCustomBackgroundPatches() override { applyPatch(_houseOpen ? kHouseOpen : kHouseShut); }
  // While Didir is here, the part of the house behind him counts as Didir and the door as the
  // house. Once he is away, that part belongs to the house, the door is a spot of its own, and his
  // own spot is gone.
  void applyCustomHotspotState(RoomMap &map) override {
    if (_didirAway) {
      map.hotspot(kHouseBehindDidir, kHouseSpot);
      map.hotspot(kDidirSpot, kNoHotspot);
    } else {
      map.hotspot(kHouseBehindDidir, kDidirSpot);
      map.hotspot(kDoorSpot, kHouseSpot);
    }
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    // The changed approach is for using the house or door with empty hands; with an item the
    // hotspot stays as described.
    if (!_didirAway || item || (spot.id != kHouseSpot && spot.id != kDoorSpot)) return;
    spot.use.approach = kWalkAndFace;
    spot.useVariant = "didir_away";
  }
  void advanceCustomGameplayLoop(uint32) override {
    // Idling stands still while a pose is held, so it does not run on unseen.
    if (!arriving() && !_didirAway && !didirInAnimation() && !_pose) _didir.update(now(), _random, _audio);
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (arriving()) {
      if (front) drawClip(surface, kPlayersFace, mouthOf(kPlayer) % kMouths);
      return;
    }
    // This can be true for just one value of front, so Didir is drawn in one pass only, on his
    // proper side of the actor.
    if (front == didirInFront() && !_didirAway && !didirInAnimation()) drawDidir(surface);
    if (front) drawForeground(surface, kForeground);
  }
  void drawDidir(DrawTarget surface) const {
    const uint8 mouth = mouthOf(kDidir);
    if (!_pose) return drawClip(surface, kDidirClip, _didir.frame(speaker() == kDidir, mouth));
    drawClip(surface, _pose->clip, mouth ? _pose->talking + mouth % kMouths : _pose->silent);
  }
  bool roomAnimationInForeground() const override { return didirInFront(); }
  const Ambience &ambience() const override { return arriving() ? kMusicLeftAlone : descriptor().ambience; }

  // A reference, so a change to the record shows at once in the hotspots, the drawing and the
  // lines.
  const uint8 &_didirAway = finale.gangstersInTown;
  DidirAnimation _didir{DidirAnimation::kInOwnRoom, Chapter::kFinale};
  std::optional<Pose> _pose;
  bool _houseOpen = false;
};

}  // namespace

// The listed places are the special ways in that runCustomEntrySequence() tells apart; other
// arrivals take its default walk from the street.
extern const VelmoraRoomEntry kVelmoraRoom8090{
    Scene8090::describe(),
    &createVelmoraRoom<Scene8090>,
    {Place::kFinaleDidirsPlaceFromHouse, Place::kFinaleDidirsPlaceForArrival, Place::kFinaleDidirsPlaceFromHotel,
     Place::kFinaleDidirsPlaceFromWalkIn}};

}  // namespace Kestravel::Velmora
