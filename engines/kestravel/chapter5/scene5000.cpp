// The title card of chapter 5.
#include "chapter5/mine.h"
#include "scene/animation/idle_animation.h"
#include "scene/presentation/chapter_card.h"

namespace Kestravel {
namespace {

constexpr ChapterCard kCard = {.sceneId = 5000, .windowX = 192, .nextState = kYardOnFoot};
constexpr CardPace kPace = {.fromSecond = 0, .millis = 60, .lastStep = 167};
// Clip frames are numbered like the steps of the card, so 168 frames go with steps 0 to 167.
constexpr uint8 kClipChunk = 4, kClipFrames = 168;

constexpr uint8 kFigureFrames[] = {0, 1, 1, 2, 3, 4, 5, 4, 3, 2, 1, 0, 1, 2, 3,
                                   4, 5, 6, 7, 8, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0};
constexpr StripSprite kFigure(3, 10, kFigureFrames);
constexpr uint16 kFigureMillis = 75;

enum : uint8 { kResting, kTwitching, kShortMove, kLongMove };
// The ranges are positions in kFigureFrames, not frames: the long move at 12 to 29 climbs from
// frame 1 to 9 and sinks back to 0. The 79 counts only after the 80 has failed, and 79/80 of 1/79
// is again 1/80.
constexpr IdleState kFigureIdle[] = {
    /* kResting */  // one of the two moves once in 40 ticks, each as likely as the other
    {.first = 0, .last = 0, .next = kResting, .chances = {{{15, kTwitching}, {80, kLongMove}, {79, kShortMove}}}},
    /* kTwitching */ {.first = 1, .last = 1, .next = kResting},
    /* kShortMove */ {.first = 2, .last = 11, .next = kResting},
    /* kLongMove */ {.first = 12, .last = 29, .next = kResting},
};

struct Scene5000 final : ChapterIntroScene {
  explicit Scene5000(KestravelEngine &engine) : ChapterIntroScene(engine, "scene 5000", kCard) {}

  void drawInitialFrame() override { show(0, 0); }
  void runPresentation() override;

  void show(uint8 figure, uint8 clipFrame);
  void keepSounding();

  // _nextClipFrame is the first clip frame not yet drawn. It only rises, and ends at 168.
  uint8 _figureShown = 0, _nextClipFrame = 0;
  uint8 _lastSample = 0;
  bool _canSound = true;
};

void Scene5000::runPresentation() {
  RandomIdleAnimation figure(kFigureIdle, kFigureMillis);
  figure.advance(kFigureMillis, randomSource());
  uint8 clipFrame = 0;

  const auto onStep = [&](uint8 step) { clipFrame = step; };
  runCard(kPace, onStep, [&](uint32 ms) {
    keepSounding();
    show(figure.advance(ms, randomSource()), clipFrame);
  });
}

// The clip's new frames lie over the figure.
void Scene5000::show(uint8 figure, uint8 clipFrame) {
  // At the start both counters are 0, and show(0, 0) still draws because 0 is not below 0. Clip
  // frames hold only changes, so none may be left out: a jump from 10 to 13 draws 11, 12 and 13.
  if (figure == _figureShown && clipFrame < _nextClipFrame) return;
  _figureShown = figure;
  redraw(kFigure, figure);
  while (_nextClipFrame <= clipFrame) drawClipFrameDelta(kClipChunk, kClipFrames, _nextClipFrame++);
}

// Waits for silence, then picks one of samples 37 to 39 other than the last. A sample that fails
// to start ends the attempts for the rest of the card.
void Scene5000::keepSounding() {
  if (!_canSound || sound().isPlaying()) return;
  _lastSample = pickOther(randomSource(), 37, 3, _lastSample);
  _canSound = sound().playSample(_lastSample, 20);
}

}  // namespace

std::unique_ptr<GameScene> createScene5000(KestravelEngine &engine) { return std::make_unique<Scene5000>(engine); }

}  // namespace Kestravel
