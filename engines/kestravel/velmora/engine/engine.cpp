#include "velmora/engine/engine.h"

#include "graphics/hotspot_display.h"
#include "host/common/config.h"
#include "host/system/osystem.h"
#include "resources/chunk_archive.h"
#include "velmora/engine/console.h"
#include "velmora/media/data_pack.h"
#include "velmora/scene/scene.h"
#include "velmora/state/input.h"
#include "velmora/state/settings.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint32 kPausedFrameTime = 1;

}  // namespace

VelmoraEngine::VelmoraEngine(OSystem &system, Common::Language language, VelmoraGameType type,
                             VelmoraRoomFinder findRoom)
    : Engine(system),
      _language(language),
      _type(type),
      _findRoom(findRoom),
      _audio(system.getMixer(), type),
      _state{.gameType = type},
      _inventory(_strings, _state),
      _ui(_inventory, _strings, _audio),
      _menu(_strings, type) {}

VelmoraEngine::~VelmoraEngine() = default;

void VelmoraEngine::registerDefaultSettings() {
  Common::ConfigManager &config = OSystem::current().config();
  for (const char *key : {kAntialiasKey, kFastScrollingKey, kPointerSoundKey}) config.registerDefault(key, "true");
  config.registerDefault(kLastChapterKey, "0");
}

Common::KeymapArray VelmoraEngine::initKeymaps() { return {velmoraKeymap()}; }

bool VelmoraEngine::hasFeature(EngineFeature feature) const {
  return feature == kSubtitleOptions || feature == kSupportsReturnToLauncher || feature == kSupportsLoadingDuringPlay ||
         feature == kSupportsSavingDuringPlay;
}

bool VelmoraEngine::copySaveThumbnail(Graphics::Surface &thumb) const {
  if (!_scene) return false;
  thumb.stretchFrom(_scene->picture().getSubArea(kVelmoraViewport), thumb.bounds());
  return true;
}

void VelmoraEngine::getHotspotPositions(Common::Array<Graphics::HotspotInfo> &out) {
  if (_scene) _scene->getHotspotPositions(out, kVelmoraViewport);
}

std::unique_ptr<Graphics::HotspotRenderer> VelmoraEngine::createHotspotRenderer() {
  return createKestravelHotspotRenderer();
}

Common::Error VelmoraEngine::run() {
  bool running = startUp();
  while (running || _loadedState) running = runFrame();
  return _result;
}

bool VelmoraEngine::startUp() {
  if (!_strings.load(_language)) {
    warnOfBadFile(kDataPack);
    return fail(Common::Error::kReadingFailed, "Cannot load Velmora text catalogue");
  }

  system().initGraphics(kVelmoraScreenWidth, kVelmoraScreenHeight, kVelmoraPixelFormat);
  if (system().getScreenFormat() != kVelmoraPixelFormat) {
    return fail(Common::Error::kWrongScreenFormat, "Velmora needs a 16-bit screen");
  }

  setDebugger(std::make_unique<VelmoraConsole>(*this));
  syncSoundSettings();
  return beginGame();
}

bool VelmoraEngine::runFrame() {
  if (_loadedState && !installLoadedGame()) return false;
  if (!readInput(getTotalPlayTime()) || shouldQuit()) return false;
  if (_loadedState) return true;  // the old game must not go on for a frame: it might end in it

  const bool scrolls = !_ui.inventoryOpen() && !_scene->busy() && !_scene->playingVideo();
  const int scroll = scrolls ? scrollDirection() : 0;
  _audio.setListener(_scene->cameraX() + kVelmoraScreenWidth / 2);
  _scene->update(getTotalPlayTime(), scroll, _ui.inventoryOpen());
  traceStory();

  if (_scene->transition().room) {
    if (!changeRoom()) return false;
  } else if (_scene->escaped()) {
    if (!endChapter()) return false;
  } else {
    present();
  }
  system().delay(isPaused() ? kPausedFrameTime : kVelmoraFrameTime);
  return true;
}

bool VelmoraEngine::readInput(uint32 now) {
  Common::Event event;
  while (!_loadedState && system().getEventManager().pollEvent(event)) {
    if (event.type == Common::EventType::kMainMenu) {
      openMainMenuDialog();
    } else if (_scene->playingVideo()) {
      _scene->handlePresentationEvent(event);
      if (asksForGameMenu(event)) return openMenu();
    } else {
      _ui.handleEvent(event, *_scene);
      const std::optional<VelmoraRequest> request = _ui.takeRequest();
      if (request && !serve(*request)) return false;
    }
  }
  if (_scene->playingVideo()) _scene->processPresentationInput(now);
  return true;
}

bool VelmoraEngine::serve(const VelmoraRequest &request) {
  switch (request.kind) {
  case VelmoraRequest::kAct: _scene->click(request.point, request.verb, request.item); break;
  case VelmoraRequest::kExamine: _scene->sayInventory(_inventory.examine(request.item)); break;
  case VelmoraRequest::kCombine: _scene->sayInventory(_inventory.combine(request.item, request.second)); break;
  case VelmoraRequest::kSkipLine: _scene->skipSpeech(); break;
  case VelmoraRequest::kChoose: _scene->chooseDialogue(request.index); break;
  case VelmoraRequest::kMenu: return openMenu();
  }
  return true;
}

bool VelmoraEngine::openMenu() {
  clearHotspots();
  const uint8 chapter = runMenu();
  system().getMixer().pauseAll(false);
  syncSoundSettings();
  applyOptions(*_scene);
  return !chapter || startChapter(chapter, false);
}

// Answers the chapter that the player chose, else 0. A dialog that is closed unanswered leads back to the menu.
uint8 VelmoraEngine::runMenu() {
  const PauseToken pause = pauseEngine();
  while (!shouldQuit()) {
    // A film's sound and a voice would run ahead of the clock. A room's music goes on, so that its volume is heard.
    system().getMixer().pauseAll(_scene->playingVideo() || _audio.speechPlaying());
    switch (_menu.run(_scene->picture(), canSaveGameStateCurrently())) {
    case VelmoraMenu::Answer::kContinue: return 0;
    case VelmoraMenu::Answer::kQuit: quitGame(); break;
    case VelmoraMenu::Answer::kSave:
      if (saveGameDialog()) return 0;
      break;
    case VelmoraMenu::Answer::kLoad:
      if (loadGameDialog()) return 0;
      break;
    case VelmoraMenu::Answer::kChapters:
      if (const uint8 chapter = chooseChapter()) return chapter;
      break;
    }
  }
  return 0;
}

void VelmoraEngine::applyOptions(VelmoraScene &scene) {
  const Common::ConfigManager &config = system().config();
  scene.setOptions(config.getBool(kAntialiasKey), config.getBool(kFastScrollingKey));
}

void VelmoraEngine::draw(DrawTarget screen) const {
  _scene->draw(screen);
  _ui.draw(screen, *_scene);
}

void VelmoraEngine::present() {
  _ui.update(getTotalPlayTime(), *_scene);
  draw(_frame.begin());
  _frame.paintScreen();
  drawHotspots();
  system().updateScreen();
}

}  // namespace Kestravel::Velmora
