// Begins a new game: no picture, only Zuz, her belongings and the first music.
#include "chapter7/mansion.h"
#include "core/action_tables.h"
#include "core/engine.h"
#include "core/scene_registry.h"
#include "host/common/log.h"

namespace Kestravel {
namespace {

// Prepares a fresh game without a picture or a player loop. play() fills the gameplay state, loads
// the action tables for Zuz and starts the music last; the garden's number, left in mainFlowState,
// says where the game goes on.
struct Scene7000 final : GameScene {
  explicit Scene7000(KestravelEngine &engine) : _engine(engine) {}

  bool play() override;

  KestravelEngine &_engine;
};

constexpr uint8 kOpeningCue = 12, kOpeningVolume = 10;

bool Scene7000::play() {
  GameplayState &state = _engine.gameState();
  state.initializeZuzItemResourcePages();
  state.initializeZuzInventoryItems();
  state.activeCharacter = kOwnerZuz;
  state.audioChapter = 7;
  state.musicCue = kOpeningCue;
  state.mainFlowState = kGardenAtFirst;
  // A failed load ends the scene here, before the music has begun.
  if (!loadInventoryActionTables(state, kOwnerZuz)) return false;

  // The archive is named from audioChapter and the cue is played from the archive, so the chapter
  // has to be set first.
  _engine.gameplayMusic().setArchive(musicBankName(state.audioChapter));
  _engine.gameplayMusic().playMusicCue(kOpeningCue, kOpeningVolume);
  debugC(1, kDebugScene, "Scene 7000 initialized gameplay bootstrap; next state=0x%04x", state.mainFlowState);
  return true;
}

}  // namespace

std::unique_ptr<GameScene> createScene7000(KestravelEngine &engine) { return std::make_unique<Scene7000>(engine); }

}  // namespace Kestravel
