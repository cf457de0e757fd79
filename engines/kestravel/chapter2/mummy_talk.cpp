#include "chapter2/mummy_talk.h"

#include "chapter2/egypt.h"
#include "chapter2/market_trade.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

using enum Move;
// What has been asked is remembered: effect n in bit n - 1 of kMummyChoicesUsed. These do more than that.
enum : uint8 { kAsksAboutPrincess = 2, kAllowsSphinx = 4, kShowsTreasure = 5, kGivesHint = 8, kNamesGoods = 10 };

// clang-format off
constexpr DialogueRow kChoices[] = {
    // level, menu, choice, line, reply, move, next menu, once, effect
    {0, 0, 0,  2,  3, kStay,     0, true, 1},
    {0, 0, 1,  3,  4, kDeeper,   2, true, kAsksAboutPrincess},
    {0, 0, 2,  4,  5, kDeeper,   1, true, 3},
    {0, 0, 3,  5,  6, kDeeper,   3, true, kAllowsSphinx},
    {0, 0, 4,  7,  8, kEnd,      0, true, kShowsTreasure},
    {1, 0, 0,  9, 10, kBack,     0, true, 6},
    {1, 1, 0, 10, 11, kBack,     0, true, 7},
    {1, 2, 0, 11, 12, kStay,     2, true, kGivesHint},
    {1, 2, 1, 12, 13, kStay,     2, true, 9},
    {1, 2, 2, 13, 14, kDeeper,   0, true, kNamesGoods},
    {1, 2, 3, 15, 16, kBack,     0, true, 11},
    {1, 3, 0,  6,  7, kBack,     0, true, 12},
    {2, 0, 0, 14, 15, kDeeper,   0, true, 13},
    {3, 0, 0, 16, 17, kDeeper,   0, true, 14},
    {4, 0, 0, 17, 18, kBackFour, 0, true, 15},
    {0, 0, 5,  8,  9, kEnd},
};
// clang-format on

uint16 bitOf(const DialogueRow &row) { return 1 << row.effect >> 1; }

bool isOffered(const PlayableScene &scene, const DialogueRow &row) {
  if (scene.gameState().word(kMummyChoicesUsed) & bitOf(row)) return false;
  switch (row.effect) {
  case kAsksAboutPrincess: return scene.flag(kPrincessIntroHeard);
  case kNamesGoods: return scene.flag(kMummyHintHeard);
  case kAllowsSphinx: return scene.flag(kSphinxEntry) != kSphinxUnmentioned;
  case kShowsTreasure: return scene.mainFlowState() == kHallFromPyramid;
  default: return true;
  }
}

void remember(GameplayState &state, const DialogueRow &row) {
  state.setWord(kMummyChoicesUsed, state.word(kMummyChoicesUsed) | bitOf(row));
  uint8 &sphinx = state.flag(kSphinxEntry);
  if (row.effect == kGivesHint) state.flag(kMummyHintHeard) = 1;
  if (row.effect == kAllowsSphinx && sphinx == kSphinxMentioned) sphinx = kSphinxAllowed;
  if (row.effect == kNamesGoods && sphinx == kSphinxUnmentioned) {
    sphinx = kSphinxMentioned;
    for (const MarketGood &good : kMarketGoods) state.flag(good.flag) = kGoodOffered;
  }
}

}  // namespace

bool talkToMummy(PlayableScene &scene, bool goesOn, const std::function<void(uint8 reply)> &mummySays) {
  Conversation talk(scene, kChoices);
  const auto listChoices = [&] {
    for (const DialogueRow &row : kChoices) talk.open(row.level, row.menu, row.choice, isOffered(scene, row));
  };
  talk.onReply = [&](uint8 reply, const DialogueRow *) { mummySays(reply); };
  talk.onEffect = [&](const DialogueRow &row) {
    remember(scene.gameState(), row);
    listChoices();
    return true;
  };

  if (!goesOn) {
    scene.gameState().setWord(kMummyChoicesUsed, 0);
    const bool met = scene.flag(kMummyMet);
    if (!met) mummySays(0);
    talk.exchange(met ? 1 : 0, met ? 2 : 1);
    scene.setFlag(kMummyMet);
  }
  listChoices();
  return talk.run() == Conversation::kFinished && talk.lastRow().effect == kShowsTreasure;
}

}  // namespace Kestravel
