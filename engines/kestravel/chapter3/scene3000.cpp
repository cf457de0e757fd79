// The title card of chapter 3. It shows whether the windmill turns, and whether the blind man's window is open.
#include "chapter3/forest.h"
#include "scene/presentation/chapter_card.h"

namespace Kestravel {
namespace {

constexpr ChapterCard kCard = {.sceneId = 3000,
                               .lastArenaChunk = 6,
                               .windowX = 192,
                               .nextState = kForestPathFromOutside,
                               .titleFrom = 6,
                               .titleUntil = 18};
constexpr uint8 kClipChunk = 6, kClipFrames = 110;
constexpr CardPace kPace = {.fromSecond = 12, .millis = 60, .lastStep = kClipFrames, .closingSeconds = 0};
constexpr StripSprite kSails(3, 30), kWithWindowShut(4, 8), kWithWindowOpen(5, 8);

struct Scene3000 final : ChapterIntroScene {
  explicit Scene3000(KestravelEngine &engine) : ChapterIntroScene(engine, "scene 3000", kCard) {}

  void drawInitialFrame() override { compose(true, true); }
  void runPresentation() override;
  void compose(bool sailsMoved, bool houseMoved);

  uint8 _sailsFrame = 4, _houseFrame = 0;
  uint8 _clipFramesDue = 1, _clipFramesDrawn = 0;
};

void Scene3000::runPresentation() {
  PaletteCycler firstColours({240, 250, 300}), secondColours({251, 253, 350});
  TimedAnimationChannel stripClock{125};
  const bool sailsTurn = engine().gameState().flag(kMachineRuns);

  const auto onStep = [this](uint8 step) { _clipFramesDue = step; };
  runCard(kPace, onStep, [&](uint32 ms) {
    firstColours.advance(ms, palette());
    secondColours.advance(ms, palette());

    const unsigned steps = stripClock.consumeFrames(ms);
    if (sailsTurn) _sailsFrame = (_sailsFrame + steps) % kSails.frames;
    _houseFrame = (_houseFrame + steps) % kWithWindowShut.frames;
    if (steps > 0 || _clipFramesDrawn < _clipFramesDue) compose(sailsTurn && steps > 0, steps > 0);
  });
}

void Scene3000::compose(bool sailsMoved, bool houseMoved) {
  const StripSprite &house = engine().gameState().flag(kWindowOpenOutside) ? kWithWindowOpen : kWithWindowShut;
  if (sailsMoved) restore(kSails, _sailsFrame);
  if (houseMoved) restore(house, _houseFrame);
  draw(kSails, _sailsFrame);
  draw(house, _houseFrame);
  while (_clipFramesDrawn < _clipFramesDue) drawClipFrameDelta(kClipChunk, kClipFrames, _clipFramesDrawn++);
}

}  // namespace

std::unique_ptr<GameScene> createScene3000(KestravelEngine &engine) { return std::make_unique<Scene3000>(engine); }

}  // namespace Kestravel
