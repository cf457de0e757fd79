// The lair. Duz is tied up, and after the interruption he breaks free while his captors are talking to each other.
#include <algorithm>

#include "chapter6/hideout.h"
#include "chapter6/lair.h"
#include "chapter6/lair_layers.h"
#include "interface/controls.h"
#include "scene/blinking_idle.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

using namespace Lair;

// Holds Duz in the lair through a wait, an interruption and an escape. While _waiting is set,
// advanceCaptivity lets the captors work and talk, and after enough exchanges it starts
// interrupt(). From then on a pull at the rope, made while they are distracted, runs the four
// steps of the escape in order. Those scripts set _stage, which chooses the layers that
// drawCustomComposite paints, while the gameplay loop goes on beneath them to move Zuz and to dim
// the palette. A script therefore clears _waiting first, so that the captors' routine does not run
// against it.
struct Scene6090 final : PlayableScene {
  explicit Scene6090(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void runCustomEntrySequence() override;
  void prepareCustomGameplayLoop() override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void drawCustomComposite() override;
  void runExitSideEffectsAfterLoop() override;

  void lookAtAccomplice() { say(_captors.working() ? 14 : 13); }
  void advanceCaptivity(uint32 ms);
  void interrupt();

  void pullAtRope();
  void breakFree();
  void untieZuz();
  void watchZuzEscape();
  void endInTheDark();

  void advanceZuz(uint32 ms);
  void duzSays(uint8 line) { say(kStoryText, line); }
  void zuzSays(uint8 line) { sayAs(kFreedZuz, kStoryText, line); }
  std::span<uint8> roomColours();
  void startDimming() { _dimming.emplace(PaletteFade::kToBlack, roomColours(), 1); }
  void drawFreedDuz();

  // Chooses the layers to paint, and tells advanceZuz whether Duz is free to be called.
  enum class Stage : uint8 { kTied, kStruggling, kUntying, kFree } _stage = Stage::kTied;
  Captors _captors{*this};
  bool _waiting = false;  // no script runs, and the captors go about their work
  // Remembers a debug request, which is consumed on reading but may have to wait for its moment.
  bool _solved = false;
  // The first is true as long as her escape frames run, and watchZuzEscape waits for it to fall.
  // The second limits her call on the way out to one.
  bool _zuzEscapes = false, _zuzHasCalled = false;
  TimedAnimationChannel _escapeClock{75}, _dimmingClock{75};
  std::optional<PaletteFade> _dimming;
};

enum : uint8 { kResting, kBlinking, kWriggling };

constexpr unsigned kExchangesBeforeInterruption = 8;
// Counts colour 0, which the dimming leaves out: roomColours() covers colours 1 to 232.
constexpr size_t kRoomColours = 233;  // the actor's are among them; the subtitles' are not
constexpr uint8 kSecondChannel = 1, kZuzCallLine = 33;
constexpr Remark kTiedUp = cue(1, 0, 2);

constexpr std::array<IdleState, 3> zuzIdle(uint16 wrigglesOneIn) {
  return {{
      /* kResting */
      {.first = 0, .last = 0, .next = kResting, .chances = {{{wrigglesOneIn, kWriggling}, {40, kBlinking}}}},
      /* kBlinking */ {.first = 1, .last = 1, .next = kResting},
      /* kWriggling */ {.first = 2, .last = 7, .next = kResting, .loops = 2, .moreLoops = 5},
  }};
}
// The second table makes wriggling five times as likely, one in 20 instead of one in 100.
// breakFree changes to it.
constexpr auto kPatientZuzIdle = zuzIdle(100), kImpatientZuzIdle = zuzIdle(20);

constexpr IdleFigure kIdles[] = {
    {.layer = kTiedDuzLayer, .millis = 150, .states = kBlinkingIdle},
    {.layer = kTiedZuzLayer, .millis = 75, .states = kPatientZuzIdle},
};

// clang-format off
constexpr Speaker kSpeakers[] = {  // anchor, colour, layer, rest frame, frames, millis, volume
    /* kTiedDuz */             {{482, 80},  {},                kTiedDuzLayer,    0,  5, 150},
    /* kVavizuzu */            {{180, 124}, kVavizuzuColour,   kVavizuzuLayer,   5,  5, 125},
    /* kTurnedVavizuzu */      {{188, 122}, kVavizuzuColour,   kVavizuzuLayer,   18, 5, 125},
    /* kMutteringVavizuzu */   {{180, 124}, kVavizuzuColour,   kVavizuzuLayer,   5,  5, 125, 25},
    /* kAccomplice */          {{210, 130}, kAccompliceColour, kAccompliceLayer, 7,  5, 125},
    /* kTurnedAccomplice */    {{210, 130}, kAccompliceColour, kAccompliceLayer, 28, 5, 125},
    /* kMutteringAccomplice */ {{210, 130}, kAccompliceColour, kAccompliceLayer, 7,  5, 125, 25},
    /* kBeatenAccomplice */    {{318, 80},  kAccompliceColour},
    /* kCallingZuz */          {{50, 120},  kZuzColour},
    /* kEscapingZuz */         {{228, 120}, kZuzColour},
    /* kFreedZuz */            {{228, 120}, kZuzColour,        kFreedZuzLayer,   79, 5, 125},
    /* kVoiceOver */           {{320, 100}, {}},
};

constexpr SceneAction kActions[] = {
    says(301, kTiedUp),
    says(302, 2),
    runs<&Scene6090::pullAtRope>(303),
    saysEach(304, 312, 4),
    runs<&Scene6090::lookAtAccomplice>(313),
};
// clang-format on

PlayableSceneConfig scene6090Config() {
  // Clicks do not walk Duz here. His figure is not painted before Stage::kFree, and breakFree
  // gives him a new pose just before that.
  return {
      .sceneId = 6090,
      .layout = {25, 5, 18},
      .viewport = 0,
      .startPose = {482, 270, kLeft},
      .actorBank = ActorBank::kDuzSmall,
      .steps = kShortSteps,
      .walkableRegions = regions(1),
      .presentsPreview = false,
      .appliesPanelPalette = false,
      .walksOnClicks = false,
      .layers = kLayers,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .ambience =
          {.sound = AmbientAudioProfile::kLoop, .firstSample = 20, .soundVolume = 60, .firstCue = 14, .cues = 3},
  };
}

Scene6090::Scene6090(KestravelEngine &engine) : PlayableScene(engine, scene6090Config()) {
  tracks().addLoop(kFirstLoopLayer, 75);
  // Starts the second loop at frame 12, so that the two are out of step.
  tracks().resetToFrame(tracks().addLoop(kSecondLoopLayer, 75), 12);
  // Duz's lines move the mouth of the tied figure until breakFree hands them back to the actor.
  actorSpeaksAs(kTiedDuz);
}

void Scene6090::initializeCustomPreviewState() {
  Inventory &pockets = gameState().inventories[kOwnerDuz];
  // Assigning a fresh value empties his pockets. The art page is read from the old one before it
  // is overwritten, and so survives.
  pockets = {.firstVisibleSlot = 1, .artPage = pockets.artPage};
  setFlag(kInventoryChanged);

  // Until he is free, the room has a use of its own for the actor's colours.
  std::copy_n(surfaces().loadedPalette().begin(), 3 * kRoomColours, surfaces().palette().begin());
  // The table is made from the palette, so it has to follow the copy.
  surfaces().rebuildPresentationPaletteRemapTable();
}

void Scene6090::runCustomEntrySequence() {
  setFlag(kLairSeen);
  runCurtainRevealFromBlack();
  say(restored(cue(kStoryText, 5)));
  _captors.gloat();
}

void Scene6090::prepareCustomGameplayLoop() {
  // Work begins here and not in the entry sequence, during which _waiting is still false and the
  // captors belong to gloat().
  _captors.startWork();
  _waiting = true;
}

void Scene6090::advanceCustomGameplayLoop(uint32 ms) {
  _solved |= engine().consumeDebugSceneSolveRequest(kLair);
  if (_waiting) advanceCaptivity(ms);
  // Runs during scripts too, since Zuz calls and escapes while Duz walks and speaks.
  advanceZuz(ms);
  if (!_dimming) return;
  for (unsigned ticks = _dimmingClock.consumeFrames(ms); ticks > 0; --ticks) _dimming->step(roomColours());
}

void Scene6090::runExitSideEffectsAfterLoop() {
  stopSound();
  // Two sounds of the escape play on this channel, apart from the one that stopSound() ends.
  ambience().channel(kSecondChannel).stop();
  cutToBlack();
}

// ---- The picture

void Scene6090::drawCustomComposite() {
  // These two lie behind the figures in each stage. After them the lists differ in order as well
  // as in content, since later layers cover earlier ones.
  drawSceneLayers({kFirstLoopLayer, kSecondLoopLayer});
  switch (_stage) {
  case Stage::kTied:
    return drawSceneLayers({kTiedDuzLayer, kAccompliceLayer, kPropLayer, kVavizuzuLayer, kTiedZuzLayer});
  case Stage::kStruggling:
    return drawSceneLayers({kStrugglingDuzLayer, kStrugglingAccompliceLayer, kWreckingLayer, kTiedZuzLayer,
                            kFallingPropLayer, kStrugglingVavizuzuLayer});
  // The actor is left out here, as kUntyingLayer shows him at work.
  case Stage::kUntying: return drawSceneLayers({kWreckLayer, kUntyingLayer, kTiedZuzLayer});
  case Stage::kFree:
    drawSceneLayer(kWreckLayer);
    drawFreedDuz();
    // Both of Zuz's layers may be listed, because watchZuzEscape hides the one as it shows the
    // other.
    return drawSceneLayers({kTiedZuzLayer, kFreedZuzLayer});
  }
}

// Drawing him lights his colours anew, which must not undo the dimming.
void Scene6090::drawFreedDuz() {
  if (!_dimming) return drawActor();
  // This has to be a copy: a reference would change along with the palette when he is drawn.
  const Common::Array<byte> dimmed = surfaces().palette();
  drawActor();
  surfaces().palette() = dimmed;
}

std::span<uint8> Scene6090::roomColours() { return colourRange(surfaces().palette(), 1, kRoomColours - 1); }

// ---- Tied up

// An interruption that is due lets Duz finish what he is saying.
void Scene6090::advanceCaptivity(uint32 ms) {
  // Due after eight exchanges, or at once on a debug request, and not a second time once the flag
  // is set.
  const bool due = !flag(kLairInterruptionSeen) && (_solved || _captors.exchanges() >= kExchangesBeforeInterruption);
  if (!due) return _captors.advance(ms);
  // Without the interactive cursor a remark is still running. The captors stand still meanwhile,
  // and the test is repeated on the next pass.
  if (engine().cursor().isInteractiveMode()) interrupt();
}

// No click has started this script, so it takes the cursor away itself.
void Scene6090::interrupt() {
  // Comes first because the interruption stays due until its flag is set further down. With
  // _waiting still true, the loop that runs under the clips could start it again.
  _waiting = false;
  engine().cursor().leaveInteractiveMode();
  _captors.breakOff();
  playInterruptionClips(*this);
  setFlag(kLairInterruptionSeen);
  duzSays(25);
  // When playback is stopping, the cursor and the captors' routine are not brought back.
  if (animationPlaybackShouldStop()) return;

  // Drops keys pressed during the clips, which would otherwise act on the room.
  keys().clear();
  showCursorAtMouse(engine());
  _waiting = true;
}

void Scene6090::pullAtRope() {
  if (!flag(kLairInterruptionSeen)) return say(kTiedUp);
  // After the interruption there is still a right moment to wait for: the captors must be busy
  // with each other.
  if (!_captors.distracted()) return say(3);

  _waiting = false;
  // Cuts off what the captors are muttering, so that it does not run on into the struggle.
  stopRealtimeSpeech();
  breakFree();
  untieZuz();
  watchZuzEscape();
  endInTheDark();
  leaveTo(kAfterTheLair);
}

// ---- The rescue

void Scene6090::breakFree() {
  const auto showStruggle = [this](uint8 frame) {
    // One frame number drives the whole group, so the layers from kStrugglingDuzLayer to
    // kWreckingLayer must stay next to each other in their enum.
    for (uint8 layer = kStrugglingDuzLayer; layer <= kWreckingLayer; ++layer) layers().setLayerFrame(layer, frame);
  };
  ambience().playMusic(17);
  _stage = Stage::kStruggling;
  playAnimationFrames(showStruggle, AnimationFrameRange(0, 46, 75)
                                        .unskippable()
                                        .noFinalFrameDelay()
                                        .resourcePatchAt(8, 11)
                                        .soundAt(25, 22)
                                        .soundAt(33, 31)
                                        .soundAt(36, 25, 75, kSecondChannel));
  stopSound();

  SceneLook(*this).patch(12);
  // Pose and voice are changed before the stage, so that Duz is first painted where the struggle
  // has left him.
  setActiveActorPose({383, 247, kUpLeft});
  actorSpeaksAs(kActorHimself);
  _stage = Stage::kFree;
  idle(kTiedZuzLayer).changeTable(kImpatientZuzIdle, 75);
  startRealtimeSpeakerLine(kBeatenAccomplice, kStoryText, 30);
  // The accomplice's line plays in real time, so Duz's answer has to wait for it.
  waitForRealtimeSpeech(false);
  duzSays(31);
}

void Scene6090::untieZuz() {
  walkActiveActorTo({170, 280, kUpLeft});
  _stage = Stage::kUntying;
  playAnimationFrames(kUntyingLayer,
                      AnimationFrameRange(0, 9, 75).unskippable().noFinalFrameDelay().resourcePatchAt(4, 13).soundAt(
                          4, 23, 50, kSecondChannel));
  // Zuz may be calling out just then, and her bonds are now off.
  stopRealtimeSpeech();
  _stage = Stage::kFree;
  turnActor(kRight);
}

void Scene6090::watchZuzEscape() {
  layers().setLayerVisible(kTiedZuzLayer, false);
  layers().showLayerAtFrame(kFreedZuzLayer, 0);
  // Starts her frames in advanceZuz, which run while Duz speaks and walks aside.
  _zuzEscapes = true;
  duzSays(34);
  walkActiveActorTo({240, 277, kLeft});
  // The dimming starts either here or, with restored content, after an additional line in
  // endInTheDark, but not in both places.
  if (!engine().restoredContentEnabled()) startDimming();
  waitWhile([this] { return _zuzEscapes; }, false);
  stopRealtimeSpeech();
  // Her frames stop at 78, and 79 is the rest frame from which she speaks.
  layers().setLayerFrame(kFreedZuzLayer, kSpeakers[kFreedZuz].restFrame);
}

void Scene6090::endInTheDark() {
  zuzSays(35);
  if (engine().restoredContentEnabled()) {
    duzSays(32);
    startDimming();
  }
  zuzSays(36);
  duzSays(37);
  zuzSays(38);
  duzSays(39);
  zuzSays(40);
  sequence().sound(21);
  waitSceneMillis(2000, false);
  duzSays(41);
}

// Once Duz is free she calls out whenever she wriggles, and once more as she gets out.
void Scene6090::advanceZuz(uint32 ms) {
  constexpr uint8 kOutOfBonds = 27, kEscaped = 78;

  const bool duzIsFree = _stage == Stage::kUntying || _stage == Stage::kFree;
  const bool wriggles = layers().layerVisible(kTiedZuzLayer) && idle(kTiedZuzLayer).state() == kWriggling;
  // The test for silence keeps her from talking over others, and from starting the call anew on
  // each pass while she wriggles.
  if (duzIsFree && wriggles && !isAnybodySpeaking()) startRealtimeSpeakerLine(kCallingZuz, kStoryText, kZuzCallLine);
  if (!_zuzEscapes) return;

  // advanceLayerFrame reports whether there is more to come, so the flag falls when frame 78 is
  // reached, after nearly six seconds.
  for (unsigned ticks = _escapeClock.consumeFrames(ms); ticks > 0 && _zuzEscapes; --ticks)
    _zuzEscapes = layers().advanceLayerFrame(kFreedZuzLayer, kEscaped);
  // From frame 27, about two seconds in, she calls as soon as nobody is speaking. If the talk
  // outlasts her frames, the call is dropped.
  if (!_zuzEscapes || _zuzHasCalled || layers().layerFrame(kFreedZuzLayer) < kOutOfBonds || isAnybodySpeaking()) return;
  _zuzHasCalled = true;
  startRealtimeSpeakerLine(kEscapingZuz, kStoryText, kZuzCallLine);
}

}  // namespace

std::unique_ptr<GameScene> createScene6090(KestravelEngine &engine) { return std::make_unique<Scene6090>(engine); }

}  // namespace Kestravel
