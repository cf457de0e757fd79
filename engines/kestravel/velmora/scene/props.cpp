/*
 * Runs several animations that go by their own clocks. Each update() turns the time passed into
 * whole steps and takes them one at a time, so a long gap between calls does not skip a position
 * that has a sound or a choice. Figure follows a table of states, the next two classes have fixed
 * loops with random choices between them, and SaloonDoors runs round its frames until it reaches
 * the resting one.
 */
#include "velmora/scene/props.h"

#include <algorithm>
#include <utility>

#include "velmora/media/audio.h"

namespace Kestravel::Velmora {
namespace {

// Each successor gets as many lots as its weight: with 2, 0 and 5 the lots 0 and 1 take the first,
// 2 to 6 the third, and the second is passed over.
const FigureState::Next *drawSuccessor(const FigureState &state, Common::RandomSource &random) {
  unsigned total = 0;
  for (const FigureState::Next &next : state.next) total += next.weight;
  if (!total) return nullptr;
  const FigureState::Next *next = state.next;
  for (unsigned lot = random.getRandomNumber(total - 1); lot >= next->weight; ++next) lot -= next->weight;
  return next;
}

namespace didir {
// Positions of his three loops.
constexpr unsigned kFirstGesture = 0, kFirstGestureEnd = 62;
// The loops do not touch: step() jumps from 62 and from 121 to the idle loop, so the positions
// between them are not played.
constexpr unsigned kSecondGesture = 70, kSecondGestureSound = 79, kSecondGestureEnd = 121;
constexpr unsigned kIdle = 130, kIdleEnd = 165;
// Frames.
constexpr unsigned kSecondGestureFirst = 63, kSecondGestureLast = 104, kStill = 105, kAlmostStill = 106, kTalking = 107;
constexpr unsigned kMouths = 6, kChannel = 1;
}  // namespace didir

namespace vuvoz {
constexpr int kIdleSteps = 24, kPauseSteps = 12;
constexpr int kDrinkingSteps = 60, kFirstDrinking = 24, kLastDrinking = 49, kGlassTaken = 15, kGlassPutBack = 44;
constexpr int kFirstTurning = 50, kTurningSteps = 31;
}  // namespace vuvoz

namespace doors {
constexpr unsigned kFrames = 71, kShut = 0, kOpening = 1, kOpen = 7, kSwingingBack = 9;
}

}  // namespace

unsigned StepClock::steps(uint32 now) {
  constexpr uint32 kLongestGap = 1000;
  // A long pause is dropped and not made up for, so the animation does not race afterwards.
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
  // Each position is reported by itself, even when one call takes several steps.
  for (unsigned steps = _clock.steps(now); steps > 0; --steps)
    if (step(random) && reached) reached(_position);
}

// True: it has reached another position.
bool Figure::step(Common::RandomSource &random) {
  if (_talking && !moving()) return false;
  if (_position != _last) {
    _position += _last > _position ? 1 : -1;
    return true;
  }
  // A move shows its last position for a full step before the figure goes to rest.
  if (std::exchange(_moving, false)) {
    rest();
    if (_settling) settle();
    return true;
  }
  if (!_state) return false;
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

void Figure::rest() {
  _state = nullptr;
  _position = _last = _rest;
  // The search goes by first position, so a move can end in any state by resting where that state
  // begins.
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

void Figure::settle() {
  // Only the first state of the table counts as settled. Its first position then becomes the
  // resting one, where frame() adds the mouth.
  const bool settled = !_moving && _state && _state == _idle.data();
  if (settled) _rest = _state->first;
  _settling = _moving || (_state && !settled);
}

void Figure::pose(uint8 position) {
  // Breaks off a move or a settling, which would otherwise go on from the new position.
  _moving = _settling = false;
  _rest = position;
  rest();
}

void Figure::talk(bool on) {
  _talking = on;
  if (on && !moving()) rest();
}

unsigned Figure::frame(uint8 mouth) const {
  // The mouth shapes must follow the resting position in the list, since the shape is added before
  // the lookup.
  return _frames.frameAt(_position + (_position == _rest && !moving() ? mouth : 0));
}

void DidirAnimation::update(uint32 now, Common::RandomSource &random, VelmoraAudio &audio) {
  // setTalking() has no audio at hand, so the sound is stopped here, one update later.
  if (std::exchange(_fallingSilent, false)) audio.stopEffect(didir::kChannel);
  // The clock is read even while he talks, so the time of a speech does not turn into a burst of
  // steps.
  for (unsigned steps = _clock.steps(now); steps > 0 && !_talking; --steps) step(random, audio);
}

void DidirAnimation::step(Common::RandomSource &random, VelmoraAudio &audio) {
  using namespace didir;
  // A loop of 36 idle positions in his own room, 35 elsewhere. At its end a gesture follows one
  // time in five or one in ten, and each of the two is equally likely.
  if (_position == (_ownRoom ? kIdleEnd : kIdleEnd - 1)) {
    const bool gesture = random.getRandomNumber(_ownRoom ? 4 : 9) == 0;
    _position = !gesture ? kIdle : random.getRandomBit() ? kSecondGesture : kFirstGesture;
  } else {
    _position = _position == kFirstGestureEnd || _position == kSecondGestureEnd ? kIdle : _position + 1;
  }

  if (!_ownRoom) return;
  const bool finale = _chapter == Chapter::kFinale;
  if (_position == kSecondGestureSound) audio.playEffect(finale ? 64 : 80, 26, kChannel);
  // Tested at each idle step: the sound starts again only when the channel is quiet, so it waits
  // for the gesture's sound to end.
  if (_position >= kIdle && !audio.effectPlaying(kChannel)) audio.playEffect(finale ? 63 : 76, 153, kChannel, true);
}

// The position is kept, so an interrupted gesture goes on after the talk unless startIdle() is
// called.
void DidirAnimation::setTalking(bool on) {
  _talking = on;
  _fallingSilent = on && _ownRoom;
}

void DidirAnimation::startIdle() {
  _talking = false;
  _position = didir::kIdle;
}

unsigned DidirAnimation::frame(bool speaking, uint8 mouth) const {
  using namespace didir;
  if (_talking) return kTalking + (speaking ? mouth % kMouths : 0);
  if (_position <= kFirstGestureEnd) return _position;
  // Position 79 shows frame 72. Frame 104 is reached at position 111 and stays until 121.
  if (_position < kIdle) return std::min(kSecondGestureFirst + _position - kSecondGesture, kSecondGestureLast);
  const bool pausing = (_position >= 140 && _position <= 143) || (_position >= 155 && _position <= 158);
  return _ownRoom && !pausing ? kAlmostStill : kStill;
}

void VelmoraVuvozAnimation::update(uint32 now, bool talking, Common::RandomSource &random) {
  for (unsigned steps = _clock.steps(now); steps > 0; --steps) step(talking, random);
}

void VelmoraVuvozAnimation::step(bool talking, Common::RandomSource &random) {
  using namespace vuvoz;
  // Drinking is not broken off: he turns once it has led back to idle.
  if (talking && (_state == State::kIdle || _state == State::kPause)) return begin(State::kTurning);
  switch (_state) {
  case State::kIdle:
    if (++_step < kIdleSteps) break;
    begin(State::kPause);
    // 12, 24 or 36 steps, during which frame() shows picture 0.
    _pause = kPauseSteps * (1 + random.getRandomNumber(2));
    break;
  case State::kPause:
    if (++_step == _pause) begin(random.getRandomNumber(9) == 0 ? State::kDrinking : State::kIdle);
    break;
  case State::kDrinking:
    if (++_step == kDrinkingSteps) begin(State::kIdle);
    break;
  case State::kTurning:
    // Counts up while he talks and down afterwards, so talk that begins again on the way back
    // turns him round from where he is. Below 0 he is back at idle.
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
  using namespace vuvoz;
  switch (_state) {
  case State::kIdle: return _step;
  // Up and down again: step 10 shows 34, steps 25 to 34 stay at 49, and step 59 is back at 24.
  case State::kDrinking: return std::min(kLastDrinking, kFirstDrinking + std::min(_step, kDrinkingSteps - 1 - _step));
  // Turning shows 50 to 81; the mouth is added only when he has turned fully.
  case State::kTurning: return kFirstTurning + _step + (_step == kTurningSteps ? mouth : 0);
  default: return 0;
  }
}

bool VelmoraVuvozAnimation::holdsGlass() const {
  // Steps 15 and 44 both show frame 39, so the glass goes and comes back at the same picture.
  return _state == State::kDrinking && _step >= vuvoz::kGlassTaken && _step < vuvoz::kGlassPutBack;
}

void SaloonDoors::update(uint32 now, bool inside, VelmoraAudio &audio, uint16 effect) {
  using namespace doors;
  const unsigned restingFrame = inside ? kOpen : kShut;
  // On the first call the doors are already at rest, without a swing or a sound.
  if (!_frame) _frame = restingFrame;
  // Doors still swinging shut start again from 0, so they open with their sound and need not
  // finish the round first.
  if (inside && *_frame > kOpen) _frame = kShut;
  for (unsigned steps = _clock.steps(now); steps > 0 && *_frame != restingFrame; --steps) {
    // The frames only count up. From open, the way to shut is 8, 9 and on to 70, then 0.
    _frame = (*_frame + 1) % kFrames;
    if (_frame == kOpening) audio.playEffect(effect, 255, 0);
    if (_frame == kSwingingBack) audio.playEffect(effect + 1, 255, 0);
  }
}

}  // namespace Kestravel::Velmora
