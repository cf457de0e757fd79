/*
 * Turns elapsed milliseconds into frames of the stud's moves and reports blows and the ends of
 * moves; provoke() starts the count afresh, and a later advance() carries the move on or picks
 * another.
 */
#include "velmora/chapter3/stud.h"

#include <algorithm>
#include <utility>

namespace Kestravel::Velmora {
namespace {

constexpr unsigned kMovesOfProvocation = 5;

// clang-format off
const FrameList kIdle{
    {0, 55}, times(20, {55}), {56, 92}, times(17, {92}), {91, 55}, times(20, {55}), {54, 52}, {99, 150}, times(18, {150}),
};
// clang-format on

}  // namespace

unsigned Stud::idleFrame(uint32 now) { return kIdle.frameAt(now / kClipFrameTime % kIdle.frames().size()); }

void Stud::provoke() {
  *this = {};
  begin(0);
}

void Stud::begin(unsigned move) {
  _move = move;
  _frame = kMoves[move].first;
  _moving = true;
}

Stud::Event Stud::advance(uint32 ms, Common::RandomSource &random) {
  // Adds 1 to 3 to the last of the four moves, so the same one cannot follow itself: after move 3
  // comes 0, 1 or 2.
  if (!_moving) begin((_move + 1 + random.getRandomNumber(std::size(kMoves) - 2)) % std::size(kMoves));
  Event event = Event::kNone;
  for (_time += ms; _moving && _time >= kClipFrameTime; _time -= kClipFrameTime) {
    // The last frame keeps its full time before the move ends, and time left over counts for the
    // next move.
    _moving = _frame < kMoves[_move].last;
    if (_moving && std::ranges::count(kBlows, ++_frame)) event = Event::kBlow;
  }
  if (_moving) return event;
  return ++_movesMade == kMovesOfProvocation ? Event::kLastMoveOver : Event::kMoveOver;
}

FrameRun Stud::takeRestOfMove() {
  _moving = false;
  return {std::exchange(_frame, kMoves[_move].last), kMoves[_move].last};
}

}  // namespace Kestravel::Velmora
