#include "velmora/chapter3/desert_room.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint16 kFirstVisitCue = 0;

}  // namespace

void DesertRoom::visit(Site site, uint8 lines) {
  if (std::exchange(desert.visited[size_t(site)], 1)) return;
  for (uint8 line = 0; line < lines; ++line) say(kFirstVisitCue, line);
}

void DesertRoom::finishTask(uint8 &task) {
  task = 1;
  if (!_items.greasingDone || !_items.siteTaskDone || !_items.hangarTaskDone) return;
  sayStatic(174, 4);
  leaveRoom(Place::kZivesPlaceForTasksDone);
}

void DesertRoom::lookAtThing(uint16 cue, uint8 &state) {
  say(cue, state);
  if (state == kUntouched) state = kExamined;
}

Step DesertRoom::footstep(unsigned surface, uint8 volume, int x) {
  return [=, this] { _audio.playFootstep(surface, _random.getRandomBit(), volume, x); };
}

}  // namespace Kestravel::Velmora
