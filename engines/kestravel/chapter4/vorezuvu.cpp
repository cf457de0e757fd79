/*
 * Plays Vorezuvu's idle moves, her speech and her conversation on a single layer. The idle
 * animation and the speech both drive that layer, so says holds the idle figure while she speaks
 * and resumes it afterwards. In talk, the flags decide which topics are open, and callbacks turn
 * replies into says and effects into a game or a recital of earlier games. _inConversation links
 * talk with payAttention, which moves her from resting to listening.
 */
#include "chapter4/vorezuvu.h"

#include "scene/conversation.h"

namespace Kestravel {
namespace {

// Positions 7 to 12 turn her, 13 to 19 turn her back, 20 is her turned rest and 25 onward the
// fidget. The table after her loss gives the same positions the same roles and also has 45
// entries, so code can use one set of positions for both.
constexpr uint8 kFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 11, 10, 9,  8,  7,  2,  0, 12, 13, 14,
                             15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 25, 24, 23, 22, 21, 19, 18, 0, 0,  0};
constexpr uint8 kFramesAfterLoss[] = {0,  1,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 9,  8,
                                      7,  6,  5,  4,  0,  10, 11, 12, 13, 14, 15, 16, 17, 18, 19,
                                      20, 21, 22, 23, 24, 23, 22, 21, 20, 19, 18, 17, 16, 15, 0};

// Listening has a blink of its own because each blink names the state it returns to; with the
// ordinary one she would fall back to resting and could fidget.
enum : uint8 { kResting, kBlinking, kFidgeting, kListening, kBlinkingAtHim };
constexpr std::array<IdleState, 5> idleStates(uint8 lastFidgetFrame) {
  return {{
      /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{15, kBlinking}, {50, kFidgeting}}}},
      /* kBlinking */ {.first = 1, .last = 1, .next = kResting},
      /* kFidgeting */ {.first = 25, .last = lastFidgetFrame, .next = kResting},
      /* kListening */ {.first = 0, .last = 0, .next = kListening, .chances = {{{15, kBlinkingAtHim}}}},
      /* kBlinkingAtHim */ {.first = 1, .last = 1, .next = kListening},
  }};
}
// The fidget ends at position 42 in the first table and at 44 in the second.
constexpr auto kIdle = idleStates(42), kIdleAfterLoss = idleStates(44);

constexpr SceneLayerSpec kLayers[] = {{.chunk = 11, .frames = 27, .map = kFrames}};
// The row with a condition stands first; the second has none and serves once the poker game is
// won.
constexpr IdleFigure kIdles[] = {
    {.layer = Vorezuvu::kLayer, .millis = 75, .states = kIdle, .when = clear(kPokerWon)},
    {.layer = Vorezuvu::kLayer, .millis = 75, .states = kIdleAfterLoss},
};

constexpr uint16 kOutcomeText = 15, kEarlierGamesText = 97;
// Caps both the stored count and the variants recited, which therefore run from 0 to 59 at most.
constexpr uint8 kMostGamesCounted = 60;

// Starts at 1 so that a row without an effect, which holds 0, matches neither.
enum : uint8 { kRecallsGames = 1, kPlaysPoker };  // effects
// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .move = Move::kDeeper, .once = true, .open = false},
    {.choice = 1, .line = 3, .reply = 3, .move = Move::kDeeper, .nextMenu = 1, .once = true, .open = false},
    {.choice = 2, .line = 4, .reply = 4, .move = Move::kDeeper, .nextMenu = 3, .once = true, .effect = kRecallsGames, .open = false},
    {.choice = 3, .line = 5, .reply = 5, .move = Move::kDeeper, .nextMenu = 2, .once = true},
    {.choice = 4, .line = 6, .reply = 6, .once = true, .open = false},
    {.choice = 5, .line = 7, .reply = 7, .move = Move::kEnd},

    {.level = 1, .choice = 0, .line = 8, .reply = 8, .move = Move::kDeeper, .once = true, .open = false},
    {.level = 1, .choice = 1, .line = 9, .reply = 9, .once = true},
    {.level = 1, .choice = 2, .line = 10, .reply = 10, .once = true},
    {.level = 1, .choice = 3, .line = 11, .reply = 11, .move = Move::kBack},

    {.level = 1, .menu = 1, .choice = 0, .line = 12, .reply = 12, .move = Move::kDeeper, .nextMenu = 1, .once = true},
    {.level = 1, .menu = 1, .choice = 1, .line = 13, .reply = 13, .once = true},
    {.level = 1, .menu = 1, .choice = 2, .line = 14, .reply = 14, .once = true},
    {.level = 1, .menu = 1, .choice = 3, .line = 11, .reply = 11, .move = Move::kBack},

    {.level = 1, .menu = 2, .choice = 0, .line = 15, .reply = 15, .once = true},
    {.level = 1, .menu = 2, .choice = 1, .line = 16, .reply = 16, .once = true},
    {.level = 1, .menu = 2, .choice = 2, .line = 11, .reply = 11, .move = Move::kBack, .once = true},

    {.level = 1, .menu = 3, .choice = 0, .line = 25, .reply = kNoReply, .move = Move::kEnd, .effect = kPlaysPoker},

    {.level = 2, .choice = 0, .line = 17, .reply = 17, .once = true},
    {.level = 2, .choice = 1, .line = 18, .reply = 18, .move = Move::kDeeper, .once = true},
    {.level = 2, .choice = 2, .line = 19, .reply = 19, .move = Move::kBackTwo},

    {.level = 2, .menu = 1, .choice = 0, .line = 17, .reply = 20, .once = true},
    {.level = 2, .menu = 1, .choice = 1, .line = 20, .reply = 0, .move = Move::kEnd},  // the room never lets him say it
    {.level = 2, .menu = 1, .choice = 2, .line = 21, .reply = 19, .move = Move::kBackTwo},

    {.level = 3, .choice = 0, .line = 22, .reply = 21, .move = Move::kEnd, .effect = kPlaysPoker, .open = false},
    {.level = 3, .choice = 1, .line = 23, .reply = 22, .move = Move::kBackFour},
    {.level = 3, .choice = 2, .line = 24, .reply = 23, .move = Move::kBackFour},
};
// clang-format on

void openTopics(Conversation &talk, const PlayableScene &scene) {
  // These calls settle every row marked .open = false in kChoices; the arguments are level, menu
  // and choice. Before any game, choice 0 and its first follow-up are open. After a lost game that
  // follow-up closes and choice 2 opens, which leads to a new game. After a win only choice 1
  // remains of the first three.
  const bool won = scene.flag(kPokerWon), hasPlayed = scene.flag(kPokerGames);
  talk.open(0, 0, 0, !won);
  talk.open(0, 0, 1, won);
  talk.open(0, 0, 2, !won && hasPlayed);
  talk.open(0, 0, 4, scene.flag(kDarirorodsRoomStage));
  talk.open(1, 0, 0, !won && !hasPlayed);
  // This way to the game also needs the deck of cards in the inventory.
  talk.open(3, 0, 0, !won && scene.hasInventoryItem(DuzItem::kDeckOfCards));
}

}  // namespace

std::span<const SceneLayerSpec> Vorezuvu::layers() { return kLayers; }
std::span<const IdleFigure> Vorezuvu::idles() { return kIdles; }

void Vorezuvu::showAfterHerLoss() {
  SceneLayerStack &layers = _scene.layers();
  // Read before the resource changes, then restored, so that she carries on from the same position
  // in the new map.
  const uint8 position = layers.layerFrame(kLayer);
  layers.setLayerResource(kLayer, 12, 25, kFramesAfterLoss);
  layers.resetLayer(kLayer, position);
}

// ---- Speaking

void Vorezuvu::says(uint16 text, uint8 variant, bool mayTurn) {
  SceneSpeechCue line = _scene.text().playableStageCue(text, variant);
  // Returns before the idle figure is held, so a missing or empty text leaves her animation
  // undisturbed.
  if (!line.valid() || _scene.text().largeTextRecord(line.textRecord).empty()) return;

  _scene.idle(kLayer).hold();
  // In about half the cases she says the first record turned away, and only the remainder is
  // spoken facing him.
  if (mayTurn && _scene.oneIn(2)) line = sayFirstRecordTurned(line);
  _scene.speakCue(_scene.text(), line, kFacingSpeaker);
  // Position 0 is where both resting and listening sit, so the idle figure resumes without a jump.
  _scene.layers().setLayerFrame(kLayer, 0);
  _scene.idle(kLayer).resume();
}

// Answers what is left to say.
SceneSpeechCue Vorezuvu::sayFirstRecordTurned(SceneSpeechCue line) {
  _scene.playAnimationFrames(kLayer, AnimationFrameRange(7, 12, 75).noFinalFrameDelay());
  // Old key presses are cleared so that escaped() below tells only of those made during this
  // record. It is read before she turns back, which happens even when the line is dropped.
  _scene.keys().clear();
  _scene.speakCue(_scene.text(), {line.textRecord, 1, line.voiceSample}, kTurnedSpeaker);
  const bool dropped = _scene.keys().escaped();
  _scene.playAnimationFrames(kLayer, AnimationFrameRange(13, 19, 75).noFinalFrameDelay());

  if (dropped || line.lines() == 1) return {};
  // Moves on by one record: text record 200 with 3 lines and voice 50 becomes 201, 2 and 51. Voice
  // 0 stays 0, or a line without a voice would get sample 1.
  return {uint16(line.textRecord + 1), uint8(line.lines() - 1), uint16(line.voiceSample ? line.voiceSample + 1 : 0)};
}

// ---- The conversation

void Vorezuvu::payAttention() {
  // Switches only from resting, so a blink or fidget already under way runs to its end first.
  if (_inConversation && _scene.idle(kLayer).state() == kResting) _scene.idle(kLayer).enter(kListening);
}

void Vorezuvu::talk() {
  Conversation talk(_scene, kChoices);
  // Topics are settled once, before the talk. A game changes the flags behind them, but both rows
  // that start one also end the conversation.
  openTopics(talk, _scene);
  talk.onReply = [this](uint8 reply, const DialogueRow *) { says(kReplyText, reply); };
  talk.onEffect = [this](const DialogueRow &row) {
    if (row.effect == kPlaysPoker) playPoker();
    if (row.effect == kRecallsGames) recallEarlierGames();
    return true;
  };

  // Set before the greeting, so that she already listens during it.
  _inConversation = true;
  talk.greet(kVorezuvuMet);
  // The greeting can change what the room's look depends on, so the look is applied again before
  // the choices begin.
  _scene.applySceneStateToHotspotsAndPatches();
  talk.run();
  _inConversation = false;
  // Listening leads only back to itself, so she has to be put back to resting here.
  _scene.idle(kLayer).enter(kResting);
}

void Vorezuvu::recallEarlierGames() {
  const uint8 games = std::min(_scene.flag(kPokerGames), kMostGamesCounted);
  // After three games she says variants 0, 1 and 2; with none she says nothing. She never turns
  // away during the recital.
  for (uint8 game = 0; game < games; ++game) says(kEarlierGamesText, game, false);
}

void Vorezuvu::playPoker() {
  // Counted before play, so a lost game opens the topics for a return match.
  if (_scene.flag(kPokerGames) < kMostGamesCounted) _scene.setFlag(kPokerGames, _scene.flag(kPokerGames) + 1);
  // The outcome is fixed before the first card: he wins only from the mirror stage on.
  const bool heWins = _scene.flag(kCardStage) >= kMirrorInstalled;
  _poker.play(heWins);

  if (!heWins) {
    says(kOutcomeText, 0);
    _scene.say(kOutcomeText, 1);
    says(kOutcomeText, 2);
    return;
  }
  // The prize and the flag come before the closing lines.
  _scene.sequence().giveItem(DuzItem::kPokerPrize).commitAndShow(kPokerWon);
  says(kOutcomeText, 3);
  _scene.say(kOutcomeText, 4);
}

}  // namespace Kestravel
