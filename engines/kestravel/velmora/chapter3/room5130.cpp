// The rescue plan, talked over with three others. Two of them share one figure; the third joins in late.
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint16 kPlanCue = 0;
constexpr Speaker kFirst = kPartner, kSecond = kSecondPartner, kThird = kThirdPartner;
constexpr Clip kPairClip{4, 71}, kThirdClip{5, 33};  // chunk, frames
// Frames up to kIdleEnd are idling; those above it are talking poses, to which the mouth shape is
// added. advanceCustomGameplayLoop and await rely on this split.
enum PairFrame : uint8 { kLongIdle = 0, kIdle = 33, kIdleEnd = 57, kSecondTalks = 58, kFirstTalks = 64 };
enum ThirdFrame : uint8 { kThirdIdleEnd = 15, kThirdTalks = 20, kThirdBlinks = 26 };

// Of the lines 1 to 21.
// clang-format off
constexpr Speaker kSpeakers[] = {
    kPlayer, kFirst, kSecond, kPlayer, kSecond, kPlayer, kFirst,
    kPlayer, kFirst, kPlayer, kFirst, kPlayer, kPlayer, kThird,
    kPlayer, kThird, kFirst, kThird, kPlayer, kSecond, kPlayer,
};
// clang-format on

bool inPair(Speaker who) { return who == kFirst || who == kSecond; }

PairFrame talkingPose(Speaker who) { return who == kFirst ? kFirstTalks : kSecondTalks; }

// runCustomEntrySequence queues the whole talk in advance, and the queued steps set the poses and
// speak. Meanwhile advanceCustomGameplayLoop moves the idle figures on. The two meet in _awaited:
// the queue names who is to speak next and waits until the loop has brought him to his talking
// pose.
struct Scene5130 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  static VelmoraRoom describe() {
    return {
        .number = 5130,
        .entry = {205, 599},
        .lights = Common::Array<Light>(10, {80, 75, 70}),
        .heights = {{.base = 360}},
        .clips = {kPairClip, kThirdClip},
    };
  }

  void runCustomEntrySequence() override {
    face(kUpRight);
    discuss({1, 5});
    letPairIdle(kIdle, 6);
    await(kFirst);
    discuss({7, 11});
    letPairIdle(kLongIdle, 12);
    wait(3000);
    discuss({13, 13});
    await(kThird);
    discuss({14, 18});
    letPairIdle(kIdle, 19);
    await(kSecond);
    discuss({20, 20});
    letPairIdle(kLongIdle, 21);
    leaveRoom(Place::kOutsideShackForRescue);
  }

  void discuss(Lines lines) {
    for (uint8 line = lines.first; line <= lines.last; ++line) {
      then([line, this] {
        const Speaker who = kSpeakers[line - 1];
        if (inPair(who)) _pair = talkingPose(who);
        say(kPlanCue, line, who);
      });
    }
  }

  void letPairIdle(PairFrame from, uint8 line) {
    then([from, this] { _pair = from; });
    discuss({line, line});
  }

  // He comes out of his idle loop at its end.
  void await(Speaker who) {
    then([who, this] { _awaited = who; });
    waitUntil([who, this] { return inPair(who) ? _pair > kIdleEnd : _third == kThirdTalks; });
    // kPlayer stands for nobody awaited. Were the name left in place, a pair sent idling again
    // would leave its loop at the next end.
    then([this] { _awaited = kPlayer; });
  }

  void advanceCustomGameplayLoop(uint32) override {
    for (unsigned steps = _clock.steps(now()); steps > 0; --steps) {
      // The long idle runs from 0 to 32 and passes into the loop from 33 to 57. At 32 and at 57 an
      // awaited speaker takes his pose instead; a talking pose, 58 or 64, isn't touched.
      if (_pair == kIdle - 1 || _pair == kIdleEnd)
        _pair = inPair(_awaited) ? talkingPose(_awaited) : kIdle;
      else if (_pair < kIdleEnd)
        ++_pair;

      // Loops from 0 to 15 until he is awaited, then runs on to 20 and stays there, as neither
      // branch applies any more.
      if (_third == kThirdIdleEnd && _awaited != kThird)
        _third = 0;
      else if (_third < kThirdTalks)
        ++_third;
      _blink = random(14) == 0;
    }
  }

  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return;
    const bool blinks = _blink && _third == kThirdTalks && speaker() != kThird;
    drawClip(surface, kThirdClip, blinks ? unsigned(kThirdBlinks) : _third + mouthOf(kThird));
    drawClip(surface, kPairClip, _pair + (inPair(speaker()) ? speechFrame() % kMouths : 0));
  }

  StepClock _clock;
  // The pair starts in a talking pose, above kIdleEnd, so it stays still until letPairIdle.
  unsigned _pair = kSecondTalks, _third = 0;  // frames
  Speaker _awaited = kPlayer;
  bool _blink = false;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom5130{Scene5130::describe(), &createVelmoraRoom<Scene5130>, {}};

}  // namespace Kestravel::Velmora
