/*
 * Marks a site visited before speaking, so its arrival lines run once, and tests all three task
 * flags after each task, whatever their order.
 */
#include "velmora/chapter3/desert_room.h"

namespace Kestravel::Velmora {

void DesertRoom::visit(Site site, uint8 lines) {
  if (std::exchange(desert.visited[size_t(site)], 1)) return;
  for (uint8 line = 0; line < lines; ++line) say(kArriving, line);
}

void DesertRoom::finishTask(uint8 &task) {
  task = 1;
  if (!_items.greasingDone || !_items.siteTaskDone || !_items.hangarTaskDone) return;
  sayStatic(174, 4);
  leaveRoom(Place::kZivesPlaceForTasksDone);
}

}  // namespace Kestravel::Velmora
