// Sushi at her desk: she works at her computer, and turns to the player or to the phone when she has finished typing.
#pragma once

#include "velmora/media/audio.h"
#include "velmora/scene/figure.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {

inline constexpr Speaker kSushi = kPartner;

class SushiAtDesk {
public:
  SushiAtDesk(Common::RandomSource &random, VelmoraAudio &audio) : _random(random), _audio(audio) {}

  void update(uint32 now);
  void turnToPlayer();
  void turnToPhone();
  void returnToComputer() { begin(kBackToComputer); }
  bool moving() const { return _target.has_value(); }

  unsigned frame(uint8 mouth) const;
  unsigned screenFrame(uint32 now) const;  // what her computer shows meanwhile

private:
  enum State : uint8 {
    kSettling,
    kTyping,
    kLeaningBack,
    kLeanedBack,
    kToPlayer,
    kFacingPlayer,
    kBackToComputer,
    kLongGesture,
    kToPhone,
    kOnPhone,
    kFromPhone,
  };

  void step();
  void goOn();
  void goOnAfterTyping();
  void begin(State state);

  Common::RandomSource &_random;
  VelmoraAudio &_audio;
  StepClock _clock;
  State _state = kTyping;
  unsigned _position = 10;
  std::optional<State> _target;
};

}  // namespace Kestravel::Velmora
