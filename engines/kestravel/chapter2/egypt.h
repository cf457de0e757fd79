// What market, palace and pyramid have in common: the ways between them, the princess's story, the sounds.
#pragma once

#include "chapter2/sphinx.h"

namespace Kestravel {

// A state is a room and the way into it.
enum : uint16 {
  kPyramidFromMarket = 2010,
  kPyramidFromPool = 2011,
  kPyramidFromHall = 2012,
  kPoolFromPyramid = 2020,
  kMarketFromOutside = 2030,
  kMarketFromPyramid = 2031,
  kSphinxFromMarket = 2040,
  kHallFromPyramid = 2100,
  kHallWithMummy = 2101,
  kHallFromTreasureRoom = 2102,
  kTreasureRoomFromHall = 2110,
  kTreasureRoomWithMummy = 2111,
};

enum : uint8 { kPrincessNotCome, kPrincessHasCome, kMummyBack };                              // kPrincessStage
enum : uint8 { kSphinxUnmentioned, kSphinxMentioned, kSphinxAllowed, kSphinxLeaveRemarked };  // kSphinxEntry

inline constexpr AmbientAudioProfile kOpenAirAmbience = {
    .sound = AmbientAudioProfile::kRandom, .firstSample = 13, .soundOneIn = 50, .soundVolume = 20, .cues = 3};

}  // namespace Kestravel
