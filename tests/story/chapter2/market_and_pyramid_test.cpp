// The title card 2000, the rooms 2010 to 2030, 2100 and 2110, and the market's rules.
#include <set>

#include "chapter2/market_trade.h"
#include "tests/story/presentation_case.h"
#include "tests/story/story_case.h"
#include "tests/support/walkthrough.h"

namespace Kestravel {
namespace {

using DuzItem::kHat, DuzItem::kRaStaff, DuzItem::kSeed, DuzItem::kSock, DuzItem::kSunglasses;
// The item is a purse that shows there is money, while money(n) is the amount. The two must agree:
// the first sale brings the item, and spending the last coin takes it away.
constexpr uint8 kPurse = DuzItem::kMoney;

// The running time is 440 + 17000 + 440 = 17880 ms.
constexpr PresentationCase kCard = {2000, 2030, "RESOURCE.B00", "scene 2000", 4, 440 + 17000 + 440};
PRESENTATION_CASE(Scene2000, kCard);

// The mummy's used choices are kept as bits of one value: picking 2 leaves 1, picking 7 leaves 16.
// A new visit through 2100 starts afresh, which is why 0x7FFF becomes 1 after pick 2, while 2101
// goes on with the bits it finds.
constexpr Fact asked(uint16 bits) { return element(kMummyChoicesUsed, 0, bits); }

// clang-format off
const StoryCase kPyramidCases[] = {
    {.name = "TheGatekeeperOpensThePyramid", .state = 2011, .handler = 305, .then = {{kGatekeeperMet}}, .leadsTo = 2100,
     .said = "3/0 3/1 3/3"},
    {.name = "ThePrincessHasComeToThePyramid", .state = 2011, .given = {{kGatekeeperMet}, {kPrincessStage, 1}},
     .handler = 305, .leadsTo = 2100, .said = "3/0 3/2 3/4"},
    {.name = "RemarksOnHisProgress", .state = 2012, .given = {{kPyramidTravelRemark, 1}, {kProgressRemarks, 1}},
     .then = {{kPyramidTravelRemark, 2}, {kProgressRemarks, 2}}, .said = "s212/1"},
};
// kPrincessLeftPool decides what the same action does: 303 gets the refusal 3/0 while she is
// there, and the hat once she has left. Steak and bait also differ: the steak is used up and sets
// kTigerFed, but only the bait brings kTigerStage to 1.
const StoryCase kPoolCases[] = {
    {.name = "ThePrincessWillNotLeaveHerPool", .state = 2020, .handler = 301, .picks = {4, 11},
     .then = {{kPrincessIntroHeard}},
     .said = "98/0 99/0 98/1 99/1 98/2 99/2 [4 5 6 7] 98/4 99/4 [8 9 10 11] 98/11 99/11 [5 6 7] 98/7 99/7"},
    {.name = "SheKeepsHerHatWhileSheIsHere", .state = 2020, .handler = 303,
     .spots = {{1, 1}, {2, 2}, {3, 0}, {8, 8}, {9, 0}, {10, 1}, {11, 0}, {12, 0}}, .said = "3/0"},
    {.name = "SheLeaves", .state = 2021, .then = {{kPrincessLeftPool}}, .leadsTo = 2091, .said = ""},
    {.name = "TakesTheHat", .state = 2020, .given = {{kPrincessLeftPool}}, .handler = 303,
     .then = {{kHatAtPool, 0}, with(kHat)}, .spots = {{1, 0}, {2, 0}, {8, 0}, {9, 0}, {10, 0}, {11, 8}, {12, 8}}},
    {.name = "TakesTheSunglasses", .state = 2020, .given = {{kPrincessLeftPool}}, .handler = 311,
     .then = {{kSunglassesAtPool, 0}, with(kSunglasses)}, .spots = {{9, 2}, {10, 2}, {11, 0}, {12, 2}}},
    {.name = "ASteakAloneDoesNotLoosenTheTooth", .state = 2020, .given = {with(DuzItem::kSteak)}, .handler = 313,
     .then = {{kTigerFed}, without(DuzItem::kSteak)}, .said = "10/0"},
    {.name = "TheBaitLoosensTheTigersToothOnly", .state = 2020,
     .given = {{kPrincessLeftPool}, with(DuzItem::kTigerBait)}, .handler = 314,
     .then = {{kTigerStage, 1}, without(DuzItem::kTigerBait)}, .spots = {{1, 0}, {3, 3}, {9, 2}, {11, 8}},
     .said = "11/0 11/1"},
    {.name = "TheToothIsStillFirm", .state = 2020, .handler = 305, .said = "4/0"},
};
// The prices are tried at their edges. The second good costs 850, so with 849 pick 2 is answered
// but nothing is sold. With 65535, the highest amount a 16-bit value can hold, the goods behind 8
// and 7 are still not sold. A good's flag at 2 means it has been bought, and its choices are gone
// from the menu.
const StoryCase kMarketCases[] = {
    {.name = "TheRightMerchantLooksForThingsToBuy", .state = 2031, .handler = 306, .then = {{kRightMerchantMet}},
     .said = "8/0 8/1 8/2 8/3 8/4 8/5 8/6"},
    {.name = "TheRightMerchantDoesNotWantThis", .state = 2031, .handler = 312, .said = "9/0 9/*"},
    {.name = "TheRightMerchantBuysTheSock", .state = 2031, .given = {with(DuzItem::kSock)}, .handler = 312,
     .then = {without(DuzItem::kSock), with(DuzItem::kMoney), money(700)}, .said = "9/7 9/4 9/5"},
    {.name = "TheRightMerchantBuysThePokerPrize", .state = 2031, .given = {with(DuzItem::kPokerPrize)}, .handler = 313,
     .then = {without(DuzItem::kPokerPrize), with(DuzItem::kMoney), money(400)}, .said = "9/7 9/3 9/6"},
    {.name = "TheSecondGoodCosts850", .state = 2031,
     .given = {{kMarketGood1, 1}, {kMarketGood2, 1}, money(849), with(kPurse)}, .handler = 304, .picks = {2},
     .said = "98/0 99/0 [1 2 7 8 9 3] 98/2 99/2 [4 6] 98/3 99/3"},
    {.name = "NotForSaleAtAnyPrice", .state = 2031, .given = {{kMarketGood1, 2}, money(65535), with(kPurse)},
     .handler = 304, .picks = {8, 7, 6}, .said = "98/0 99/0 [7 8 3] 98/8 99/7 [7 3] 98/7 99/6 [4 6] 98/6 99/3"},
};
// kPrincessStage tells the visits after she left the pool apart: unset, it becomes 1 and Duz stays
// in the hall; at 2 the mummy is back and he is led out to 2012. kStoneDoorOpen is set on the way
// to the treasure and cleared when 2101 goes on after it.
const StoryCase kHallCases[] = {
    {.name = "TheMummyAnswersAnewAtEachVisit", .state = 2100, .given = {{kMummyMet}, asked(0x7FFF)}, .picks = {2},
     .then = {asked(1)}, .leadsTo = 2012, .said = "98/1 99/2 [2 4 7 8] 98/2 99/3 [4 7 8] 98/8 99/9"},
    {.name = "ShowsTheTreasure", .state = 2100, .picks = {7}, .then = {{kMummyMet}, {kStoneDoorOpen}, asked(16)},
     .leadsTo = 2111, .said = "99/0 98/0 99/1 [2 4 7 8] 98/7 99/8 99/19"},
    {.name = "GoesOnAfterTheTreasure", .state = 2101, .given = {{kStoneDoorOpen}, asked(1)},
     .then = {{kStoneDoorOpen, 0}}, .leadsTo = 2012, .said = "[4 8] 98/8 99/9"},
    {.name = "StaysAfterThePrincessCame", .state = 2100, .given = {{kPrincessLeftPool}}, .then = {{kPrincessStage, 1}},
     .spots = {{5, 5}}, .pose = {{641, 401, kRight}}, .said = "7/0 7/1"},
    {.name = "TheMummyIsBack", .state = 2100, .given = {{kPrincessLeftPool}, {kPrincessStage, 2}}, .leadsTo = 2012,
     .said = "6/0 99/1 6/2 99/3 6/4"},
    {.name = "NoStaffBeforeThePrincessLeft", .state = 2102, .handler = 308, .spots = {{5, 0}}, .said = "s5"},
    {.name = "TheStoneDoorNeedsTheRaStaff", .state = 2102, .handler = 307, .said = "1/0"},
    {.name = "TheRaStaffOpensTheStoneDoor", .state = 2102, .given = {with(kRaStaff)}, .handler = 142,
     .then = {{kStoneDoorOpen}}, .leadsTo = 2110, .said = "5/0 5/1 5/2 5/3"},
};
// State 2111 is the mummy's showing and returns to 2101 by itself. In 2110 Duz acts on his own,
// and kTreasureTaken keeps 305 from giving a second time.
const StoryCase kTreasureCases[] = {
    {.name = "TheMummyShowsItsTreasure", .state = 2111, .leadsTo = 2101, .said = "6/0 6/1 6/2 6/3"},
    {.name = "GivesOnlyOnce", .state = 2110, .given = {{kTreasureTaken}}, .handler = 305, .said = "102/0"},
};
// clang-format on
STORY_CASES(Scene2010, kPyramidCases);
STORY_CASES(Scene2020, kPoolCases);
STORY_CASES(Scene2030, kMarketCases);
STORY_CASES(Scene2100, kHallCases);
STORY_CASES(Scene2110, kTreasureCases);

// The trading rules are run on a bare GameplayState, without a room or a script.
TEST(MarketTrade, MovesMoneyAndPurse) {
  // Both deals catch nothing, so they convert to the plain function pointer that the table holds.
  const auto sell = [](GameplayState &state) { sellItem(state, kSockSale); };
  // value() is taken without asking first, so a row that buys must give enough money for the first
  // good.
  const auto buy = [](GameplayState &state) { buyGood(state, affordableGood(state, 1).value()); };
  // The sock brings 700. 65000 + 700 would be 65700, which does not fit into 16 bits, so the
  // amount stops at 65535 and does not wrap to 164. The good costs 250: from 251 one coin and the
  // purse remain, from 250 nothing remains and the purse goes too.
  const struct {
    Common::Array<Fact> given;
    void (*deal)(GameplayState &);
    Common::Array<Fact> then;
  } deals[] = {
      {{with(kSock)}, sell, {money(700), with(kPurse), without(kSock)}},
      {{with(kSock), money(65000), with(kPurse)}, sell, {money(65535), without(kSock)}},
      {{money(251), with(kPurse)}, buy, {money(1), with(kSeed), {kMarketGood1, 2}}},
      {{money(250), with(kPurse)}, buy, {money(0), without(kPurse), with(kSeed), {kMarketGood1, 2}}},
  };
  for (const auto &[given, deal, then] : deals) {
    GameplayState before;
    // The item pages are set up before establish() hands out items such as the sock.
    before.initializeDuzItemResourcePages();
    establish(given, before);
    // The deal works on a copy, because expectStory needs the state from before it for the
    // comparison.
    GameplayState after = before;
    deal(after);
    expectStory(before, then, after);
  }
}

// Three animations must keep step. At the tiger's frame 30 Duz is at 7 and the bite is not yet
// visible; at the bite's frame 24 Duz has reached 10 and the tiger 35.
TEST(Scene2020, DuzHoldsTheBaitOutUntilTheTigerHasIt) {
  constexpr unsigned kTiger = 1, kBite = 3;
  StoryGame game(2020);
  // Duz is drawn by the overlay during the action, while the tiger and the bite are layers of the
  // room, so their frames come from different places.
  const auto duz = [&] { return game.room().overlay().layer.frame(); };
  game.arrive();
  game.act(314).until([&] { return game.frame(kTiger) == 30; }).call([&] {
    EXPECT_EQ(duz(), 7);
    EXPECT_FALSE(game.room().layers().layerVisible(kBite));
  });
  game.script().until([&] { return game.frame(kBite) == 24; }).call([&] {
    EXPECT_EQ(duz(), 10);
    EXPECT_EQ(game.frame(kTiger), 35);
  });
  game.visit();
}

// The cries go on by themselves until Duz speaks to a merchant; then they must stop and the left
// merchant must come to rest.
TEST(Scene2030, BothMerchantsCryUntilDuzAddressesOne) {
  StoryGame game(2031);
  std::set<int> criers;
  // Each look notes the layer of whoever is crying. The wait ends only when two different layers
  // have been heard.
  game.arrive().until([&] {
    const SpeechSlot &line = game.room().speech().primary;
    if (line.realtime()) criers.insert(line.turn().speaker.layer);
    return criers.size() == 2;
  });
  // The cries use the primary slot. Once the secondary slot is active, the primary one must be
  // silent, or a cry would run over the talk.
  game.act(306).until([&] { return game.room().speech().secondary.active(); }).call([&] {
    EXPECT_FALSE(game.room().isPrimarySpeaking());
    EXPECT_LE(game.frame(1), 1) << "the left one is at rest";
  });
  game.visit();
}

TEST(Scene2100, ABootPresetLeadsThroughTheAudience) {
  StoryGame game(2100);
  // The steps are written as walkthrough text and followed by the player, and boot() starts the
  // game at the preset state. Answer 4 must lead out to 2012 with both flags set.
  game.player.follow("enter 2100\nanswer 4\nenter 2012\nexpect kMummyMet\nexpect kAltarSeen");
  game.boot();
}

TEST(Scene2110, ABootPresetLeadsToThePartAndOut) {
  StoryGame game(2110);
  // 305 must give item 48 before 301 leads back to the hall at 2102, and 303 there leads out to
  // 2012.
  game.player.follow("enter 2110\ndo 305\ngot 48\ndo 301\nenter 2102\ndo 303\nenter 2012\nexpect kAltarSeen");
  game.boot();
}

TEST(Egypt, TheSecondVisitIsPlayedWhateverTheGuardWantsToHear) {
  std::set<std::array<uint8, 3>> answers;
  // The seed decides what the guard asks for, so the same leg is played with two seeds and must
  // get through both.
  for (const char *seed : {"2", "3"}) {
    FirstGame game;
    game.config().setForThisRun("random_seed", seed);
    EXPECT_NO_THROW(Walkthrough::play(game, {Walkthrough("leg09")})) << "seed " << seed;
    const GameplayState &state = game.state();
    answers.insert({state.flag(kGuardAnswer1), state.flag(kGuardAnswer2), state.flag(kGuardAnswer3)});
  }
  // This guards the choice of seeds: if both led to the same three answers, the loop above would
  // have tried one case twice.
  EXPECT_EQ(answers.size(), 2u);
}

}  // namespace
}  // namespace Kestravel
