// The parts of the lair, scene 6090: its layers and voices, the two captors, and the interruption.
#pragma once

#include "scene/animation/realtime_tracks.h"

namespace Kestravel::Lair {

enum Layer : uint8 {
  kFirstLoopLayer,
  kSecondLoopLayer,
  kTiedDuzLayer,
  kVavizuzuLayer,
  kAccompliceLayer,  // with his mechanism
  kTiedZuzLayer,
  kPropLayer,
  kStrugglingDuzLayer,  // these five play the struggle together
  kStrugglingVavizuzuLayer,
  kStrugglingAccompliceLayer,
  kFallingPropLayer,
  kWreckingLayer,
  kWreckLayer,
  kFreedZuzLayer,
  kUntyingLayer,
};

enum Voice : uint8 {
  kTiedDuz,
  kVavizuzu,
  kTurnedVavizuzu,
  kMutteringVavizuzu,
  kAccomplice,
  kTurnedAccomplice,
  kMutteringAccomplice,
  kBeatenAccomplice,
  kCallingZuz,
  kEscapingZuz,
  kFreedZuz,
  kVoiceOver,
};

constexpr uint16 kStoryText = 15;

// Vavizuzu and his accomplice, who works the mechanism and now and then stops to mutter with him.
class Captors {
public:
  explicit Captors(PlayableScene &scene) : _scene(scene) {}

  void gloat();
  void startWork();
  void advance(uint32 ms);
  void breakOff();  // both turn back to the work, whatever they were at

  bool working() const { return _accomplice == Work::kWorking; }
  bool distracted() const { return _exchange != Exchange::kNone; }
  unsigned exchanges() const { return _exchanges; }

private:
  enum class Work : uint8 { kWorking, kStopping, kListening, kFacing, kAnswering, kFacingAway, kStarting };
  enum class Pose : uint8 { kResting, kFacing, kAsking, kFacingAway };
  enum class Exchange : uint8 { kNone, kQuestion, kAnswer };

  void move(Layer layer, uint8 from, uint8 to, uint32 millis = 40);
  void say(Voice voice, uint8 line);
  void duzSays(uint8 line);
  void accompliceTurns() { move(kAccompliceLayer, 17, 27); }
  void accompliceTurnsBack() { move(kAccompliceLayer, 32, 42); }
  void accompliceSays(std::initializer_list<uint8> lines);
  void vavizuzuAnswers(uint8 line);
  void vavizuzuTurnsAndSays(uint8 line);

  bool stepTo(Layer layer, uint8 last) const;
  void enter(Work work, uint8 frame);
  void enter(Pose pose, uint8 frame);
  void stepAccomplice();
  void stepVavizuzu();
  void answerOrGoOn();

  PlayableScene &_scene;
  TimedAnimationChannel _clock{75};
  Work _accomplice = Work::kWorking;
  Pose _vavizuzu = Pose::kResting;
  Exchange _exchange = Exchange::kNone;
  unsigned _exchanges = 0;
};

void playInterruptionClips(PlayableScene &scene);

}  // namespace Kestravel::Lair
