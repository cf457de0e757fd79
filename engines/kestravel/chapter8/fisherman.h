// The fisherman of the pier, whom the chapter's title card shows too.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel::Fisherman {

inline constexpr uint16 kFrames = 24, kMillis = 75;
inline constexpr uint8 kTalkMillis = 125, kFacingDuz = 23;
// The idle states name positions in this map, not pictures of the strip. The blink at position 1
// shows frame 23, while kFacingDuz, position 23, shows frame 18.
inline constexpr uint8 kMap[] = {0, 23, 1, 2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 10,
                                 9, 8,  0, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22};

enum State : uint8 {
  kResting,
  kBlinking,
  kGesturing,
  kReelingIn,
  kReelingOut,
  kTurningToDuz,
  kListening,
  kBlinkingAtDuz,
  kTurningBack,
};

// Odds of 0: he does not blink.
constexpr auto idleStates(uint16 blinkOdds) {
  // The entries must stand in the order of State, because next and chances refer to them by
  // number. An entry whose first is greater than its last runs backwards: kReelingOut goes from 8
  // to 2, over the same pictures as kReelingIn. Odds of 50 mean one in fifty.
  return std::to_array<IdleState>({
      {.first = 0,
       .last = 0,
       .next = kResting,
       .chances = {{{blinkOdds, kBlinking}, {50, kGesturing}, {50, kReelingIn}, {50, kReelingOut}}}},
      /* kBlinking */ {.first = 1, .last = 1, .next = kResting},
      /* kGesturing */ {.first = 9, .last = 15, .next = kResting},
      /* kReelingIn */ {.first = 2, .last = 8, .next = kResting, .moreLoops = 5, .sound = 11, .soundLoops = true},
      /* kReelingOut */ {.first = 8, .last = 2, .next = kResting, .moreLoops = 5, .sound = 11, .soundLoops = true},
      /* kTurningToDuz */ {.first = 16, .last = kFacingDuz, .next = kListening},
      /* kListening */
      {.first = kFacingDuz,
       .last = kFacingDuz,
       .next = kListening,
       .chances = {{{15, kBlinkingAtDuz}}},
       .millis = kTalkMillis},
      /* kBlinkingAtDuz */ {.first = 27, .last = 27, .next = kListening, .millis = kTalkMillis},
      /* kTurningBack */ {.first = kFacingDuz, .last = 16, .next = kResting},
  });
}

}  // namespace Kestravel::Fisherman
