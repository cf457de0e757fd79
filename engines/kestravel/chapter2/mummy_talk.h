// What Duz can ask the mummy, and what the answers open: the market's goods and the way into the sphinx.
#pragma once

#include <functional>

#include "host/common/types.h"

namespace Kestravel {

class PlayableScene;

// After the treasure room the talk goes on without a greeting, and what was asked stays asked.
// True when the mummy offers to show the treasure.
bool talkToMummy(PlayableScene &scene, bool goesOn, const std::function<void(uint8 reply)> &mummySays);

}  // namespace Kestravel
