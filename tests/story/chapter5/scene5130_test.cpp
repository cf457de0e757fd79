// The drink mixer and its rules.
#include "chapter5/cocktail.h"
#include "chapter5/hotel.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

// Checks the drink mixer at three levels: the plain rules in Cocktail::mix(), the mixer's window
// on screen, and the way from the mixer back to the bar. The window is read through one screen
// pixel whose value is the number of the drink shown, starting at 1. kCocktail carries the result
// between the two rooms, so the tests follow it through mixing, leaving early and loading.
int shownDrink() { return ScreenProbe::pixel(266, 118); }

TEST(Scene5130, TheRecipeAndTheColours) {
  const struct {
    Cocktail::Recipe recipe;
    uint8 barStage;
    bool right;
    Rgb6 colour;
  } rows[] = {
      {{14, 11, 12}, 2, true, {24, 48, 60}},  {{14, 11, 12}, 0, false, {38, 30, 12}},
      {{11, 12, 14}, 3, false, {38, 30, 12}}, {{11, 11, 12}, 2, false, {29, 26, 20}},
      {{1, 1, 15}, 2, false, {57, 57, 57}},   {{5, 9, 13}, 2, false, {48, 8, 0}},
  };
  for (const auto &row : rows) {
    SCOPED_TRACE(&row - rows);
    const Cocktail::Mix mix = Cocktail::mix(row.recipe, row.barStage);
    EXPECT_EQ(mix.right, row.right);
    EXPECT_EQ(mix.colour, row.colour);
  }
}

TEST(Scene5130, FromTheBootPresetAWrongDrinkIsShownInTheBarAndCanBeMixedAgain) {
  constexpr uint8 kCocktailSpot = 7, kGlassColour = 160;
  StoryGame game(kDrinkMixer);
  game.player.follow("enter 5130\n mix 9 13 1\n enter 5121\n expect kCocktail 1").call([&] {
    EXPECT_EQ(game.room().surfaces().colour(kGlassColour), (Rgb6{48, 8, 0}));
    EXPECT_EQ(game.itemOn(kCocktailSpot), 0);
  });
  game.player.follow("do 310\n enter 5130\n mix 12 14 11\n enter 5121\n expect kCocktail 2").call([&] {
    EXPECT_EQ(game.itemOn(kCocktailSpot), kCocktailSpot);
  });
  game.boot();
}

TEST(Scene5130, TheWindowShowsTheDrinkThatIsPoured) {
  StoryGame game(kDrinkMixer);
  // Runs one turn past the last drink to cover the wrap: after kDrinks turns the remainder is 0
  // and drink 1 must show again.
  for (int turns = 0; turns <= Cocktail::kDrinks; ++turns) {
    game.untilIdle().call([=] { EXPECT_EQ(shownDrink(), 1 + turns % Cocktail::kDrinks); });
    game.player.follow("mixer 1");
  }
  game.visit();
}

TEST(Scene5130, WhoLeavesEarlyHasNoCocktail) {
  using Common::kKeyEscape;
  const std::pair<void (*)(StoryGame &), uint16> ways[] = {
      {[](StoryGame &game) { game.script().wait(500).key(kKeyEscape); }, kBarFromMixer},
      {[](StoryGame &game) { game.untilIdle().rightClick(0, 0); }, kBarFromMixer},
      {[](StoryGame &game) { game.player.follow("mixer 2 2 3"); }, kBarFromMixer},
      {[](StoryGame &game) { game.player.follow("mixer 2 2 2").quit(); }, kDrinkMixer},
  };
  for (const auto &[leave, nextState] : ways) {
    StoryGame game(kDrinkMixer);
    // Starts with a cocktail from an earlier visit, so the final kNoCocktail proves that it was
    // cleared.
    game.given({{kCocktail, kWrongCocktail}});
    leave(game);
    EXPECT_GT(game.millisToPlay(), 57 * 40u) << "the machine is always shown to the end";
    EXPECT_EQ(game.state().mainFlowState, nextState);
    EXPECT_EQ(game.state().flag(kCocktail), kNoCocktail);
  }
}

TEST(Scene5130, EscapeDuringALineEndsOnlyThatLine) {
  StoryGame game(kDrinkMixer);
  game.untilIdle().click(300, 220).wait(100).key(Common::kKeyEscape);
  game.player.follow("mixer 1");
  // Drink 2 shows that the turn after Escape was obeyed, so the key ended the line and not the
  // visit.
  game.untilIdle().call([] { EXPECT_EQ(shownDrink(), 2); });
  game.visit();
}

TEST(Scene5130, AGameLoadedInTheMixerComesBackAsItWasSaved) {
  StoryGame game(kBarFromMixer);
  // Sets the values during the run, just before the save, so that the mixing afterwards has
  // something to overwrite and the load something to bring back.
  game.arrive().call([&] { establish({{kShakerHintHeard}, {kCocktail, 1}, {kCocktailRed, 9}}, game.state()); });
  game.save();
  game.player.follow("enter 5121\n do 310\n enter 5130\n mixer 2 2 2");
  game.loadAndCompare();
  game.boot();
}

}  // namespace
}  // namespace Kestravel
