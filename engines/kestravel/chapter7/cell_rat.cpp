/*
 * Moves the rat between its two holes by a 75 ms tick, and draws it only while it runs or sits in
 * the trap. _step counts the frames of the present run, and maybeRun() sets it back to 0 for each
 * new one.
 */
#include "chapter7/cell_rat.h"

#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint8 kRunOutFrames[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 17, 18, 19};
constexpr uint8 kRunHomeChunk = 7, kRunHomeFrames = 13, kTrappedFrame = 16;
constexpr int kTooNearX = 360;

}  // namespace

void CellRat::advance(uint32 ms) {
  for (unsigned ticks = _clock.consumeFrames(ms); ticks > 0; --ticks) tick();
}

void CellRat::tick() {
  switch (_place) {
  case kAtHome: return maybeRun(kRunningOut);
  case kAway: return maybeRun(kRunningHome);
  case kRunningOut:
    // The place changes as _step reaches 16, so drawRunning() never reads past the last entry, 15.
    if (++_step == std::size(kRunOutFrames)) _place = kAway;
    return;
  case kRunningHome:
    if (++_step == kRunHomeFrames) _place = kAtHome;
    return;
  // Nothing here leads out of these two places.
  case kTrapped:
  case kTaken: return;
  }
}

void CellRat::maybeRun(Place run) {
  if (!_scene.flag(kRatActive) || _scene.actorPose().x <= kTooNearX || !_scene.oneIn(100)) return;
  _place = run;
  _step = 0;
  _scene.ambience().playNoise(24, 25);
}

void CellRat::drawInTrap() const {
  if (_place == kTrapped) _scene.drawSprite(kChunk, kFrames, kTrappedFrame);
}

void CellRat::drawRunning() const {
  if (_place == kRunningOut) _scene.drawSprite(kChunk, kFrames, kRunOutFrames[_step]);
  if (_place == kRunningHome) _scene.drawSprite(kRunHomeChunk, kRunHomeFrames, _step);
}

}  // namespace Kestravel
