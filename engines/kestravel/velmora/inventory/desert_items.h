// The items of the desert. Where the game's data alone tell what a thing is, it is named after its part in the story.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora::DesertItem {

enum : uint8 {
  kCloth = 1,
  kHatchTool = 2,
  kLiquid = 3,
  kHelmetFitting = 4,
  kAntsFind = 5,
  kHelmet = 6,
  kOddmentMate = 7,
  kOddment = 8,
  kStudTrick = 9,
  kLipstick = 10,
  kSecondLipstick = 11,
  kGrease = 12,
  kGreaseTool = 14,
  kGiftForZive = 15,
  kGreaseToolPart = 16,
  kJoinedOddments = 17,
  kLastGreaseToolPart = 18,
  kHangarFind = 19,
  kFavourTool = 20,
  kMechanismPart = 21,
  kTrickTool = 22,
  kHelmetFilling = 24,
  kWorkpiece = 25,
  kFittingTool = 26,
};

enum ClothState : uint8 { kClothDry, kClothWet, kClothDirty };
enum HelmetState : uint8 { kHelmetFitted = 1, kHelmetFilled, kHelmetStirred, kHelmetEmptied };
enum GiftStage : uint8 { kGiftAsFound, kGiftHalfDone, kGiftComplete };
enum GreaseToolStage : uint8 { kToolAsFound, kToolHalfDone, kToolComplete };
enum FavourToolState : uint8 { kFavourToolAsFound, kFavourToolReady, kFavourToolUsed };

}  // namespace Kestravel::Velmora::DesertItem
