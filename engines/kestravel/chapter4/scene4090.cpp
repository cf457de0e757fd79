// The organ and coffin chamber. The organ's music brings Dracula to his coffin, and Duz flees to the ledge.
#include "chapter4/castle.h"
#include "chapter4/coffin_insert.h"
#include "chapter4/needed_chunks.h"
#include "interface/inventory_handlers.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Stages two uses of an organ over one set of layers: a single note in playOrgan(), and the long
// lureDracula() sequence, which starts the music, sends Duz to the ledge, shows Dracula trying the
// coffin and leaves for the cutaway. The return arrives through the entry script
// comeBackFromLedge(), where the story advances if the wide coffin is in place. Scripts set a
// target for the organ's body, and the game loop moves it there on its own clock while they go on.
// kWideCoffinPlaced decides the picture, the closing lines and the animation chunks.
struct Scene4090 final : PlayableScene {
  explicit Scene4090(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void drawCustomActorForegroundComposite() override;
  void advanceCustomGameplayLoop(uint32 ms) override;

  void comeBackFromLedge();
  void leave();
  void exchangeCoffins();

  void showOrgan(bool shown);
  void moveOrganBody(uint8 from, uint8 to);
  bool organBodyMoves() const;
  void playOrgan();

  void lureDracula();
  void startTheMusic(bool firstTime);
  void watchDracula(bool firstTime);
  void draculaSays(uint8 variant, std::span<const uint8> mouths);
  // The pair is 17 and 18 with the wide coffin, otherwise 15 and 16.
  uint8 coffinChunk() const { return flag(kWideCoffinPlaced) ? 17 : 15; }  // the next chunk shows him coming

  unsigned _musicTrack;
  TimedAnimationChannel _organBodyClock{10};
  // The body counts as moving while its frame is below this value, so equal values mean rest.
  uint8 _organBodyTarget = 0;
};

enum : uint8 { kMusicLayer, kLeverLayer, kOrganBodyLayer, kActingLayer };
enum : uint8 { kCoffinSpot = 3, kWideCoffinSpot = 5 };
constexpr uint8 kDracula = 0;
constexpr uint16 kLureText = 8;
// The rest frame 10 lies outside the music track's random range of 0 to 9, so it must be set by
// hand once the track stops.
constexpr uint8 kMusicRestFrame = 10, kLeverRestFrame = 4, kOrganBodyTop = 10, kOrganBodyEnd = 20, kCoffinFrames = 15;
constexpr SceneActorPose kAtLedge = {100, 470, kUpRight};

// Up and down again as one rising count: frame 10 is the top, and frame 20 shows picture 0 once
// more. The body can thus make its whole journey with a single target.
constexpr uint8 kOrganBodyFrames[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 12, .frames = 11, .visible = false},
    {.chunk = 13, .frames = 5, .visible = false},
    {.chunk = 8, .frames = 11, .map = kOrganBodyFrames, .visible = false},
    {.stratum = SceneAnimationStratum::kActorLevel, .visible = false},
};

constexpr Speaker kSpeakers[] = {{.anchor = {712, 153}, .colour = kDraculaColour, .layer = kActingLayer}};

// The first entry requires kCoffinChamberSeen to be clear and sets it, so later arrivals use the
// second. The last has neither state nor condition and serves the return from the ledge.
constexpr SceneEntry kEntries[] = {
    {.state = kCoffinChamber,
     .when = clear(kCoffinChamberSeen),
     .sound = kHeavyDoorShutsSound,
     .from = {315, 356, kUpRight},
     .fadesIn = true,
     .firstVisit = kCoffinChamberSeen},
    {.state = kCoffinChamber, .sound = kHeavyDoorShutsSound, .from = {315, 356, kRight}, .fadesIn = true},
    {.from = kAtLedge, .then = script<&Scene4090::comeBackFromLedge>()},
};

constexpr AmbientSound kAmbientSounds[] = {nightNoises(2, 8, 50, 5)};

constexpr CoffinInsert kInsert = {
    .actorChunk = 14,
    .lettingGo = {3, 2, 1, 0},
    .firstClip = 20,
    .secondClip = 19,
    .pauseBefore = 1000,
    .pauseBetween = 1000,
    .pictureChunk = 21,
    .paletteChunk = 22,
};

// clang-format off
constexpr SceneAction kActions[] = {
    says(InventoryHandler::kRefuse, kRefusal),
    says(301, 1),
    runs<&Scene4090::leave>(302),
    says(303, 2),
    runs<&Scene4090::playOrgan>(304),
    runs<&Scene4090::exchangeCoffins>(305),
    saysBy(306, 5, {kWideCoffinPlaced}),
    saysEach(307, 308, 6),
    runs<&Scene4090::lureDracula>(309),
};
// clang-format on

PlayableSceneConfig scene4090Config() {
  return {
      .sceneId = 4090,
      .layout = {5, 5, 20},
      .viewport = {144, 144, 240},
      .startPose = {315, 356, kRight},
      .walkableRegions = regionsUpTo(20),
      .presentsPreview = false,
      .convertsMask255 = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .walkArea = {.maxX = 879},
      .ambientSounds = kAmbientSounds,
      .exit = {.fadeToBlack = true, .stopAmbience = true},
  };
}

Scene4090::Scene4090(KestravelEngine &engine)
    : PlayableScene(engine, scene4090Config()), _musicTrack(tracks().addRandom(kMusicLayer, 150, 0, 9, false, false)) {}

void Scene4090::initializeCustomPreviewState() {
  // Takes over an exchange recorded under the other flag. It sets and does not clear, so the rest
  // of the scene can rely on kWideCoffinPlaced alone.
  if (flag(kCoffinsExchanged)) setFlag(kWideCoffinPlaced);
}

void Scene4090::buildLook(SceneLook &look) {
  // Either way item 5 ceases to exist on its own: it merges into the coffin spot or is removed.
  if (flag(kWideCoffinPlaced))
    look.patch(10).name(kCoffinSpot, interfaceText("wideCoffinName")).turnItem(kWideCoffinSpot, kCoffinSpot);
  else
    look.removeItem(kWideCoffinSpot);
}

void Scene4090::drawCustomActorForegroundComposite() {
  // Foreground blocks stay off while an animation stands in for Duz. Otherwise blocks 6 are drawn
  // up to and including row 369, but not while the organ's body layer is showing.
  if (actorReplaced() || layers().layerVisible(kActingLayer)) return;
  if (!layers().layerVisible(kOrganBodyLayer) && actorPose().y <= 369) drawBlocks(6);
  drawBlocks(5);
}

void Scene4090::comeBackFromLedge() {
  runCurtainRevealFromBlack();
  walkActiveActorTo({400, 450, kRight});
  // Without the wide coffin no flag changes, so the lure can be tried again. With it, the progress
  // moves on from kAtHome and from no other stage, so a later stage is not set back. kLuredAway is
  // what lets the trophy base in Scene4070 get past its test for kAtHome.
  if (!flag(kWideCoffinPlaced)) return say(kLureText, 7);
  say(kLureText, 8);
  setFlag(kCoffinReturnDone);
  if (flag(kDraculaProgress) == kAtHome) setFlag(kDraculaProgress, kLuredAway);
}

void Scene4090::leave() {
  runActorReplacement(ActionOverlaySpec(7, 6, 75).holdFirstFrame().unskippable().noFinalFrameDelay());
  sequence().sound(kDoorOpensSound).leaveTo(kCorridorFromCoffinChamber);
}

void Scene4090::exchangeCoffins() {
  if (flag(kDarirorod) != kStaked) return say(4);
  if (flag(kWideCoffinPlaced)) return say(4, 3);
  say(4, 1);
  if (runCoffinInsertSequence(*this, kInsert)) say(4, 2);
}

// ---- The organ

void Scene4090::showOrgan(bool shown) {
  // Runs on showing and on hiding alike, so each use starts from the same pose and the loop has no
  // old target left to chase.
  moveOrganBody(0, 0);
  layers().resetLayer(kMusicLayer, kMusicRestFrame);
  layers().resetLayer(kLeverLayer, kLeverRestFrame);
  for (uint8 layer : {kMusicLayer, kLeverLayer, kOrganBodyLayer}) layers().setLayerVisible(layer, shown);
}

// Returns at once; advanceCustomGameplayLoop() does the moving. A caller that needs the end must
// wait on organBodyMoves().
void Scene4090::moveOrganBody(uint8 from, uint8 to) {
  layers().setLayerFrame(kOrganBodyLayer, from);
  _organBodyTarget = to;
}

bool Scene4090::organBodyMoves() const { return layers().layerFrame(kOrganBodyLayer) < _organBodyTarget; }

// The body stays at its top for as long as the note sounds.
void Scene4090::advanceCustomGameplayLoop(uint32 ms) {
  for (unsigned ticks = _organBodyClock.consumeFrames(ms); ticks > 0; --ticks) {
    // With a target of 20 the body climbs to 10, waits there for the channel to fall silent, then
    // runs 11 to 20. Returning also drops the ticks left over, so it does not jump ahead
    // afterwards.
    if (layers().layerFrame(kOrganBodyLayer) >= kOrganBodyTop && ambience().channel().isPlaying()) return;
    layers().advanceLayerFrame(kOrganBodyLayer, _organBodyTarget);
  }
}

void Scene4090::playOrgan() {
  static constexpr uint8 kPressingKey[] = {0, 1, 2, 3, 3, 3, 3, 2, 1, 0};

  say(3, flag(kOrganPlayed) ? 2 : 0);
  setFlag(kOrganPlayed);
  // The spot is the same both times, so after arriving he merely turns, with a second's pause for
  // each direction.
  for (uint8 facing : {kUpLeft, kUpRight}) {
    walkActiveActorTo({508, 347, facing});
    waitSceneMillis(1000, false);
  }

  showOrgan(true);
  AnimationFrameRange pressing(std::size(kPressingKey), 75);
  pressing.unskippable().soundAt(3, isSpanishDemo(engine()) ? 38 : 61);
  // Step 3 is the first with the key fully down, so the note and the body start together there.
  pressing.callAt(3, [this] { moveOrganBody(0, kOrganBodyEnd); });
  sequence().resourceLayerFrames(kActingLayer, 9, 4, kPressingKey, pressing).actorPath({660, 373, kUpLeft});
  // The body reaches its end after the note has stopped, so this wait keeps the organ from being
  // hidden while it still sounds.
  waitWhile([this] { return organBodyMoves(); }, false);
  showOrgan(false);
  say(3, 1);
}

// ---- Luring Dracula to his coffin

void Scene4090::lureDracula() {
  if (flag(kCoffinReturnDone)) return say(staticCue(80, 1));
  // Checked before anything is shown or changed, so a lack of data cannot stop the cutscene
  // halfway. The coffin pair depends on which coffin is in place.
  if (!hasNeededChunks(*this, "final cutscene", {8, 11, 12, 13, coffinChunk(), coffinChunk() + 1u})) return;

  // Read now and passed along, because watchDracula() sets the flag partway through.
  const bool firstTime = !flag(kCoffinCutsceneBegun);
  startTheMusic(firstTime);
  walkActiveActorTo(kAtLedge);

  tracks().setActive(_musicTrack, false);
  // The body's target is still its top, so the game loop would leave it there; the way down,
  // frames 11 to 20, is played here instead.
  AnimationFrameRange sinking(kOrganBodyTop + 1, kOrganBodyEnd, 10);
  playAnimationFrames(kOrganBodyLayer, sinking.unskippable().noFinalFrameDelay());
  layers().setLayerFrame(kMusicLayer, kMusicRestFrame);

  watchDracula(firstTime);
  drawPlayableComposite();
  runCurtainClearToBlack();
  sequence().leaveTo(kLedgeCutaway);
}

void Scene4090::startTheMusic(bool firstTime) {
  // The lever waits at its rest frame 4 for 12 steps, then runs from 0 to 3 as the last steps pull
  // it.
  static constexpr uint8 kLever[] = {4, 4, 4, 4, 4, 4, 4, 4, 4, 4, 4, 4, 0, 1, 2, 3, 3};
  const auto act = [this](AnimationFrameRange &frames) {
    playResourceLayerSequence(kActingLayer, 11, 17, {}, frames.unskippable());
  };

  walkActiveActorTo({358, 369, kUpRight});
  if (firstTime) say(kLureText);
  showOrgan(true);
  act(AnimationFrameRange(0, 16, 75).mappedLayerFrames(kLeverLayer, kLever));
  // If playback is to stop during the pull, neither the music nor its animation gets started.
  if (animationPlaybackShouldStop()) return;

  ambience().playMusic(16);
  moveOrganBody(2, kOrganBodyTop);
  tracks().setActive(_musicTrack, true);
  // Holds frame 16 for 100 steps of 75 ms, about 7.5 seconds of playing.
  act(AnimationFrameRange(100, 75).repeatFrame(16));
  act(AnimationFrameRange(16, 0, 75).mappedLayerFrames(kLeverLayer, kLever));
  if (firstTime) say(kLureText, 1);
  say(kLureText, 2);
}

void Scene4090::watchDracula(bool firstTime) {
  static constexpr uint8 kTryingCoffin[] = {1, 2, 3, 2, 1, 0, 1, 2, 3, 2, 1, 0, 1, 2, 3,
                                            2, 1, 2, 3, 4, 5, 4, 3, 4, 5, 4, 3, 4, 5};
  static constexpr uint8 kMouths[] = {5, 9, 10, 11, 6}, kMouthsInWideCoffin[] = {8, 12, 13, 14, 7};
  const auto act = [this](uint8 chunk, uint16 frames, AnimationFrameRange range) {
    playResourceLayerSequence(kActingLayer, chunk, frames, {}, range.unskippable().noFinalFrameDelay(), false);
  };

  act(coffinChunk() + 1, 35, {35, 75});
  act(coffinChunk(), kCoffinFrames, {kCoffinFrames, 75});
  draculaSays(firstTime ? 3 : 4, kMouths);
  // Set right after his first line, so a later run uses the repeat lines even if this one goes no
  // further.
  setFlag(kCoffinCutsceneBegun);

  // Plays the same 15 pictures backwards, from 14 to 0, before he tries the coffin.
  act(coffinChunk(), kCoffinFrames, {kCoffinFrames - 1, 0, 75});
  waitSceneMillis(50, false);
  act(coffinChunk(), kCoffinFrames, {kTryingCoffin, 50});
  if (flag(kWideCoffinPlaced))
    draculaSays(6, kMouthsInWideCoffin);
  else
    draculaSays(5, kMouths);
}

void Scene4090::draculaSays(uint8 variant, std::span<const uint8> mouths) {
  // The animation before left its own frames on this layer, so the mouth pictures for the coffin
  // in use must be loaded before he speaks.
  layers().setLayerResource(kActingLayer, coffinChunk(), kCoffinFrames, mouths);
  sayAs(kDracula, kLureText, variant);
}

}  // namespace

std::unique_ptr<GameScene> createScene4090(KestravelEngine &engine) { return std::make_unique<Scene4090>(engine); }

}  // namespace Kestravel
