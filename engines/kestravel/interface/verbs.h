// The eight verbs, and the two ways to relate one item to another. In core and interface, a `strip` is a verb.
#pragma once

#include "host/common/types.h"

namespace Kestravel {

enum Verb : uint8 { kWalk = 1, kTalk, kTake, kLook, kUse, kOpen, kClose, kGive };
inline constexpr int kVerbCount = kGive;

constexpr bool isVerb(int strip) { return strip >= kWalk && strip <= kGive; }

enum RelationMode : uint8 { kNoRelation, kUseWith, kGiveTo };

constexpr RelationMode relationModeOf(uint8 verb) {
  if (verb == kUse) return kUseWith;
  return verb == kGive ? kGiveTo : kNoRelation;
}

}  // namespace Kestravel
