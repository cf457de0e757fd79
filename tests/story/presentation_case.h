// What is known of one presentation beyond what holds for all: its length, where it leads, what it needs.
#pragma once

#include "tests/story/story_game.h"

namespace Kestravel {

struct PresentationCase {
  uint16 scene, nextState;
  const char *archive, *name;  // as in its warnings
  int lastChunk;
  uint32 millis;
};

inline void PrintTo(const PresentationCase &row, std::ostream *out) { *out << row.scene; }

// It must show a picture after 1.5 seconds, and end in black.
class Watched : public testing::TestWithParam<PresentationCase> {
protected:
  void expectEndIn(uint16 state);

  const PresentationCase &row = GetParam();
  StoryGame game{row.scene};
};

#define PRESENTATION_CASE(suite, row) INSTANTIATE_TEST_SUITE_P(suite, Watched, testing::Values(row))

}  // namespace Kestravel
