/*
 * Runs a closing room as steps timed by one clock: start() and resume() go to step 0, and each
 * update() sets the time before the derived class advances.
 */
#include "velmora/presentation/presentation_scene.h"

#include <algorithm>

#include "velmora/state/save_state.h"

namespace Kestravel::Velmora {

bool VelmoraPresentationScene::load(uint16 room) {
  _room = room;
  return prepare();
}

void VelmoraPresentationScene::start(uint32 now) {
  _now = now;
  resume();
}

void VelmoraPresentationScene::update(uint32 now, int, bool) {
  _now = now;
  advance();
}

bool VelmoraPresentationScene::restoreState(uint32 now, bool entering) {
  if (!entering || _state.gameType != VelmoraGameType::kFull) return false;
  _now = now;
  return true;
}

void VelmoraPresentationScene::go(unsigned step) {
  _step = step;
  _stepStart = _now;
  enter(step);
}

// With `ms` 100, `most` 5 and `after` 200, a step time of 450 gives 2; from 700 on it stays 5.
int VelmoraPresentationScene::ticks(uint32 ms, uint32 most, uint32 after) const {
  return stepTime() > after ? std::min(most, (stepTime() - after) / ms) : 0;
}

}  // namespace Kestravel::Velmora
