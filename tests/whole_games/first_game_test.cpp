// The first game from its opening to its last picture, with mouse and keys alone.
#include <gtest/gtest.h>

#include "tests/support/walkthrough.h"

namespace {

TEST(WholeFirstGame, IsPlayedToItsEnd) { Walkthrough::playWithEachSeed(Walkthrough::wholeStory()); }

TEST(WholeFirstGame, GoesOnFromASavedGameInEveryRoom) {
  Walkthrough::playWithEachSeed(Walkthrough::wholeStory(), true);
}

}  // namespace
