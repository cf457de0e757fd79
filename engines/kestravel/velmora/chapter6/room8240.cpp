// The saloon in the finale, where Rutger has settled. What is brought to him leads to Dorita's second and third test.
#include "velmora/chapter4/saloon.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/inventory/finale_items.h"
#include "velmora/scene/figure.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

// Runs the saloon as the hub around Rutger, with the entry place deciding which script plays. The
// first ordinary entry leads straight on to his room, a return from there may start the picture
// scene, and the visit plays through to Dorita's third test. Items used on him are taken from the
// inventory and turned into a place, by which his room knows what to play. Two figures stand for
// Rutger: _idler with its random states and sounds, and _host for the visit, of which only one is
// advanced and drawn at a time.
enum OwnCue : uint16 { kOfferingFilling = 16, kOfferingSeeds = 17, kVisit = 18, kAboutRutger = 19, kPicture = 20 };
constexpr uint8 kRutgerSpot = 3;
constexpr Speaker kRutger = kPartner;
constexpr uint16 kVisitPatch = 13;
constexpr Clip kRutgerIdling{10, 48}, kPlayerVisiting{11, 32}, kRutgerAsHost{12, 152};  // chunk, frames
constexpr Common::Point kAtRutger{395, 402};

// clang-format off
const Film kPictureFilm{.letter = 'H', .rows = {film::picture(151), film::lines(kPicture, 1), film::waitLines()}};
const Film kEndOfVisit{.letter = 'H', .rows = {film::wait(500), film::lines(kVisit, 7), film::waitLines()}};

enum Idling : uint8 { kBeating, kBreakingOff, kPausing, kPausingOn, kResuming };
constexpr uint8 kLastBeating = 16;
// States and sounds count positions in this list, not frames. Positions 0 to 33 equal their
// frames, 34 to 39 are the short pauses, and 40 to 53 show frames 34 to 47.
const FrameList kIdleFrames{{0, 33}, times(2, {35}), times(2, {34}), {36}, {34}, {34, 47}};
// Each state gives its first and last position and the weighted choice of what follows. After a
// round of beating he breaks off 1 time in 20; after a pause he resumes 2 times in 3.
constexpr FigureState kIdle[] = {
    {0, kLastBeating, {{kBreakingOff, 1}, {kBeating, 19}}},
    {17, 32, {{kPausing, 1}}},
    {33, 36, {{kPausingOn, 1}, {kResuming, 2}}},
    {37, 39, {{kPausingOn, 1}, {kResuming, 2}}},
    {40, 53, {{kBeating, 1}}},
};
// clang-format on
constexpr uint8 kTalkingFrame = 46;
// Runs in step with the player's clip in visitRutger(). Both lists have 63 positions: here 1 + 62,
// there 12 + 27 + 10 + 4 + 10. Change them together.
const FrameList kBesidePlayer{{kTalkingFrame}, {53, 114}};

struct Scene8240 final : Saloon {
  using Saloon::Saloon;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8240, {
      .street = Place::kFinaleSaloonStreetFromSaloon,
      .fromWorkshop = Place::kFinaleSaloonFromWorkshop,
      .lookAtPassage = says(2, 1),
      .usePassage = runs(&Saloon::goThroughPassage, Place::kFinaleWorkshop, 60),
      .lookAtCorner = says(kAboutCorner, 3),
      .searchCorner = runs(&Scene8240::searchCorner),
      .triedItems = {kRecorder},
    });
    room.hotspots.push_back(
      {.id = kRutgerSpot, .walk = kAtRutger, .facing = kUpLeft, .lookAt = {346, 260}, .cursor = kTalkCursor,
       .look = runs(&Scene8240::lookAtRutger), .use = {kWalk, leavesTo(Place::kRutgersRoom)}});
    room.itemUses.push_back({.items = {kPipeFilling}, .on = kRutgerSpot, .use = runs(&Scene8240::offerFilling)});
    room.itemUses.push_back({.items = {kSeeds}, .on = kRutgerSpot, .use = runs(&Scene8240::offerSeeds)});
    room.clips.insert(room.clips.end(), {kRutgerIdling, kPlayerVisiting, kRutgerAsHost});
    room.ambience = {.mode = Ambience::kLoop, .cue = 19, .restart = true};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // The order matters: the special arrivals return before room8240Entered is touched, so they
    // don't use up the first-entry scene.
    if (enteredAs() == Place::kFinaleSaloonFromWorkshop) return;
    if (enteredAs() == Place::kFinaleSaloonFromRutger) return comeFromRutger();
    if (visiting()) return visitRutger();
    walkTo(kInside, kUpRight);
    if (std::exchange(finale.room8240Entered, 1)) return;
    then([this] { say(kArriving, 1); });
    then([this] { goToRutger(Place::kRutgersRoom); });
  }

  // Positions above 16 are outside the beating state, so the line fits what he is doing at that
  // moment.
  void lookAtRutger() { say(kAboutRutger, _idler.position() > kLastBeating ? 1 : 0); }

  void goToRutger(Place::Id as) {
    walkTo(kAtRutger, kUpLeft);
    leaveRoom(as);
  }

  void offerFilling() {
    // The filling stays in the inventory until a test has been passed and the question that sets
    // choice10Taken has been asked in Rutger's room.
    if (!finale.mediumTestsPassed || !finale.choice10Taken) return say(kOfferingFilling, 0);
    say(kOfferingFilling, 1);
    bring(kPipeFilling, Place::kRutgersRoomForPipe);
  }

  void offerSeeds() {
    say(kOfferingSeeds, 0);
    bring(kSeeds, Place::kRutgersRoomForSeeds);
  }

  // The item is put away and removed before the walk is queued, and the place tells Rutger's room
  // which item it was.
  void bring(uint8 item, Place::Id as) {
    putItemAway();
    _inventory.remove(item);
    then([this, as] { goToRutger(as); });
  }

  void comeFromRutger() {
    placeActor(kAtRutger, kDownRight);
    if (!finale.pictureScenePending) return walkTo({386, 427}, kDownRight);
    walkTo({676, 531}, kDown);
    then([this] { studyPicture(); });
  }

  void studyPicture() {
    face(kUpLeft);
    say(kPicture, 0);
    then([this] { playFilm(kPictureFilm); });
    then([this] { say(kPicture, 2); });
    then([this] {
      playSound(38);
      _inventory.add(kSeedHolder);
      say(kPicture, 3);
    });
    // The pending flag is cleared only in this last step, together with marking the scene as seen.
    then([this] {
      playSound(41);
      say(kPicture, 4);
      finale.pictureSceneSeen = 1;
      finale.pictureScenePending = 0;
    });
  }

  void visitRutger() {
    walkTo(kInside, kDownRight);
    then([this] { talk(kVisit, {0, 1}, kPlayer); });
    then([this] { walkTo({902, 369}, kUpLeft); });
    then([this] { say(kVisit, 2); });
    // Ends on the talking frame, where hostsFrame() starts adding mouths for the lines that
    // follow.
    then([this] { _host.move(0, kTalkingFrame, kTalkingFrame); });
    waitFor(_host);
    then([this] { talk(kVisit, {3, 5}, kRutger); });
    then([this] {
      play(kPlayerVisiting, {times(12, {0}), {1, 27}, times(10, {27}), {28, 31}, {9, 0}}).sound(37, 42, 230, 1);
    });
    then([this] {
      // Takes up frame 114, the last one of kBesidePlayer, so there is no jump when the player's
      // clip ends.
      _host.move(114, 132, 132);
      say(kVisit, 6);
    });
    then([this] { playFilm(kEndOfVisit); });
    // Rutger's room looks for this stage and talks the visit over on the next ordinary call there.
    then([this] { finale.room8243Stage = kRutgerVisited; });
    leaveRoom(Place::kDoritasHouseForThirdTest);
  }

  void searchCorner() {
    goIntoCorner();
    then([this] {
      playSound(18);
      say(kSearching, 5);
    });
    then([this] { comeOutOfCorner(); });
  }

  bool visiting() const { return enteredAs() == Place::kFinaleSaloonForVisit; }

  void soundBeat(unsigned position) {
    // The two sounds alternate within one round of 0 to 16: positions 1, 8 and 12 against 4, 10
    // and 16.
    if (position == 1 || position == 8 || position == 12) playSound(23, 153, VelmoraAudio::kFigureChannel);
    if (position == 4 || position == 10 || position == 16) playSound(24, 153, VelmoraAudio::kFigureChannel);
  }

  unsigned hostsFrame() const {
    // While the player's clip runs, its position drives Rutger too, and _host, still resting on
    // its talking frame, is passed over.
    if (playing(kPlayerVisiting)) return kBesidePlayer.frameAt(animationPosition());
    // Mouths are added only on the talking frame; on any other they would shift the movement to
    // wrong frames.
    return _host.frame(_host.position() == kTalkingFrame ? mouthOf(kRutger) % kMouths : 0);
  }

  void applyCustomBackgroundPatches() override {
    applyPatch(kPotGonePatch);
    if (visiting()) applyPatch(kVisitPatch);
  }
  void advanceCustomGameplayLoop(uint32) override {
    // Returning here keeps the idling figure and its beat silent during the visit.
    if (visiting()) return _host.update(now(), _random);
    _idler.update(now(), _random, [this](unsigned position) { soundBeat(position); });
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return;
    // Rutger is drawn before the backdrop loop, which therefore covers him where they overlap.
    visiting() ? drawClip(surface, kRutgerAsHost, hostsFrame()) : drawClip(surface, kRutgerIdling, _idler.frame());
    drawLoop(surface, kBackdrop);
  }

  Figure _idler{kIdleFrames, kIdle}, _host;  // Rutger by himself, and during the visit
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8240{
    Scene8240::describe(),
    &createVelmoraRoom<Scene8240>,
    {Place::kFinaleSaloonFromWorkshop, Place::kFinaleSaloonFromRutger, Place::kFinaleSaloonForVisit}};

}  // namespace Kestravel::Velmora
