// The stud of the hangar: his long idle loop, and the five moves that he makes when he is provoked.
#pragma once

#include "host/common/random.h"
#include "velmora/scene/frames.h"

namespace Kestravel::Velmora {

class Stud {
public:
  enum class Event : uint8 { kNone, kBlow, kMoveOver, kLastMoveOver };

  static constexpr FrameRun kMoves[] = {{0, 19}, {21, 40}, {42, 71}, {72, 88}};
  static constexpr int kBlows[] = {9, 32, 70, 84};  // frames of the moves

  static unsigned idleFrame(uint32 now);

  void provoke();  // he begins with the first move
  void begin(unsigned move);
  // Without a move he begins one, never the last one again.
  Event advance(uint32 ms, Common::RandomSource &random);
  FrameRun takeRestOfMove();  // for the script to play; the move counts as over

  bool moving() const { return _moving; }
  unsigned frame() const { return _frame; }  // a move's last until the next begins
  unsigned movesMade() const { return _movesMade; }

private:
  unsigned _move = 0, _movesMade = 0;
  int _frame = 0;
  uint32 _time = 0;  // ms at this frame
  bool _moving = false;
};

}  // namespace Kestravel::Velmora
