// KestravelEngine: the way from the start of the program through the story to its end.
#include "core/boot.h"
#include "core/engine.h"
#include "host/common/log.h"
#include "interface/travel_screen.h"

namespace Kestravel {
namespace {

constexpr uint16 kNewGameState = 7000, kFirstDemoState = 4000;

BootEdition bootEditionOf(const KestravelEngine &engine) {
  if (!engine.isDemo()) return BootEdition::kFull;
  return engine.getLanguage() == Common::Language::kSpanish ? BootEdition::kSpanishDemo : BootEdition::kDemo;
}

// Looks the scene up before changing anything, so a saved state without a scene leaves the game
// state as it was.
bool returnToWhereTheActorStood(GameplayState &state) {
  if (!findSceneDefinition(state.savedActorPoseState)) return false;
  state.mainFlowState = state.savedActorPoseState;
  state.hasSavedActorPose = true;
  return true;
}

}  // namespace

Common::Error KestravelEngine::run() {
  if (!prepare()) return {Common::Error::kWrongScreenFormat};

  const Common::ConfigManager &config = system().config();
  // A missing key and a negative slot both mean a new game.
  const int slot = config.hasKey("save_slot") ? config.getInt("save_slot") : -1;
  if (slot >= 0) {
    if (Common::Error error = loadGameState(slot); error.code != Common::Error::kNoError) return error;
    debugC(1, kDebugGeneral, "Loaded startup save slot %d", slot);
  } else if (!startNewGame()) {
    return {Common::Error::kReadingFailed};
  }
  return runMainFlow();
}

// Plays the opening scenes that the boot plan names, then enters the story or sets the end state.
// Quitting during the opening answers true, as it is no failure; runMainFlow then stops before its
// first pass.
bool KestravelEngine::startNewGame() {
  initializeNewGameState(_gameState, isDemo());
  const BootPlan plan = planBoot(system().config().getInt("boot_param"), bootEditionOf(*this), openingScenes());
  for (const OpeningScene &scene : plan.opening) {
    if (!playScene(*scene.create(*this))) return false;
    if (shouldQuit()) return true;
  }
  _introMusic.stop();
  if (plan.storyFollows) return playFirstStoryState(plan.gameplayParam);
  _gameState.mainFlowState = kEndOfGameState;
  return true;
}

bool KestravelEngine::playFirstStoryState(int bootParam) {
  if (isDemo()) {
    // Set before the boot parameter is applied, so that the preparation has the last word on the
    // state.
    _gameState.mainFlowState = kFirstDemoState;
    if (bootParam != 0) prepareGameplayStateForBootParam(_gameState, bootParam, true);
    return true;
  }
  // The full game plays its first scene right here, and the main loop goes on from the state it
  // leaves. A boot parameter is applied only afterwards, and 7000 needs none because that scene
  // has just been played.
  if (runGameplayScene(*this, kNewGameState) != kScenePlayed) return false;
  if (bootParam != 0 && bootParam != kNewGameState) prepareGameplayStateForBootParam(_gameState, bootParam, false);
  return true;
}

// Plays whatever mainFlowState names, one scene or travel screen a pass, and reads it afresh each
// time. A state that no scene covers ends the loop without an error; only a scene that fails to
// play, or a travel screen with no way back, reports one.
Common::Error KestravelEngine::runMainFlow() {
  while (!shouldQuit()) {
    adoptPendingState();
    const uint16 state = _gameState.mainFlowState;
    if (state == kTravelScreenState) {
      if (!runTravelScreen()) return {Common::Error::kReadingFailed, "The travel screen has no scene to go back to"};
      continue;
    }
    const GameplaySceneRunResult result = runGameplayScene(*this, state);
    if (result == kSceneFailed) return {Common::Error::kReadingFailed};
    if (result == kSceneNotFound) break;
  }
  debugC(1, kDebugGeneral, "Gameplay preview completed; current main-flow state is 0x%04x", _gameState.mainFlowState);
  return {};
}

// _scene is set only while the scene plays. The caller owns the scene and may destroy it straight
// after, so the pointer must not outlive this call.
bool KestravelEngine::playScene(GameScene &scene) {
  _scene = &scene;
  const bool played = scene.play();
  _scene = nullptr;
  return played;
}

bool KestravelEngine::runTravelScreen() {
  // Doubles as the sign of a cancelled selection: if it still holds this value afterwards, no
  // destination was chosen.
  uint16 selected = kTravelScreenState;
  TravelScreen(*this).runSelection(std::max<uint8>(_gameState.flag(kTravelOrigin), 1), selected);
  // Leaves before the state is written, since the unwinding may be due to a loaded game whose
  // values would be overwritten below.
  if (shouldUnwind()) return true;

  _gameState.flag(kTravelOrigin) = 0;
  _gameState.mainFlowState = selected;
  const bool cancelled = selected == kTravelScreenState;
  return !cancelled || returnToWhereTheActorStood(_gameState);
}

}  // namespace Kestravel
