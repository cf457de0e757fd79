#include "scene/presentation/chapter_card.h"

namespace Kestravel {

constexpr uint8 kChapterCue = 11;
constexpr uint32 kFadeStepMillis = 20;
constexpr Common::Rect kTitleRows = {0, 0, kSceneWidth, 64};

ChapterIntroScene::ChapterIntroScene(KestravelEngine &engine, const char *debugName, const ChapterCard &card)
    : PresentationScene(engine, debugName), _card(card) {
  setView({card.windowX, 0});
  setSoundBank(Common::format("RESOURCE.S%02u", chapter()));
  music().setArchive(Common::format("RESOURCE.M%02u", chapter()));
}

bool ChapterIntroScene::play() {
  initializeChapterState();
  if (!load()) return false;

  music().playMusicCue(kChapterCue);
  drawInitialFrame();
  if (fade(PaletteFade(PaletteFade::kFromBlack, basePalette()), kFadeStepMillis)) runPresentation();
  stopSounds();
  fade(PaletteFade(PaletteFade::kToBlack, palette()), kFadeStepMillis);
  return leaveTo(_card.nextState);
}

void ChapterIntroScene::initializeChapterState() {
  GameplayState &state = engine().gameState();
  state.initializeDuzItemResourcePages();
  if (!state.flag(kDuzItemsGiven)) state.initializeDuzInventoryItems(engine().isDemo());
  state.activeCharacter = kOwnerDuz;
  state.audioChapter = chapter();
  state.musicCue = kChapterCue;
}

bool ChapterIntroScene::load() {
  const Common::String file = Common::format("RESOURCE.%c00", 'A' + chapter() - 1);
  const PresentationArchive archive = {.file = file.c_str(),
                                       .lastChunk = _card.lastArenaChunk,
                                       .picture = 0,
                                       .palette = 1,
                                       .firstArena = 2,
                                       .lastArena = _card.lastArenaChunk};
  if (!loadArchive(archive)) return false;
  adjustPaletteAfterLoad();
  return true;
}

void ChapterIntroScene::runCard(const CardPace &pace, const std::function<void(uint8 step)> &onStep,
                                const Tick &onTick) {
  unsigned nextStep = 1;
  for (TimedPresentationLoop loop(*this); _clock < pace.totalMillis() && loop.beginFrame();) {
    const uint32 ms = loop.finishFrame();
    advanceClock(ms);
    while (nextStep <= pace.lastStep && pace.timeOfStep(nextStep) <= _clock) onStep(nextStep++);
    if (onTick) onTick(ms);
    presentFrame();
  }
}

void ChapterIntroScene::advanceClock(uint32 ms) {
  const unsigned before = seconds();
  _clock += ms;
  if (seconds() == before) return;
  if (seconds() == _card.titleFrom) drawBlocks(_card.titleChunk);
  if (seconds() == _card.titleUntil) framebuffer().surface().copyFrom(savedFramebuffer().surface(), 0, 0, kTitleRows);
}

}  // namespace Kestravel
