// The one-byte fields of the second game's records, by name.
#pragma once

#include "velmora/state/save_state.h"

namespace Kestravel::Velmora {

// Calls visit("town.dialPosition", field, highest) for all fields of the lists. The state may be const.
template <class State, class Visit>
void forEachField(State &state, Visit visit) {
  // clang-format off
#define FIELD(name, highest) visit(prefix + #name, record.name, highest);
#define RECORD(FIELDS, member) { auto &record = state.member; const Common::String prefix = #member "."; FIELDS(FIELD) }
  RECORD(VELMORA_SHACK, shack)       RECORD(VELMORA_ROOM_STATE, roomState)
  RECORD(VELMORA_HOSPITAL, hospital) RECORD(VELMORA_HOSPITAL_ITEMS, hospitalItems)
  RECORD(VELMORA_MUSEUM, museum)     RECORD(VELMORA_MUSEUM_ITEMS, museumItems)
  RECORD(VELMORA_DESERT, desert)     RECORD(VELMORA_DESERT_ITEMS, desertItems)
  RECORD(VELMORA_TOWN, town)         RECORD(VELMORA_TOWN_ITEMS, townItems)
  RECORD(VELMORA_HOPI, hopi)         RECORD(VELMORA_HOPI_ITEMS, hopiItems)
  RECORD(VELMORA_FINALE, finale)     RECORD(VELMORA_FINALE_ITEMS, finaleItems)
#undef RECORD
#undef FIELD
  // clang-format on
}

}  // namespace Kestravel::Velmora
