#include "velmora/chapter6/sushi_at_desk.h"

namespace Kestravel::Velmora {
namespace {

// clang-format off
const FrameList kFrames{
    {0, 35}, times(4, {10}),
    {9, 0}, times(10, {0}),
    {36, 58}, times(8, {58}), {59, 63}, {58, 63}, times(8, {58}),
    {65, 79}, times(5, {10}),
    {81, 146}, {96, 81}, times(8, {10}),
    {147, 166}, times(2, {166, 171}), times(8, {166}),
    {165, 147}, {10},
};

// Of kFrames, by state.
constexpr struct {
  unsigned first, last;
} kPositions[] = {
    {0, 10}, {10, 36}, {40, 49}, {49, 49}, {60, 82}, {90, 90}, {110, 124}, {130, 213}, {220, 239}, {240, 240},
    {260, 278},
};
// clang-format on

constexpr unsigned kFirstKey = 12;  // a position
constexpr uint16 kTypingSound = 44;

}  // namespace

void SushiAtDesk::update(uint32 now) {
  for (unsigned steps = _clock.steps(now); steps > 0; --steps) step();
}

void SushiAtDesk::turnToPlayer() {
  if (_state == kOnPhone) begin(kFromPhone);
  if (_state != kFacingPlayer) _target = kFacingPlayer;
}

void SushiAtDesk::turnToPhone() {
  if (_state == kFacingPlayer) returnToComputer();
  if (_state != kOnPhone) _target = kOnPhone;
}

void SushiAtDesk::step() {
  if (_position == kPositions[_state].last) return goOn();
  if (++_position == kFirstKey) _audio.playEffect(kTypingSound, 178, VelmoraAudio::kFigureChannel);
}

void SushiAtDesk::goOn() {
  switch (_state) {
  case kSettling:
  case kBackToComputer:
  case kLongGesture: return begin(kTyping);
  case kTyping: return goOnAfterTyping();
  case kLeaningBack: return begin(kLeanedBack);
  case kLeanedBack:
    if (moving() || _random.getRandomNumber(49) == 0) begin(kSettling);
    return;
  case kToPlayer: return begin(kFacingPlayer);
  case kToPhone: return begin(kOnPhone);
  case kFromPhone: return begin(kToPlayer);
  case kFacingPlayer:
  case kOnPhone: return;
  }
}

void SushiAtDesk::goOnAfterTyping() {
  if (moving()) return begin(_target == kFacingPlayer ? kToPlayer : kToPhone);
  if (_random.getRandomNumber(4) != 0) return;
  constexpr State kPastimes[] = {kLeaningBack, kTyping, kLongGesture};
  begin(kPastimes[_random.getRandomNumber(2)]);
  if (_state == kTyping) ++_position;  // its last frame is also its first
}

void SushiAtDesk::begin(State state) {
  _state = state;
  _position = kPositions[state].first;
  if (_target == state) _target.reset();
}

unsigned SushiAtDesk::frame(uint8 mouth) const {
  return kFrames.frameAt(_position + (_state == kFacingPlayer || _state == kOnPhone ? mouth : 0));
}

unsigned SushiAtDesk::screenFrame(uint32 now) const {
  if (_state == kLongGesture) return 426 + now / 160 % 348;
  if (_state != kToPlayer && _state != kFacingPlayer) return now / kClipFrameTime % 146;
  constexpr unsigned kFirst = 774, kSwing = 178;
  return kFirst + forthAndBack(now / kClipFrameTime, kSwing);
}

}  // namespace Kestravel::Velmora
