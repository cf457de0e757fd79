// The names of the inventory items. The two characters number theirs independently; each list is in ascending order.
#pragma once

#include "host/common/types.h"

namespace Kestravel {

namespace DuzItem {
enum : uint8 {
  kWallet = 1,
  kRevivalTool = 5,
  kRecorder = 9,
  kRevealingTool = 10,  // uncovers the hidden object of scene 3040
  kMagneticPillboxWithDrink = 11,
  kPillboxWithDrink = 12,
  kMagneticPillbox = 13,
  kPills = 14,
  kPillbox = 15,
  kTigerBait = 17,
  kFirstCeremonyObject = 18,
  kSlimmingTreatment = 21,
  kSuitcase = 25,
  kWaterContainer = 26,
  kCord = 27,
  kBalloon = 28,
  kPackage = 29,
  kMachinePart = 31,
  kSkullcracker = 32,
  kPocketPaper = 33,
  kBrain = 37,
  kSphinxBaseOpener = 38,
  kRevivalDevice = 39,
  kMoney = 41,
  kSecondCeremonyObject = 42,
  kSeed = 43,
  kFlower = 44,
  kMultiTool = 45,
  kRaStaff = 47,
  kFirstBodyPart = 48,
  kMace = 49,
  kDiary = 51,
  kLever = 53,
  kSaltShaker = 54,
  kDowsingRod = 55,
  kCabinSerumDose = 56,
  kMagnet = 58,
  kFullPillbox = 59,
  kLamp = 60,
  kRope = 61,
  kSerumDose = 62,
  kSecondBodyPart = 66,
  kBottle = 67,
  kGumDrop = 68,
  kSteak = 69,
  kStraw = 70,
  kPlank = 71,
  kDeckOfCards = 72,
  kSock = 73,
  kThirdBodyPart = 76,
  kGasBalloon = 77,
  kRock = 78,
  kAviatorCap = 79,
  kShovel = 80,
  kBook = 81,
  kFullWaterContainer = 82,
  kUnderpants = 83,
  kMirror = 85,
  kTongs = 86,
  kOtherSerumDose = 87,
  kStudioFind = 88,
  kMagnifier = 90,
  kZarizDeskItem = 91,
  kSaxophone = 92,
  kBeachSerumDose = 93,
  kWire = 95,
  kPaintCan = 96,
  kRat = 100,
  kEnvelope = 105,
  kTravelMap = 106,
  kLongRope = 107,
  kBeachObject = 108,
};
}

namespace ZuzItem {
enum : uint8 {
  kJoinedFinds = 6,  // of kCorridorFind and kHallFind; without it Zuz does not approach Vavizuzu
  kCorridorFind = 8,
  kVavizuzusGift = 9,
  kBone = 11,
  kBowlFind = 12,
  kPunch = 13,  // drawn with kBowlFind
  kHallFind = 15,
  kCloakroomFind = 16,
  kKey = 17,
  kSideRoomFind = 19,
  kRat = 22,
  kMultiTool = 26,
  kBriefcase = 33,
  kBriefcaseFind = 34,
};
}

inline constexpr uint8 kFrankensteinPartItems[] = {DuzItem::kFirstBodyPart, DuzItem::kSecondBodyPart,
                                                   DuzItem::kThirdBodyPart};  // in the order they are given
inline constexpr uint8 kSerumDoseItems[] = {DuzItem::kGumDrop, DuzItem::kSerumDose, DuzItem::kCabinSerumDose,
                                            DuzItem::kBeachSerumDose, DuzItem::kOtherSerumDose};

}  // namespace Kestravel
