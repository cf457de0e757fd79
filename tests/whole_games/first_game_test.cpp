// The first game from its opening to its last picture, with mouse and keys alone.
#include <gtest/gtest.h>

#include "tests/support/walkthrough.h"

namespace {

TEST(WholeFirstGame, IsPlayedToItsEnd) { Walkthrough::playWithEachSeed(Walkthrough::wholeStory()); }

// As `./play --quorvels` starts it.
TEST(WholeFirstGame, IsPlayedToItsEndOnTheLabelledSample) {
  FirstGame game(FirstGame::kSpanish, SampleGame::Look::kLabelled);
  game.config().setForThisRun("language", "en");
  Walkthrough::play(game, Walkthrough::wholeStory());
}

TEST(WholeFirstGame, GoesOnFromASavedGameInEveryRoom) {
  Walkthrough::playWithEachSeed(Walkthrough::wholeStory(), true);
}

}  // namespace
