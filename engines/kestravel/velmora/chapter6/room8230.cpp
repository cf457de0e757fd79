// Rutger's room. Every visit plays by itself: a talk, a pipe smoked in turn, or the handing over of the seeds.
#include "velmora/chapter6/finale_story.h"
#include "velmora/inventory/finale_items.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

// Plays a scripted visit chosen by the place the room was entered as, then sends the player on by
// itself. Each visit opens with the walk to Rutger and his turn towards the player, then branches
// into the question menu, the pipe or the seeds. The steps are queued with then(), while
// moveRutger() makes the queue wait for his figure. Results go into the finale state, which the
// saloon outside reads when the player comes back or brings something. The flags _pipe, _puffs and
// _seated tell the drawing code which clips stand for the two people.
enum Cue : uint16 { kSmoking = 16, kAboutSeeds = 17, kAsks = 80, kAnswers = 90 };
enum Sound : uint16 { kLightingSound = 34, kPuffSound = 35, kSeedsSound = 36 };
// A mouth number from 0 to 5 is added to the pose, so kFacingPlayer covers frames 33 to 38 and
// kWithPipe 39 to 44.
enum Pose : uint8 { kTurnedAway = 0, kFacingPlayer = 33, kWithPipe = 39, kOverSeeds = 82 };  // frames; six mouths each
constexpr Speaker kRutger = kPartner;
constexpr uint8 kHello = 3;
constexpr uint16 kSeedsPatch = 13;
constexpr Clip kBackdrop{5, 36}, kRutgerClip{6, 101}, kPuttingSeeds{7, 26};  // chunk, frames
constexpr Clip kRutgerSmoking{8, 193}, kPlayerSmoking{9, 109}, kLighting{10, 31};
constexpr Clip kRutgersSmoke{11, 39}, kPlayersSmoke{12, 39};
constexpr Common::Point kAtDoor{698, 560}, kBeforeRutger{541, 495}, kRoundTheCorner{564, 549};

struct Scene8230 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // With perY * y + base as the height, the actor is about 455 high at the door (y 560) and
    // about 385 before Rutger (y 495).
    return {
      .number = 8230,
      .entry = kAtDoor,
      .facing = kUpLeft,
      .lights = {{100, 100, 100}, {55, 55, 55}, {50, 50, 50}, {45, 45, 45}, {40, 40, 40}},
      .heights = {{.perY = 1.07692f, .base = -148.077f}},
      .actor = ActorKind::kFirst,
      .saves = false,
      .foregrounds = {{.chunk = 4, .where = {.maxY = 520}}},
      .clips = {kBackdrop, kRutgerClip, kPuttingSeeds, kRutgerSmoking, kPlayerSmoking, kLighting, kRutgersSmoke,
                kPlayersSmoke},
      .ambience = {.mode = Ambience::kLoop, .cue = 19, .restart = true},
      .texts = 624,
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    placeActor(kAtDoor, kUpLeft);
    walkTo(kBeforeRutger, kUpLeft);
    moveRutger(kTurnedAway, kFacingPlayer, kFacingPlayer);
    if (enteredAs() == Place::kRutgersRoomForPipe) return smokePipe();
    if (enteredAs() == Place::kRutgersRoomForSeeds) return handOverSeeds();
    // An ordinary visit starts with the picture scene called off. Only hearOfPicture() sets it
    // again, so the saloon plays the scene just after the visit in which the picture came up.
    finale.pictureScenePending = 0;
    then([this] {
      greet();
      questionRutger();
    });
  }

  void greet() {
    // std::exchange() returns the old value, so the introduction plays on the first ordinary visit
    // and the flag is set in the same step.
    if (!std::exchange(finale.rutgerMet, 1)) return exchange(kAsks, {0, 2});
    if (finale.room8243Stage != kRutgerVisited) return sayHello();
    // Moving the stage on makes the talk about the saloon visit happen once; later greetings fall
    // through to sayHello().
    finale.room8243Stage = kVisitTalkedOver;
    say(kAsks, kHello);
    say(kAnswers, 4, kRutger);
    exchange(kAsks, 5);
  }

  void sayHello() { exchange(kAsks, kHello); }

  void questionRutger() {
    constexpr uint8 kProof = 10, kTest = 11, kPicture = 12;
    const uint8 tests = finale.mediumTestsPassed;
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = 6, .answer = 6, .once = true},
      {.line = 7, .answer = 7, .once = true},
      {.line = 8, .answer = 8, .once = true, .move = Move::kDeeper,
       .offered = tests == 1 && !finale.choice10Taken, .effect = [this] { finale.choice10Taken = 1; }},
      {.line = 9, .answer = 9, .once = true, .move = Move::kDeeper, .next = 1,
       .offered = tests == 1 && finale.choice10Taken},
      {.line = 10, .answer = 10, .once = true, .move = Move::kDeeper, .next = 2,
       .offered = tests == 2 && !finale.choice11Taken, .effect = [this] { finale.choice11Taken = 1; }},
      {.line = 11, .answer = 11, .once = true},
      {.line = 12, .answer = 12, .once = true, .offered = leadWanted(finale)},
      {.line = 13, .answer = 13, .move = Move::kEnd},
      {.page = kProof, .line = 14, .answer = 14, .once = true, .move = Move::kBack,
       .effect = [this] { exchange(kAsks, {15, 16}); }},
      {.page = kTest, .line = 17, .answer = 17, .once = true, .move = Move::kBack},
      {.page = kPicture, .line = 18, .answer = 18, .once = true, .move = Move::kEnd,
       .effect = [this] { hearOfPicture(); }},
    });
    // clang-format on
    afterConversation([this] { takeLeave(); });
  }

  void hearOfPicture() {
    finale.pictureScenePending = 1;
    exchange(kAsks, {19, 22});
  }

  void takeLeave() {
    walkTo(kAtDoor, kDownRight);
    // Plays backwards from 32 to 0, undoing the turn from 0 to 33 made on entry.
    moveRutger(32, kTurnedAway, kTurnedAway);
    leaveRoom(Place::kFinaleSaloonFromRutger);
  }

  void smokePipe() {
    _inventory.remove(kPipeFilling);
    then([this] {
      sayHello();
      talk(kSmoking, {2, 3}, kPlayer);
    });
    then([this] {
      // From here on his resting figure is taken from the smoking clip as well. That lets the next
      // move go on at frame 34, right after the 33 on which this animation ends.
      _pipe = true;
      play(kRutgerSmoking, {{0, 33}}).over(kPlayerSmoking, {{1, 34}});
    });
    then([this] { moveRutger(34, kWithPipe, kWithPipe); });
    then([this] { talk(kSmoking, {4, 6}, kRutger); });
    then([this] { rutgerPuffs(); });
    then([this] { talk(kSmoking, {7, 12}, kRutger); });
    then([this] { playerPuffs(); });
    // These changes belong in one step: the player's seated figure comes from a clip, so the
    // walking actor has to vanish at the same moment or the player would be seen twice.
    then([this] {
      _pipe = false;
      _rutger.pose(kFacingPlayer);
      _seated = true;
      setActorShown(false);
      say(kSmoking, 13);
    });
    leaveRoom(Place::kDoritasHouseForSecondTest);
  }

  void rutgerPuffs() {
    constexpr int kLit = 62, kPuff = 106;
    _puffs = true;
    // Position 0 shows the pipe pose, and frames 46 to 150 fill positions 1 to 105. Frame 151 is
    // therefore first held at position 106, which is kPuff. Changing the length of an earlier run
    // means changing kPuff too, or sound and smoke will miss the puff.
    play(kRutgerSmoking, {{kWithPipe}, {46, 150}, times(39, {151}), {152, 180}, {kWithPipe}})
        .showActor()
        .over(kLighting, {times(kLit, {0}), {1, 30}, {0}})
        .over(kRutgersSmoke, smokeFrom(kPuff))
        .sound(kLit, kLightingSound, 230)
        .sound(kPuff, kPuffSound, 191);
  }

  void playerPuffs() {
    constexpr int kPuff = 64;
    // The runs before the held frame 81 take 7 + 12 + 45 = 64 positions, hence kPuff. The last
    // frame, 96, is also the base of the seated pose drawn afterwards.
    play(kPlayerSmoking, {times(7, {34}), {33, 22}, {36, 80}, times(39, {81}), {82, 96}})
        .under(kRutgerSmoking, {{kWithPipe, 22}, {183, 192}, {0}})
        .over(kPlayersSmoke, smokeFrom(kPuff))
        .sound(kPuff, kPuffSound, 191);
  }

  // Holds frame 0 until the given position, so that smoke frame 1 appears exactly there: for 106,
  // positions 0 to 105 are frame 0.
  static FrameList smokeFrom(int position) { return {times(position, {0}), {1, 38}, {0}}; }

  void handOverSeeds() {
    _inventory.remove(kSeeds);
    then([this] {
      sayHello();
      talk(kAboutSeeds, {1, 5}, kPlayer);
    });
    then([this] { walkTo(kRoundTheCorner); });
    then([this] {
      moveRutger(39, 42, 42);
      walkTo({288, 517}, kUp);
    });
    then([this] { putSeedsDown(); });
    then([this] {
      moveRutger(43, kOverSeeds, kOverSeeds);
      walkTo(kRoundTheCorner);
    });
    then([this] { walkTo(kBeforeRutger, kUpLeft); });
    then([this] { talk(kAboutSeeds, {6, 8}, kRutger); });
    then([this] {
      say(kAboutSeeds, 9);
      moveRutger(93, 100, kFacingPlayer);
    });
    // Set as the last step before leaving, when the whole handing over has been played.
    then([this] { finale.room8243Stage = kSeedsHandedOver; });
    leaveRoom(Place::kFinaleSaloonStreetFromRutger);
  }

  void putSeedsDown() {
    constexpr int kLanding = 17;
    // The first run starts at frame 0, so kLanding is both a frame and a position. The patch goes
    // on at the landing and keeps the seeds in the background when the clip is over.
    play(kPuttingSeeds, {{0, kLanding}, times(30, {kLanding}), {18, 25}})
        .ms(60)
        .sound(kLanding, kSeedsSound)
        .at(kLanding, [this] { applyPatch(kSeedsPatch); });
  }

  // The script's next step waits for him.
  void moveRutger(uint8 first, uint8 last, uint8 rest) {
    _rutger.move(first, last, rest);
    waitFor(_rutger);
  }

  void advanceCustomGameplayLoop(uint32) override { _rutger.update(now(), _random); }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    // During the puffs the backdrop moves to the front pass and is drawn over the animation; at
    // other times it belongs to the back pass, behind the figures.
    const bool backdropInFront = _puffs && drawingRoomAnimation();
    if (front == backdropInFront) drawLoop(surface, kBackdrop);
    // The smoking animations show Rutger themselves, so his figure is left out while one of them
    // is drawn.
    if (front || (_pipe && drawingRoomAnimation())) return;
    drawClip(surface, _pipe ? kRutgerSmoking : kRutgerClip, _rutger.frame(mouthOf(kRutger) % kMouths));
    if (_seated) drawClip(surface, kPlayerSmoking, 96 + mouthOf(kPlayer));
  }

  Figure _rutger;
  bool _pipe = false, _puffs = false, _seated = false;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8230{
    Scene8230::describe(), &createVelmoraRoom<Scene8230>, {Place::kRutgersRoomForPipe, Place::kRutgersRoomForSeeds}};

}  // namespace Kestravel::Velmora
