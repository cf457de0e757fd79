/*
 * Replaces a hotspot's script answers with those of the last row matching its id and the item, or
 * with empty ones; other answers stay.
 */
#include "velmora/chapter2/museum.h"

namespace Kestravel::Velmora {

void answerAsInDemo(HotspotView &spot, uint8 item, std::initializer_list<DemoAnswer> rows) {
  DemoAnswer found{spot.id};
  for (const DemoAnswer &row : rows)
    if (row.id == spot.id && row.item == item) found = row;
  if (std::holds_alternative<Script>(spot.look.answer)) spot.look.answer = found.look;
  if (std::holds_alternative<Script>(spot.use.answer)) spot.use.answer = found.use;
}

}  // namespace Kestravel::Velmora
