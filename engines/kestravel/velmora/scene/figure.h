// Characters and things that move by themselves, beside a room's script.
#pragma once

#include <functional>
#include <optional>
#include <span>

#include "host/common/random.h"
#include "velmora/scene/frames.h"

namespace Kestravel::Velmora {

// Whole steps of elapsed play time. The first call starts the clock; a gap above one second starts it anew.
class StepClock {
public:
  explicit StepClock(uint32 ms = kClipFrameTime) : _ms(ms) {}

  unsigned steps(uint32 now);

private:
  uint32 _ms;
  std::optional<uint32> _last;
};

// Positions of the frame table, counting down when last < first. Without a successor the last one stays.
struct FigureState {
  struct Next {
    uint8 state, weight;
  };

  uint8 first, last;
  Next next[4];
};

// A character with an idle machine, which begins in its first state. Without frames a position is its frame.
class Figure {
public:
  using Reached = std::function<void(unsigned position)>;

  Figure() : Figure({}, {}) {}
  explicit Figure(std::span<const FigureState> idle) : Figure({}, idle) {}
  Figure(FrameList frames, std::span<const FigureState> idle);

  void update(uint32 now, Common::RandomSource &random, const Reached &reached = {});
  // Once, then it rests at position `rest`; idle goes on from the state that begins there, if there is one.
  void move(uint8 first, uint8 last, uint8 rest);
  // Each state goes on to its first successor, until the first state is reached.
  void settle();
  void pose(uint8 position);  // rests there at once
  bool moving() const { return _moving || _settling; }
  void talk(bool on);  // on: back to the resting position, no idle steps
  unsigned position() const { return _position; }
  unsigned frame(uint8 mouth = 0) const;  // at rest the mouth shape is added to the position

private:
  bool step(Common::RandomSource &random);
  void enter(const FigureState &state);
  void rest();

  FrameList _frames;
  std::span<const FigureState> _idle;
  const FigureState *_state = nullptr;
  StepClock _clock;
  uint8 _position = 0, _last = 0, _rest = 0;
  bool _moving = false, _settling = false, _talking = false;
};

}  // namespace Kestravel::Velmora
