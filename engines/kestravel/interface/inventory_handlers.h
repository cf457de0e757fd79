// The numbers in the game's inventory tables that mean something to the interface.
#pragma once

#include "host/common/types.h"

namespace Kestravel::InventoryHandler {

enum : uint16 {
  kNone = 0,
  kAsksForPartner = 1,
  kOpenBriefcase = 66,
  kJoinForGarden = 68,
  kRevive = 81,
  kRevealHiddenObject = 89,
  kBanquetRemark = 108,
  kAssembleBody = 127,
  kHoldCeremony = 136,
  kStoneDoorRemark = 141,
  kOpenStoneDoor = 142,
  kMaceRemark = 144,
  kDistractFrancois = 178,
  kMinePassageRemark = 183,
  kMuseumRemark = 226,
  kRefuse = 231,
  kAlterWire = 239,
  kFirstOfRooms = 300,
  kTransformBeachObject = 310,
};

}  // namespace Kestravel::InventoryHandler
