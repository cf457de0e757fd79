// The items of the museum. Where the game's data alone tell what a thing is, it is named after its part in the story.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora::MuseumItem {

enum : uint8 {
  kCabinetFind = 5,
  kChamberPart = 6,
  kLeftInSwap = 7,
  kTakenInSwap = 8,
  kVarnish = 9,
  kKeypadAid = 10,
  kChamberProduct = 11,
  kVarnishedProduct = 12,
  kLureForZavur = 13,
  kMayanBowl = 14,
  kGiftForDivor = 15,
  kAnthropologyBook = 16,
  kKey = 17,
  kTankTool = 18,
  kCoffee = 19,
};

enum BowlState : uint8 { kBowlEmpty, kBowlFilled, kBowlWithCoffee };
enum ChamberStage : uint8 { kChamberUnused = 0, kPartGiven = 2, kPartJoined = 3, kChamberRun = 4 };

}  // namespace Kestravel::Velmora::MuseumItem
