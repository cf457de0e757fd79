// passages 1 4 5: through these passages of the labyrinth, one after the other. A closed one has no spot.
#include "tests/support/story_player.h"

namespace {

void walkThroughPassages(StoryPlayer &player, const Common::Array<uint16> &passages) {
  for (const uint16 passage : passages) player.take(Common::format("do %d on %d", 300 + passage, passage));
}

const Registered<PuzzleStep> kPassages({"passages", walkThroughPassages});

}  // namespace
