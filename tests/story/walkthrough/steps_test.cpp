// The notation itself: each step does what it says, and a walk-through that is wrong fails.
#include <gmock/gmock.h>

#include "tests/support/walkthrough.h"

namespace Kestravel {
namespace {

using Common::String;

// What went wrong, if anything. In `legs`, ';' parts the lines.
String play(FirstGame &game, std::initializer_list<String> legs, bool saves = false) {
  try {
    Common::Array<Walkthrough> parts;
    for (String text : legs) {
      std::ranges::replace(text, ';', '\n');
      parts.emplace_back("leg", text);
    }
    Walkthrough::play(game, parts, saves);
    return "";
  } catch (const std::exception &failure) {
    return failure.what();
  }
}

TEST(WalkthroughSteps, DoWhatTheySay) {
  for (const char *text : {
           "start 1012; needs 25 29 51; open 25; got 8 21; open 29; open 51; expect kTravelOpen; expect kDiaryRead",
           "start 1012; needs money 5; open 1; expect money 40",
           "start 1012; needs 45; open 45 x3; expect kMultiTool 5",
           "start 1012; needs 45; retry walk 700, open 45 until kMultiTool 9; expect kMultiTool 9",
           "start 1012; needs kTravelOpen; do 306; travel 6; enter 9999",  // a last leg ends on the map
           "start 1000; key; enter 1012",
           "start 7030; do 306; wait kBowlHallFloor 2; do 315; got 12",
           "start 7040; needs kJosephGreetingDone; retry do 301 until left; enter 7031",
           "start 7050; needs kGuardAnswer1 2; do 303; answer kGuardAnswer1; do 303; answer 3; do 311; got 16",
           "start 7030; needs 12; use 12 for 313; lost 12",
       }) {
    FirstGame game;
    EXPECT_EQ(play(game, {text}), "") << text;
  }
}

TEST(WalkthroughSteps, AWrongOneFailsAndSaysWhy) {
  const std::pair<const char *, const char *> cases[] = {
      {"start 1012; got 1; got 9 25", "leg, line 3, 'got 9 25', in state 1012: it is not so"},
      {"start 1012; needs kNoSuchThing; got 1", "line 2: there is no flag kNoSuchThing"},
      {"start 1012; expect destination 3", "it is not so"},
      {"start 1012; open 25", "the item is not held"},
      {"start 1012; use 9 for 399", "no spot has this handler"},
      {"start 1012; dance 3", "this is no step"},
      {"start 1012; needs kTravelOpen; do 306; travel 3; travel 1", "the place is not on the map"},
      {"start 7040; needs kJosephGreetingDone; retry do 301 until got 99", "no try succeeds"},
      {"start 1000; enter 255", "another room is entered"},
  };
  for (const auto &[text, reason] : cases) {
    FirstGame game;
    EXPECT_THAT(play(game, {text}), testing::HasSubstr(reason)) << text;
  }
}

TEST(WalkthroughSteps, TheNeedsOfALaterLegAreCheckedAndNotSet) {
  const char *first = "start 1012; needs 29; needs destination 8 3; open 29; do 306; travel 1";
  {
    FirstGame game;
    EXPECT_EQ(play(game, {first, "start 1012; needs kTravelOpen; needs destination 3; open 1; got 41"}, true), "");
  }
  FirstGame game;
  EXPECT_THAT(play(game, {first, "start 1012; needs 8; got 1"}), testing::HasSubstr("'needs 8': the story has not"));
}

TEST(WalkthroughSteps, TheHeadChoosesEditionAndSettings) {
  const Walkthrough demo("demo", "edition demo\n set restored_content false\n start 1012\n got 25");
  FirstGame game(demo.editions().at(0));
  Walkthrough::play(game, {demo});
  EXPECT_TRUE(game.engine().isDemo());
  EXPECT_FALSE(game.engine().restoredContentEnabled());
}

TEST(WalkthroughSteps, TheEndOfTheGameCountsOnlyOnTheLastLine) {
  for (const bool early : {false, true}) {
    FirstGame game;
    game.script().until([&] { return game.engine().scene() != nullptr; }).call([&] {
      game.engine().requestSceneRestart();
      game.engine().upcomingGameState().mainFlowState = kEndOfGameState;
    });
    const String failure = play(game, {early ? "start 1012; got 1; got 9; enter 255" : "start 1012; enter 255"});
    EXPECT_EQ(failure.empty(), !early) << failure;
  }
}

}  // namespace
}  // namespace Kestravel
