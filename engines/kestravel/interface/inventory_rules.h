// What opening, looking at and combining inventory items does.
#pragma once

#include <array>

#include "core/story_flags.h"
#include "interface/inventory_media.h"

namespace Kestravel {

enum class InventoryEffect : uint8 {
  kHandler,  // hands a number to the scene or to the shared answers
  kExchange,
  kSuitcase,
  kMoney,
  kTape,
  kTravelMap,
  kPicture,
  kNextTool,
  kFoldTool,
};

// An item that no other rule combines with this one, but the game's own table does.
inline constexpr uint8 kAnyPartner = 255;

struct InventoryRule {
  uint8 owner, strip, item, with = 0;  // with 0: the verb alone
  InventoryEffect effect = InventoryEffect::kExchange;
  uint16 handler = 0;
  InventoryMediaId picture = {};
  std::array<uint8, 2> takes = {}, gives = {};
  StoryFlag needs = kNoFlag, sets = kNoFlag, clears = kNoFlag;
};

// The order of two items is free. `gameNumber` is what the game's own table has for the same click.
const InventoryRule *findInventoryRule(uint8 owner, uint8 strip, uint8 item, uint8 with, uint16 gameNumber);
bool hasCombiningRule(uint8 owner, uint8 item);

}  // namespace Kestravel
