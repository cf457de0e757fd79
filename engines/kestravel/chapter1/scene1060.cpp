// Dr. Mosca's laboratory. The cloakroom ticket sticks to his slime, and both he and Junior have something to trade.
#include "chapter1/mansion.h"
#include "chapter1/mosca_and_invisible_man.h"
#include "scene/conversation.h"

namespace Kestravel {
namespace {

// Runs the laboratory, where Duz talks to Junior, Dr. Mosca and the Invisible Man, trades with
// Junior, swaps a card for a machine part and takes a ticket from the slime. Junior is animated
// here through his idle figure, while the other two are handled by _pair, which gets its time from
// the gameplay loop and is told when to turn to Duz and when to chat on. Progress is kept in flags
// such as kJuniorTraded and kTicketStage. buildLook() reads them to choose Mosca's pictures and
// what the spots stand for.
struct Scene1060 final : PlayableScene {
  explicit Scene1060(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override { _pair.advance(ms); }

  void talkToJunior();
  void turnJunior(uint8 first, uint8 last);
  void tradeWithJunior();

  void talkToMosca();
  void takeTicket();

  void talkToInvisibleMan();
  void invisibleManReplies(uint8 reply, bool mayAppear);
  void receivePaper();

  // Is handed the scene while Scene1060 is still being constructed. The PlayableScene base is
  // complete by then, but the body of the derived constructor has not run.
  MoscaAndInvisibleMan _pair{*this};
};

enum : uint8 { kJunior, kMosca, kInvisibleMan };  // speakers
// The last value is a name number used once the ticket has been seen; the others are spots.
enum : uint8 { kJuniorSpot = 3, kMoscaSpot, kTicketSpot = 7, kSkullcrackerSpot, kSeenTicketName = 10 };
enum : uint8 { kResting, kCracking };
constexpr uint8 kHandsOverPaper = 1;  // an effect

constexpr uint16 kDuzToJuniorText = 1, kJuniorText = 2, kTicketText = 8, kTradeText = 14;
constexpr uint16 kDuzToMoscaText = 96, kMoscaText = 97;
constexpr uint8 kCrackSound = 12, kMoscaWithTicket = 6, kMoscaWithoutTicket = 14;

// Holds two sets of positions for Junior, before and after the trade. Positions 11 to 17 and 77 to
// 83 turn him to Duz, and both end on picture 7; 23 to 40 belong to the trade.
constexpr uint8 kJuniorFrames[] = {0,  1,  2,  3,  3,  3,  3,  4,  2,  1,  0,  0,  1,  2,  3,  5,  6,  7,  7,  8,  9,
                                   10, 11, 7,  12, 13, 14, 15, 16, 17, 32, 31, 30, 29, 12, 7,  38, 37, 20, 19, 18, 18,
                                   19, 20, 21, 21, 21, 21, 22, 23, 24, 25, 26, 27, 28, 36, 35, 34, 33, 25, 26, 27, 28,
                                   36, 35, 34, 33, 25, 24, 23, 22, 21, 21, 21, 21, 20, 19, 18, 19, 20, 21, 37, 38, 7};
constexpr uint8 kInvisibleManFrames[] = {13, 14, 15, 16, 17, 18, 19, 20, 21, 0, 0, 1,  2,  3,  21,
                                         20, 19, 18, 17, 13, 4,  5,  6,  7,  8, 9, 10, 11, 12, 13};
// Goes up through pictures 0 to 7, runs 8 to 13 four times and comes back by 7, 6, 5 and 4 to 0.
constexpr uint8 kMoscaFrames[] = {0,  1, 2, 3,  4,  5,  6,  7, 8, 9,  10, 11, 12, 13, 8, 9, 10, 11, 12,
                                  13, 8, 9, 10, 11, 12, 13, 8, 9, 10, 11, 12, 13, 7,  6, 5, 4,  0};
constexpr uint8 kTwitchFrames[] = {0, 0, 1, 2, 3, 4, 5, 6};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 9, .frames = 39, .map = kJuniorFrames},
    {.chunk = 5, .frames = 22, .map = kInvisibleManFrames},
    {.chunk = kMoscaWithTicket, .frames = 14, .map = kMoscaFrames},
    {.chunk = 8, .frames = 5, .loopMillis = 75},
    {.chunk = 7, .frames = 7, .map = kTwitchFrames},
};

// Resting lasts 34 loops of one position at 150 ms, about five seconds between two bouts of
// cracking.
constexpr IdleState kJuniorIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kCracking, .loops = 34},
    /* kCracking */ {.first = 0, .last = 10, .next = kResting, .sound = kCrackSound, .volume = 60},
};
constexpr IdleState kJuniorIdleAfterTrade[] = {
    /* kResting */ {.first = 41, .last = 41, .next = kCracking, .loops = 34},
    /* kCracking */ {.first = 41, .last = 76, .next = kResting, .sound = kCrackSound, .volume = 60},
};
// Junior has two figures on one layer. The one that depends on kJuniorTraded stands before the
// unconditional one, which would fit at any stage.
constexpr IdleFigure kIdles[] = {
    {.layer = kJuniorLayer, .millis = 150, .states = kJuniorIdleAfterTrade, .when = {kJuniorTraded}},
    {.layer = kJuniorLayer, .millis = 150, .states = kJuniorIdle},
    {.layer = kTwitchLayer, .millis = 60, .states = kTwitchIdle},
};

constexpr AmbientSound kHum[] = {{.channel = 0, .firstSample = 21, .volume = 5}};

constexpr Speaker kSpeakers[] = {
    {.anchor = {292, 109}, .colour = {51, 34, 57}, .layer = kJuniorLayer, .restFrame = 18},
    {.anchor = {565, 148}, .colour = {63, 32, 0}, .layer = kMoscaLayer, .frames = MoscaAndInvisibleMan::kMouthFrames},
    {.anchor = {682, 184},
     .colour = {0, 58, 40},
     .layer = kInvisibleManLayer,
     .frames = MoscaAndInvisibleMan::kMouthFrames},
};

// clang-format off
constexpr DialogueRow kMoscaChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .move = Move::kDeeper, .once = true},
    {.choice = 4, .line = 6, .reply = 6, .once = true},
    {.choice = 5, .line = 7, .reply = 7, .move = Move::kEnd},

    {.level = 1, .line = 8, .reply = 8, .move = Move::kBack},
};

// The row that hands over the paper is opened or closed by talkToInvisibleMan(), depending on
// whether the paper has been taken.
constexpr DialogueRow kInvisibleManChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .move = Move::kDeeper, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .move = Move::kEnd},

    {.level = 1, .choice = 0, .line = 6, .reply = 6, .once = true, .effect = kHandsOverPaper},
    {.level = 1, .choice = 1, .line = 7, .reply = 7, .once = true},
    {.level = 1, .choice = 2, .line = 8, .reply = 8, .move = Move::kBack},
};
// clang-format on

constexpr SceneEntry kEntries[] = {
    {.state = kLaboratoryFromGorillaRoom, .from = {100, 435, kRight}, .to = {170, 435}, .firstVisit = kMoscasLabSeen},
    {.from = {763, 435, kLeft}, .to = {652, 435}},
};

constexpr uint8 kSlimingFrames[] = {6, 6, 5, 4, 3, 2, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,
                                    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 2, 3, 4, 5, 6, 7};
// Exchanges the second card for the machine part. The frame list stays on picture 0 for 20 of its
// 34 steps.
constexpr Pickup kMachinePartPickup = {
    .gives = DuzItem::kMachinePart,
    .uses = DuzItem::kSecondCard,
    .chunk = 13,
    .frames = 8,
    .map = kSlimingFrames,
    .before = cue(15),
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kGorillaRoomFromLaboratory),
    leavesTo(302, kSpencersRoomFromLaboratory),
    runs<&Scene1060::talkToJunior>(303),
    says(304, 3),
    runs<&Scene1060::talkToMosca>(305),
    says(306, 4),
    runs<&Scene1060::talkToInvisibleMan>(307),
    saysEach(308, 310, 5),
    runs<&Scene1060::takeTicket>(311),
    saysFirst(312, 9, kTicketStage),
    saysEach(313, 315, 10),
    says(316, 12),
    runs<&Scene1060::tradeWithJunior>(317),
    picksUp(318, kMachinePartPickup),
};
// clang-format on

PlayableSceneConfig scene1060Config() {
  return {
      .sceneId = 1060,
      .layout = {15, 5, 14},
      .viewport = {104, 104, 120},
      .startPose = {170, 435, kRight},
      .walkableRegions = regionsUpTo(6),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .ambientSounds = kHum,
  };
}

Scene1060::Scene1060(KestravelEngine &engine) : PlayableScene(engine, scene1060Config()) {}

void Scene1060::buildLook(SceneLook &look) {
  const bool ticketTaken = flag(kTicketStage) == kTicketTaken;
  // The ticket is part of Mosca's own pictures, so taking it means changing the chunk of his whole
  // layer.
  layers().setLayerChunk(kMoscaLayer, ticketTaken ? kMoscaWithoutTicket : kMoscaWithTicket);
  // With no ticket to be had, or no slime dripping, the ticket's area counts as part of Mosca.
  if (ticketTaken || !flag(kSlimeDripping)) look.turnItem(kTicketSpot, kMoscaSpot);
  if (flag(kTicketStage) == kTicketSeen) look.name(kTicketSpot, kSeenTicketName);
  if (flag(kJuniorTraded)) look.turnItem(kSkullcrackerSpot, kJuniorSpot);
}

// ---- Junior

void Scene1060::talkToJunior() {
  const bool traded = flag(kJuniorTraded);
  // The turning positions depend on the trade because Junior rests on picture 0 before it and on
  // picture 18 after it.
  const uint8 turnedAway = traded ? 77 : 11, turnedToDuz = traded ? 83 : 17;

  say(kDuzToJuniorText, 0);
  settleIdle(kJuniorLayer, true);
  turnJunior(turnedAway, turnedToDuz);
  sequence().sayAs(kJunior, kJuniorText, traded ? 3 : 0).say(kDuzToJuniorText, 1);
  if (traded)
    sayAs(kJunior, kJuniorText, 4);
  else
    sequence().sayAs(kJunior, kJuniorText, 1).sayAs(kJunior, kJuniorText, 2);
  // Runs the turn backwards and stops one position early: 17 down to 12, or 83 down to 78. The
  // idle figure then supplies the resting picture itself, so it isn't shown twice.
  turnJunior(turnedToDuz, turnedAway + 1);
  idle(kJuniorLayer).resume();
  say(kDuzToJuniorText, 2);
}

void Scene1060::turnJunior(uint8 first, uint8 last) {
  // The crack sits at a position inside the range, so it is passed both when he turns to Duz and
  // when he turns away.
  const uint8 cracksAt = flag(kJuniorTraded) ? 79 : 14;
  playAnimationFrames(kJuniorLayer, AnimationFrameRange(first, last, 150).soundAt(cracksAt, kCrackSound));
}

// Junior offers first, then Duz takes and gives. The offer skips positions 17 to 22, going from
// 16, picture 6, to 23, picture 7.
void Scene1060::tradeWithJunior() {
  static constexpr uint8 kJuniorOffers[] = {11, 12, 13, 14, 15, 16, 23, 24, 25, 26, 27, 28};
  static constexpr uint8 kDuzTakes[] = {10, 9, 8, 7, 7, 7, 7, 8, 9, 10, 11};
  static constexpr uint8 kDuzGives[] = {10, 9, 8, 7,  6,  5,  4,  3,  2,  1,  0,  1,  2,  3,  4,  5, 6,
                                        7,  8, 9, 10, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11};
  // Each position but the last is doubled because the overlay steps at 75 ms and Junior's layer
  // otherwise at 150. The list starts at step 10, where Duz reaches picture 0, and its 23 entries
  // end with his 33 steps. Position 40 shows picture 18, as does the resting position 41 after the
  // trade.
  static constexpr uint8 kJuniorTakes[] = {29, 29, 30, 30, 31, 31, 32, 32, 33, 33, 34, 34,
                                           35, 35, 36, 36, 37, 37, 38, 38, 39, 39, 40};

  say(kTradeText, 0);
  settleIdle(kJuniorLayer, true);
  sequence()
      .layerFrames(kJuniorLayer, AnimationFrameRange(kJuniorOffers, 150))
      .actorReplacement(ActionOverlaySpec(12, 12, kDuzTakes, 75))
      .say(kTradeText, 1)
      .actorReplacement(ActionOverlaySpec(12, 12, kDuzGives, 75).mappedLayerFrames(kJuniorLayer, kJuniorTakes, 10))
      .takeItem(DuzItem::kSaltShaker)
      .giveItem(DuzItem::kSkullcracker)
      .commitAndShow(kJuniorTraded);
  // Comes after the flag is set, since the idle figure for the time after the trade depends on it.
  idle(kJuniorLayer).resume();

  // Keeps Duz where he stands and changes only the direction he faces for the last line.
  const SceneActorPose turned = poseAt(actorPose(), kDown);
  sequence().actorPath(turned).actorPose(turned).say(kTradeText, 2);
}

// ---- Dr. Mosca

void Scene1060::talkToMosca() {
  Conversation talk(*this, kMoscaChoices, kMosca, kDuzToMoscaText, kMoscaText);
  // Mosca is turned to Duz before each reply, and chatOn() lets the pair go on once the talk is
  // over.
  talk.onReply = [this](uint8 reply, const DialogueRow *) {
    _pair.turnToDuz();
    sayAs(kMosca, kMoscaText, reply);
  };
  talk.greet(kMoscaMet);
  talk.run();
  _pair.chatOn();
}

void Scene1060::takeTicket() {
  // The inventory alone isn't enough, because the ticket leaves it when it is redeemed in the
  // cloakroom. The stage still remembers that it was taken.
  if (flag(kTicketStage) == kTicketTaken || hasInventoryItem(DuzItem::kCloakroomTicket)) return;
  if (!_pair.ticketInReach()) return say(kTicketText, 1);

  // Sets the stage first and refreshes the look with the second change, so buildLook() finds both
  // values in place and shows Mosca without the ticket.
  const auto grab = [this] { sequence().commit(kTicketStage, kTicketTaken).commitAndShow(kSlimeDripping, 0); };
  _pair.keepDripping(true);
  runActorReplacement(ActionOverlaySpec(10, 14, 75).holdFirstFrame().callAt(4, grab));
  _pair.keepDripping(false);
  // Repeats what the overlay does at step 4, so the flags are set even if that step wasn't
  // reached. A second run writes the same values, and the item is given outside it, so it isn't
  // given twice.
  grab();
  sequence().giveItem(DuzItem::kCloakroomTicket).say(kTicketText, 0);
}

// ---- The Invisible Man

void Scene1060::talkToInvisibleMan() {
  Conversation talk(*this, kInvisibleManChoices, kInvisibleMan);
  // Level 1, menu 0, choice 0 is the row that hands over the paper; it stays open until
  // kPocketPaperTaken is set.
  talk.open(1, 0, 0, !flag(kPocketPaperTaken));
  talk.onReply = [this](uint8 reply, const DialogueRow *row) {
    _pair.turnToDuz();
    // He may appear for a reply without a row, too. The paper's reply is excluded because
    // receivePaper() then animates his layer itself.
    invisibleManReplies(reply, !row || row->effect != kHandsOverPaper);
  };
  // The row isn't examined because just one row of this table carries an effect.
  talk.onEffect = [this](const DialogueRow &) {
    receivePaper();
    return true;
  };
  talk.greet(kInvisibleManMet);
  talk.run();
  _pair.chatOn();
}

void Scene1060::invisibleManReplies(uint8 reply, bool mayAppear) {
  const bool appears = mayAppear && oneIn(2);
  if (appears) _pair.showInvisibleMan();
  // Read after showInvisibleMan(), since the resting frame can depend on whether he is showing,
  // and set again for each reply because the speaker keeps the last one.
  speaker(kInvisibleMan).restFrame = _pair.invisibleMansRestFrame();
  sayAs(kInvisibleMan, kReplyText, reply);
  if (appears) _pair.hideInvisibleMan();
}

void Scene1060::receivePaper() {
  // Both lists have 22 steps. Duz waits on picture 13 for eight steps while the other figure goes
  // from position 20 to 27, then reaches out from picture 0 while 27 is held until step 12.
  static constexpr uint8 kDuzTakes[] = {13, 13, 13, 13, 13, 13, 13, 13, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13};
  static constexpr uint8 kHeGives[] = {20, 21, 22, 23, 24, 25, 26, 27, 27, 27, 27,
                                       27, 27, 28, 29, 29, 29, 29, 29, 29, 29, 29};

  if (hasInventoryItem(DuzItem::kPocketPaper)) return say(6);
  sequence()
      .actorReplacement(ActionOverlaySpec(11, 14, kDuzTakes, 75).mappedLayerFrames(kInvisibleManLayer, kHeGives))
      .commit(kPocketPaperTaken)
      .giveItem(DuzItem::kPocketPaper);
  // The handover leaves the layer at position 29, so it is put back to the resting frame that
  // _pair expects.
  layers().setLayerFrame(kInvisibleManLayer, _pair.invisibleMansRestFrame());
}

}  // namespace

std::unique_ptr<GameScene> createScene1060(KestravelEngine &engine) { return std::make_unique<Scene1060>(engine); }

}  // namespace Kestravel
