// Zariz's office, before Vavizuzu's. A rat drives her away, and leaves her desk and her telephone to Duz.
#include "chapter6/studio.h"
#include "chapter6/zariz.h"
#include "core/story_stages.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene6020 final : PlayableScene {
  explicit Scene6020(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  // Zariz starts from her resting state whenever the loop is set up, and from then on advance
  // moves her along in real time while the player is free to act.
  void prepareCustomGameplayLoop() override { _zariz.rest(); }
  void advanceCustomGameplayLoop(uint32 ms) override { _zariz.advance(ms); }
  void drawCustomBackgroundComposite() override;
  void drawCustomForegroundComposite() override;

  void talk();
  void goInToVavizuzu();
  void tryDoor();
  void spikeCoffee();
  void handOverRat();
  void holdOutRat();

  bool magnifierTaken() const { return duzOrZuzHas(gameState(), DuzItem::kMagnifier); }
  // The flag doubles as the line number: 0 while the magnifier is still there, 1 once Duz or Zuz
  // has it.
  void lookAtMagnifier() { say(9, magnifierTaken()); }
  void takeMagnifier();
  void takeDeskItem();
  void takeGuardedItem();
  void take(uint8 item, ActionOverlaySpec overlay, int grabsAt);

  void overhearCall();
  void prepareCall();
  void makeCall();
  bool speakOnPhone(uint8 speaker, uint16 text, uint8 first, uint8 last);
  void showPhone(uint8 patch);

  Zariz _zariz{*this};
  uint8 _phonePatch = 0;  // none until the telephone is used
};

// The numbers go on from Zariz's own layer and have to keep the order of the rows in kLayers.
enum : uint8 { kPhoningLayer = Zariz::kLayer + 1, kRatLayer, kFlightLayer };
// These index kSpeakers, so the two lists have to stay in the same order. Zariz has several
// entries because she speaks from several poses, each with its own rest frame.
enum : uint8 { kZariz, kZarizAtDoor, kVavizuzu, kZarizOnPhone, kStartledZariz, kDuzOnPhone };  // speakers
enum : uint8 { kZarizSpot = 5, kMagnifierSpot, kDeskItemSpot, kGuardedItemSpot, kKnownZarizName = 11 };
enum : uint8 { kReceiverDown = 17, kReceiverLifted, kDeskFront, kPhoningChunk = 21, kRatChunk, kFlightChunk };
constexpr uint8 kReceiverSound = 16;
// Any value but 0 would do, as talk only asks whether the row that ended the conversation has an
// effect.
constexpr uint8 kAsksForVavizuzu = 1;  // an effect

constexpr uint8 kDoorFrames[] = {0, 1, 2, 3, 4, 5, 4, 3, 4, 5, 4, 3, 2, 1, 0};

// clang-format off
constexpr uint8 kPhoningFrames[] = {
    0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10,
    11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 12, 13, 14, 15,
    24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24,
    /* 60, hanging up */ 17, 18, 19, 20, 21, 7, 6, 5, 4, 3, 2, 1, 0,
    /* 73, talking */ 24, 23, 22, 16,
};
// clang-format on

const SceneLayerSpec kLayers[] = {
    Zariz::layer(),
    {SceneAnimationStratum::kTop, kPhoningChunk, 25, kPhoningFrames, false},
    hiddenInFront(kRatChunk, 9),
    hiddenInFront(kFlightChunk, 52),
};

// Place, colour and layer are the same for all her voices; only the frame she rests on between
// words differs.
constexpr Speaker zarizFrom(uint8 restFrame) { return {{499, 189}, {42, 63, 14}, Zariz::kLayer, restFrame}; }
constexpr Speaker kSpeakers[] = {
    zarizFrom(16),
    zarizFrom(84),
    {.anchor = {533, 270}, .colour = {42, 14, 63}, .layer = Zariz::kLayer, .restFrame = 84},
    zarizFrom(93),
    zarizFrom(130),
    {.anchor = {610, 188}, .colour = kDuzColour, .layer = kPhoningLayer, .restFrame = 73, .frames = 4},
};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = kNoReply, .move = Move::kEnd, .effect = kAsksForVavizuzu},
    {.choice = 1, .line = 3, .reply = 3, .move = Move::kDeeper, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .once = true},
    {.choice = 4, .line = 6, .reply = 6, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 7, .reply = 7, .once = true},
    {.level = 1, .choice = 1, .line = 8, .reply = 8, .once = true},
    {.level = 1, .choice = 2, .line = 9, .reply = 9, .move = Move::kBack, .once = true},
};
// clang-format on

constexpr SceneEntry kEntries[] = {
    {.state = kZarizsOfficeFromVavizuzu, .sound = kDoorShutsSound, .from = {206, 380, kRight}, .to = {206, 380}},
    {.sound = kDoorShutsSound, .from = {928, 454, kLeft}, .to = {724, 424}, .then = script<&Scene6020::overhearCall>()},
};

constexpr ForegroundPiece kForeground[] = {{.chunk = 5, .level = ForegroundPiece::kOverAll, .maxX = 450, .maxY = 393}};

// clang-format off
constexpr SceneAction kActions[] = {
    says(301, 1),
    runs<&Scene6020::tryDoor>(302),
    leavesTo(303, kGroundsFromZarizsOffice),
    saysEach(304, 307, 3),
    runs<&Scene6020::talk>(308),
    says(309, 7),
    runs<&Scene6020::takeMagnifier>(310),
    runs<&Scene6020::lookAtMagnifier>(311),
    runs<&Scene6020::takeDeskItem>(312),
    says(313, 11),
    runs<&Scene6020::takeGuardedItem>(314),
    saysBy(315, 13, {kZarizMet}),
    runs<&Scene6020::spikeCoffee>(316),
    runs<&Scene6020::handOverRat>(317),
    says(318, 17),
    runs<&Scene6020::prepareCall>(319),
    says(320, 19),
    runs<&Scene6020::makeCall>(321),
};
// clang-format on

PlayableSceneConfig scene6020Config() {
  return {
      .sceneId = 6020,
      .layout = {21, 5, 20},
      .viewport = {144, 144, 160},
      .startPose = {724, 424, kLeft},
      .walkableRegions = regionsBut(4),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .foreground = kForeground,
      .ambience = kStudioMusic,
  };
}

Scene6020::Scene6020(KestravelEngine &engine) : PlayableScene(engine, scene6020Config()) {}

void Scene6020::initializeCustomPreviewState() {
  // Fetched on arrival, so the telephone and rat scenes find their frames ready when they start.
  for (const uint8 chunk : {kPhoningChunk, kRatChunk, kFlightChunk}) resources().loadOptionalChunk(chunk);
  layers().setLayerVisible(Zariz::kLayer, !flag(kZarizLeft));
}

void Scene6020::buildLook(SceneLook &look) {
  // The magnifier is on the desk only if nobody has taken it and Zariz has put it down or gone.
  // buildLook is run again whenever that may have changed.
  if (!magnifierTaken() && (flag(kZarizLeft) || _zariz.hasPutMagnifierDown()))
    look.patch(13);
  else
    look.patch(14).removeItem(kMagnifierSpot);

  if (flag(kZarizLeft))
    look.removeItem(kZarizSpot).removeItem(kMagnifierSpot);
  else if (flag(kZarizMet))
    look.name(kZarizSpot, kKnownZarizName);

  // There is no flag for these two things, so the desk is drawn from Duz's inventory.
  if (hasInventoryItem(DuzItem::kZarizDeskItem)) look.patch(6).removeItem(kDeskItemSpot);
  if (hasInventoryItem(DuzItem::kZarizGuardedItem)) look.patch(7).removeItem(kGuardedItemSpot);
  if (_phonePatch) look.patch(_phonePatch);
}

void Scene6020::drawCustomBackgroundComposite() {
  // Zariz is drawn first and the front of the desk over her, which hides her lower part while she
  // is behind it. When she stands elsewhere in the room the desk front is left out so as not to
  // cover her.
  drawSceneLayer(Zariz::kLayer);
  if (flag(kZarizLeft) || _zariz.isBehindDesk()) drawBlocks(kDeskFront);
}

void Scene6020::drawCustomForegroundComposite() {
  // The telephone layer goes on after the usual foreground, so none of that can cover Duz at the
  // receiver.
  PlayableScene::drawCustomForegroundComposite();
  drawSceneLayer(kPhoningLayer);
}

// ---- Zariz

void Scene6020::talk() {
  // Read before the commit below changes it. As a line number it picks the first greeting, 0, or
  // the one for a later talk, 1, for both speakers.
  const bool again = flag(kZarizMet);
  say(kChoiceText, again);
  _zariz.play({12, 15, 75});
  sequence().sayAs(kZariz, kReplyText, again).commitAndShow(kZarizMet);

  Conversation talk(*this, kChoices, kZariz);
  // Two choices at the top level end the talk, but only the one that asks for Vavizuzu carries an
  // effect. A talk that was broken off does not lead in either.
  if (talk.run() == Conversation::kFinished && talk.lastRow().effect) goInToVavizuzu();
}

void Scene6020::goInToVavizuzu() {
  static constexpr uint8 kTurningToDoor[] = {21, 21, 22, 23, 24, 80, 81, 82, 83};

  // She ends this turn just before position 84, where both kZarizAtDoor and kVavizuzu rest, so the
  // lines that follow go on from her pose.
  _zariz.play({kTurningToDoor, 75});
  sequence().sayAs(kZarizAtDoor, 14, 0).sayAs(kVavizuzu, 14, 1).say(14, 2);
  _zariz.play({89, 92, 75});
  sequence()
      .actorPath({211, 379, kUpLeft})
      .actorReplacement({8, 6, kDoorFrames, 75})
      .sound(kDoorOpensSound)
      .leaveTo(kVavizuzusOffice);
}

void Scene6020::tryDoor() { sequence().actorReplacement({8, 6, kDoorFrames, 75}).say(2); }

void Scene6020::spikeCoffee() {
  // Holding the item is not enough: Duz must also have heard the gossip and met Vavizuzu, or he
  // refuses.
  if (!hasInventoryItem(DuzItem::kCabinFind) || !flag(kBlindManGossipHeard) || !flag(kVavizuzuMet))
    return say(kRefusal);
  sequence()
      .actorReplacement(ActionOverlaySpec(11, 12, 75).bookendWithLastFrame().reverse())
      .takeItem(DuzItem::kCabinFind)
      .commit(kVavizuzuCoffee, kSpikedCoffee)
      .sound(kInventorySound)
      .say(15);
}

void Scene6020::handOverRat() {
  // The opening line is the same in both cases, but with the rat in hand Duz first walks up to
  // her, and the rest follows.
  if (!hasInventoryItem(DuzItem::kRat)) return say(16, 0);
  sequence().actorPath({603, 382, kUpLeft}).say(16, 0);
  holdOutRat();
  sequence().useUpItem(DuzItem::kRat).sayAs(kStartledZariz, 16, 1);

  // Her flight has a layer of its own, so her usual one is hidden first; otherwise she would be
  // seen twice.
  layers().setLayerVisible(Zariz::kLayer, false);
  playResourceLayerSequence(kFlightLayer, kFlightChunk, 52, {}, {52, 75});
  // From here on the flag keeps her off the screen and frees the desk. rest then brings her own
  // state back to the start after the fright.
  sequence().commitAndShow(kZarizLeft);
  _zariz.rest();
  sequence().actorPath({610, 388, kLeft}).say(16, 2);
}

void Scene6020::holdOutRat() {
  // Both maps have 26 entries and run side by side for 1.95 seconds. Duz is part of the pictures
  // on the rat layer, which is why the real actor is hidden until this method returns.
  static constexpr uint8 kDuzFrames[] = {7, 7, 6, 6, 6, 6, 6, 5, 4, 3, 2, 1, 0, 8, 8, 8, 8, 8, 8, 8, 8, 8, 8, 8, 8, 8};
  static constexpr uint8 kZarizPositions[] = {113, 113, 114, 115, 116, 117, 118, 119, 120, 121, 122, 123, 124,
                                              125, 126, 127, 128, 129, 122, 123, 124, 125, 126, 127, 128, 129};

  const HiddenActor inTheFrames(*this);
  layers().setLayerVisible(kRatLayer, true);
  AnimationFrameRange fright(kZarizPositions, 75);
  // She drops the magnifier in her fright, and from then on buildLook may show it on the desk.
  fright.mappedLayerFrames(kRatLayer, kDuzFrames).callAt(3, [this] { _zariz.setMagnifierDown(true); });
  _zariz.play(fright);
  layers().setLayerVisible(kRatLayer, false);
}

// ---- Her desk

void Scene6020::takeMagnifier() {
  if (magnifierTaken()) return say(8, 1);
  // While she is watching, nothing happens and nothing is said; the player has to wait for a
  // moment when she looks elsewhere.
  if (!_zariz.looksAway()) return;

  // Renews her distraction with every frame after the first, so she cannot turn round while Duz
  // has his hand on the desk.
  const auto keepHerBusy = [this](unsigned position) {
    if (position > 0) _zariz.keepLookingAway();
  };
  // Her own round stands still between the two hold calls. Afterwards loseMagnifier tells her that
  // it is gone, so her later moves do without it.
  _zariz.hold(true);
  take(DuzItem::kMagnifier, ActionOverlaySpec(15, 12, 75).callEveryFrame(keepHerBusy), 6);
  _zariz.hold(false);
  _zariz.loseMagnifier();
  say(8, 0);
}

void Scene6020::takeDeskItem() {
  // The item is taken before she objects, so her protest comes too late to change anything. With
  // the item already in hand, only the closing remark is left.
  if (!hasInventoryItem(DuzItem::kZarizDeskItem)) {
    take(DuzItem::kZarizDeskItem, {10, 12, 75}, 4);
    if (!flag(kZarizLeft)) sequence().sayAs(kZariz, 10, 0).say(10, 1).sayAs(kZariz, 10, 2);
  }
  say(10, 3);
}

void Scene6020::takeGuardedItem() {
  // The map uses the same frames as the real grab but turns back at frame 3, well before frame 6
  // where the item would be taken. It starts and ends on the last frame, 11.
  static constexpr uint8 kDrawingBack[] = {11, 0, 1, 2, 3, 2, 1, 0, 11};

  if (hasInventoryItem(DuzItem::kZarizGuardedItem)) return say(12, 3);
  if (flag(kZarizLeft)) {
    take(DuzItem::kZarizGuardedItem, {9, 12, 75}, 6);
    return say(12, 3);
  }
  runActorReplacement({9, 12, kDrawingBack, 75});
  sequence().sayAs(kZariz, 12, 0).say(12, 1).sayAs(kZariz, 12, 2);
}

// These things have no flags: the desk shows what Duz does not hold.
void Scene6020::take(uint8 item, ActionOverlaySpec overlay, int grabsAt) {
  // Adds the item and refreshes the look together, so the thing leaves the desk in the same frame
  // in which Duz gets it.
  const auto grab = [this, item] {
    addInventoryItem(item);
    applySceneStateToHotspotsAndPatches();
  };
  runActorReplacement(overlay.bookendWithLastFrame().callAt(grabsAt, grab));
  // Called once more after the animation, so that Duz has the item even if playback ended before
  // the frame of the grab.
  grab();
  playSound(kInventorySound);
}

// ---- The telephone

void Scene6020::overhearCall() {
  // The call is overheard once, and only while the revival stands at exactly this stage. The flag
  // is set before the first line, so breaking the call off does not bring it back.
  if (flag(kPhoneAnnouncementHeard) || flag(kRevival) != kCreatureMet) return;
  setFlag(kPhoneAnnouncementHeard);

  AnimationFrameRange hangingUp(98, 112, 75);
  hangingUp.callAt(103, [this] { showPhone(kReceiverDown); }).soundAt(103, kReceiverSound);

  // Stops her usual round, so that it does not move her frames while the call is using them.
  _zariz.hold(true);
  showPhone(kReceiverLifted);
  // If Escape ends the talk, the hanging up is skipped as well, and Duz's remark at the end is
  // lost with it.
  const bool heardOut = speakOnPhone(kZarizOnPhone, 21, 0, 2) && _zariz.play(hangingUp);
  // Repeated here because the animation puts the receiver down only at position 103, which a call
  // cut short never reaches.
  showPhone(kReceiverDown);
  _zariz.rest();
  _zariz.hold(false);
  if (heardOut) say(21, 3);
}

void Scene6020::prepareCall() {
  static constexpr uint8 kFrames[] = {0, 0, 1, 2, 3, 4, 3, 2, 3, 4, 3, 2, 3, 4, 5};

  // The telephone is hers until the rat has driven her out. The flag set below is one of the
  // things makeCall asks for.
  if (!flag(kZarizLeft)) return say(18, 0);
  sequence().actorReplacement({16, 6, kFrames, 75}).say(18, 1).commit(kCallPrepared);
}

void Scene6020::makeCall() {
  // Zariz must be gone, the call prepared and Dedizod's office seen, and the call can be made only
  // once.
  if (!flag(kZarizLeft) || !flag(kCallPrepared) || !flag(kDedizodsOfficeSeen) || flag(kPhoneCallMade))
    return say(20, 0);
  // The results are stored before the call is played, so Escape cannot lose them. The envelope
  // will be waiting when Duz steps out into the grounds.
  sequence().commit(kPhoneCallMade).commit(kEnvelopeAtDoor).say(20, 1);

  // Dialling takes 60 positions or 4.5 seconds, and hanging up goes on from there at 60. The
  // receiver changes on the desk at 10 and 61, each time together with its sound.
  AnimationFrameRange dialling(0, 59, 75), hangingUp(60, 72, 75);
  dialling.callAt(10, [this] { showPhone(kReceiverLifted); }).soundAt(10, kReceiverSound);
  hangingUp.callAt(61, [this] { showPhone(kReceiverDown); }).soundAt(61, kReceiverSound);

  const HiddenActor inTheFrames(*this);
  layers().setLayerVisible(kPhoningLayer, true);
  // Each part runs only if the one before it was not broken off. The layer and the receiver are
  // put right below in either case.
  if (playAnimationFrames(kPhoningLayer, dialling) && speakOnPhone(kDuzOnPhone, 20, 2, 7))
    playAnimationFrames(kPhoningLayer, hangingUp);
  layers().setLayerVisible(kPhoningLayer, false);
  showPhone(kReceiverDown);
}

// Between two lines the other end speaks. Enter cuts that short; Escape ends the call (false).
bool Scene6020::speakOnPhone(uint8 speaker, uint16 text, uint8 first, uint8 last) {
  for (uint8 line = first; line < last; ++line) {
    sayAs(speaker, text, line);
    // An interrupted wait alone does not end the call: if the key was the one for the next step,
    // the talk just goes on with the next line.
    if (waitSceneMillis(2000 + 1000 * random(2)) && !keys().consumeStepAdvanceRequest()) return false;
  }
  sayAs(speaker, text, last);
  return true;
}

void Scene6020::showPhone(uint8 patch) {
  // The number is kept because buildLook starts afresh on each refresh and would otherwise lose
  // the receiver's state.
  _phonePatch = patch;
  applySceneStateToHotspotsAndPatches();
}

}  // namespace

std::unique_ptr<GameScene> createScene6020(KestravelEngine &engine) { return std::make_unique<Scene6020>(engine); }

}  // namespace Kestravel
