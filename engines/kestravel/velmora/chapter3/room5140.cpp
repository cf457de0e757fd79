// The people from the bus arrive and talk, without the player. After a film three of them come back.
#include <algorithm>

#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint16 kTalkCue = 1;

// A, B and C are one figure, the group, which has a pose for each of them. The others stand apart.
constexpr Speaker kNobody{0}, kA{1}, kB{2}, kC{3}, kD{4}, kE{5}, kF{6};
constexpr Clip kGroupClip{1, 130};

struct Bystander {
  Speaker who;
  Clip clip;
  uint8 resting;  // frame
};
// The last number is both the frame where the arrival stops and the base for the mouth shapes.
constexpr Bystander kBystanderD{kD, {2, 33}, 27}, kBystanderE{kE, {3, 51}, 44}, kBystanderF{kF, {4, 32}, 25};

// Positions of kGroupFrames. The mouth shapes follow each pose.
enum Pose : uint8 { kPoseA = 130, kPoseB = 100, kPoseC = 60 };
constexpr uint8 kArrived = 51, kBlinking = 6;

// first may be greater than last, in which case the positions run backwards.
struct Turn {
  uint8 first, last;
  Pose pose;
};
// A turn ends on the picture of its new pose. kAToB stops at position 165, which is frame 80, and
// kPoseB, position 100, is frame 80 too, so the change to the resting pose can't be seen.
constexpr Turn kAToB{150, 165, kPoseB}, kAToC{127, 120, kPoseC}, kBToA{164, 150, kPoseA}, kBToC{95, 80, kPoseC};
constexpr Turn kCToA{120, 128, kPoseA}, kCToB{80, 96, kPoseB};

struct Beat {
  Speaker who;
  uint8 line = 0;
  const Turn *turn = nullptr;  // of the group, meanwhile
};

// All of these positions lie within the arrival, 0 to 51. The turns start at 80 or above and so
// make no steps.
constexpr Footstep kFootsteps[] = {{1, 800}, {1, 100}, {6, 512}, {11, 100}, {14, 800}, {15, 512}, {24, 512}};

// clang-format off
const FrameList kGroupFrames{
    {0, 51}, times(9, {51}), {52, 62}, times(8, {51}),
    {64, 80}, times(4, {80}), {81, 91}, times(8, {80}),
    {93, 101}, times(2, {101}), {102, 112}, times(8, {101}),
    {114, 128}, {80},
};

// Each turn has to start from the pose that the beats before it left, beginning with kPoseC after
// the arrival. A beat inserted or removed can break that chain and make the group jump.
constexpr Beat kFirstTalk[] = {
    {kF, 0},           {kC, 1},              {kD, 2, &kCToA},      {kA, 3},              {kE, 4, &kAToB},
    {kB, 5},           {kNobody, 0, &kBToC}, {kC, 6},              {kF, 7},              {kD, 8, &kCToA},
    {kE, 9, &kAToB},   {kF, 10, &kBToC},     {kD, 11, &kCToA},     {kA, 12},             {kE, 13, &kAToB},
    {kB, 14},          {kNobody, 0, &kBToA}, {kA, 15},             {kD, 16},             {kF, 17, &kAToC},
    {kE, 18, &kCToB},  {kB, 19},             {kF, 20, &kBToC},     {kC, 21},             {kD, 22, &kCToA},
    {kE, 23, &kAToB},  {kF, 24, &kBToC},     {kC, 25},             {kNobody, 0, &kCToB}, {kB, 26},
    {kNobody, 0, &kBToA}, {kA, 27},          {kE, 28, &kAToB},     {kF, 29, &kBToC},     {kD, 30, &kCToA},
};
constexpr Beat kSecondTalk[] = {{kNobody, 0, &kCToA}, {kA, 32}, {kF, 33}, {kA, 34}};

const Film kInterlude{.letter = 'E', .rows = {
    film::load(6), film::play(0, 0), film::effect(20), film::play(1, 186), film::speak(kTalkCue, 31, 1),
}};
// clang-format on

bool inGroup(Speaker who) { return who >= kA && who <= kC; }

// arriveAndTalk queues one step for each beat, and perform sets speaker, pose and turn when its
// step comes. moveGroup only sets a start and a target; advanceCustomGameplayLoop walks _position
// between them, and the queue waits until they are equal.
struct Scene5140 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  static VelmoraRoom describe() {
    return {
        .number = 5140,
        .entry = {512, 500},
        .actor = ActorKind::kNone,
        .clips = {kGroupClip, kBystanderD.clip, kBystanderE.clip, kBystanderF.clip},
        .mask = 0,
    };
  }

  void runCustomEntrySequence() override {
    arriveAndTalk(kFirstTalk);
    then([this] { playFilm(kInterlude); });
    then([this] {
      _groupAlone = true;
      arriveAndTalk(kSecondTalk);
    });
    leaveRoom(Place::kZivesPlace);
  }

  void arriveAndTalk(std::span<const Beat> beats) {
    _arriving = true;
    moveGroup({0, kArrived, kPoseC});
    then([this] { _arriving = false; });
    // The beat is copied into its step, which runs after this loop has ended. Its turn pointer
    // stays valid because the turns are constants that live as long as the program.
    for (const Beat &beat : beats) then([beat, this] { perform(beat); });
  }

  void perform(const Beat &beat) {
    _who = beat.who;
    _blink = false;
    // A speaker of the group takes his pose at once; a turn in the same beat then replaces it with
    // its own.
    if (inGroup(_who)) _pose = _who == kA ? kPoseA : _who == kB ? kPoseB : kPoseC;
    if (beat.turn) moveGroup(*beat.turn);
    if (_who != kNobody) say(kTalkCue, beat.line, _who);
  }

  void moveGroup(const Turn &turn) {
    _position = turn.first;
    _target = turn.last;
    _pose = turn.pose;
    _clock = StepClock();
    waitUntil([this] { return _position == _target; });
  }

  void advanceCustomGameplayLoop(uint32) override {
    for (unsigned steps = _clock.steps(now()); steps > 0; --steps) {
      // Blinks in one step of fifteen, as random(14) gives 0 to 14, and just while the group
      // rests, none of it is speaking and the pose isn't kPoseB.
      _blink = _position == _target && !inGroup(_who) && _pose != kPoseB && random(14) == 0;
      if (_position == _target) continue;
      _position += _target > _position ? 1 : -1;
      for (const Footstep &step : kFootsteps)
        if (step.position == _position && !_groupAlone) playFootstep(2, step.x, step.volume);
    }
  }

  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return;
    // At rest a pose is a base in kGroupFrames: kPoseC is position 60, frame 51, and its blink
    // position 66, frame 57.
    const unsigned resting = _pose + (inGroup(_who) ? mouthOf(_who) : _blink ? kBlinking : 0);
    // Drawn from back to front: kE behind the group, kD and kF before it.
    drawBystander(surface, kBystanderE);
    drawClip(surface, kGroupClip, kGroupFrames.frameAt(_arriving || _position != _target ? _position : resting));
    drawBystander(surface, kBystanderD);
    drawBystander(surface, kBystanderF);
  }
  void drawBystander(DrawTarget surface, const Bystander &one) const {
    if (_groupAlone) return;
    // The bystanders arrive on the group's position, each stopping at his own resting frame. At
    // position 30, kD stands at 27 and kF at 25, while kE is still moving, at 30.
    drawClip(surface, one.clip,
             _arriving ? std::min(_position, one.resting) : one.resting + mouthOf(one.who) % kMouths);
  }

  StepClock _clock;
  uint8 _position = 0, _target = 0;
  Pose _pose = kPoseC;
  Speaker _who = kNobody;
  bool _arriving = false, _groupAlone = false, _blink = false;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom5140{Scene5140::describe(), &createVelmoraRoom<Scene5140>, {}};

}  // namespace Kestravel::Velmora
