// The items of the town. Where the game's data alone tell what a thing is, it is named after its part in the story.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora::TownItem {

enum : uint8 {
  kSecondAddition = 4,
  kDialAid = 7,
  kOtherHalfOfDidirsGift = 8,
  kBackDoorKey = 9,
  kWrench = 10,
  kStrap = 11,
  kDevicePartFitting = 12,
  kGiftForKevin = 13,
  kFuel = 14,
  kLighter = 15,
  kSafeFind = 17,
  kFirstFindAtJoshuas = 18,
  kSecondFindAtJoshuas = 19,
  kUpperStreetFind = 20,
  kPot = 21,
  kStrapTool = 22,
  kBucket = 23,
  kDevicePart = 24,
  kSecondDevicePart = 25,
  kThirdDevicePart = 26,
  kHalfOfDidirsGift = 27,
  kGiftForDidir = 28,
  kUnfinishedPart = 29,
  kWorkshopFrontFind = 30,
  kStrapFitting = 31,
  kFirstAddition = 32,
};

enum StrapState : uint8 { kStrapRefused = 1, kStrapReady = 2 };                    // item11State
enum DevicePartState : uint8 { kPartRaw, kPartWorked, kPartFitted };               // item24Worked
enum UnfinishedPartStage : uint8 { kBarePart, kPartWithAddition, kCompletePart };  // item29Stage

}  // namespace Kestravel::Velmora::TownItem
