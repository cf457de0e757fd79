// The title card of chapter 1.
#include "chapter1/blink.h"
#include "chapter1/mansion.h"
#include "scene/animation/idle_animation.h"
#include "scene/presentation/chapter_card.h"

namespace Kestravel {
namespace {

constexpr ChapterCard kCard = {.sceneId = 1000, .nextState = kEntranceFromOutside, .titleFrom = 3, .titleUntil = 7};
// The last step, 70, is also the last frame of the 71 in kLongStrip, so a step number serves
// directly as a frame number.
constexpr CardPace kPace = {.fromSecond = 5, .millis = 75, .lastStep = 70};
constexpr PaletteCycle kColours = {240, 251, 75};
constexpr StripSprite kBlink(3, Blink::kFrames, Blink::kMap), kLongStrip(4, 71);

struct Scene1000 final : ChapterIntroScene {
  explicit Scene1000(KestravelEngine &engine) : ChapterIntroScene(engine, "title front-end", kCard) {}

  void drawInitialFrame() override { redraw(kBlink, 0); }
  void runPresentation() override;
};

void Scene1000::runPresentation() {
  PaletteCycler colours(kColours);
  RandomIdleAnimation blink(Blink::kIdle, Blink::kMillis);
  // Shared by both callbacks: the step callback sets it, and the other one draws from it on each
  // tick.
  uint8 stripFrame = 0;

  const auto onStep = [&](uint8 step) {
    stripFrame = step;
    restore(kLongStrip, stripFrame);
  };
  runCard(kPace, onStep, [&](uint32 ms) {
    colours.advance(ms, palette());
    redraw(kBlink, blink.advance(ms, randomSource()));
    // The strip is drawn after the blink, so it stays on top. Frame 0, the value before the first
    // step, is not drawn.
    if (stripFrame > 0) draw(kLongStrip, stripFrame);
  });
}

}  // namespace

std::unique_ptr<GameScene> createScene1000(KestravelEngine &engine) { return std::make_unique<Scene1000>(engine); }

}  // namespace Kestravel
