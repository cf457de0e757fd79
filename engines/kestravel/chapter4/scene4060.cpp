// Vorezuvu's card room. Duz loses at poker until a mirror shows him her hand. The Spanish demo ends here.
#include "chapter4/castle.h"
#include "chapter4/vorezuvu.h"
#include "cutscenes/demo_ending.h"
#include "host/common/log.h"

namespace Kestravel {
namespace {

// The room joins the usual hotspots to a card game and to Vorezuvu, who are objects of their own.
// Two flags follow the cards: kCardStage goes from card in place to card taken to mirror
// installed, kSecondCard from unseen to seen to taken. buildLook turns both, and the outcome of
// the game, into patches, names and spots. Drawing is done by hand, because the table and Vorezuvu
// stand between the depths at which Duz can be.
struct Scene4060 final : PlayableScene {
  explicit Scene4060(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void drawCustomComposite() override;
  void advanceCustomGameplayLoop(uint32) override { _vorezuvu.payAttention(); }
  uint8 redirectDialogueMenuChoice(uint8 level, uint8 menu, uint8 choice) const override;

  void comeInFromLedge();
  void endSpanishDemo();
  void leave();

  void takeFirstCard();
  void lookAtFirstCardsPlace();
  void installMirror();
  void lookAtSecondCard();
  void takeSecondCard();
  void pocket(uint8 card);

  void talkToVorezuvu() { _vorezuvu.talk(); }
  void talkToTeddyBear();
  void makeOffer();

  // Declared before _vorezuvu, which is given a reference to it: members are built in this order
  // and destroyed in the reverse one.
  PokerGame _poker{*this};
  Vorezuvu _vorezuvu{*this, _poker};
};

enum : uint8 { kFirstCardSpot = 3, kBehindFirstCardSpot, kSecondCardSpot = 6, kVorezuvuSpot = 9, kMirrorSpot };
enum : uint8 { kMirrorName = 10, kKnownCardName, kKnownVorezuvuName };
// Zero means not looked at yet, so a plain test of the flag asks whether he has seen the card or
// has it.
enum : uint8 { kSecondCardSeen = 1, kSecondCardTaken };  // kSecondCard
enum : uint8 { kNoSecondCardPatch = 5, kNoFirstCardPatch = 8, kMirrorPatch };

// The bear's index in kSpeakers is the number of Vorezuvu's voices, so her entries must come first
// and his right after them.
constexpr uint8 kTeddyBear = Vorezuvu::kSpeakerCount;
constexpr Speaker kSpeakers[] = {
    Vorezuvu::speakerFrom(Vorezuvu::kFacingFrame),
    Vorezuvu::speakerFrom(Vorezuvu::kTurnedFrame),
    {.anchor = {323, 119}, .colour = {7, 63, 63}, .volume = 25},
};

constexpr SceneEntry kEntries[] = {
    {.state = kCardRoomFromCorridor, .sound = kHeavyDoorShutsSound, .from = {658, 268, kLeft}, .fadesIn = true},
    {.from = {100, 325, kRight}, .then = script<&Scene4060::comeInFromLedge>()},
};

constexpr AmbientSound kAmbientSounds[] = {nightNoises(2, 8, 50, 5)};

// clang-format off
constexpr SceneAction kActions[] = {
    says(301, 1),
    runs<&Scene4060::leave>(302),
    saysEach(303, 304, 2),
    runs<&Scene4060::takeFirstCard>(305),
    runs<&Scene4060::lookAtFirstCardsPlace>(306),
    saysEach(307, 309, 6),
    runs<&Scene4060::takeSecondCard>(310),
    runs<&Scene4060::lookAtSecondCard>(311),
    says(312, 10),
    runs<&Scene4060::talkToTeddyBear>(313),
    saysEach(314, 315, 12),
    runs<&Scene4060::talkToVorezuvu>(316),
    saysBy(317, 14, {kPokerWon}),
    says(318, 16),
    runs<&Scene4060::installMirror>(319),
    runs<&Scene4060::makeOffer>(320),
};
// clang-format on

PlayableSceneConfig scene4060Config() {
  return {
      .sceneId = 4060,
      .layout = {5, 5, 20},
      .viewport = {0, 0, 136},
      .startPose = {100, 325, kRight},
      .walkableRegions = regionsUpTo(20),
      .presentsPreview = false,
      .layers = Vorezuvu::layers(),
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = Vorezuvu::idles(),
      .walkArea = {.minX = 81, .maxX = 662},
      .ambientSounds = kAmbientSounds,
      .exit = {.fadeToBlack = true, .stopAmbience = true},
  };
}

Scene4060::Scene4060(KestravelEngine &engine) : PlayableScene(engine, scene4060Config()) {}

void Scene4060::buildLook(SceneLook &look) {
  // With the card in place, the spot behind it passes for the card itself. Once the mirror is
  // there, the card's spot takes the mirror's name, and the spots behind it and of the mirror both
  // turn into it. In between, none but the one behind remains.
  if (flag(kCardStage) == kCardInPlace) {
    look.turnItem(kBehindFirstCardSpot, kFirstCardSpot).removeItem(kMirrorSpot);
  } else if (flag(kCardStage) == kFirstCardTaken) {
    look.patch(kNoFirstCardPatch).removeItem(kFirstCardSpot).removeItem(kMirrorSpot);
  } else {
    look.patch(kMirrorPatch).name(kFirstCardSpot, kMirrorName);
    look.turnItem(kBehindFirstCardSpot, kFirstCardSpot).turnItem(kMirrorSpot, kFirstCardSpot);
  }
  // Walking up makes sense only while there is a card to take; later he just turns that way for
  // the remark.
  look.movement(kFirstCardSpot, kTake, flag(kCardStage) == kCardInPlace ? kWalksAndTurns : kTurnsOnly);

  if (flag(kSecondCard) == kSecondCardSeen) look.name(kSecondCardSpot, kKnownCardName);
  if (flag(kSecondCard) == kSecondCardTaken) look.patch(kNoSecondCardPatch).removeItem(kSecondCardSpot);
  if (flag(kVorezuvuMet)) look.name(kVorezuvuSpot, kKnownVorezuvuName);
  if (flag(kPokerWon)) _vorezuvu.showAfterHerLoss();
}

void Scene4060::drawCustomComposite() {
  constexpr int kLastRowBehindTable = 248;

  // While a game is running it draws the whole picture itself.
  if (_poker.running()) return _poker.draw();
  // The clips that stand in for him go over Vorezuvu, without the sorting by depth below.
  if (actorReplaced()) {
    drawSceneLayer(Vorezuvu::kLayer);
    return drawActionOverlayLayer();
  }

  // At row 248 or above he is behind the table: he is drawn first, then block 10, then Vorezuvu.
  // From row 249 on he comes after her. Blocks 6 and 7 lie over both cases.
  const bool behindTable = actorPose().y <= kLastRowBehindTable;
  if (behindTable) {
    drawActor();
    drawBlocks(10);
  }
  drawSceneLayer(Vorezuvu::kLayer);
  if (!behindTable) drawActor();
  drawBlocks(6);
  drawBlocks(7);
}

// After his win there is one line that Duz cannot bring himself to say.
uint8 Scene4060::redirectDialogueMenuChoice(uint8 level, uint8 menu, uint8 choice) const {
  // Just this one choice is changed, from 1 to 2; every other passes through as it came.
  return flag(kPokerWon) && level == 2 && menu == 1 && choice == 1 ? 2 : choice;
}

// ---- Coming and going

void Scene4060::comeInFromLedge() {
  const bool spanishDemo = isSpanishDemo(engine());
  ActionOverlaySpec door(19, 4, 75);
  door.fadeFromBlackAt(0).noFinalFrameDelay();
  runActorReplacement(spanishDemo ? door.holdFirstFrame().soundAt(1, 47) : door.soundAt(0, 49));

  // endSpanishDemo commits the same flag, so the demo's ending is started on the first visit only.
  if (spanishDemo && !flag(kCardRoomSeen)) return endSpanishDemo();
  sayOnce(kCardRoomSeen, cue(0));
}

void Scene4060::endSpanishDemo() {
  walkActiveActorTo({194, 307, kUpRight});
  _vorezuvu.says(99, 1);
  // If the sequence does not complete, the ending is not started and he stays in the room.
  if (!sequence().actorPath({194, 307, kDown}).say(0).commit(kCardRoomSeen).completed()) return;

  ambience().stopSounds();
  const bool played = playSpanishDemoEnding(engine(), false);
  // The ending has had the screen to itself, so the palette must be sent again before the room is
  // shown.
  invalidatePresentationPalette();
  if (!played) return warning("Could not load the Spanish demo ending");
  // With the restored content enabled the game does not end here, and the room stays playable.
  if (!engine().restoredContentEnabled()) sequence().leaveTo(kEndOfGameState);
}

void Scene4060::leave() {
  constexpr uint8 kDoorChunk = 15, kDoorFrames = 4;

  runActorReplacement(ActionOverlaySpec(kDoorChunk, kDoorFrames, 75).holdFrame(1).startAt(1).noFinalFrameDelay());
  overlay().beginActorReplacement(kDoorChunk, kDoorFrames);  // the room fades with him in the open door
  overlay().setFrame(kDoorFrames - 1);
  // Draws the door frame set above into the picture, so that it is what the fade on leaving starts
  // from.
  drawPlayableComposite();
  sequence().sound(kDoorOpensSound).leaveTo(kCorridorFromCardRoom);
}

// ---- The two cards, and the mirror that takes the first one's place

ActionOverlaySpec reachForFirstCard() {
  // Taking the card and putting the mirror in its place share this movement; installMirror runs it
  // in reverse.
  return ActionOverlaySpec(18, 12, 75).bookendWithLastFrame().noFinalFrameDelay();
}

void Scene4060::takeFirstCard() {
  if (flag(kCardStage) == kMirrorInstalled) return say(4, flag(kPokerWon));
  // The patch makes the card vanish at position 6, while his hand is there. A plain commit is
  // enough, as pocket rebuilds the look.
  sequence()
      .actorReplacement(reachForFirstCard().resourcePatchAt(6, kNoFirstCardPatch))
      .commit(kCardStage, kFirstCardTaken);
  pocket(DuzItem::kFirstCard);
}

void Scene4060::lookAtFirstCardsPlace() {
  if (flag(kCardStage) != kMirrorInstalled) return say(5);
  say(5, flag(kPokerWon) ? 2 : 1);
}

void Scene4060::installMirror() {
  // He has to have played at least one game before he will set up the mirror.
  if (!flag(kPokerGames)) return say(17);
  // The flag and the picture change before the mirror leaves the inventory, and the last line
  // comes when all is done.
  sequence()
      .say(17, 1)
      .actorReplacement(reachForFirstCard().reverse().resourcePatchAt(7, kMirrorPatch))
      .commitAndShow(kCardStage, kMirrorInstalled)
      .useUpItem(DuzItem::kMirror)
      .say(17, 2);
}

void Scene4060::lookAtSecondCard() {
  // Seen or taken, he has the second line; the first look gives the other one and lets buildLook
  // use the card's known name.
  if (flag(kSecondCard)) return say(9, 1);
  sequence().say(9).commitAndShow(kSecondCard, kSecondCardSeen);
}

void Scene4060::takeSecondCard() {
  // Taking it unseen brings the line of a first look beforehand. The flag need not stop at seen,
  // since it is set to taken below.
  if (!flag(kSecondCard)) say(9);
  runActorReplacement(
      ActionOverlaySpec(16, 12, 75).holdFirstFrame().resourcePatchAt(5, kNoSecondCardPatch).noFinalFrameDelay());
  setFlag(kSecondCard, kSecondCardTaken);
  pocket(DuzItem::kSecondCard);
}

// Both callers set their card's flag first, because the rebuilding here reads it to remove the
// card and its spot.
void Scene4060::pocket(uint8 card) {
  applySceneStateToHotspotsAndPatches();
  giveItem(card);
  say(kGotItVaried);
}

// ---- Talk

void Scene4060::talkToTeddyBear() {
  // The path keeps his present position and only turns him to face down before his answer.
  sequence().say(staticCue(15)).sayAs(kTeddyBear, 11).actorPath(poseAt(actorPose(), kDown)).say(11, 1);
}

void Scene4060::makeOffer() {
  say(18);
  _vorezuvu.says(18, 1);
}

}  // namespace

std::unique_ptr<GameScene> createScene4060(KestravelEngine &engine) { return std::make_unique<Scene4060>(engine); }

}  // namespace Kestravel
