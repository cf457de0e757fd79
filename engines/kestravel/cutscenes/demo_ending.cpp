/*
 * Plays the closing sequence of the Spanish demo and then puts the engine back as it was.
 * playSpanishDemoEnding saves the game state, music bank and cursor mode, starts the music, runs
 * the vignettes in turn and then the end card, and restores what it saved whether or not they
 * succeeded. Skipping a vignette ends the montage but still leads to the card, which takes its own
 * key press. The two factories at the end wrap the same function as a scene, with and without the
 * montage.
 */
#include "cutscenes/demo_ending.h"

#include "cutscenes/demo_montage/vignette.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

constexpr uint8 kPictureChunk = 8, kPaletteChunk = 9, kCrackleSample = 43, kMontageCue = 12;
constexpr uint32 kFadeStepMillis = 20;

// Its highlights flicker until a key or a click, or until long after the music.
class DemoEndCard final : public PresentationScene {
public:
  explicit DemoEndCard(KestravelEngine &engine) : PresentationScene(engine, "demo end card") {}

  bool play() override;
  bool pollEvents(bool skippable) override;

private:
  bool over() const { return _dismissed || interrupted(); }
  void brighten(uint8 first, uint8 last, int by);
  void fadeIn(uint8 first, uint8 last);
  void flicker();
  void fadeOut();

  bool _dismissed = false;
};

// False means that one of the three loads failed. A key during the first fade also cancels the
// second fade and the flicker, since each of them checks over(), and the card then goes black at
// once instead of fading.
bool DemoEndCard::play() {
  if (!resources().loadChunkTable("RESOURCE.I00") ||
      !resources().loadFixedChunk(kPictureChunk, framebuffer().bytes()) ||
      !resources().loadFixedChunk(kPaletteChunk, basePalette()))
    return false;

  setSoundBank(kDemoSoundBank);
  fadeIn(1, 199);
  fadeIn(200, 255);
  if (!over()) flicker();
  stopSounds();
  if (_dismissed) return endInBlack();
  fadeOut();
  return true;
}

bool DemoEndCard::pollEvents(bool skippable) {
  // The keys are polled before skippable is tested, so a press in an unskippable wait is used up
  // without dismissing the card.
  if (pollAnyKey() && skippable) _dismissed = true;
  return over();
}

// Works on the palette being shown and leaves basePalette() alone. The clamp stops each component
// at black or at full brightness.
void DemoEndCard::brighten(uint8 first, uint8 last, int by) {
  for (uint8 &component : colourRange(palette(), first, last))
    component = std::clamp(component + by, 0, kBrightestComponent);
}

void DemoEndCard::fadeIn(uint8 first, uint8 last) {
  PaletteFade rising(PaletteFade::kFromBlack, colourRange(basePalette(), first, last), 1);
  for (int step = 0; step < kBrightestComponent && !over(); ++step) {
    rising.step(colourRange(palette(), first, last));
    presentFrame();
    delay(kFadeStepMillis);
  }
}

// The level wanders between 0 and kTopLevel. It starts at 3 with three steps down, so the first
// three ticks dim the highlights to 0. The fourth draws a new number of steps, turns upwards and
// crackles. A run also ends early when it reaches either limit.
void DemoEndCard::flicker() {
  constexpr uint32 kTickMillis = 40, kMillisAfterMusic = 20'000;
  constexpr int kTopLevel = 7;
  const auto crackle = [this] { sound().playSample(kCrackleSample, 50); };

  crackle();
  int level = 3, stepsLeft = 3, direction = -1;
  for (uint32 silence = 0; silence < kMillisAfterMusic && !over();) {
    if (stepsLeft > 0 && level != (direction > 0 ? kTopLevel : 0)) {
      brighten(213, 255, direction);
      level += direction;
      --stepsLeft;
    } else {
      stepsLeft = randomSource().getRandomNumber(kTopLevel);
      direction = -direction;
      crackle();
    }
    presentFrame();
    delay(kTickMillis);
    // Only ticks without music count, so the card stays for 20,000 / 40 = 500 of them after the
    // piece has ended, however long it is.
    if (!engine().gameplayMusic().isPlaying()) silence += kTickMillis;
  }
}

// Takes one level off per step, for as many steps as a component has levels, so even the brightest
// colour reaches black. Only an interruption ends it early.
void DemoEndCard::fadeOut() {
  for (int step = 0; step < kBrightestComponent && !interrupted(); ++step) {
    brighten(0, 255, -1);
    presentFrame();
    delay(kFadeStepMillis, false);
  }
}

bool playMontage(KestravelEngine &engine) {
  for (VignetteFactory *create : kDemoMontage) {
    const VignettePtr vignette = create(engine);
    // Failure is kept for a room that could not load. A skip or a quit breaks out of the loop and
    // still returns true. Each vignette is destroyed before the next one is created.
    if (!vignette->play()) return false;
    if (vignette->animationPlaybackShouldStop()) break;
  }
  return true;
}

// The ending by itself, for a boot parameter.
struct DemoEnding final : GameScene {
  DemoEnding(KestravelEngine &engine, bool skipMontage) : _engine(engine), _skipMontage(skipMontage) {}
  bool play() override { return playSpanishDemoEnding(_engine, _skipMontage); }

  KestravelEngine &_engine;
  bool _skipMontage;
};

}  // namespace

bool playSpanishDemoEnding(KestravelEngine &engine, bool skipMontage) {
  if (!engine.isDemo() || engine.getLanguage() != Common::Language::kSpanish) return false;

  MusicPlayer &music = engine.gameplayMusic();
  // A full copy, because the vignettes run as playable scenes on the live game state. Everything
  // they change there is undone when it is assigned back.
  const GameplayState story = engine.gameState();
  const Common::Path musicBank = music.archiveName();
  const bool hadCursor = engine.cursor().isInteractiveMode();

  engine.cursor().leaveInteractiveMode();
  engine.gameState().mainFlowState = 0;
  music.stop();
  music.setArchive("RESOURCE.M09");
  music.playMusicCue(kMontageCue);

  // The result is held rather than returned, so that the restoring below also happens after a
  // failure. A failed montage skips the card and gives false, while an engine that is shutting
  // down skips the card and still counts as played.
  const bool played = (skipMontage || playMontage(engine)) && (engine.shouldUnwind() || DemoEndCard(engine).play());

  music.stop();
  music.setArchive(musicBank);
  engine.gameState() = story;
  if (hadCursor) engine.cursor().enterInteractiveMode();
  return played;
}

std::unique_ptr<GameScene> createScene255(KestravelEngine &engine) {
  return std::make_unique<DemoEnding>(engine, false);
}

std::unique_ptr<GameScene> createScene9001(KestravelEngine &engine) {
  return std::make_unique<DemoEnding>(engine, true);
}

}  // namespace Kestravel
