// The values of story flags that are read outside the chapter that sets them.
#pragma once

#include "host/common/types.h"

namespace Kestravel {

enum : uint8 { kRodUnheardOf, kRodSpokenOf, kRodSwapped };                // kRodSwap
enum : uint8 { kNotRevived, kRevivedOnce, kCreatureMet };                 // kRevival
enum : uint8 { kThrownItemThere = 1, kThrownItemTaken };                  // kThrownItem
enum : uint8 { kAtHome, kLuredAway, kRobbed, kBackAgain, kTalkedAgain };  // kDraculaProgress
enum : uint8 { kBarOpened = 2, kBarAfterInterlude, kBarmanGreeted };      // kBarStage

// kMultiTool. An odd value has a tool out; the even one after it has folded that tool away.
inline constexpr uint8 kCuttingTool = 1, kWireAlteringTool = 7, kScrewdriver = 9, kLastTool = kScrewdriver;

}  // namespace Kestravel
