// The first thing the player sees: four pictures come out of the dark and go back into it, over the intro music.
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

constexpr PresentationArchive kArchive = {.file = "RESOURCE.I00", .lastChunk = 7};
constexpr uint8 kPaletteChunks[] = {0, 2, 4, 6};  // each picture's animation is the chunk after its palette

constexpr int kFrames = 21, kTicks = 22;
constexpr uint32 kTickMillis = 50, kHoldMillis = 4000;
constexpr size_t kFadedBytes = 3 * 255;  // the last colour stays black

struct Scene9000 final : PresentationScene {
  explicit Scene9000(KestravelEngine &engine) : PresentationScene(engine, "intro scene 9000") {}

  bool play() override;
  bool showPicture(const StripSprite &sprite);  // these two: false when a key cut them short
  bool fadeWhileMoving(const StripSprite &sprite, PaletteFade::Direction direction);
};

bool Scene9000::play() {
  if (!loadArchive(kArchive)) return false;
  music().playIntroMusic();

  bool hurried = false;
  for (uint8 chunk : kPaletteChunks) {
    if (interrupted()) break;
    if (!resources().loadFixedChunk(chunk, basePalette()) || !resources().loadArenaChunk(chunk + 1)) return false;
    if (!showPicture(StripSprite(chunk + 1, kFrames))) hurried = true;
  }
  while (!hurried && music().isPlaying()) hurried = delay(10);
  return endInBlack();
}

bool Scene9000::showPicture(const StripSprite &sprite) {
  clearPicture();
  setPalette({});
  return fadeWhileMoving(sprite, PaletteFade::kFromBlack) && !delay(kHoldMillis) &&
         fadeWhileMoving(sprite, PaletteFade::kToBlack);
}

bool Scene9000::fadeWhileMoving(const StripSprite &sprite, PaletteFade::Direction direction) {
  PaletteFade fade(direction, basePalette().first(kFadedBytes));
  for (int tick = 0; tick < kTicks; ++tick) {
    const int frame = direction == PaletteFade::kFromBlack ? tick : kFrames - 2 - tick;
    if (frame >= 0 && frame < kFrames) redraw(sprite, frame);
    fade.step(palette());
    presentFrame();
    if (delay(kTickMillis)) return false;
  }
  return true;
}

}  // namespace

std::unique_ptr<GameScene> createScene9000(KestravelEngine &engine) { return std::make_unique<Scene9000>(engine); }

}  // namespace Kestravel
