/*
 * Counts how many notes of a wrong melody belong to the accepted one and how many also stand in
 * position, then turns both counts into line numbers.
 */
#include "velmora/chapter4/melody.h"

#include <algorithm>

namespace Kestravel::Velmora {
namespace {

constexpr uint8 kLineOfNotesInPlace[] = {5, 6, 7, 8, 11};
enum Line : uint8 { kAllThreeInPlace = 9, kFarOff = 12, kHalfway = 13, kClose = 14, kBackwards = 19 };

}  // namespace

Common::Array<uint8> appraiseWrongMelody(const Melody &melody) {
  int belonging = 0, inPlace = 0;
  for (size_t i = 0; i < melody.size(); ++i) {
    belonging += std::ranges::count(kAcceptedMelody, melody[i]);
    inPlace += melody[i] == kAcceptedMelody[i];
  }

  Common::Array<uint8> lines{uint8(belonging - 1)};
  lines.push_back(inPlace == 3 && belonging == 3 ? uint8(kAllThreeInPlace) : kLineOfNotesInPlace[inPlace]);
  if (std::equal(melody.begin(), melody.end(), kAcceptedMelody.rbegin())) lines.push_back(kBackwards);
  const int score = belonging + inPlace;
  lines.push_back(score < 5 ? kFarOff : score > 7 ? kClose : kHalfway);
  return lines;
}

}  // namespace Kestravel::Velmora
