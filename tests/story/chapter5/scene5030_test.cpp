// The scouts' camp.
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

using namespace DuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "FirstTalkWithVanessa", .state = 5030, .handler = 308, .picks = {2, 9, 10, 6}, .then = {{kScoutsMet}},
     .said = "90/0 99/0 [2 3 4 5 6] 90/2 99/2 95/0 [7 8 9 10] 90/9 99/9 95/7 [7 8 10] 90/10 99/10 95/8 "
             "[3 4 5 6] 90/6 99/6 95/4"},
    {.name = "LaterTalkWithGladysCancelled", .state = 5030, .given = {{kScoutsMet}}, .handler = 312, .picks = {2, 9},
     .said = "98/1 96/1 [2 3 4 5 6] 98/2 96/2 97/0 [7 8 9] 98/9 96/9 97/7 [3 4 5 6] 98/6 96/6 97/4"},
    {.name = "TheScoutsKeepTheirDeckOfCards", .state = 5030, .handler = 306, .spots = {{6, 6}}, .said = "5/0 5/1"},
    {.name = "NoUnderpantsForStrangers", .state = 5030, .given = {with(kUnderpants)}, .handler = 311, .said = "s218/0"},
    {.name = "UnderpantsAreTradedForTheDeck", .state = 5030, .given = {with(kUnderpants), {kScoutsMet}}, .handler = 311,
     .then = {without(kUnderpants), with(DuzItem::kDeckOfCards), {Kestravel::kDeckOfCards, 2}}, .spots = {{6, 0}},
     .said = "9/0 9/1 9/2 9/3 9/4 9/5 9/6 9/7 9/8 9/9 9/10 9/11"},
    {.name = "DeckIsTakenOnce", .state = 5030, .given = {{Kestravel::kDeckOfCards, 2}}, .handler = 306, .said = "6/0"},
};
// clang-format on
STORY_CASES(Scene5030, kCases);

TEST(Scene5030, TheScoutsListenInSilenceAndThenCarryOn) {
  StoryGame game(5030);
  const auto musicPlays = [&] { return game.engine().gameplayMusic().isPlaying(); };
  // The music must be heard first, or its absence during the talk would prove nothing.
  game.arrive().until(musicPlays);
  // Waits a further second after the menu appears, which gives both scouts time to reach their
  // listening frames, at least 15 on layer 0 and 21 on layer 1.
  game.act(308).until([&] { return game.room().dialogueMenuOnScreen(); }).wait(1000).call([&] {
    EXPECT_FALSE(musicPlays());
    EXPECT_GE(game.frame(0), 15);
    EXPECT_GE(game.frame(1), 21);
  });
  // The return of the music marks the end of listening. Taking the larger frame checks both scouts
  // at once: each must be back below 8.
  game.watch().until(musicPlays, 1000).call([&] { EXPECT_LT(std::max(game.frame(0), game.frame(1)), 8); });
  game.visit();
}

TEST(Scene5030, VanessaProtestsWhileDuzWalksBack) {
  StoryGame game(5030);
  game.arrive();
  // This wait is the point of the test: it looks for a moment when the line is spoken and Duz is
  // walking at the same time. If the protest came only after the walk, or the walk only after the
  // protest, the two conditions would never hold together.
  game.act(306).until([&] { return game.room().isPrimarySpeaking() && game.room().actor().walking(); }, 10'000);
  game.visit();
}

}  // namespace
}  // namespace Kestravel
