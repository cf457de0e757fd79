// The last scene: a figure speaks three lines among flashes of light; then the picture turns grey and stays.
#include "cutscenes/talking_figure.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

constexpr PresentationArchive kArchive = {
    .file = "RESOURCE.I18", .lastChunk = 2, .picture = 0, .palette = 1, .firstArena = 2, .lastArena = 2};
constexpr unsigned kTextStage = 920;
constexpr uint8 kText = 1;
constexpr SubtitleStyle kStyle = {
    .at = {345, 296}, .colour = {6, 63, 45}, .anchored = false, .wrap = SpeechOverlayWrapStyle::kFixed};

// clang-format off
constexpr uint8 kFigureFrames[] = {
    /*  0 */ 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24,
    /* 25 */ 24, 24, 24, 24, 24, 24, 24, 24, 24, 23, 22, 21, 20, 19,
    /* 39 */ 18, 18, 18, 18, 18, 18, 18, 18, 18, 18, 18, 19, 20, 21,
    /* 53 */ 26, 25, 21, 27, 28,
    /* 58 */ 21, 20, 19, 18, 18, 18, 18, 18, 18, 18, 18, 18, 18,
    /* 71 */ 19, 20, 21, 22, 23, 24, 24, 24, 24, 24, 24, 24, 24, 24, 24, 23, 22, 21,
};
// clang-format on
constexpr StripSprite kFigure(2, 29, kFigureFrames);
constexpr uint8 kTalking = 53, kLastPose = 21;
constexpr uint32 kPoseMillis = 75, kMouthMillis = 125, kStillMillis = 3000;

constexpr uint8 kLoopChannel = 0, kLoopSample = 29, kLoopVolume = 50, kFlashSample = 28;
constexpr uint8 kRareFlashOdds = 10, kFrequentFlashOdds = 3;
constexpr unsigned kLastFlashedColour = 250;
constexpr int kFlashGain = 16;

constexpr int kBlendStep = 3;
constexpr unsigned kBlendSteps = kBrightestComponent / kBlendStep + 1;
constexpr uint32 kBlendMillis = 20;

struct Scene9180 final : PresentationScene {
  explicit Scene9180(KestravelEngine &engine) : PresentationScene(engine, "Scene 9180") {}

  bool play() override;
  bool pollEvents(bool skippable) override;
  void show(uint8 pose);
  void move(uint8 first, uint8 last);
  void say(uint8 variant);
  void standStill();

  void advanceFlashes(uint32 ms);
  void flicker();
  void brightenToWhite();
  void fadeToGrey();

  TimedAnimationChannel _flickerTicks{kPoseMillis};
  uint8 _flashOdds = kRareFlashOdds;
  bool _flashing = false;
  bool _standsStill = false;
};

bool Scene9180::play() {
  if (!loadArchive(kArchive) || !loadTextStage(kTextStage)) return false;
  show(0);
  sound(kLoopChannel).playSampleLooping(kLoopSample, kLoopVolume);
  revealPicture();
  standStill();

  _flashOdds = kFrequentFlashOdds;
  move(0, 52);
  say(0);
  move(88, 58);
  show(kTalking);
  say(1);
  move(58, 88);
  show(kTalking);
  say(2);
  show(kLastPose);
  standStill();

  brightenToWhite();
  sound(kLoopChannel).stop();
  fadeToGrey();
  _standsStill = true;
  delay(UINT32_MAX);
  return leaveTo(kEndOfGameState);
}

bool Scene9180::pollEvents(bool skippable) {
  return _standsStill ? pollAnyKey() || interrupted() : PresentationScene::pollEvents(skippable);
}

void Scene9180::show(uint8 pose) {
  restorePicture();
  draw(kFigure, pose);
}

void Scene9180::move(uint8 first, uint8 last) {
  const auto step = [this](uint8 pose) {
    flicker();
    show(pose);
  };
  playAnimationFrames(step, AnimationFrameRange(first, last, kPoseMillis));
}

void Scene9180::say(uint8 variant) {
  TimedAnimationChannel mouth{kMouthMillis};
  unsigned shape = 0;
  speakCue(text().stageCue(kText, variant), kStyle, [&](uint32 ms) {
    if (mouth.consumeFrames(ms) > 0) show(kTalking + shape++ % TalkingFigure::kMouthShapes);
    advanceFlashes(ms);
  });
}

void Scene9180::standStill() {
  animateFor(kStillMillis, [this](uint32 ms) { advanceFlashes(ms); });
}

// ---- Light

void Scene9180::advanceFlashes(uint32 ms) {
  if (_flickerTicks.consumeFrames(ms) > 0) flicker();
}

// A flash lasts until the next call. It leaves black and the subtitle's colour alone.
void Scene9180::flicker() {
  _flashing = !_flashing && oneIn(_flashOdds);
  if (_flashing) sound().playSample(kFlashSample);
  for (unsigned colour = 1; colour <= kLastFlashedColour; ++colour) {
    const std::span<const uint8> rgb = basePalette().subspan(3 * colour, 3);
    const int gain = _flashing ? std::min(kFlashGain, kBrightestComponent - std::ranges::max(rgb)) : 0;
    for (unsigned i = 0; i < 3; ++i) palette()[3 * colour + i] = rgb[i] + gain;
  }
}

// Dark components begin first.
void Scene9180::brightenToWhite() {
  std::ranges::replace(framebuffer().bytes(), 0, 1);
  setPalette(basePalette());
  const auto brighten = [this](uint8 step) {
    for (size_t i = 0; i < kPaletteBytes; ++i)
      if (basePalette()[i] <= step * kBlendStep)
        palette()[i] = std::min(palette()[i] + kBlendStep, kBrightestComponent);
  };
  playAnimationFrames(brighten, AnimationFrameRange(kBlendSteps, kBlendMillis));
}

void Scene9180::fadeToGrey() {
  const auto darken = [this](uint8) {
    for (size_t i = 0; i < kPaletteBytes; ++i) {
      const std::span<const uint8> rgb = basePalette().subspan(i - i % 3, 3);
      palette()[i] = std::max(palette()[i] - kBlendStep, (rgb[0] + rgb[1] + rgb[2]) / 3);
    }
  };
  playAnimationFrames(darken, AnimationFrameRange(kBlendSteps, kBlendMillis));
}

}  // namespace

std::unique_ptr<GameScene> createScene9180(KestravelEngine &engine) { return std::make_unique<Scene9180>(engine); }

}  // namespace Kestravel
