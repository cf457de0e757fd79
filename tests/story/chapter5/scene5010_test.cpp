// The switch yard and its panel.
#include "chapter5/mine.h"
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

// clang-format off
const StoryCase kCases[] = {
    {.name = "TheLeversStandAtRandom", .state = 5010,
     .then = {{kMineYardSeen}, byChance(kLeftLever), byChance(kRightLever)}, .said = "0/0"},
    {.name = "LeversStayOnALaterWalkIn", .state = 5010, .given = {{kMineYardSeen}, {kLeftLever, 2}}, .said = ""},
    {.name = "AfterTheFirstTripTheLeversDecide", .state = 5011, .given = {{kLastCartTrip, kFirstTrip}, {kAwayInCart}},
     .then = {{kLastCartTrip, kUsualTrip}, {kAwayInCart, 0}}, .pose = {{553, 369, kDown}}, .said = "2/1"},
    {.name = "BackFromAUsualTrip", .state = 5011, .given = {{kLastCartTrip, kUsualTrip}},
     .pose = {{553, 369, kRight}}, .said = ""},
    {.name = "BackFromTheTrophyBox", .state = 5011, .given = {{kLastCartTrip, kBlockedTrip}},
     .then = {{kLastCartTrip, kUsualTrip}}, .said = "2/2"},
    {.name = "ThePillboxIsLeftWithKarl", .state = 5011, .given = {{kLastCartTrip, kTripFromKarlsPillbox}},
     .then = {{kLastCartTrip, kUsualTrip}}, .said = "8/0"},
    {.name = "CartIsNotReady", .state = 5011, .handler = 302, .said = "2/3"},
    {.name = "TheCartIsReady", .state = 5011, .handler = 306, .then = {{kCartReady}}, .said = "4/1"},
    {.name = "CartIsReadyAlready", .state = 5011, .given = {{kCartReady}}, .handler = 304, .said = "4/0"},
    {.name = "OffIntoTheMine", .state = 5011, .given = {{kCartReady}}, .handler = 302,
     .then = {{kDestinationsDealt}, byChance(kMineDestinations), {kLastCartTrip, kFirstTrip}, {kAwayInCart}},
     .leadsTo = 5060, .said = "2/0"},
};
// clang-format on
STORY_CASES(Scene5010, kCases);

constexpr uint16 kOpenPanel = 309;
constexpr uint8 kSwitchLayer = 0, kHandLayer = 1;

TEST(Scene5010, TheLeversSendTheCartToEveryRoomWhateverWasDealt) {
  // The levers and destinations are dealt by chance, so the same route is travelled under two
  // seeds. The seed has to be set before boot(), which runs the game.
  for (const char *seed : {"1", "2"}) {
    StoryGame game(5010);
    game.config().setForThisRun("random_seed", seed);
    // The first trip leads to 5060 without a choice of room. After that the cart is sent to 5020
    // and 5050, and 5050 returns to 5011 without any action there.
    game.player.follow(
        "enter 5010\n do 304\n do 302\n enter 5060\n do 301\n enter 5011\n"
        "cart 5020\n enter 5020\n do 301\n enter 5011\n"
        "cart 5050\n enter 5050 5011\n expect kLastCartTrip 2");
    game.boot();
    // Three bits stand for the three rooms reached: 5060, 5020 and 5050. A missing bit means that
    // the cart skipped a room, an extra one that it went somewhere else.
    EXPECT_EQ(game.state().word(kMineVisits), 0b11001);
  }
}

TEST(Scene5010, ALeverTravelsOnlyToAnotherPosition) {
  const struct {
    uint8 from, spot;
    // Spots count from 1 and lever values from 0, so spot 2 means value 1. The third move asks for
    // the position the lever already has and must show no travel at all.
    int positions;
  } moves[] = {{0, 2, 104}, {2, 1, 104}, {1, 2, 0}};
  for (const auto &move : moves) {
    StoryGame game(5011);
    game.given({{kLeftLever, move.from}, {kRightLever, 2}});
    // Stays -1 if the hand layer is never visible, which makes last + 1 come out as 0 for a lever
    // that does not move. A full travel ends on frame 103 and gives 104.
    int last = -1;
    game.arrive();
    game.act(kOpenPanel);
    game.player.follow(Common::format("panel %d", move.spot)).until([&] {
      if (game.room().layers().layerVisible(kHandLayer)) last = game.frame(kHandLayer);
      return game.engine().cursor().isInteractiveMode();
    });
    game.visit();
    EXPECT_EQ(last + 1, move.positions);
    EXPECT_EQ(game.state().flag(kLeftLever), move.spot - 1);
    // The switch layer has one frame for each pair of levers, three times the left value plus the
    // right one. With the right lever at 2, spot 2 gives 3 * 1 + 2 = 5.
    EXPECT_EQ(game.frame(kSwitchLayer), 3 * (move.spot - 1) + 2);
  }
}

TEST(Scene5010, ThePanelCountsAsUsedUnlessThePlayerQuitsInIt) {
  // Escape and a right click leave the panel and count as use. Quitting from inside it must leave
  // kSwitchPanelUsed unset.
  const std::pair<void (*)(HostScript &), bool> ways[] = {
      {[](HostScript &script) { script.key(Common::kKeyEscape); }, true},
      {[](HostScript &script) { script.rightClick(0, 0); }, true},
      {[](HostScript &script) { script.click(0, 0).wait(100).quit(); }, false},
  };
  for (const auto &[leave, used] : ways) {
    StoryGame game(5011);
    game.arrive();
    game.act(kOpenPanel);
    leave(game.player.untilTurn());
    game.script().wait(100);
    game.stop();
    EXPECT_TRUE(game.play());
    EXPECT_EQ(game.state().flag(kSwitchPanelUsed), used);
    EXPECT_FALSE(game.system().getEventManager().isCalm()) << "the yard takes no second half of a double press";
  }
}

TEST(Scene5010, AGameLoadedInThePanelComesBackAsItWasSaved) {
  StoryGame game(5011);
  game.arrive();
  // Saved before the panel opens, so the lever change made in it comes after the save and must be
  // gone once the game is loaded.
  game.save();
  game.act(kOpenPanel);
  game.player.follow("panel 3\n expect kLeftLever 2");
  game.loadAndCompare();
  game.boot();
}

}  // namespace
}  // namespace Kestravel
