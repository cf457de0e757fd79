/*
 * Animates Zariz at her desk as a small state machine with a 75 ms tick. From rest she blinks,
 * fidgets or puts her magnifier down; then she looks away for some rounds, and takes it up again
 * or, if it has gone, searches for it. Her position is kept only in the layer's frame, while
 * _doing says which stretch of positions she is in and _repeats how often to linger or loop.
 * Scripts must hold her before they drive the layer themselves.
 */
#include "chapter6/zariz.h"

#include <utility>

#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint8 kFrames[] = {0,  1,  1,  2,  3,  4,  5,  4,  3,  2,  1,  0,  9,  10, 11, 12, 12, 13, 14, 15, 16, 11, 10,
                             9,  0,  9,  10, 11, 12, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 22, 21, 20, 18, 17,
                             12, 11, 10, 9,  0,  21, 20, 29, 30, 31, 32, 33, 34, 35, 36, 37, 36, 35, 34, 33, 32, 31, 32,
                             33, 34, 35, 36, 37, 38, 39, 40, 41, 42, 0,  6,  7,  8,  81, 81, 82, 83, 84, 85, 8,  7,  6,
                             0,  56, 57, 58, 58, 60, 61, 62, 63, 64, 65, 66, 67, 68, 69, 70, 71, 72, 73, 74, 0,  43, 44,
                             45, 46, 47, 48, 49, 50, 51, 52, 53, 54, 55, 54, 53, 52, 51, 76, 77, 78, 79, 80};

// clang-format off
enum : uint8 {  // positions
  kRest, kBlink,
  kFidgetBegins = 2, kFidgetLingers = 6, kFidgetEnds = 11,
  kPutDownBegins = 25, kMagnifierLies = 31, kPutDownEnds = 34,
  kLookAwayBegins = 35, kLookAwayEnds = 41,
  kTakeUpBegins = 42, kMagnifierLifted = 44, kTakeUpEnds = 50,
  kSearchBegins = 51, kSearchEnds = 79,
};
// clang-format on

}  // namespace

SceneLayerSpec Zariz::layer() { return {SceneAnimationStratum::kTop, 12, 86, kFrames}; }

void Zariz::advance(uint32 ms) {
  // The time is dropped here, not saved up, so she does not rush to catch up after a line or a
  // script.
  if (_held || _scene.isPrimarySpeaking() || !_scene.layers().layerVisible(kLayer)) return;
  for (unsigned ticks = _clock.consumeFrames(ms); ticks > 0; --ticks) step();
}

void Zariz::step() {
  const uint8 now = position(), next = now + 1;
  switch (_doing) {
  case kResting: return stepResting();
  case kFidgeting:
    // She stays on this position for one more tick per repeat. With _repeats at 3 it shows for
    // four ticks, or 300 ms.
    if (now == kFidgetLingers && _repeats > 0) return begin(kFidgeting, now, _repeats - 1);
    if (now >= kFidgetEnds) return begin(kResting, kRest);
    break;
  case kPuttingMagnifierDown:
    if (now >= kPutDownEnds) return begin(kLookingAway, kLookAwayBegins, 1 + _scene.random(4));
    if (next == kMagnifierLies) setMagnifierDown(true);
    break;
  case kLookingAway:
    if (now < kLookAwayEnds) break;
    if (_repeats > 0) return begin(kLookingAway, kLookAwayBegins, _repeats - 1);
    // loseMagnifier() clears the flag while she looks away, and that alone sends her searching.
    return _magnifierDown ? begin(kTakingMagnifierUp, kTakeUpBegins) : begin(kSearching, kSearchBegins);
  case kTakingMagnifierUp:
    if (now >= kTakeUpEnds) return begin(kResting, kRest);
    if (next == kMagnifierLifted) setMagnifierDown(false);
    break;
  case kSearching:
    if (now >= kSearchEnds) return rest();
    break;
  }
  show(next);
}

void Zariz::stepResting() {
  // A blink ends here on the next tick. The draws below run in turn, each reached only if those
  // before it failed.
  if (position() != kRest) return show(kRest);
  if (_scene.oneIn(15)) return show(kBlink);
  if (_scene.oneIn(30)) return begin(kFidgeting, kFidgetBegins, 2 + _scene.random(9));
  if (_scene.oneIn(50)) begin(kPuttingMagnifierDown, kPutDownBegins);
}

void Zariz::rest() {
  begin(kResting, kRest);
  setMagnifierDown(false);
}

bool Zariz::play(const AnimationFrameRange &range) {
  // The earlier hold is put back, so a script that already holds her still does so afterwards.
  const bool wasHeld = std::exchange(_held, true);
  const bool played = _scene.playAnimationFrames(kLayer, range);
  _held = wasHeld;
  return played;
}

bool Zariz::isBehindDesk() const {
  const uint8 sprite = _scene.layers().layer(kLayer).descriptorIndex();
  // These are sprites, not positions. Her own positions, 0 to 79, show none of them, so this is
  // true only when a script has moved her.
  return _scene.layers().layerVisible(kLayer) && (sprite == 8 || (sprite >= 45 && sprite <= 55) || sprite >= 76);
}

void Zariz::setMagnifierDown(bool down) {
  // The hotspots and patches are refreshed only on a real change.
  if (std::exchange(_magnifierDown, down) != down) _scene.applySceneStateToHotspotsAndPatches();
}

void Zariz::keepLookingAway() { show(position() < kLookAwayEnds ? position() + 1 : kLookAwayBegins); }

void Zariz::loseMagnifier() {
  _clock.accumulated = 0;
  // She looks away for three more rounds after the present one, 7 positions or 525 ms each, before
  // she starts to search.
  _repeats = 3;
  setMagnifierDown(false);
}

void Zariz::begin(Doing doing, uint8 position, unsigned repeats) {
  _doing = doing;
  _repeats = repeats;
  show(position);
}

uint8 Zariz::position() const { return _scene.layers().layerFrame(kLayer); }

void Zariz::show(uint8 position) { _scene.layers().setLayerFrame(kLayer, position); }

}  // namespace Kestravel
