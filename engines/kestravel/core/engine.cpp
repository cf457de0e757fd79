// KestravelEngine: start-up, input, saved games and the hotspot display.
#include "core/engine.h"

#include <utility>

#include "core/console.h"
#include "core/saved_game.h"
#include "core/scene_registry.h"
#include "graphics/hotspot_display.h"
#include "graphics/indexed_surface.h"
#include "host/common/log.h"
#include "interface/delegates.h"
#include "interface/hotspot_table.h"

namespace Kestravel {

KestravelEngine::KestravelEngine(OSystem &system, const ADGameDescription &description)
    : Engine(system), _description(description), _gameStrings(getGameStrings(description.language, true)) {}

// The demos keep part of their files in folders beside the one they are started from.
void KestravelEngine::initializePath(const Common::FSNode &gamePath) {
  Engine::initializePath(gamePath);
  if (!isDemo()) return;

  Common::SearchSet &files = system().files();
  // An empty path stays empty, as it has no parent to go up to.
  const Common::FSNode parent = gamePath.empty() ? gamePath : gamePath / "..";
  files.addSubDirectoriesMatching(parent, "QUORVELS", -1);
  if (getPlatform() == Common::Platform::kDOS) files.addSubDirectoriesMatching(parent, "dos/CD/*/QUORVELS", -1);
  files.addSubDirectoriesMatching(parent, "*/QUORVELS", -2);
}

// Fails only when the screen mode cannot be set; the console and the texts are in place by then.
bool KestravelEngine::prepare() {
  setDebugger(std::make_unique<Console>(*this));
  loadTranslation();
  const auto format = Graphics::PixelFormat::createFormatCLUT8();
  if (system().initGraphics(kScreenWidth, kScreenHeight, format).code != Common::Error::kNoError) return false;
  syncSoundSettings();
  _font.load();
  debugC(1, kDebugGeneral, "Kestravel Quorvels engine initialized");
  return true;
}

// The host looks at every event first, and may save the game then.
InputResult KestravelEngine::nextInput(Common::Event &event, MainMenu menu) {
  // Saving is open only for the length of this call, and only if the menu allows it. The earlier
  // value comes back afterwards, whichever way takeInput returns.
  const bool couldSave = std::exchange(_canSave, menu == MainMenu::kSavesAndLoads);
  const InputResult result = takeInput(event, menu);
  _canSave = couldSave;
  return result;
}

// Menu events never reach the caller: they are dropped under kNone, and otherwise open the dialog.
// The second shouldUnwind test discards an event that arrives together with a quit or restart, so
// the caller sees kUnwind instead of kEvent.
InputResult KestravelEngine::takeInput(Common::Event &event, MainMenu menu) {
  // The console opens inside pollEvent and can ask for a restart there.
  while (!shouldUnwind() && system().getEventManager().pollEvent(event) && !shouldUnwind()) {
    if (event.type != Common::EventType::kMainMenu) {
      _cursor.updatePosition(system().getEventManager().getMousePos());
      return InputResult::kEvent;
    }
    if (menu == MainMenu::kNone) continue;
    drawSceneHotspots(nullptr);
    openMainMenuDialog();
    // A game loaded from the menu is pending by now, and the scene must unwind before it can be
    // put in place.
    return shouldUnwind() ? InputResult::kUnwind : InputResult::kMenuClosed;
  }
  return shouldUnwind() ? InputResult::kUnwind : InputResult::kEmpty;
}

bool KestravelEngine::canSaveGameStateCurrently() const {
  // With a state pending, _gameState is about to be replaced, so it is no longer saved.
  return _canSave && !isSceneRestartRequested() && isImplementedGameplayState(_gameState.mainFlowState);
}

Common::Error KestravelEngine::saveGameStream(Common::WriteStream &stream) {
  if (!canSaveGameStateCurrently()) {
    return {Common::Error::kWritingFailed, "Cannot save while a Kestravel Quorvels scene action is running"};
  }
  return writeSavedGame(stream, _gameState);
}

Common::Error KestravelEngine::loadGameStream(Common::SeekableReadStream &stream) {
  // Read into an object of its own, so that a failed load leaves the running game and any pending
  // state untouched.
  auto loaded = std::make_unique<GameplayState>();
  if (Common::Error error = readSavedGame(stream, *loaded); error.code != Common::Error::kNoError) return error;

  debugC(1, kDebugGeneral, "Loaded gameplay state 0x%04x", loaded->mainFlowState);
  _pendingState = std::move(loaded);
  // A solve request made in the game being left must not take effect in the loaded one.
  _debugSceneSolveRequest = 0;
  return {};
}

void KestravelEngine::requestSceneRestart() {
  // A state already pending is kept, since it may be a loaded game or hold changes from the
  // console.
  if (!_pendingState) _pendingState = std::make_unique<GameplayState>(_gameState);
}

void KestravelEngine::adoptPendingState() {
  if (!_pendingState) return;
  _gameplayMusic.stop();
  // Copied into the existing object, so references handed out by gameState() stay valid.
  _gameState = *_pendingState;
  _pendingState.reset();
  syncSoundSettingsFromGameState();
}

void KestravelEngine::captureLastGameplayThumbnail() {
  Graphics::ManagedSurface thumb;
  thumb.create(Graphics::kThumbnailWidth, Graphics::kThumbnailHeight, Graphics::PixelFormat::createFormatRGB565());
  // If no thumbnail can be made, the previous one remains.
  if (Graphics::createThumbnail(thumb)) _lastGameplayThumbnail = thumb;
}

bool KestravelEngine::copyLastGameplayThumbnail(Graphics::Surface &thumb) const {
  if (_lastGameplayThumbnail.empty()) return false;
  thumb.copyFrom(_lastGameplayThumbnail, 0, 0, {0, 0, thumb.w, thumb.h});
  return true;
}

// A request is used up by the first matching call; a call for another state leaves it waiting.
bool KestravelEngine::consumeDebugSceneSolveRequest(uint16 state) {
  if (_debugSceneSolveRequest != state) return false;
  _debugSceneSolveRequest = 0;
  return true;
}

void KestravelEngine::drawSceneHotspots(const GameplayLoopDelegate *scene) {
  if (!scene) return clearHotspots();
  // getHotspotPositions works from this pointer. It is set only while the markers are drawn, so no
  // pointer to a finished scene stays behind, and a call at another time adds no positions.
  _hotspotScene = scene;
  drawHotspots();
  _hotspotScene = nullptr;
}

void KestravelEngine::getHotspotPositions(Common::Array<Graphics::HotspotInfo> &positions) {
  if (!_hotspotScene || _hotspotScene->shouldExitGameplayLoop()) return;
  _hotspotScene->hotspots().getHotspotPositions(positions, _hotspotScene->savedFramebuffer(),
                                                _hotspotScene->viewportXOffset(), _hotspotScene->viewportYOffset());
}

std::unique_ptr<Graphics::HotspotRenderer> KestravelEngine::createHotspotRenderer() {
  return createKestravelHotspotRenderer();
}

}  // namespace Kestravel
