// The market, between the pyramid and the sphinx. Duz sells to the right merchant and buys from the left one.
#include "chapter2/egypt.h"
#include "chapter2/market_trade.h"
#include "chapter2/merchants.h"
#include "scene/clip_backdrop.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Runs the market with its two stalls and the clips of the way to and from the sphinx. Both
// merchants are handled by _merchants, which the game loop advances and which also speaks, cries
// and hands over goods. The left stall is a conversation whose effects look up a good and buy it;
// the right one has small talk and offers. A trade plays its handover first, then changes the game
// state, then sounds.
struct Scene2030 final : PlayableScene {
  explicit Scene2030(KestravelEngine &engine);

  // Silences the cries before the loop starts; advance then drives the merchants with the time
  // that has passed.
  void prepareCustomGameplayLoop() override { _merchants.stopCrying(); }
  void advanceCustomGameplayLoop(uint32 ms) override { _merchants.advance(ms); }
  void realtimeSpeechEnded(uint8 speechId, bool completed) override;

  void comeFromSphinx();
  void goToSphinx();
  void playWayClip(uint8 chunk, bool fadesIn);

  void shop();
  void buy(const MarketGood &good);

  void talkToRightMerchant();
  void showItem(uint8 line);
  void offerInVain();
  void sell(const MarketSale &sale, uint8 hisBid, uint8 answer);
  void sellSock() { sell(kSockSale, 4, 5); }
  void sellPokerPrize() { sell(kPokerPrizeSale, 3, 6); }

  Merchants _merchants{*this};
};

constexpr uint16 kSmallTalkText = 8, kOfferText = 9;
constexpr uint8 kAtRightStall = 7, kAtLeftStall = 8;  // chunks

// kAsksFor looks up the good that belongs to the row's line, and kBuys buys what was found last.
// The rows that lead to level 1 all carry kAsksFor, so a lookup comes before any purchase.
enum : uint8 { kAsksFor = 1, kBuys };  // effects
// clang-format off
constexpr DialogueRow kShopChoices[] = {
    {.choice = 0, .line = 1, .reply = 1, .move = Move::kDeeper, .effect = kAsksFor},
    {.choice = 1, .line = 2, .reply = 2, .move = Move::kDeeper, .effect = kAsksFor},
    {.choice = 2, .line = 7, .reply = 6, .move = Move::kDeeper, .effect = kAsksFor},
    {.choice = 3, .line = 8, .reply = 7, .once = true},
    {.choice = 4, .line = 9, .reply = 8, .move = Move::kDeeper, .effect = kAsksFor},
    {.choice = 5, .line = 3, .reply = 3, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 4, .reply = 4, .move = Move::kEnd},
    {.level = 1, .choice = 1, .line = 5, .reply = 5, .move = Move::kEnd, .effect = kBuys},
    {.level = 1, .choice = 2, .line = 6, .reply = 3, .move = Move::kEnd},
};
// clang-format on

constexpr SceneEntry kEntries[] = {
    {.state = kMarketFromPyramid, .from = {100, 435, kRight}, .to = {200, 435}, .fadesIn = true},
    {.state = kMarketFromSphinx, .from = {550, 304, kDown}, .then = script<&Scene2030::comeFromSphinx>()},
    {.from = {889, 341, kLeft}, .to = {581, 359}, .fadesIn = true},
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene2030::goToSphinx>(301),
    says(302, 0),
    leavesTo(303, kPyramidFromMarket),
    runs<&Scene2030::shop>(304),
    says(305, 1),
    runs<&Scene2030::talkToRightMerchant>(306),
    saysEach(307, 310, 2),
    runs<&Scene2030::offerInVain>(311),
    runs<&Scene2030::sellSock>(312),
    runs<&Scene2030::sellPokerPrize>(313),
    travels(314),
};
// clang-format on

PlayableSceneConfig scene2030Config() {
  return {
      .sceneId = 2030,
      .layout = {11, 5, 10},
      .viewport = 104,
      .startPose = {581, 359, kLeft},
      .checksVoices = true,
      .walkableRegions = regionsUpTo(6),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = Merchants::layers(),
      .entries = kEntries,
      .actions = kActions,
      .speakers = Merchants::speakers(),
      .idles = Merchants::idles(),
      .ambience = kOpenAirAmbience,
      .exit = {.fadeToBlack = true},
  };
}

Scene2030::Scene2030(KestravelEngine &engine) : PlayableScene(engine, scene2030Config()) {}

void Scene2030::realtimeSpeechEnded(uint8 speechId, bool completed) {
  // A cry that was cut short needs calmDown; one that ran to its end is left alone.
  if (speechId == Merchants::kCryId && !completed) _merchants.calmDown();
}

// ---- The way to the sphinx

void Scene2030::comeFromSphinx() {
  // The clip brings its own fade, which is why the entry for this state has none. The walk starts
  // where the entry placed Duz.
  playWayClip(10, true);
  runEntryPath({550, 304, kDown}, {350, 400});
}

void Scene2030::goToSphinx() {
  // A named object, so that it lives until leaveTo has returned and not just while the clip plays.
  const ClipBackdrop backdrop(*this);
  playWayClip(9, false);
  leaveTo(kSphinxFromMarket);
}

void Scene2030::playWayClip(uint8 chunk, bool fadesIn) {
  static constexpr uint8 kLiveLayers[] = {kRightMerchant, kLeftMerchant};

  // The merchants keep moving under the clip but must not cry during it, so quiet is set before
  // and lifted after. 140 frames at 60 ms make 8.4 seconds.
  _merchants.keepQuiet(true);
  playSceneClip({.chunk = chunk, .frames = 140, .millis = 60, .fadesIn = fadesIn, .layersUnder = kLiveLayers});
  _merchants.keepQuiet(false);
}

// ---- The left stall

void Scene2030::shop() {
  Conversation talk(*this, kShopChoices);
  // Choices 0 and 4 both depend on the first good and choice 1 on the second; they are open only
  // while that good is on offer. The other choices of level 0 are left as the table has them.
  talk.open(0, 0, 0, flag(kMarketGood1) == kGoodOffered);
  talk.open(0, 0, 1, flag(kMarketGood2) == kGoodOffered);
  talk.open(0, 0, 4, flag(kMarketGood1) == kGoodOffered);

  // Carries the good from the question to the purchase. The effect handler holds it by reference,
  // so it has to outlive talk.run().
  std::optional<MarketGood> good;
  talk.onReply = [this](uint8 reply, const DialogueRow *) { _merchants.say(kLeftMerchant, kReplyText, reply); };
  talk.onEffect = [&](const DialogueRow &row) {
    if (row.effect == kAsksFor) {
      // The row's line number picks the good. Without a result the buying choice on level 1 is
      // closed, so value() in the other branch finds a good there.
      good = affordableGood(gameState(), row.line);
      talk.open(1, 0, 1, good.has_value());
    } else {
      buy(good.value());
    }
    return true;
  };

  say(kChoiceText, 0);
  _merchants.attend(kLeftMerchant);
  _merchants.say(kLeftMerchant, kReplyText, 0);
  talk.run();
  _merchants.dismiss(kLeftMerchant);
}

void Scene2030::buy(const MarketGood &good) {
  static constexpr uint8 kFrames[] = {10, 10, 9, 8, 7, 6, 5, 4, 4, 4, 4, 4, 5, 6, 7, 8, 9, 10, 11};

  // The handover plays before the state changes, so the purchase is entered after Duz has been
  // seen getting the good. His hand position 4 stands for five steps in the middle.
  _merchants.handOver(kLeftMerchant, {kAtLeftStall, 12, kFrames, 75});
  buyGood(gameState(), good);
  sequence().sound(kInventorySound);
}

// ---- The right stall

void Scene2030::talkToRightMerchant() {
  const auto heSays = [this](uint8 variant) { _merchants.say(kRightMerchant, kSmallTalkText, variant); };
  // Tested before the flag is set at the end. The first talk alternates his variants 1, 3 and 5
  // with Duz's 2, 4 and 6; later talks use 7 to 10.
  if (flag(kRightMerchantMet)) {
    _merchants.address(kRightMerchant, kSmallTalkText, 7);
    heSays(8);
    heSays(9);
    say(kSmallTalkText, 10);
  } else {
    _merchants.address(kRightMerchant, kSmallTalkText, 0);
    for (uint8 variant : {1, 3, 5}) {
      heSays(variant);
      say(kSmallTalkText, variant + 1);
    }
  }
  _merchants.dismiss(kRightMerchant);
  setFlag(kRightMerchantMet);
}

void Scene2030::showItem(uint8 line) {
  static constexpr uint8 kFrames[] = {10, 10, 9, 8, 9, 10, 11};

  _merchants.address(kRightMerchant, kOfferText, line);
  runActorReplacement({kAtRightStall, 12, kFrames, 75});
}

void Scene2030::offerInVain() {
  showItem(0);
  _merchants.say(kRightMerchant, kOfferText, 1 + random(1));
  _merchants.dismiss(kRightMerchant);
}

void Scene2030::sell(const MarketSale &sale, uint8 hisBid, uint8 answer) {
  static constexpr uint8 kFrames[] = {10, 10, 9, 8, 7, 6, 5, 4, 4, 4, 4, 4, 4, 5, 6, 7, 8, 9, 10, 11};

  // An item Duz doesn't hold is turned down like any other offer. This has to come before
  // showItem, as offerInVain shows the item itself.
  if (!hasInventoryItem(sale.item)) return offerInVain();
  showItem(7);
  _merchants.say(kRightMerchant, kOfferText, hisBid);
  say(kOfferText, answer);
  _merchants.handOver(kRightMerchant, {kAtRightStall, 12, kFrames, 75});
  // The item leaves the inventory only after bid, answer and handover. The sock uses bid 4 and
  // answer 5, the poker prize bid 3 and answer 6.
  sellItem(gameState(), sale);
  sequence().sound(kInventorySound);
  _merchants.dismiss(kRightMerchant);
}

}  // namespace

std::unique_ptr<GameScene> createScene2030(KestravelEngine &engine) { return std::make_unique<Scene2030>(engine); }

}  // namespace Kestravel
