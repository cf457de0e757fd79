// Bruno's room and his machine.
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

using namespace ZuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "BrunoTalksAboutDrinksForHisMachine", .state = 7060, .handler = 303, .picks = {5, 2},
     .then = {{kBrunoMet}}, .said = "98/0 99/0 [2 3 4 5 6] 98/5 99/5 [2 3 4 6] 98/2 99/2 [3 4 6] 98/6 99/6"},
    {.name = "BrunoIsKnown", .state = 7061, .given = {{kBrunoMet}}, .handler = 303,
     .said = "98/1 99/1 [2 3 4 5 6] 98/6 99/6"},
    {.name = "TheMachineShowsItsKeyForAMoment", .state = 7061, .given = {with(kPunch)}, .handler = 316,
     .then = {without(kPunch), {kMachineFeedCounter, 12}}, .said = "12/0 12/2 12/3"},
    {.name = "EveryDrinkKeepsTheKeyInReachLonger", .state = 7061, .given = {with(kPunch), {kMachineFeedCounter, 84}},
     .handler = 316, .then = {without(kPunch), {kMachineFeedCounter, 92}}, .said = "12/1 12/2 12/3"},
    {.name = "FeedBeyondTheLast", .state = 7061, .given = {with(kPunch), {kMachineFeedCounter, 92}}, .handler = 316,
     .then = {without(kPunch)}},
    {.name = "FeedWithTheKeyInHand", .state = 7061, .given = {with(kPunch), with(kKey)}, .handler = 316,
     .then = {without(kPunch)}},
    {.name = "KeyIsTaken", .state = 7061, .handler = 312, .then = {with(kKey)}, .said = ""},
    {.name = "TheKeyToTheLeftDoorIsInTheMachine", .state = 7061, .handler = 306, .said = "4/0"},
    {.name = "TheLeftDoorIsNoLongerLocked", .state = 7061, .given = {{kCorridorPassageUsed}}, .handler = 306,
     .said = "6/0"},
    {.name = "ThisDoorIsLocked", .state = 7061, .handler = 307, .said = "5/0"},
    {.name = "RightDoorStaysLocked", .state = 7060, .given = {{kCorridorPassageUsed}}, .handler = 307, .said = "5/0"},
    {.name = "TheLeftDoorOnlyNeedsOpeningNow", .state = 7061, .given = {{kCorridorPassageUsed}}, .handler = 314,
     .said = "8/0"},
    {.name = "TheKeyFitsOnlyTheLeftDoor", .state = 7060, .handler = 315, .said = "11/0"},
};
// clang-format on
STORY_CASES(Scene7060, kCases);

constexpr uint16 kTalkToBruno = 303, kTakeKey = 312, kFeed = 316;
// The key's spot has its own item 8 while the key can be taken and falls back to Bruno's item 2
// otherwise. The tests read this change to tell when the key comes and goes.
constexpr uint8 kBrunoSpot = 2, kKeySpot = 8;

// Queues a feed and waits for the key's spot to become active, with a far longer limit than the
// waits of 500 and 1000 below. The script is returned so that a caller can add steps for that very
// moment.
HostScript &feedUntilTheKeyShows(StoryGame &game) {
  return game.act(kFeed).until([&] { return game.itemOn(kKeySpot) == kKeySpot; }, 30'000);
}

TEST(Scene7060, ShowsTheKeyLongerAfterEveryFeed) {
  // Plays a new game for the given counter and returns how long the key's spot stayed active. The
  // times are written by queued steps, so they can be used only after visit().
  const auto millisShown = [](uint8 counter) {
    StoryGame game(7061);
    game.state().flag(kMachineFeedCounter) = counter;
    uint32 shownAt = 0, goneAt = 0;
    feedUntilTheKeyShows(game).call([&] { shownAt = game.system().millis(); });
    game.script().until([&] { return game.itemOn(kKeySpot) == kBrunoSpot; });
    game.script().call([&] { goneAt = game.system().millis(); });
    game.visit();
    return goneAt - shownAt;
  };
  // Subtracting the two times removes the part that does not depend on the counter. The counters
  // differ by 80, so nine frames at 4 ms for each count make 9 * 4 * 80 = 2880 ms, with 20 ms of
  // tolerance.
  EXPECT_NEAR(millisShown(84) - millisShown(4), 9 * 4 * 80, 20);  // nine frames, 4 ms for each count
}

TEST(Scene7060, StartsAlsoWhenThePouringIsSkipped) {
  StoryGame game(7061);
  game.act(kFeed);
  // The actor is replaced during the pouring, so Escape is sent only then. The key must follow
  // within the short limit of the next step.
  game.script().until([&] { return game.room().actorReplaced(); }).key(Common::kKeyEscape);
  game.script().until([&] { return game.itemOn(kKeySpot) == kKeySpot; }, 1000);
  game.visit();
}

TEST(Scene7060, NoLongerShowsAKeyThatIsTaken) {
  StoryGame game(7061);
  const auto sprite = [&] { return game.room().layers().layer(0).descriptorIndex(); };
  feedUntilTheKeyShows(game);
  game.act(kTakeKey);
  game.script().until([&] { return game.itemOn(kKeySpot) == kBrunoSpot; }, 500);
  // Counting starts after the spot has gone back to Bruno, so frames with the key from before the
  // taking do no harm. From there until the sprite is 0 again, none from 29 to 39 may turn up at a
  // poll.
  int framesWithKey = 0;
  game.script().until([&] {
    framesWithKey += sprite() >= 29 && sprite() <= 39;
    return sprite() == 0;
  });
  game.visit();
  EXPECT_EQ(framesWithKey, 0);
  EXPECT_TRUE(game.state().hasInventoryItem(kOwnerZuz, ZuzItem::kKey));
}

TEST(Scene7060, RunsOutBeforeBrunoAnswersUnlessAKeyCutsItShort) {
  for (bool impatient : {false, true}) {
    StoryGame game(7061);
    // A high counter keeps the key in view for long, so that the wait with and without a key press
    // differs clearly.
    game.state().flag(kMachineFeedCounter) = 84;
    uint32 waited = 0;
    feedUntilTheKeyShows(game);
    game.act(kTalkToBruno);
    game.script().until([&] { return game.room().speech().secondary.active(); });
    game.script().until([&] { return !game.room().speech().secondary.active(); });
    // Here waited holds the time at which the secondary speech ended. The last step turns it into
    // the time passed until the primary speech, including both waits of 50.
    game.script().call([&] { waited = game.system().millis(); }).wait(50);
    if (impatient) game.script().key(Common::kKeySpace);
    game.script().until([&] { return game.room().isPrimarySpeaking(); }).wait(50).call([&] {
      waited = game.system().millis() - waited;
      // The machine must have finished by the time the answer starts, whether it ran out or was
      // cut short, so the key's spot is Bruno's again.
      EXPECT_EQ(game.itemOn(kKeySpot), kBrunoSpot);
    });
    game.visit();
    EXPECT_EQ(waited < 500, impatient) << waited;
  }
}

}  // namespace
}  // namespace Kestravel
