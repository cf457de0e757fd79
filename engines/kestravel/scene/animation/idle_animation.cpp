/*
 * Moves idle figures on by elapsed time or by ticks. The table-driven one runs each state from its
 * first position to its last, then repeats it, follows a random chance or goes on to the next
 * state, and tells its listener about entries and sounds. A script can hold it at once or let it
 * settle, which follows the plain next links until the chosen state is reached. The pair of
 * figures is simpler: one fidgets for a random number of ticks, then the other.
 */
#include "scene/animation/idle_animation.h"

#include <utility>

namespace Kestravel {

static bool isRest(const IdleState &state) { return state.first == state.last; }

RandomIdleAnimation::RandomIdleAnimation(std::span<const IdleState> states, uint16 millis, IdleListener listener)
    : _states(states), _millis(millis), _listener(std::move(listener)), _position(states[0].first) {}

uint8 RandomIdleAnimation::advance(uint32 ms, Common::RandomSource &random) {
  if (!_held) _accumulated += ms;
  while (!_held) {
    const uint32 period = _states[_state].millis ? _states[_state].millis : _millis;
    if (period == 0 || _accumulated < period) break;
    // Entering a state clears the accumulated time, so the remainder is kept aside and put back.
    // The period is looked up again each time round, since a tick may change the state.
    const uint32 left = _accumulated - period;
    tick(random);
    _accumulated = left;
  }
  return _position;
}

void RandomIdleAnimation::tick(Common::RandomSource &random) {
  const IdleState &state = _states[_state];
  if (_position != state.last) return moveTo(_position + (state.first < state.last ? 1 : -1));
  // Tests whether a target is set, not its value: state 0 is a valid target.
  if (_settlesIn) return _state == _settlesIn ? hold() : enter(state.next);

  // Tried in table order, and the first hit wins. A resting state gets here on each tick, a moving
  // one only at the end of a run.
  for (const IdleChance &chance : state.chances)
    if (chance.oneIn && random.getRandomNumber(chance.oneIn - 1) == 0) return enter(chance.next);

  // The run just finished is counted: a draw of 3 drops to 2 and then 1, each giving a repeat, and
  // leaves at 0.
  if (_runsLeft == 0)
    _runsLeft = std::max(1u, state.loops + (state.moreLoops ? random.getRandomNumber(state.moreLoops) : 0));
  if (--_runsLeft > 0) return moveTo(state.first);
  // A rest that leads to itself is not entered again, or its listener would hear of an entry over
  // and over.
  if (state.next != _state || !isRest(state)) enter(state.next);
}

// The old sound ends before the state changes, because the listener is told of the current state.
// Entering the same state again lets a looping sound run on.
void RandomIdleAnimation::enter(uint8 state) {
  if (state != _state) endSound();
  _state = state;
  if (_settlesIn) _settlesIn = restAhead();  // the old one may not lie on this way
  _runsLeft = _accumulated = 0;
  if (_states[state].soundAt == 0) startSound();
  moveTo(_states[state].first);
  tell(IdleEvent::kEntered);
}

void RandomIdleAnimation::hold() {
  endSound();
  _held = true;
  _settlesIn.reset();
}

// The hold is lifted first, since a held figure starts no sound.
void RandomIdleAnimation::resume(uint8 state) {
  _held = false;
  _settlesIn.reset();
  enter(state);
}

void RandomIdleAnimation::settle() {
  if (_held) return;
  _settlesIn = restAhead();
  if (_state == _settlesIn && isRest(_states[_state])) hold();
}

// The rest in which the figure would stay; failing that the first one it passes, or else the state it is in.
uint8 RandomIdleAnimation::restAhead() const {
  // The hop limit ends the search where the links form a circle.
  std::optional<uint8> passed;
  uint8 state = _state;
  for (size_t hops = 0; hops < _states.size(); ++hops, state = _states[state].next) {
    if (!isRest(_states[state])) continue;
    if (_states[state].next == state) return state;
    if (!passed) passed = state;
  }
  return passed.value_or(_state);
}

// A settling figure is held here, as its target is a number in the old table. The sound must end
// while the old states are still in place.
void RandomIdleAnimation::changeTable(std::span<const IdleState> states, uint16 millis) {
  if (_settlesIn) hold();
  endSound();
  _states = states;
  _millis = millis;
  enter(0);
}

// A sound at position 0 is left to `enter`, so it starts once on entry and not with each repeat.
void RandomIdleAnimation::moveTo(uint8 position) {
  _position = position;
  if (position != 0 && position == _states[_state].soundAt) startSound();
}

void RandomIdleAnimation::startSound() {
  if (_states[_state].sound == 0 || _soundLoops || _held) return;
  _soundLoops = _states[_state].soundLoops;
  tell(IdleEvent::kSoundStarts);
}

void RandomIdleAnimation::endSound() {
  if (std::exchange(_soundLoops, false)) tell(IdleEvent::kSoundEnds);
}

void RandomIdleAnimation::tell(IdleEvent event) const {
  if (_listener) _listener(_states[_state], event);
}

AlternatingRandomFramePair::AlternatingRandomFramePair(uint8 baseA, uint8 baseB, bool secondBegins)
    : _bases{baseA, baseB}, _frames(_bases), _secondBegins(secondBegins), _moving(secondBegins) {}

void AlternatingRandomFramePair::reset(uint8 phase, uint8 ticks) {
  // Phase 0 gives the turn to the figure that begins, any other phase to its partner.
  _moving = (phase != 0) != _secondBegins;
  _ticksLeft = ticks;
  _frames = _bases;
}

void AlternatingRandomFramePair::advance(Common::RandomSource &random) {
  if (_ticksLeft > 0) {
    --_ticksLeft;
    _frames[_moving] = _bases[_moving] + random.getRandomNumber(3);
    return;
  }
  _moving = !_moving;
  _frames[_moving] = _bases[_moving];
  _ticksLeft = randomPhaseTicks(random);
}

uint8 AlternatingRandomFramePair::randomPhaseTicks(Common::RandomSource &random) {
  return 10 + random.getRandomNumber(24);
}

}  // namespace Kestravel
