// The title card of chapter 6.
#include "chapter6/studio.h"
#include "scene/presentation/chapter_card.h"

namespace Kestravel {
namespace {

constexpr ChapterCard kCard = {.sceneId = 6000, .lastArenaChunk = 3, .nextState = kGroundsFromRoad};
// The steps outnumber the 43 frames because frame 10 is held from step 10 to step 26. Step 27 then
// gives frame 11, and the last step, 58, gives 42, the final frame.
constexpr CardPace kPace = {.fromSecond = 5, .millis = 75, .lastStep = 58};
constexpr StripSprite kFigure(3, 43);

// The figure stands still on its frame 10.
constexpr uint8 frameAt(uint8 step) { return step <= 26 ? std::min<uint8>(step, 10) : step - 16; }

struct Scene6000 final : ChapterIntroScene {
  explicit Scene6000(KestravelEngine &engine) : ChapterIntroScene(engine, "scene 6000", kCard) {}

  // Done after the load, which would otherwise overwrite the entry. 63 is the top of the six-bit
  // colour range, so this is full white.
  void adjustPaletteAfterLoad() override { setPaletteColour(basePalette(), 255, {63, 63, 63}); }
  void runPresentation() override {
    runCard(kPace, [this](uint8 step) { redraw(kFigure, frameAt(step)); });
  }
};

}  // namespace

std::unique_ptr<GameScene> createScene6000(KestravelEngine &engine) { return std::make_unique<Scene6000>(engine); }

}  // namespace Kestravel
