// Zuz is captured beyond the garden gate. A room without a player: one script, which ends in the dark.
#include <algorithm>

#include "chapter7/mansion.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Plays a fixed script in place of a player loop, which is why play() itself is overridden. It
// loads the room and the extra texts, then runs five steps whose order matters: the captor shown
// in meetCaptor() is still there in beCaught(), and the last lines are spoken over the black
// picture left by putOutTheLight(). At the end it stops the sounds and leaves for the office.
struct Scene7020 final : PlayableScene {
  explicit Scene7020(KestravelEngine &engine);

  bool play() override;
  void initializeCustomPreviewState() override;

  void walkInAndWait();
  void meetCaptor();
  void moveCaptor(uint8 first, uint8 last);
  void beCaught();
  void putOutTheLight();
  void speakInTheDark(const SceneTextStore &texts);
};

enum : uint8 { kCaptorLayer, kCaughtZuzLayer };
enum : uint8 { kUnseenCaptor, kCaptor, kPosedCaptor, kVoiceInTheDark };  // speakers

constexpr SceneActorPose kArrived = {319, 339, kUpRight}, kLookingBack = {319, 339, kLeft};

// Positions 1 to 27 run through pictures 0 to 26, and 28 to 31 go back over 25, 24 and 23 to 18.
// The speakers' rest frames fit this: position 19 is picture 18, and position 32 is picture 26
// again, the same as position 27.
constexpr uint8 kCaptorFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17, 18, 19,
                                   20, 21, 22, 23, 24, 25, 26, 25, 24, 23, 18, 26, 27, 28, 29, 30, 31, 18, 32, 18};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 6, .frames = 33, .map = kCaptorFrames, .visible = false},
    {.stratum = SceneAnimationStratum::kActorLevel,
     .chunk = 7,
     .frames = 10,
     .visible = false,
     .frame = 7,
     .loopMillis = 75},
};

constexpr Rgb6 kCaptorColour = {32, 0, 63};
constexpr Speaker kSpeakers[] = {
    {.anchor = {639, 120}, .colour = kCaptorColour},
    {.anchor = {405, 100}, .colour = kCaptorColour, .layer = kCaptorLayer, .restFrame = 19, .millis = 125},
    {.anchor = {395, 100}, .colour = kCaptorColour, .layer = kCaptorLayer, .restFrame = 32, .millis = 125},
    {.anchor = {0, 160}, .colour = {63, 0, 0}},
};

constexpr ForegroundPiece kForeground[] = {{.chunk = 5, .inRegions = ~regions(2)}};

constexpr AmbientSound kAmbientSounds[] = {{.channel = 0, .firstSample = 12}};

PlayableSceneConfig scene7020Config() {
  return {
      .sceneId = 7020,
      .layout = {8, 5, 7},
      .viewport = 0,
      .startPose = kArrived,
      .usesActorDepthTest = true,
      .loadsInventoryActionTables = false,
      .layers = kLayers,
      .speakers = kSpeakers,
      .foreground = kForeground,
      .ambience = {.music = AmbientAudioProfile::kSilent},
      .ambientSounds = kAmbientSounds,
  };
}

Scene7020::Scene7020(KestravelEngine &engine) : PlayableScene(engine, scene7020Config()) {}

bool Scene7020::play() {
  ambience().stopMusic();
  if (!load()) return false;
  // The texts for the dark are loaded before the first step, so that a failure ends the scene
  // before anything has been played and not halfway through.
  const std::optional<SceneTextStore> duzsTexts = loadDuzsTexts(config().textStage);
  if (!duzsTexts) return false;

  walkInAndWait();
  meetCaptor();
  beCaught();
  putOutTheLight();
  speakInTheDark(*duzsTexts);

  ambience().stopSounds();
  sequence().leaveTo(kOfficeAfterCapture);
  return true;
}

// Zuz is darker here than the room's light says.
void Scene7020::initializeCustomPreviewState() {
  // Entry 0 of the actor's light is left as it is; 1 to 3 are lowered by 8.
  for (unsigned brightness : {1, 2, 3}) surfaces().actorLight()[brightness] -= 8;
}

// Escape, or any key while she waits, skips the rest of it.
void Scene7020::walkInAndWait() {
  runEntryPath({80, 264, kRight}, {kArrived.x, kArrived.y});
  if (!keys().skipped()) waitSceneMillis(2000);
  if (!keys().skipped()) walkActiveActorTo(kLookingBack);
  if (!keys().skipped()) waitSceneMillis(2000);
  // The key that cut the wait short is cleared, so it does not skip the talk that follows. The
  // pose is then set outright, because a skipped walk may have left her elsewhere or facing
  // another way.
  keys().clear();
  setActiveActorPose(kLookingBack);
}

void Scene7020::meetCaptor() {
  say(1, 0);
  turnActor(kUpRight);
  // This speaker has no layer, since the captor's own is still hidden.
  sayAs(kUnseenCaptor, 2, 0);

  layers().setLayerVisible(kCaptorLayer, true);
  moveCaptor(0, 19);
  sayAs(kCaptor, 2, 1);
  say(1, 1);
  // Ends at picture 26, on which kPosedCaptor rests. The later move from 27 to 31 brings him back
  // to picture 18, the rest of kCaptor.
  moveCaptor(23, 27);
  sayAs(kPosedCaptor, 2, 2);
  moveCaptor(27, 31);
  say(1, 2);
}

void Scene7020::moveCaptor(uint8 first, uint8 last) {
  playAnimationFrames(kCaptorLayer, AnimationFrameRange(first, last, 75));
}

void Scene7020::beCaught() {
  // This layer loops from the start, and a running loop would disturb the frames played here. It
  // is switched on again from frame 8, after the range 0 to 7 has ended.
  loopLayer(kCaughtZuzLayer, false);
  layers().showLayerAtFrame(kCaughtZuzLayer, 0);
  playAnimationFrames(kCaughtZuzLayer, AnimationFrameRange(0, 7, 75).holdFirstFrame());
  layers().setLayerFrame(kCaughtZuzLayer, 8);
  loopLayer(kCaughtZuzLayer, true);

  moveCaptor(23, 27);
  sayAs(kPosedCaptor, 2, 3);
}

void Scene7020::putOutTheLight() {
  constexpr size_t kFirstSubtitleColour = 250;
  // Three bytes make a colour, so 750 bytes blacken colours 0 to 249. Those from 250 on keep their
  // values, which leaves the subtitles readable.
  std::fill_n(surfaces().palette().begin(), 3 * kFirstSubtitleColour, 0);
  surfaces().actorColours() = {};
  surfaces().actorLight() = {};
  // Shows the darkness before the first line is spoken.
  presentAnimationFrame();
}

// These lines lie among Duz's static speech.
void Scene7020::speakInTheDark(const SceneTextStore &texts) {
  // The four lines are variants 1 to 4 of one cue; the second and fourth name a speaker and the
  // others use the default.
  const auto line = [&](uint8 variant) { return texts.staticSpeechCue(81, variant); };
  speakCue(texts, line(1));
  speakCue(texts, line(2), kVoiceInTheDark);
  speakCue(texts, line(3));
  speakCue(texts, line(4), kPosedCaptor);
}

}  // namespace

std::unique_ptr<GameScene> createScene7020(KestravelEngine &engine) { return std::make_unique<Scene7020>(engine); }

}  // namespace Kestravel
