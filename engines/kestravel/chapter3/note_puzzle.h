// The rules of the thing in the blind man's room that his top notes move. The saxophone drives it on step by step,
// and at last out of the open window, where it brings the diary within reach.
#pragma once

#include "core/gameplay_state.h"

namespace Kestravel {

enum : uint8 { kNotesUnknown, kNotesSpokenOf, kNotesSolved };  // kNotePuzzle
enum : uint8 { kWindowShut, kWindowOpen, kStrawBurns };        // kWindowAndFire

class NotePuzzle {
public:
  static constexpr uint8 kSteps = 9;

  explicit NotePuzzle(GameplayState &state) : _state(state), _position(kStepLength * state.flag(kNotePuzzleSteps)) {}

  uint8 position() const { return _position; }
  bool moving() const { return _moving; }

  void hearTopNote() { _moving = _state.flag(kNotePuzzle) != kNotesSolved; }
  void halt() { _moving = false; }  // the next note goes on from here
  bool tick();                      // true when the story has changed

private:
  static constexpr uint8 kStepLength = 3, kAtWindow = kSteps * kStepLength, kOutside = 41;

  void trembleAt(uint8 rest);
  bool moveOn();
  bool moveOut();

  GameplayState &_state;
  uint8 _position;
  bool _moving = false;
};

}  // namespace Kestravel
