// The title card of chapter 8.
#include "chapter8/fisherman.h"
#include "chapter8/shore.h"
#include "scene/animation/idle_animation.h"
#include "scene/presentation/chapter_card.h"

namespace Kestravel {
namespace {

constexpr ChapterCard kCard = {.sceneId = 8000, .nextState = kPierFromOutside, .titleFrom = 3, .titleUntil = 0};
constexpr CardPace kPace = {.fromSecond = 3, .millis = 60, .lastStep = 42, .closingSeconds = 2};
constexpr PaletteCycle kColours = {208, 231, 300};
constexpr StripSprite kFisherman(3, Fisherman::kFrames, Fisherman::kMap), kLongStrip(4, 42);
constexpr auto kFishermanIdle = Fisherman::idleStates(0);
constexpr uint8 kCardSound = 30, kStripChannel = 0, kStripSound = 29, kStripVolume = 50;

struct Scene8000 final : ChapterIntroScene {
  explicit Scene8000(KestravelEngine &engine) : ChapterIntroScene(engine, "scene 8000", kCard) {}

  void drawInitialFrame() override;
  void runPresentation() override;
};

void Scene8000::drawInitialFrame() {
  redraw(kFisherman, 0);
  sound().playSample(kCardSound);
}

void Scene8000::runPresentation() {
  PaletteCycler colours(kColours);
  RandomIdleAnimation fisherman(kFishermanIdle, Fisherman::kMillis);
  // Empty until the first step, which tells onStep to start the strip's sound once and keeps the
  // strip from being drawn too early.
  std::optional<uint8> stripFrame;

  const auto onStep = [&](uint8 step) {
    if (!stripFrame) sound(kStripChannel).playSample(kStripSound, kStripVolume);
    // Steps count from 1, so 1 to 42 give frames 0 to 41, just the 42 that kLongStrip has.
    // kPace.lastStep must change together with the strip's length.
    stripFrame = step - 1;
    restore(kLongStrip, *stripFrame);
  };
  runCard(kPace, onStep, [&](uint32 ms) {
    colours.advance(ms, palette());
    redraw(kFisherman, fisherman.advance(ms, randomSource()));
    // The strip is drawn after the fisherman, who is redrawn with each update; in the other order
    // he would cover it where they meet.
    if (stripFrame) draw(kLongStrip, *stripFrame);
  });
}

}  // namespace

std::unique_ptr<GameScene> createScene8000(KestravelEngine &engine) { return std::make_unique<Scene8000>(engine); }

}  // namespace Kestravel
