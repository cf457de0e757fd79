// The items of the hospital. Where the game's data alone tell what a thing is, it is named after its part in the story.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora::HospitalItem {

enum : uint8 {
  kWardFind = 5,
  kPatientsChart = 6,
  kDecoyPart = 7,
  kClueCompanion = 8,
  kFilledSyringe = 9,
  kNeverFound = 10,
  kChartPen = 11,
  kWig = 12,
  kGlass = 13,
  kSecondDecoyPart = 14,
  kSyringe = 15,
  kBlankChart = 16,
  kHead = 17,
  kSyringeFilling = 18,
  kClue = 19,
};

enum Water : uint8 { kGlassEmpty, kGlassFull, kGlassUsed };

}  // namespace Kestravel::Velmora::HospitalItem
