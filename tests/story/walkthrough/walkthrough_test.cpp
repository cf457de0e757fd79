#include <gtest/gtest.h>

#include "tests/support/formats.h"
#include "tests/support/story_player.h"

namespace Kestravel {
namespace {

TEST(Walkthrough, ANewGameIsPlayedIntoChapter1) {
  FirstGame game;
  game.data().set("RESOURCE.M07", soundBank(100, Bytes(200'000)));  // tunes that last while she walks to the bone
  StoryPlayer player(game);
  player.followFile("chapter7.txt").quit();

  EXPECT_EQ(game.run().code, Common::Error::kNoError);
  EXPECT_TRUE(game.script().finished());
  EXPECT_EQ(game.state().activeCharacter, kOwnerDuz);
}

}  // namespace
}  // namespace Kestravel
