/*
 * Chooses the frame to show for a figure who is either at her place or at the laser, each with its
 * own set of frames. talk() jumps to a mouth frame; the next idle() turns her back, restarts the
 * clock and then moves one frame per elapsed step.
 */
#include "velmora/chapter2/divor.h"

#include <utility>

namespace Kestravel::Velmora {
namespace {

// Frames.
namespace place {
constexpr unsigned kLoop = 0, kLoopEnd = 14, kPause = 15, kPauseHeld = 23, kPauseEnd = 27;
constexpr unsigned kOtherLoop = 29, kOtherLoopEnd = 39, kTalking = 45, kTurningBack = 72, kTurnedBack = 74;
}  // namespace place

namespace laser {
constexpr unsigned kLoop = 0, kLoopEnd = 33, kTurning = 34, kTurned = 51, kTalking = 52;
constexpr unsigned kTurningBack = 79, kTurnedBack = 83, kOtherLoop = 84, kOtherLoopEnd = 101;
}  // namespace laser

}  // namespace

void DivorAnimation::talk(uint8 mouth) {
  _talking = true;
  _frame = (_state == kDivorAtLaser ? laser::kTalking : place::kTalking) + mouth;
}

bool DivorAnimation::idle(uint32 now, bool noticed, Common::RandomSource &random) {
  if (gone()) return false;
  const bool atLaser = _state == kDivorAtLaser;
  if (std::exchange(_talking, false)) {
    _frame = atLaser ? laser::kTurningBack : place::kTurningBack;
    _clock = StepClock();
  }
  for (unsigned steps = _clock.steps(now); steps > 0; --steps) {
    // Checked before the frame moves on, so true is returned once per turn, on leaving frame 51;
    // steps still due are dropped.
    const bool turned = atLaser && _frame == laser::kTurned;
    _frame = atLaser ? nextAtLaser(noticed, random) : nextAtHerPlace(random);
    if (turned) return true;
  }
  return false;
}

unsigned DivorAnimation::nextAtHerPlace(Common::RandomSource &random) {
  using namespace place;
  switch (_frame) {
  case kLoopEnd:
  case kOtherLoopEnd:
    // getRandomNumber(4) gives 0 to 4, so the pause comes after 10 to 14 loops: the ninth end
    // never passes, the fourteenth always does.
    if (++_loops < 10 + random.getRandomNumber(4)) break;
    _loops = 0;
    return kPause;
  case kPauseEnd:
  case kTurnedBack: break;
  // Each step has a one in ten chance of ending the held pause.
  case kPauseHeld: return random.getRandomNumber(9) == 0 ? _frame + 1 : _frame;
  default: return _frame + 1;
  }
  return random.getRandomBit() ? kOtherLoop : kLoop;
}

unsigned DivorAnimation::nextAtLaser(bool noticed, Common::RandomSource &random) const {
  using namespace laser;
  if (_frame == kTurned) return kTurningBack;
  if (_frame != kLoopEnd && _frame != kTurnedBack && _frame != kOtherLoopEnd) return _frame + 1;
  if (noticed && random.getRandomNumber(7) == 0) return kTurning;
  // After the other loop the plain one always follows, so the other loop never runs twice in a
  // row.
  return _frame != kOtherLoopEnd && random.getRandomBit() ? kOtherLoop : kLoop;
}

}  // namespace Kestravel::Velmora
