/*
 * Steps a small state machine at the pace of its StepClock through idling, pausing, drinking and
 * turning to talk; frame() and holdsGlass() derive the picture from the state and its step.
 */
#include "velmora/chapter3/vuvoz.h"

#include <algorithm>

namespace Kestravel::Velmora {
namespace {

constexpr int kIdleSteps = 24, kPauseSteps = 12;
constexpr int kDrinkingSteps = 60, kFirstDrinking = 24, kLastDrinking = 49, kGlassTaken = 15, kGlassPutBack = 44;
constexpr int kFirstTurning = 50, kTurningSteps = 31;

}  // namespace

void VelmoraVuvozAnimation::update(uint32 now, bool talking, Common::RandomSource &random) {
  for (unsigned steps = _clock.steps(now); steps > 0; --steps) step(talking, random);
}

void VelmoraVuvozAnimation::step(bool talking, Common::RandomSource &random) {
  // Talk cuts short idling and pausing but not a drink, which runs through its 60 steps first.
  if (talking && (_state == State::kIdle || _state == State::kPause)) return begin(State::kTurning);
  switch (_state) {
  case State::kIdle:
    if (++_step < kIdleSteps) break;
    begin(State::kPause);
    _pause = kPauseSteps * (1 + random.getRandomNumber(2));
    break;
  case State::kPause:
    if (++_step == _pause) begin(random.getRandomNumber(9) == 0 ? State::kDrinking : State::kIdle);
    break;
  case State::kDrinking:
    if (++_step == kDrinkingSteps) begin(State::kIdle);
    break;
  case State::kTurning:
    // Counts up while he talks and holds at 31, then counts back down, so a turn broken off
    // halfway reverses from where it is.
    _step = std::min(_step + (talking ? 1 : -1), kTurningSteps);
    if (_step < 0) begin(State::kIdle);
    break;
  }
}

void VelmoraVuvozAnimation::begin(State state) {
  _state = state;
  _step = 0;
}

unsigned VelmoraVuvozAnimation::frame(uint8 mouth) const {
  switch (_state) {
  case State::kIdle: return _step;
  // The frames rise and fall again: step 10 gives frame 34, steps 25 to 34 hold 49, and step 59 is
  // back at 24.
  case State::kDrinking: return std::min(kLastDrinking, kFirstDrinking + std::min(_step, kDrinkingSteps - 1 - _step));
  case State::kTurning: return kFirstTurning + _step + (_step == kTurningSteps ? mouth : 0);
  default: return 0;
  }
}

bool VelmoraVuvozAnimation::holdsGlass() const {
  return _state == State::kDrinking && _step >= kGlassTaken && _step < kGlassPutBack;
}

}  // namespace Kestravel::Velmora
