// The title card of chapter 2.
#include "chapter2/egypt.h"
#include "scene/animation/idle_animation.h"
#include "scene/presentation/chapter_card.h"

namespace Kestravel {
namespace {

// Shows the chapter card while a clip plays over six small sprites that rise and sink by chance.
// runCard reports which clip step is due, and the frame callback turns elapsed time into ticks of
// 75 ms. On a tick the sprites are redrawn first, then the clip catches up with the due step, so
// its frames lie on top. dueStep links the two callbacks.
constexpr ChapterCard kCard = {.sceneId = 2000, .nextState = kMarketFromOutside, .titleChunk = 3};
constexpr uint16 kTickMillis = 75;
constexpr CardPace kPace = {.fromSecond = 5, .millis = kTickMillis, .lastStep = 160};
constexpr PaletteCycle kColours = {240, 248, kTickMillis};

constexpr uint8 kSmallSprites = 6, kFramesOfEach = 5;
constexpr StripSprite kSmallStrip(2, 30);

enum : uint8 { kResting, kRising, kFalling };
constexpr IdleState kSmallSpriteIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{15, kRising}}}},
    /* kRising */ {.first = 1, .last = 4, .next = kFalling},
    /* kFalling */ {.first = 3, .last = 1, .next = kResting},
};

// The clip stands still twice.
constexpr uint8 clipFrameAt(uint8 step) {
  // Steps count from 1. Steps 1 to 30 give frames 0 to 29, and 29 stands until step 35; step 36
  // gives 30, step 88 gives 82, and that stands until step 114. Step 115 goes on with 83, and step
  // 160 ends on 128, the last of the 129 frames.
  if (step <= 35) return std::min(step - 1, 29);
  return step <= 114 ? std::min(step - 6, 82) : step - 32;
}

struct Scene2000 final : ChapterIntroScene {
  explicit Scene2000(KestravelEngine &engine) : ChapterIntroScene(engine, "scene 2000", kCard) {}

  void adjustPaletteAfterLoad() override { setPaletteColour(basePalette(), 255, {}); }
  void runPresentation() override;
  void moveSmallSprites();

  Common::Array<RandomIdleAnimation> _smallSprites{kSmallSprites, {kSmallSpriteIdle, kTickMillis}};
};

void Scene2000::runPresentation() {
  PaletteCycler colours(kColours);
  TimedAnimationChannel clock{kTickMillis};
  uint8 dueStep = 0, drawnStep = 0;

  sound().playSample(41, 30);
  const auto onStep = [&](uint8 step) { dueStep = step; };
  runCard(kPace, onStep, [&](uint32 ms) {
    colours.advance(ms, palette());
    for (unsigned ticks = clock.consumeFrames(ms); ticks > 0; --ticks) {
      moveSmallSprites();
      while (drawnStep < dueStep) drawClipFrameDelta(4, 129, clipFrameAt(++drawnStep));  // over the sprites
    }
  });
}

void Scene2000::moveSmallSprites() {
  restore(kSmallStrip, 0);
  // The strip holds five frames for one sprite after another: sprite 2 at position 3 draws frame 5
  // * 2 + 3 = 13.
  for (uint8 i = 0; i < kSmallSprites; ++i)
    draw(kSmallStrip, kFramesOfEach * i + _smallSprites[i].advance(kTickMillis, randomSource()));
}

}  // namespace

std::unique_ptr<GameScene> createScene2000(KestravelEngine &engine) { return std::make_unique<Scene2000>(engine); }

}  // namespace Kestravel
