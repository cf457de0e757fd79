/*
 * Runs Didir's figure as one position on a single line of loops, moved on by clock steps and
 * turned into a frame when drawn. A gesture leads back to idling, and the next gesture is drawn at
 * the end of the idle loop. Talking freezes the position, so he later goes on where he stopped
 * unless startIdle() is called.
 */
#include "velmora/chapter4/didir.h"

#include <algorithm>
#include <utility>

namespace Kestravel::Velmora {
namespace {

// Positions of his three loops.
constexpr unsigned kFirstGesture = 0, kFirstGestureEnd = 62;
// Its 52 positions share 42 frames: position 70 shows frame 63, 111 shows 104, and 112 to 121 hold
// 104.
constexpr unsigned kSecondGesture = 70, kSecondGestureSound = 79, kSecondGestureEnd = 121;
constexpr unsigned kIdle = 130, kIdleEnd = 165;
// Frames.
constexpr unsigned kSecondGestureFirst = 63, kSecondGestureLast = 104, kAlmostStill = 106;

}  // namespace

void DidirAnimation::update(uint32 now, Common::RandomSource &random, VelmoraAudio &audio) {
  if (std::exchange(_fallingSilent, false)) audio.stopEffect(kChannel);
  for (unsigned steps = _clock.steps(now); steps > 0 && !_talking; --steps) step(random, audio);
}

void DidirAnimation::step(Common::RandomSource &random, VelmoraAudio &audio) {
  if (_position == (_ownRoom ? kIdleEnd : kIdleEnd - 1)) {
    // The bound is inclusive: a gesture comes up once in 5 idle loops in his own room, once in 10
    // elsewhere.
    const bool gesture = random.getRandomNumber(_ownRoom ? 4 : 9) == 0;
    _position = !gesture ? kIdle : random.getRandomBit() ? kSecondGesture : kFirstGesture;
  } else {
    _position = _position == kFirstGestureEnd || _position == kSecondGestureEnd ? kIdle : _position + 1;
  }

  if (!_ownRoom) return;
  const bool finale = _chapter == Chapter::kFinale;
  if (_position == kSecondGestureSound) audio.playEffect(finale ? 64 : 80, 26, kChannel);
  // The looping effect waits until the gesture's sound on the same channel has ended, and isn't
  // restarted at each step.
  if (_position >= kIdle && !audio.effectPlaying(kChannel)) audio.playEffect(finale ? 63 : 76, 153, kChannel, true);
}

void DidirAnimation::setTalking(bool on) {
  _talking = on;
  // There is no audio at hand here, so the stop is left to update(). Switching talk off before
  // that update cancels it.
  _fallingSilent = on && _ownRoom;
}

void DidirAnimation::startIdle() {
  _talking = false;
  _position = kIdle;
}

unsigned DidirAnimation::frame(bool speaking, uint8 mouth) const {
  if (_talking) return kTalking + (speaking ? mouth % kMouths : 0);
  if (_position <= kFirstGestureEnd) return _position;
  if (_position < kIdle) return std::min(kSecondGestureFirst + _position - kSecondGesture, kSecondGestureLast);
  const bool pausing = (_position >= 140 && _position <= 143) || (_position >= 155 && _position <= 158);
  return _ownRoom && !pausing ? kAlmostStill : kStill;
}

}  // namespace Kestravel::Velmora
