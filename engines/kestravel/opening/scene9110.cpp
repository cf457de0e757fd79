// The end of the opening: a speaker in the picture talks with a voice from outside it, and the music stops.
#include "opening/theme.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

// Plays a short conversation over one picture while sprites move on it. play() loads the archive
// and text, sets up the layers and reveals the picture, then calls say() line by line in the order
// of the talk. say() hands speakCue() a callback, move(), which advances the animation by the
// milliseconds it is given and ends in compose(). The current frames live in the layer stack, so
// blink() and wander() read their position back from there.
constexpr PresentationArchive kArchive = {
    .file = "RESOURCE.I11", .lastChunk = 3, .picture = 0, .palette = 1, .firstArena = 2, .lastArena = 3};
constexpr unsigned kTextStage = 911;

// Three layers share the fifteen frames of chunk 2: 0 and 1 are the eyes, 2 to 5 the mouth, 6 to
// 14 the wanderer.
constexpr uint8 kEyesOpen = 0, kEyesShut = 1, kBlinkOdds = 15;
constexpr uint8 kMouthShut = 2, kMouthShapes = 4;
constexpr uint8 kFirstWanderFrame = 6, kWanderFrames = 9;

constexpr auto kStratum = SceneAnimationStratum::kTop;
// These values index kLayers, so both lists must keep the same order.
enum Layer : uint8 { kFlicker, kMouth, kEyes, kWanderer };
constexpr SceneLayerSpec kLayers[] = {
    {.stratum = kStratum, .chunk = 3, .frames = 8},
    {.stratum = kStratum, .chunk = 2, .frames = 15, .frame = kMouthShut},
    {.stratum = kStratum, .chunk = 2, .frames = 15, .frame = kEyesOpen},
    {.stratum = kStratum, .chunk = 2, .frames = 15, .frame = kFirstWanderFrame},
};

struct Talker {
  uint8 text;
  SubtitleStyle style;
  bool seen;
};
constexpr Talker kSpeaker = {2, {.at = {403, 53}, .colour = {63, 40, 50}}, true};
constexpr Talker kVoiceOutside = {1, {.at = {320, 20}, .colour = {12, 32, 50}}, false};

struct Scene9110 final : PresentationScene {
  explicit Scene9110(KestravelEngine &engine) : PresentationScene(engine, "Scene 9110") {}

  bool play() override;
  void stopAudio() override;

  void say(const Talker &talker, uint8 line);
  void move(uint32 ms, bool talking);
  void blink();
  void wander();
  void compose();

  TimedAnimationChannel _mouthTimer{125, 125}, _blinkTimer{100, 100}, _wanderTimer{90, 90};
  // 0 lies outside the mouth frames 2 to 5, so it can stand for no shape.
  uint8 _lastMouth = 0;  // none
  bool _wandersBack = false;
};

bool Scene9110::play() {
  if (!loadArchive(kArchive) || !loadTextStage(kTextStage)) return false;
  layers().configure(kLayers);
  tracks().prime(tracks().addRandom(kFlicker, 75, 0, 7, /*avoidRepeat=*/false));
  // Puts the sprites in place before revealPicture() shows the picture.
  compose();
  keepOpeningThemePlaying(engine());
  revealPicture();

  say(kSpeaker, 0);
  say(kVoiceOutside, 0);
  say(kSpeaker, 1);
  say(kVoiceOutside, 1);
  say(kSpeaker, 2);

  hidePicture();
  return endInBlack();
}

void Scene9110::stopAudio() {
  PresentationScene::stopAudio();
  engine().introMusic().stop();
}

void Scene9110::say(const Talker &talker, uint8 line) {
  SceneSpeechCue cue = text().stageCue(talker.text, line);
  cue.lineCount = 1;
  speakCue(cue, talker.style, [&](uint32 ms) { move(ms, talker.seen); });
  // The last move() may have left the mouth open, so it is shut and drawn once more before the
  // next line.
  layers().setLayerFrame(kMouth, kMouthShut);
  compose();
}

void Scene9110::move(uint32 ms, bool talking) {
  tracks().advance(ms, randomSource());
  if (_blinkTimer.consumeFrames(ms)) blink();
  if (_wanderTimer.consumeFrames(ms)) wander();
  // While the outside voice speaks, `talking` is false and the mouth timer is not even advanced.
  if (talking && _mouthTimer.consumeFrames(ms)) {
    _lastMouth = pickOther(randomSource(), kMouthShut, kMouthShapes, _lastMouth);
    layers().setLayerFrame(kMouth, _lastMouth);
  }
  compose();
}

void Scene9110::blink() {
  // Shut eyes fail the first test and open at the next blink tick; open ones shut on one tick in
  // fifteen.
  const bool shuts = layers().layerFrame(kEyes) == kEyesOpen && oneIn(kBlinkOdds);
  layers().setLayerFrame(kEyes, shuts ? kEyesShut : kEyesOpen);
}

void Scene9110::wander() {
  // Adding kWanderFrames before the modulo keeps a step back from going negative: from frame 6,
  // place is -1, and (-1 + 9) % 9 = 8 gives frame 14. A step forward from 14 wraps to 6.
  const int place = layers().layerFrame(kWanderer) - kFirstWanderFrame + (_wandersBack ? -1 : 1);
  layers().setLayerFrame(kWanderer, kFirstWanderFrame + (place + kWanderFrames) % kWanderFrames);
  _wandersBack = randomSource().getRandomBit();
}

void Scene9110::compose() {
  restorePicture();
  drawLayerStack(kStratum);
}

}  // namespace

std::unique_ptr<GameScene> createScene9110(KestravelEngine &engine) { return std::make_unique<Scene9110>(engine); }

}  // namespace Kestravel
