// KestravelEngine: the way from the start of the program through the story to its end.
#include "core/boot.h"
#include "core/engine.h"
#include "host/common/log.h"
#include "interface/travel_screen.h"

namespace Kestravel {
namespace {

constexpr uint16 kNewGameState = 7000, kFirstDemoState = 4000;

}  // namespace

Common::Error KestravelEngine::run() {
  if (!prepare()) return {Common::Error::kWrongScreenFormat};

  const Common::ConfigManager &config = system().config();
  const int slot = config.hasKey("save_slot") ? config.getInt("save_slot") : -1;
  if (slot >= 0) {
    if (Common::Error error = loadGameState(slot); error.code != Common::Error::kNoError) return error;
    debugC(1, kDebugGeneral, "Loaded startup save slot %d", slot);
  } else if (!startNewGame()) {
    return {Common::Error::kReadingFailed};
  }
  return runMainFlow();
}

bool KestravelEngine::startNewGame() {
  initializeNewGameState(_gameState, isDemo());
  const BootPlan plan = planBoot(system().config().getInt("boot_param"), isDemo(), openingScenes());
  for (const OpeningScene &scene : plan.opening) {
    if (!scene.create(*this)->play()) return false;
    if (shouldQuit()) return true;
  }
  _introMusic.stop();
  return playFirstStoryState(plan.gameplayParam);
}

bool KestravelEngine::playFirstStoryState(int bootParam) {
  if (isDemo()) {
    if (bootParam != 0) prepareGameplayStateForBootParam(_gameState, bootParam, true);
    return runGameplayScene(*this, bootParam != 0 ? _gameState.mainFlowState : kFirstDemoState) == kScenePlayed;
  }
  if (runGameplayScene(*this, kNewGameState) != kScenePlayed) return false;
  if (bootParam != 0 && bootParam != kNewGameState) prepareGameplayStateForBootParam(_gameState, bootParam, false);
  return true;
}

Common::Error KestravelEngine::runMainFlow() {
  while (!shouldQuit()) {
    adoptPendingState();
    if (_gameState.mainFlowState == kTravelScreenState) {
      if (!runTravelScreen()) return {Common::Error::kReadingFailed};
      continue;
    }
    const GameplaySceneRunResult result = runGameplayScene(*this, _gameState.mainFlowState);
    if (result == kSceneFailed) return {Common::Error::kReadingFailed};
    if (result == kSceneNotFound) break;
  }
  debugC(1, kDebugGeneral, "Gameplay preview completed; current main-flow state is 0x%04x", _gameState.mainFlowState);
  return {};
}

bool KestravelEngine::runTravelScreen() {
  uint8 &origin = _gameState.flag(kTravelOrigin);
  uint16 selected = kTravelScreenState;
  if (!TravelScreen(*this).runSelection(std::max<uint8>(origin, 1), selected)) return false;
  if (shouldUnwind()) return true;

  if (selected == kTravelScreenState) {  // cancelled: back to where the actor stood
    selected = _gameState.savedActorPoseState;
    if (!findSceneDefinition(selected)) return false;
    _gameState.hasSavedActorPose = true;
  }
  _gameState.mainFlowState = selected;
  origin = 0;
  return true;
}

}  // namespace Kestravel
