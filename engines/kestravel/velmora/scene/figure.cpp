/*
 * Moves a figure through numbered positions, one for each clock step. A state runs from its first
 * to its last position, then a weighted draw picks the next state. A move takes precedence over
 * this until it ends in the resting position, and settling leads back to the first state. The
 * states stay in the caller's table, which must outlive the figure.
 */
#include "velmora/scene/figure.h"

#include <algorithm>
#include <utility>

namespace Kestravel::Velmora {
namespace {

// With weights 3 and 1, a lot of 0 to 2 takes the first and 3 the second. The lot is below the
// total, so the loop stops inside the array.
const FigureState::Next *drawSuccessor(const FigureState &state, Common::RandomSource &random) {
  unsigned total = 0;
  for (const FigureState::Next &next : state.next) total += next.weight;
  if (!total) return nullptr;
  const FigureState::Next *next = state.next;
  for (unsigned lot = random.getRandomNumber(total - 1); lot >= next->weight; ++next) lot -= next->weight;
  return next;
}

}  // namespace

// At 80 ms a step, 200 ms give two steps, and the 40 ms left over count in the next call.
unsigned StepClock::steps(uint32 now) {
  constexpr uint32 kLongestGap = 1000;
  if (!_last || now - *_last > _ms + kLongestGap) _last = now;
  const unsigned count = (now - *_last) / _ms;
  *_last += count * _ms;
  return count;
}

Figure::Figure(FrameList frames, std::span<const FigureState> idle) : _frames(std::move(frames)), _idle(idle) {
  if (!idle.empty()) _rest = idle.front().first;
  rest();
}

void Figure::update(uint32 now, Common::RandomSource &random, const Reached &reached) {
  for (unsigned steps = _clock.steps(now); steps > 0; --steps)
    if (step(random) && reached) reached(_position);
}

// True: it has reached another position.
bool Figure::step(Common::RandomSource &random) {
  // A move or a settling under way still runs to its end before the talker holds still.
  if (_talking && !moving()) return false;
  if (_position != _last) {
    _position += _last > _position ? 1 : -1;
    return true;
  }
  if (std::exchange(_moving, false)) {
    rest();
    if (_settling) settle();
    return true;
  }
  if (!_state) return false;
  // Settling ignores the weights, so it can also leave a state that has no successor to draw.
  const FigureState::Next *next = _settling ? _state->next : drawSuccessor(*_state, random);
  if (!next) return false;
  enter(_idle[next->state]);
  if (_settling) settle();
  return true;
}

void Figure::enter(const FigureState &state) {
  _state = &state;
  _position = state.first;
  _last = state.last;
}

// Where no state begins at the resting position, _state stays null and the figure stands there.
void Figure::rest() {
  _state = nullptr;
  _position = _last = _rest;
  const auto state = std::ranges::find(_idle, _rest, &FigureState::first);
  if (state != _idle.end()) enter(*state);
}

void Figure::move(uint8 first, uint8 last, uint8 rest) {
  _position = first;
  _last = last;
  _rest = rest;
  _moving = true;
  _settling = false;
}

// Called during a move, it only notes the wish; step() calls it again once the move has ended.
void Figure::settle() {
  const bool settled = !_moving && _state && _state == _idle.data();
  if (settled) _rest = _state->first;
  _settling = _moving || (_state && !settled);
}

void Figure::pose(uint8 position) {
  _moving = _settling = false;
  _rest = position;
  rest();
}

void Figure::talk(bool on) {
  _talking = on;
  if (on && !moving()) rest();
}

unsigned Figure::frame(uint8 mouth) const {
  return _frames.frameAt(_position + (_position == _rest && !moving() ? mouth : 0));
}

}  // namespace Kestravel::Velmora
