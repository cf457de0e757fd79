#include "host/engine/engine.h"

#include <tuple>
#include <utility>

#include "host/common/text.h"
#include "host/engine/meta_engine.h"

namespace {

using Common::Error;

constexpr struct {
  Audio::Mixer::SoundType type;
  const char *volume, *mute;
} kSoundSettings[] = {{Audio::Mixer::kMusic, "music_volume", "music_mute"},
                      {Audio::Mixer::kEffects, "sfx_volume", "sfx_mute"},
                      {Audio::Mixer::kSpeech, "speech_volume", "speech_mute"}};

constexpr char kRescueDescription[] = "Saved when the game was interrupted";
constexpr uint32 kSteadyMarkersMillis = 120;

const Error kLoadRefused = {Error::kReadingFailed, "A game cannot be loaded right now"};
const Error kSaveRefused = {Error::kWritingFailed, "The game cannot be saved right now"};

SavedGames savedGamesOf(OSystem &system) { return {system.userFolder(), system.config().get("edition")}; }

// Another copy of the program may have saved in the slot since the player saw the list.
bool mayWrite(const SavedGames &saves, int slot, const Common::Array<GUI::SaveInfo> &seen) {
  const auto now = saves.read(slot);
  const auto before = std::ranges::find(seen, slot, &GUI::SaveInfo::slot);
  const auto shown = [](const GUI::SaveInfo &save) { return std::tie(save.description, save.date, save.playTime); };
  if (!now || (before != seen.end() && shown(*before) == shown(now->info))) return true;
  return OSystem::current().dialogs().confirm(
      "Overwrite", Common::format("Another copy of the program has saved a game in slot %d meanwhile.", slot));
}

// Play time and sound stand still while a dialog is open, and the game never sees its input.
class DialogPause {
public:
  explicit DialogPause(Engine &engine) : _system(engine.system()), _token(engine) {}
  ~DialogPause() {
    _system.getMixer().pauseAll(_wasSilent);
    _system.getEventManager().dropInput();
  }

private:
  OSystem &_system;
  PauseToken _token;
  const bool _wasSilent = _system.getMixer().pauseAll(true);
};

}  // namespace

PauseToken::PauseToken(Engine &engine) : _engine(&engine) {
  if (engine._pauses++ == 0) engine._pausedAt = engine._system.millis();
}

PauseToken::PauseToken(PauseToken &&other) : _engine(std::exchange(other._engine, nullptr)) {}

PauseToken::~PauseToken() {
  if (_engine && --_engine->_pauses == 0) _engine->_playTimeOrigin += _engine->_system.millis() - _engine->_pausedAt;
}

Engine::Engine(OSystem &system) : _system(system), _playTimeOrigin(system.millis()) { _system._engine = this; }

Engine::~Engine() {
  if (_system._engine == this) _system._engine = nullptr;
}

void Engine::initializePath(const Common::FSNode &gamePath) {
  if (!gamePath.empty()) _system.files().add("game folder", Common::openFolder(gamePath));
}

void Engine::syncSoundSettings() {
  const Common::ConfigManager &config = _system.config();
  for (const auto &sound : kSoundSettings) {
    _system.getMixer().setVolumeForSoundType(sound.type, config.getInt(sound.volume));
    _system.getMixer().muteSoundType(sound.type, config.getBool("mute") || config.getBool(sound.mute));
  }
}

Error Engine::loadGameStream(Common::SeekableReadStream &) { return kLoadRefused; }

Error Engine::saveGameStream(Common::WriteStream &) { return kSaveRefused; }

bool Engine::shouldQuit() { return OSystem::current().getEventManager().shouldQuit(); }

void Engine::quitGame() { OSystem::current().getEventManager().requestQuit(); }

uint32 Engine::getTotalPlayTime() const { return (isPaused() ? _pausedAt : _system.millis()) - _playTimeOrigin; }

Error Engine::loadGameState(int slot) {
  auto game = savedGamesOf(_system).read(slot);
  if (!game) {
    const Common::String reason = Common::whyUnreadable(savedGamesOf(_system).fileOf(slot));
    return {Error::kReadingFailed,
            Common::format("There is no readable saved game in slot %d: %s", slot, reason.c_str())};
  }
  Common::SeekableReadStream stream(std::move(game->stream));
  Error result = loadGameStream(stream);
  if (result.code == Error::kNoError)
    setSavedPlayTime(game->info.playTime);
  else if (result.message.empty())
    result.message = Common::format("The saved game in slot %d is damaged or belongs to another game", slot);
  return result;
}

Error Engine::captureGame(SavedGames::Game &game) {
  Common::WriteStream stream(SavedGames::kLargestFile);
  if (const Error result = saveGameStream(stream); result.code != Error::kNoError)
    return result.message.empty() ? Error{result.code, kSaveRefused.message} : result;

  game.stream = stream.bytes();
  game.info.playTime = _earlierPlayTime + getTotalPlayTime();
  Graphics::ManagedSurface &thumbnail = game.info.thumbnail;
  thumbnail.create(Graphics::kThumbnailWidth, Graphics::kThumbnailHeight, Graphics::PixelFormat::createFormatRGB565());
  if (_metaEngine) _metaEngine->getSavegameThumbnail(thumbnail);
  return stream.err() ? kSaveRefused : Error();
}

Error Engine::saveGameState(int slot, const Common::String &description) {
  SavedGames::Game game = {.info = {slot, description}};
  const Error result = captureGame(game);
  return result.code == Error::kNoError ? savedGamesOf(_system).write(game) : result;
}

void Engine::holdGame() {
  SavedGames::Game game = {.info = {.description = kRescueDescription}};
  if (canSaveGameStateCurrently() && captureGame(game).code == Error::kNoError) _heldGame = std::move(game);
}

Common::String Engine::rescueGame() {
  if (!_heldGame) return {};
  const SavedGames saves = savedGamesOf(_system);
  const int slot = _heldGame->info.slot = saves.oldestRescueSlot();
  if (const Error problem = saves.write(*_heldGame); problem.code != Error::kNoError)
    return "\n\nYour game could not be saved. " + problem.message;
  dropHeldGame();
  return Common::format("\n\nYour game was saved. To go on, load slot %d, \"%s\".", slot, kRescueDescription);
}

void Engine::keepGame() {
  if (!_heldGame) return;  // the player has done nothing yet
  holdGame();
  std::fprintf(stderr, "%s\n", Common::trim(rescueGame()).c_str());
}

// Loads or saves; a failure is shown.
bool Engine::carryOut(const GUI::Answer &answer) {
  Error result;
  if (answer.kind == GUI::Answer::kSave)
    result = canSaveGameStateCurrently() ? saveGameState(answer.slot, answer.description) : kSaveRefused;
  else
    result = canLoadGameStateCurrently() ? loadGameState(answer.slot) : kLoadRefused;
  if (result.code != Error::kNoError) _system.dialogs().message(_system.withCause(result.message));
  return result.code == Error::kNoError;
}

bool Engine::askForSlot(bool saving) {
  const SavedGames saves = savedGamesOf(_system);
  while (!shouldQuit()) {
    const Common::Array<GUI::SaveInfo> seen = saves.list();
    const GUI::Answer answer = _system.dialogs().chooseSlot(saving, seen);
    if (answer.kind == GUI::Answer::kDelete) {
      if (const Error problem = saves.remove(answer.slot); problem.code != Error::kNoError)
        _system.dialogs().message(problem.message);
      continue;
    }
    if (answer.kind == GUI::Answer::kQuit) quitGame();
    if (answer.kind != (saving ? GUI::Answer::kSave : GUI::Answer::kLoad)) return false;
    if (saving && !mayWrite(saves, answer.slot, seen)) continue;
    if (carryOut(answer)) return true;
  }
  return false;
}

bool Engine::openMainMenuDialog() {
  const DialogPause pause(*this);
  while (!shouldQuit()) {
    const GUI::Answer answer = _system.dialogs().mainMenu(*this, savedGamesOf(_system).list());
    if (answer.kind == GUI::Answer::kResume) return false;
    if (answer.kind == GUI::Answer::kQuit) {
      quitGame();
      return false;
    }
    const bool done = answer.slot < 0 ? askForSlot(answer.kind == GUI::Answer::kSave) : carryOut(answer);
    if (done) return true;
  }
  return false;
}

bool Engine::loadGameDialog() {
  const DialogPause pause(*this);
  return askForSlot(false);
}

bool Engine::saveGameDialog() {
  const DialogPause pause(*this);
  return askForSlot(true);
}

bool Engine::confirmQuit() {
  if (!_heldGame) return true;
  const DialogPause pause(*this);
  return _system.dialogs().confirm("Quit", GUI::kQuitWarning);
}

void Engine::openConsole() {
  if (!_debugger) return;
  const DialogPause pause(*this);
  _system.dialogs().console(*_debugger);
}

std::span<const GUI::ExtraGuiOption> Engine::getExtraGuiOptions() const {
  return _metaEngine ? _metaEngine->getAdvancedExtraGuiOptions() : std::span<const GUI::ExtraGuiOption>();
}

void Engine::showHotspots(bool shown) {
  _hotspotsShown = shown && _system.config().getBool("hotspots");
  clearHotspots();
}

void Engine::clearHotspots() {
  _system.setHotspotMarkers({});
  _markersSteadyAt.reset();
}

// A game finds its hotspots by looking at every pixel. So it is asked with every frame only while they move.
void Engine::drawHotspots() {
  if (!_hotspotsShown || (_markersSteadyAt && _system.millis() - *_markersSteadyAt < kSteadyMarkersMillis)) return;
  const auto renderer = createHotspotRenderer();
  if (!renderer) return;
  renderer->layout(_system.getScreenLayout(), _system.getScreen().w, _system.getScreen().h);
  Graphics::HotspotMarkers markers = {.sizes = renderer->sizes, .hideCursor = hideCursorForHotspots()};
  getHotspotPositions(markers.spots);
  for (Graphics::HotspotInfo &spot : markers.spots) spot.position = renderer->toOverlay(spot.position);
  const bool steady = markers == _system.getHotspotMarkers();
  _markersSteadyAt = steady ? std::optional(_system.millis()) : std::nullopt;
  _system.setHotspotMarkers(std::move(markers));
}
