// Reads from the resident archive what each verb and each pair of items does in a character's inventory.
#pragma once

#include "core/gameplay_state.h"

namespace Kestravel {

// Sets kInventoryTablesLoaded; false after a warning.
bool loadInventoryActionTables(GameplayState &state, uint8 owner);

}  // namespace Kestravel
