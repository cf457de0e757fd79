// Inside the trailer, where an insect flies about. Once Sushi has told her findings, the player takes the habit.
#include "velmora/chapter6/finale_story.h"
#include "velmora/inventory/finale_items.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

// Runs the trailer room, with an insect that moves by itself and a habit that can be examined and
// taken. The insect is a small state machine: the gameplay loop feeds it time, it turns clock
// steps into a frame number, and the composite hook draws that frame. The habit's progress is kept
// in finale.habitState, which the background patch, the hotspot map and the item name read back,
// so they agree on each return to the room. Taking the habit depends on finale.deskItemState as
// well, which this room only reads.
enum Spot : uint8 { kWayOut = 1, kHabitSpot = 2 };
enum Cue : uint16 { kAboutHabit = 2, kTakingHabit = 3 };
constexpr uint16 kHabitGonePatch = 4, kTakingAction = 179;
constexpr unsigned kBuzzChannel = VelmoraAudio::kFigureChannel;
constexpr Clip kInsectClip{5, 298};  // chunk, frames

// Rests at one of two places, flutters now and then, and flies to the other place along one of three paths.
class Insect {
public:
  Insect(Common::RandomSource &random, VelmoraAudio &audio) : _random(random), _audio(audio) {}

  // The flight starts from place 0 and ends at place 1. Only rest() starts a buzz, so even a path
  // with a buzz number is silent here.
  void flyIn() { takeOff(kPaths[_random.getRandomNumber(2)]); }  // without a sound
  void update(uint32 now) {
    // Several steps may have become due since the last call, and each is played out so that the
    // speed doesn't depend on how often update() runs.
    for (unsigned steps = _clock.steps(now); steps > 0; --steps) _path ? fly() : rest();
  }
  int frame() const { return _frame; }

private:
  struct Path {
    int ends[2];  // frames, by place
    uint16 buzz;
  };
  // Frames 0 to 3 are used for resting, so the paths start at 4, and 297 is the last frame of the
  // clip. A buzz of 0 marks a silent path.
  static constexpr Path kPaths[] = {{{4, 152}, 0}, {{250, 153}, 45}, {{251, 297}, 46}};

  void takeOff(const Path &path) {
    // The frame must be taken before _place flips. From place 0 on the first path the insect
    // starts at frame 4, and _place then names its goal, frame 152.
    _path = &path;
    _frame = path.ends[_place];
    _place = 1 - _place;
  }

  void fly() {
    const int goal = _path->ends[_place];
    if (_frame == goal) return land();
    // The same frames serve both directions: the second path counts down from 250 to 153 on the
    // way out and up again on the way back. Landing comes one step after the goal frame was
    // reached.
    _frame += _frame < goal ? 1 : -1;
  }

  void land() {
    // Clears the path, which sends update() back to rest(), while still reading the buzz of the
    // path just flown.
    if (std::exchange(_path, nullptr)->buzz) _audio.stopEffect(kBuzzChannel);
    _fluttering = _random.getRandomBit();
    _frame = restingFrame();
  }

  void rest() {
    // While it flutters, the frame alternates between resting and resting plus one: 0, 1, 0, 1 at
    // place 0 and 2, 3, 2, 3 at place 1.
    const bool wingsUp = _fluttering && _frame == restingFrame();
    _frame = restingFrame() + wingsUp;
    // A new whim comes only with the wings down, on one step in thirty.
    if (wingsUp || _random.getRandomNumber(29) != 0) return;
    // The upper bound is included, so 0 to 2 choose a path and 3 switches the fluttering on or
    // off.
    const unsigned whim = _random.getRandomNumber(std::size(kPaths));
    if (whim == std::size(kPaths)) {
      _fluttering = !_fluttering;
      return;
    }
    takeOff(kPaths[whim]);
    if (_path->buzz) _audio.playEffect(_path->buzz, 102, kBuzzChannel, true);
  }

  int restingFrame() const { return 2 * _place; }

  Common::RandomSource &_random;
  VelmoraAudio &_audio;
  StepClock _clock;
  const Path *_path = nullptr;
  int _place = 0, _frame = 0;  // in flight, the place that it makes for
  bool _fluttering = false;
};

struct Scene8410 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // Only the exit and the habit have named ids, since the methods below refer to them. The other
    // hotspots just speak their lines.
    return {
      .number = 8410,
      .entry = {667, 443},
      .hotspots = {
        {.id = kWayOut, .walk = {678, 442}, .facing = kUpRight, .lookAt = {706, 433}, .cursor = kExitDownRight,
         .look = says(1), .use = {kWalk, runs(&Scene8410::goOut)}},
        {.id = kHabitSpot, .walk = {655, 445}, .facing = kDownRight, .lookAt = {761, 486},
         .look = runs(&Scene8410::lookAtHabit), .use = {kWalkAndFace, runs(&Scene8410::takeHabit)}},
        {.id = 3, .walk = {417, 433}, .facing = kUpRight, .lookAt = {496, 406},
         .look = {kWalkAndFace, says(4)}, .use = says(5)},
        {.id = 4, .walk = {352, 403}, .lookAt = {346, 349},
         .look = says(6), .use = says(7)},
        {.id = 5, .walk = {167, 419}, .facing = kUpLeft, .lookAt = {100, 377},
         .look = says(8), .use = says(9)},
      },
      .lights = {{100, 100, 100}, {70, 70, 70}, {55, 55, 55}},
      .heights = {{.perY = 1.8571428f, .base = -417.85715f}},
      .depth = {599},
      .walkArea = {.minX = 144, .maxX = 678},
      .clips = {kInsectClip},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    face(kDownLeft);
    sayOnce(kArriving, 0, finale.insectRoomEntered);
  }

  bool habitWanted() const { return finale.deskItemState == kFindingsTold; }

  void lookAtHabit() {
    if (!habitWanted()) return look(kAboutHabit, finale.habitState);
    say(kAboutHabit, 2);
    // Only an untouched habit moves on to examined, so a later state is never set back.
    if (finale.habitState == kUntouched) finale.habitState = kExamined;
  }

  void takeHabit() {
    if (finale.habitState == kUntouched) lookAtHabit();
    if (!habitWanted()) return say(kTakingHabit, 0);
    say(kTakingHabit, 1);
    then([this] { playActor(kTakingAction, 11).ms(60); });
    then([this] {
      // The state changes in the step after the arm movement, not at the click.
      take(kHabit, finale.habitState, kTaken);
      say(kTakingHabit, 2);
    });
  }

  void goOut() {
    // The insect may be in the middle of a buzzing flight, and its own stop comes only on landing.
    _audio.stopEffect(kBuzzChannel);
    leaveRoom(visitorsAtTrailer(finale) ? Place::kOutsideTrailerForEncounter : Place::kOutsideTrailerFromTrailer);
  }

  void applyCustomBackgroundPatches() override {
    if (finale.habitState == kTaken) applyPatch(kHabitGonePatch);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (finale.habitState == kTaken) map.hotspot(kHabitSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    if (spot.id == kHabitSpot && finale.habitState != kUntouched) spot.itemName = kHabit;
  }
  void prepareCustomGameplayLoop() override { _insect.flyIn(); }
  void advanceCustomGameplayLoop(uint32) override { _insect.update(now()); }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    // The hook is called for more than one layer, and the insect belongs to the front one only.
    if (front) drawClip(surface, kInsectClip, _insect.frame());
  }

  Insect _insect{_random, _audio};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8410{Scene8410::describe(), &createVelmoraRoom<Scene8410>, {}};

}  // namespace Kestravel::Velmora
