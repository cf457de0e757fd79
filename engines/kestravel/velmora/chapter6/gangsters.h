// The two gangsters: they change their attitudes, blink, gesture and taunt each other.
#pragma once

#include <array>

#include "velmora/media/audio.h"
#include "velmora/scene/figure.h"

namespace Kestravel::Velmora {

class Gangsters {
public:
  static constexpr unsigned kCount = 2;
  static constexpr uint8 kReply = 5;  // the lines before it are the taunts

  // They talk in the first and the second attitude.
  enum Pose : uint8 {
    kRest,
    kRestToFirst,
    kFirst,
    kFirstToSecond,
    kSecond,
    kSecondToFirst,
    kGestureOut,
    kGestureHeld,
    kGestureBack,
  };

  struct Situation {
    bool undisturbed, playerNear, tauntGoesOn;
  };

  using StartLine = std::function<bool(unsigned gangster, uint8 line)>;  // false: nothing is said

  Gangsters(Common::RandomSource &random, VelmoraAudio &audio, StartLine startLine)
      : _random(random), _audio(audio), _startLine(std::move(startLine)) {}

  void takePlaces(bool knowPlayer);
  void update(uint32 now, const Situation &situation);

  void moveToSecond() { _target = kSecond; }
  void moveBackToFirst();
  bool moving() const { return _target.has_value(); }
  void letReply(unsigned gangster);  // and not the other

  bool taunting(unsigned gangster) const { return _taunter == gangster; }
  unsigned frame(unsigned gangster, std::optional<uint8> mouth) const;  // with a mouth shape while he speaks

private:
  struct Gangster {
    Pose pose = kRest;
    unsigned position = 0;
    std::optional<uint8> lastTaunt = {};
    bool mayReply = false;
  };

  void step(unsigned gangster, const Situation &situation);
  void passTime(unsigned gangster);
  void taunt(unsigned gangster);
  void speak(unsigned gangster, uint8 line);
  Pose poseAfter(Pose pose, const Situation &situation) const;
  void setPose(unsigned gangster, Pose pose);
  bool oneIn(unsigned count) { return _random.getRandomNumber(count - 1) == 0; }

  Common::RandomSource &_random;
  VelmoraAudio &_audio;
  StartLine _startLine;
  std::array<Gangster, kCount> _gangsters;
  std::optional<Pose> _target;
  std::optional<unsigned> _taunter;
  StepClock _clock;
};

}  // namespace Kestravel::Velmora
