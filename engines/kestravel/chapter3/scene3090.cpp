// The blind man's room. Burning straw makes him open the window, and with the saxophone his notes free the diary.
#include "chapter3/blind_man.h"
#include "chapter3/forest.h"
#include "core/story_stages.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Follows the blind man from his first talk to the gift of the saxophone. Talking opens up topics
// and makes the notes known; burning straw makes him open the window, which the crossing outside
// shows as well; the saxophone changes his playing and where the puzzle can be clicked. BlindMan
// and NotePuzzle keep their own state and are moved on by the gameplay loop, while the flags
// decide what buildLook shows. He stops playing before he speaks or acts, and each of these scenes
// must set him playing again.
struct Scene3090 final : PlayableScene {
  explicit Scene3090(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  AmbientAudioProfile ambientAudioProfile() const override;

  void talk();
  void hearAbout(Conversation &talk, uint8 topic);
  void burnStraw();
  void giveSaxophoneToBlindMan();

  // Duz cannot open the window himself. This and closeWindow only choose a remark; burnStraw is
  // what changes the flag.
  void openWindow() { say(flag(kWindowAndFire) == kWindowShut ? cue(5) : kNoNeed); }
  void closeWindow() { say(flag(kWindowAndFire) == kWindowShut ? kShutAlready : kNoNeed); }
  void takeSaltShaker() { take(DuzItem::kSaltShaker, kSaltShakerTaken, cue(8, 1)); }
  void takeDowsingRod() { take(DuzItem::kDowsingRod, kDowsingRodTaken, cue(9)); }
  void take(uint8 item, StoryFlag taken, Remark again);

  // Must stay above _blindMan: members are built in the order of their declaration, and _blindMan
  // is handed this one.
  NotePuzzle _puzzle{gameState()};
  TimedAnimationChannel _puzzleClock{125};
  BlindMan _blindMan{*this, _puzzle};
};

// The numbers are rows of kLayers. The rows for the window and the blind man get theirs from
// BlindMan.
constexpr uint8 kFireLayer = 0, kPuzzleLayer = 2;
enum : uint8 { kPuzzleSpot = 1, kSaltShakerSpot = 6, kDowsingRodSpot = 7, kMovedPuzzleSpot = 8 };
enum : uint8 { kSwinging, kWideOpen };
enum : uint8 { kAboutRod = 1, kAboutNotes, kAboutGossip };  // effects

// The first picture is shown twice, so the six positions of the swing, 0 to 5, need only five
// pictures.
constexpr uint8 kWindowFrames[] = {0, 0, 1, 2, 3, 4};
// The first 27 entries run through groups of three from the last to the first: 24 to 26, then 21
// to 23, down to 0 to 2. The rest goes on from picture 27 to 37. The puzzle's position is an index
// into this list, not a picture number.
constexpr uint8 kPuzzleFrames[] = {24, 25, 26, 21, 22, 23, 18, 19, 20, 15, 16, 17, 12, 13, 14, 9,  10, 11, 6,  7,  8,
                                   3,  4,  5,  0,  1,  2,  27, 28, 29, 28, 29, 28, 27, 30, 31, 32, 33, 34, 35, 36, 37};
constexpr uint8 kBlindManFrames[] = {0,  1,  2,  3,  0,  4,  5,  6,  7,  8,  9,  10, 11, 12, 11, 10, 9,
                                     8,  7,  6,  5,  4,  0,  0,  13, 14, 15, 16, 17, 18, 17, 16, 15, 14,
                                     13, 0,  19, 20, 21, 22, 19, 23, 24, 25, 26, 27, 28, 29, 28, 27, 26,
                                     25, 24, 23, 19, 19, 30, 31, 32, 33, 34, 35, 34, 33, 32, 31, 30, 19};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 9, .frames = 26, .loopMillis = 100},
    {.chunk = 13, .frames = 5, .map = kWindowFrames, .visible = false},
    {.chunk = 12, .frames = 38, .map = kPuzzleFrames},
    {.chunk = 11, .frames = 36, .map = kBlindManFrames},
};

// The swing plays once and then stays on its last position, because kWideOpen leads back to
// itself.
constexpr IdleState kWindowSwing[] = {
    /* kSwinging */ {.first = 0, .last = 5, .next = kWideOpen},
    /* kWideOpen */ {.first = 5, .last = 5, .next = kWideOpen},
};
constexpr IdleFigure kIdles[] = {{.layer = BlindMan::kWindowLayer, .millis = 125, .states = kWindowSwing}};

constexpr Speaker kSpeakers[] = {
    {.anchor = {340, 172}, .colour = {44, 63, 19}, .layer = BlindMan::kLayer, .frames = 4, .millis = 100},
};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = 3, .once = true},
    {.choice = 1, .line = 3, .reply = 4, .move = Move::kDeeper, .nextMenu = 0, .once = true},
    {.choice = 2, .line = 4, .reply = 5, .move = Move::kDeeper, .nextMenu = 1, .once = true},
    {.choice = 3, .line = 5, .reply = 6, .move = Move::kDeeper, .nextMenu = 2, .once = true},
    {.choice = 4, .line = 6, .reply = 7, .move = Move::kDeeper, .nextMenu = 3, .once = true},
    {.choice = 5, .line = 22, .reply = 23, .once = true, .effect = kAboutRod},
    {.choice = 6, .line = 7, .reply = 8, .move = Move::kEnd},

    {.level = 1, .menu = 0, .choice = 0, .line = 8, .reply = 9, .once = true, .effect = kAboutNotes},
    {.level = 1, .menu = 0, .choice = 1, .line = 9, .reply = 10, .once = true},
    {.level = 1, .menu = 0, .choice = 2, .line = 10, .reply = 11, .once = true},
    {.level = 1, .menu = 0, .choice = 3, .line = 11, .reply = 12, .move = Move::kBack},

    {.level = 1, .menu = 1, .choice = 0, .line = 12, .reply = 13, .once = true},
    {.level = 1, .menu = 1, .choice = 1, .line = 13, .reply = 14, .once = true, .effect = kAboutGossip},
    {.level = 1, .menu = 1, .choice = 2, .line = 14, .reply = 15, .move = Move::kBack},

    {.level = 1, .menu = 2, .choice = 0, .line = 15, .reply = 16, .once = true},
    {.level = 1, .menu = 2, .choice = 1, .line = 16, .reply = 17, .once = true},
    {.level = 1, .menu = 2, .choice = 2, .line = 17, .reply = 18, .move = Move::kBack},

    {.level = 1, .menu = 3, .choice = 0, .line = 18, .reply = 19, .once = true},
    {.level = 1, .menu = 3, .choice = 1, .line = 19, .reply = 20, .once = true},
    {.level = 1, .menu = 3, .choice = 2, .line = 20, .reply = 21, .once = true},
    {.level = 1, .menu = 3, .choice = 3, .line = 21, .reply = 22, .move = Move::kBack},
};
// clang-format on

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 17, .minY = 331},
    {.chunk = 18, .maxY = 330, .when = {kSaltShakerTaken}},
    {.chunk = 19, .maxY = 330, .when = clear(kSaltShakerTaken)},
};

// Start and goal are the same point, so Duz appears inside the room without walking in.
constexpr SceneEntry kEntries[] = {{.from = {600, 325, kLeft}, .to = {600, 325}, .firstVisit = kBlindMansRoomSeen}};

// clang-format off
constexpr SceneAction kActions[] = {
    says(301, 1),
    saysBy(302, 2, {kNotePuzzle}),
    runs<&Scene3090::talk>(303),
    says(304, 3),
    saysBy(305, 4, is(kWindowAndFire, kWindowShut)),
    runs<&Scene3090::openWindow>(306),
    runs<&Scene3090::closeWindow>(307),
    leavesTo(308, kCrossingFromBrook),
    saysEach(309, 310, 6),
    runs<&Scene3090::takeSaltShaker>(311),
    says(312, cue(8, 1)),
    runs<&Scene3090::takeDowsingRod>(313),
    says(314, 9),
    runs<&Scene3090::burnStraw>(315),
    runs<&Scene3090::giveSaxophoneToBlindMan>(316),
};
// clang-format on

PlayableSceneConfig scene3090Config() {
  return {
      .sceneId = 3090,
      .layout = {20, 5, 19},
      .viewport = {152, 104, 152},
      .startPose = {600, 325, kLeft},
      .steps = kShortSteps,
      .walkableRegions = regionsUpTo(20) & ~regions(3),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .walkArea = {.minX = 399, .maxX = 676},
  };
}

Scene3090::Scene3090(KestravelEngine &engine) : PlayableScene(engine, scene3090Config()) {}

void Scene3090::initializeCustomPreviewState() {
  // Undoes the low volume of the crossing, from where the same tune goes on.
  engine().gameplayMusic().setVolume(100);
  // The puzzle may have been left half way, so its layer starts from the position it holds and not
  // from frame 0.
  layers().setLayerFrame(kPuzzleLayer, _puzzle.position());
  _blindMan.showPlaying();
}

void Scene3090::buildLook(SceneLook &look) {
  const bool solved = flag(kNotePuzzle) == kNotesSolved, windowOpen = flag(kWindowAndFire) == kWindowOpen;
  // One picture set serves the shut window, the other both the burning straw and the open window.
  layers().setLayerChunk(kFireLayer, flag(kWindowAndFire) == kWindowShut ? 9 : 10);
  layers().setLayerVisible(kPuzzleLayer, !solved);

  // At most one of the two puzzle spots is left. Before the gift it is the first, and afterwards
  // the moved one. Once all steps are done, the moved one behaves like the first, and when the
  // notes are solved both are gone.
  if (solved)
    look.removeItem(kPuzzleSpot).removeItem(kMovedPuzzleSpot);
  else if (!flag(kSaxophoneGiven))
    look.removeItem(kMovedPuzzleSpot);
  else if (flag(kNotePuzzleSteps) < NotePuzzle::kSteps)
    look.removeItem(kPuzzleSpot);
  else
    look.removeItem(kPuzzleSpot).turnItem(kMovedPuzzleSpot, kPuzzleSpot);
  if (flag(kNotePuzzle) == kNotesSpokenOf) look.name(kPuzzleSpot, kMovedPuzzleSpot);

  // While the window swings, the flag does not say open yet. The visible layer counts too, so the
  // shut window is not painted behind the moving one.
  look.patch(windowOpen || layers().layerVisible(BlindMan::kWindowLayer) ? BlindMan::kOpenWindowPatch : 6);
  look.depthClass(4, windowOpen ? 1 : 2);
  if (flag(kSaltShakerTaken)) look.patch(7).removeItem(kSaltShakerSpot);
  if (flag(kDowsingRodTaken)) look.patch(8).removeItem(kDowsingRodSpot);
}

void Scene3090::advanceCustomGameplayLoop(uint32 ms) {
  _blindMan.advance(ms);
  // The clock is read only while the puzzle moves, so time at rest does not go into its steps.
  if (!_puzzle.moving()) return;
  for (unsigned ticks = _puzzleClock.consumeFrames(ms); ticks > 0; --ticks)
    if (_puzzle.tick()) applySceneStateToHotspotsAndPatches();
  layers().setLayerFrame(kPuzzleLayer, _puzzle.position());
}

AmbientAudioProfile Scene3090::ambientAudioProfile() const {
  return {.sound = AmbientAudioProfile::kLoop,
          .firstSample = 28,
          .soundVolume = uint8(flag(kSaxophoneGiven) ? 80 : 40),
          .music = _blindMan.isHeard() ? AmbientAudioProfile::kRandom : AmbientAudioProfile::kSilent,
          .firstCue = blindMansTune(gameState()),
          .cues = 1,
          .musicOneIn = 1};
}

// ---- With the blind man

void Scene3090::talk() {
  // Three choices depend on what Duz knows: two on having seen the cabin and the talkers' room,
  // and the third, in the menu about the notes, on having heard of them. The last one can also
  // open while the talk is running, through hearAbout.
  Conversation talk(*this, kChoices, BlindMan::kSpeaker);
  talk.open(0, 0, 2, flag(kCabinSeen));
  talk.open(0, 0, 4, flag(kTalkersRoomSeen));
  talk.open(1, 0, 2, flag(kNotePuzzle) != kNotesUnknown);
  talk.onEffect = [&](const DialogueRow &row) {
    hearAbout(talk, row.effect);
    return true;
  };

  say(kChoiceText, flag(kBlindManMet));
  _blindMan.stopPlaying();
  // The flag is read for the choice of greeting before the same line sets it, so the first meeting
  // gets reply 1 and later ones reply 2.
  sequence().sayAs(BlindMan::kSpeaker, kReplyText, flag(kBlindManMet) ? 2 : 1).commit(kBlindManMet);
  talk.run();
  _blindMan.resumePlaying();
}

void Scene3090::hearAbout(Conversation &talk, uint8 topic) {
  // Raised only from the lowest stage, so asking again does not throw a later stage of the swap
  // back.
  if (topic == kAboutRod && flag(kRodSwap) == kRodUnheardOf) setFlag(kRodSwap, kRodSpokenOf);
  if (topic == kAboutGossip) setFlag(kBlindManGossipHeard);
  if (topic != kAboutNotes) return;
  // As above, a puzzle that has got further must not fall back to being merely spoken of.
  if (flag(kNotePuzzle) == kNotesUnknown) sequence().commitAndShow(kNotePuzzle, kNotesSpokenOf);
  talk.open(1, 0, 2);
}

void Scene3090::burnStraw() {
  static constexpr uint8 kFrames[] = {11, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 12};

  if (!hasInventoryItem(DuzItem::kStraw)) return say(kDoesNotWork);
  ActionOverlaySpec kindling(14, 13, kFrames, 75);
  // Index 11 is close to the end, with only pictures 0 and 12 to follow. The flag is set again
  // after the animation, so the straw burns even if that index was not reached.
  kindling.drawAt(SceneAnimationStratum::kBackground).commitAndShowAt(11, kWindowAndFire, kStrawBurns);
  sequence().say(10).actorReplacement(kindling).commitAndShow(kWindowAndFire, kStrawBurns);
  sequence().useUpItem(DuzItem::kStraw);
  waitSceneMillis(3000);

  _blindMan.stopPlaying();
  sayAs(BlindMan::kSpeaker, 10, 1);
  _blindMan.openWindow();
  // These two flags are read outside at the crossing, for the patch and remarks there and for the
  // loop of the house. They must change together with the window in here.
  sequence().commit(kBlindMansWindowOpen).commit(kWindowOpenOutside);
  // Comes after the swing, which until then keeps the open patch in place by its visible layer.
  sequence().commitAndShow(kWindowAndFire, kWindowOpen);
  _blindMan.resumePlaying();
}

void Scene3090::giveSaxophoneToBlindMan() {
  static constexpr uint8 kFrames[] = {10, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 11};

  // Covers both an empty hand and a second gift, so what follows runs once.
  if (!hasInventoryItem(DuzItem::kSaxophone) || flag(kSaxophoneGiven)) return say(kWillNotGive);
  sequence().actorPath({376, 369, kUpLeft}).say(11);
  _blindMan.stopPlaying();

  ActionOverlaySpec handOver(15, 12, kFrames, 75);
  // Nothing after the animation repeats what happens at index 9. If it could be skipped, the gift
  // would not be recorded and he would stay silent.
  handOver.drawAt(SceneAnimationStratum::kBackground).unskippable();
  // Flag and music change at the same index, so he takes up playing when the saxophone counts as
  // his.
  handOver.commitAt(9, kSaxophoneGiven).callAt(9, [this] { _blindMan.resumePlaying(); });
  sequence().say(11, 1).actorReplacement(handOver);
  sequence().takeItem(DuzItem::kSaxophone).framebufferPatch().sound(kInventorySound).say(restored(cue(11, 2)));
}

// ---- Things

// The flag comes first: with it the piece in front of his hand changes.
void Scene3090::take(uint8 item, StoryFlag taken, Remark again) {
  if (flag(taken)) return say(again);
  setFlag(taken);
  runActorReplacement(ActionOverlaySpec(16, 12, 75).holdFirstFrame().drawAt(SceneAnimationStratum::kBackground));
  // The room is redrawn from the new flag, without the object, before Duz receives the item and
  // speaks.
  sequence().framebufferPatch().giveItem(item).say(kGotIt);
}

}  // namespace

std::unique_ptr<GameScene> createScene3090(KestravelEngine &engine) { return std::make_unique<Scene3090>(engine); }

}  // namespace Kestravel
