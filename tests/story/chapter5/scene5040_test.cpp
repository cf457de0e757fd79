// Karl's gallery.
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

using namespace DuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "FirstTalk", .state = 5041, .given = {restoredContent(false)}, .handler = 304, .picks = {3, 8, 11},
     .then = {{kKarlMet}},
     .said = "98/0 99/0 98/1 99/1 [3 4 5 6 7] 98/3 99/3 [8 9 10 11] 98/8 99/8 [9 10 11] 98/11 99/11 [4 5 6 7] 98/7 99/7"},
    {.name = "FirstTalkRestored", .state = 5041, .given = {restoredContent(true)}, .handler = 304, .then = {{kKarlMet}},
     .said = "98/0 99/0 98/1 99/1 98/2 99/2 [3 4 5 6 7] 98/7 99/7"},
    {.name = "NoTalkWhileHeMines", .state = 5041, .given = {{kKarlPhase, 1}}, .handler = 304, .said = "2/1"},
    {.name = "RodIsOffered", .state = 5041, .given = {restoredContent(true)}, .handler = 320, .said = "16/0 16/1"},
    {.name = "NoSwapWithoutTheBlindMansWish", .state = 5041, .handler = 319, .said = "s218"},
    {.name = "WaitUntilKarlHoldsStill", .state = 5041, .given = {{kRodSwap, 1}}, .handler = 319,
     .from = {{363, 307, kUpRight}}, .said = "15/2"},
    {.name = "SockIsFound", .state = 5041, .handler = 312, .then = {{kMineBox, 1}}, .spots = {{18, 9}}, .said = "10/0"},
    {.name = "KeyIsFoundAfterTheSock", .state = 5041, .given = {{kMineBox, 2}}, .handler = 312, .then = {{kMineBox, 3}},
     .spots = {{18, 10}}, .said = "10/1"},
    {.name = "KeyIsTaken", .state = 5041, .given = {{kMineBox, 3}}, .handler = 315,
     .then = {{kMineBox, 4}, with(kMineKey)}, .spots = {{18, 8}}},
    {.name = "BoxIsEmpty", .state = 5041, .given = {{kMineBox, 4}}, .handler = 312, .said = "10/2"},
    {.name = "KarlHasGoneAndLeftAFind", .state = 5040, .given = {{kKarlPhase, 2}, {kPillboxExit, 1}},
     .then = {{kPillboxExit, 2}, with(kKarlsFind), byChance(kMineVisits)}, .spots = {{3, 3}, {4, 0}, {16, 3}, {17, 4}},
     .said = "s208/0 8/0"},
};
// clang-format on
STORY_CASES(Scene5040, kCases);

constexpr uint8 kKarlSpot = 4, kPoseSpot = 5, kPauseSpot = 6;

// The spot shows when the moment has come.
void actWhen(StoryGame &game, uint8 spot, bool shows, uint16 handler) {
  // A spot that shows returns its own number from itemOn(). Comparing that with the wanted value
  // lets one helper wait for either the right moment or the wrong one.
  game.arrive().until([&game, spot, shows] { return (game.itemOn(spot) == spot) == shows; });
  // Duz is placed by the script as soon as the moment has come, at the position that belongs to
  // the handler. If he had to walk there first, Karl could have changed his pose in the meantime.
  game.script().call([&game, handler] {
    game.room().setActiveActorPose(handler == 319 ? SceneActorPose{363, 307, kUpRight}
                                                  : SceneActorPose{447, 335, kUpLeft});
  });
  game.act(handler);
  game.watch();
}

TEST(Scene5040, TheRodIsSwappedOnlyInKarlsHeldPose) {
  // Runs the same swap at the wrong and at the right moment. As posing counts as 0 or 1, the
  // expected kRodSwap is 1 for a refusal and 2 for a swap, and Karl's phase goes to 1 only with
  // the swap.
  for (const bool posing : {false, true}) {
    StoryGame game(5041);
    game.given({{kRodSwap, 1}});
    actWhen(game, kPoseSpot, posing, 319);
    game.visit();
    EXPECT_EQ(game.said, posing ? "15/0 15/3 15/4" : "15/2");
    EXPECT_EQ(game.state().flag(kRodSwap), 1 + posing);
    EXPECT_EQ(game.state().flag(kKarlPhase), posing);
    EXPECT_EQ(game.itemOn(15), posing ? kKarlSpot : 0);
  }
}

TEST(Scene5040, ThePillboxIsLeftOnlyInAPause) {
  // Outside a pause everything must stay as it was: Duz remains in 5041, keeps the pillbox and
  // says 15/2. In a pause he leaves for 5011, the pillbox is gone and Karl's phase goes from 1 to
  // 2.
  for (const bool pausing : {false, true}) {
    StoryGame game(5041);
    game.given({{kKarlPhase, 1}, with(kMagneticPillboxWithDrink)});
    actWhen(game, kPauseSpot, pausing, 317);
    game.stop();
    EXPECT_TRUE(game.play());
    EXPECT_EQ(game.said, pausing ? "13/0" : "15/2");
    EXPECT_EQ(game.state().mainFlowState, pausing ? 5011 : 5041);
    EXPECT_EQ(game.state().flag(kKarlPhase), 1 + pausing);
    EXPECT_EQ(game.state().flag(kPillboxExit), pausing);
    EXPECT_EQ(game.state().flag(kLastCartTrip), pausing ? 4 : 0);
    // The item must be held exactly when pausing is false, hence the inequality.
    EXPECT_NE(game.state().hasInventoryItem(kOwnerDuz, kMagneticPillboxWithDrink), pausing);
  }
}

TEST(Scene5040, AfterEscapeTheCartIsSilentAndTheFindIsGone) {
  constexpr uint8 kCartLayer = 1, kFindColour = 77;
  StoryGame game(5040);
  // Replaces the picture with a single dot of colour 77 in the top left corner, so one background
  // pixel tells whether the find is drawn.
  game.data().setChunk("RESOURCE.E04", 13, ScreenProbe::dotAt({}, kFindColour));
  game.given({{kKarlPhase, 2}, {kPillboxExit, 1}});
  const auto rumbles = [&] { return game.room().ambience().channel().isPlaying(); };
  const auto findShows = [&] { return game.room().surfaces().background().getPixel(0, 0) == kFindColour; };

  // Both signs are confirmed in the middle of the cart's animation. Without this, the two negative
  // checks after Escape could pass with a sound that never played and a find that was never drawn.
  game.script().until([&] { return game.frame(kCartLayer) == 10; }).call([&] {
    EXPECT_TRUE(rumbles() && findShows());
  });
  game.script().key(Common::kKeyEscape).wait(50).call([&] { EXPECT_FALSE(rumbles()); });
  game.escapes = true;
  // The find is checked only at the end, whereas the rumble has to stop within 50 ms of the key.
  game.watch().call([&] { EXPECT_FALSE(findShows()); });
  game.visit();
}

}  // namespace
}  // namespace Kestravel
