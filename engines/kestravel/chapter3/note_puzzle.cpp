#include "chapter3/note_puzzle.h"

namespace Kestravel {

bool NotePuzzle::tick() {
  if (!_moving) return false;
  if (!_state.flag(kSaxophoneGiven))
    trembleAt(0);
  else if (_state.flag(kNotePuzzleSteps) < kSteps)
    return moveOn();
  else if (_state.flag(kWindowAndFire) == kWindowShut)
    trembleAt(kAtWindow);
  else if (_state.flag(kWindowAndFire) == kWindowOpen)
    return moveOut();
  return false;
}

void NotePuzzle::trembleAt(uint8 rest) {
  if (++_position < rest + kStepLength) return;
  _position = rest;
  halt();
}

bool NotePuzzle::moveOn() {
  uint8 &steps = _state.flag(kNotePuzzleSteps);
  if (++_position < kStepLength * (steps + 1)) return false;
  ++steps;
  halt();
  return true;
}

bool NotePuzzle::moveOut() {
  if (_position < kOutside) {
    ++_position;
    return false;
  }
  _state.flag(kNotePuzzle) = kNotesSolved;
  _state.flag(kDiaryAvailable) = 1;
  halt();
  return true;
}

}  // namespace Kestravel
