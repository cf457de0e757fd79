/*
 * Steps the saloon doors forward through a loop of 71 frames until they rest, at frame 7 with the
 * player inside or 0 with him outside, and plays an effect on reaching frames 1 and 9.
 */
#include "velmora/chapter4/saloon_doors.h"

namespace Kestravel::Velmora {
namespace {

constexpr unsigned kFrames = 71, kShut = 0, kOpening = 1, kOpen = 7, kSwingingBack = 9;

}  // namespace

void SaloonDoors::update(uint32 now, bool inside, VelmoraAudio &audio, uint16 effect) {
  const unsigned restingFrame = inside ? kOpen : kShut;
  if (!_frame) _frame = restingFrame;
  // Frames only run forward, so coming in during the swing back, say at frame 40, starts again
  // from 0 instead of running on through 70.
  if (inside && *_frame > kOpen) _frame = kShut;
  for (unsigned steps = _clock.steps(now); steps > 0 && *_frame != restingFrame; --steps) {
    _frame = (*_frame + 1) % kFrames;
    if (_frame == kOpening) audio.playEffect(effect, 255, VelmoraAudio::kFigureChannel);
    if (_frame == kSwingingBack) audio.playEffect(effect + 1, 255, VelmoraAudio::kFigureChannel);
  }
}

}  // namespace Kestravel::Velmora
