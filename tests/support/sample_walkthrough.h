// What the written walk-through of the first game tells of an action: the items it takes, and whether it leads on.
#pragma once

#include <set>

#include "host/common/types.h"

struct WalkthroughAction {
  std::set<Common::String> items;  // "BowlFind" for drawPunch, "" for what is done with empty hands
  bool leadsOut = false;           // another room comes next
};
WalkthroughAction inWalkthrough(const Common::String &action);
