// The first game's engine: owns the game state and what all scenes share, and runs the main loop.
#pragma once

#include <map>
#include <memory>

#include "core/gameplay_state.h"
#include "core/input.h"
#include "host/engine/meta_engine.h"
#include "resources/cursor.h"
#include "resources/font.h"
#include "resources/game_strings.h"
#include "resources/text_translation.h"
#include "sound/music_player.h"

namespace Kestravel {

class GameplayLoopDelegate;
struct GameScene;

inline constexpr char kFirstEditionExtra[] = "1st edition";

class KestravelEngine : public Engine {
public:
  KestravelEngine(OSystem &system, const ADGameDescription &description);

  void initializePath(const Common::FSNode &gamePath) override;
  bool hasFeature(EngineFeature) const override { return true; }
  Common::Error run() override;
  bool prepare();  // what run() does before the new game: console, texts, screen, settings, font

  // The one event source of every loop. It moves the cursor and opens the host's main menu itself.
  InputResult nextInput(Common::Event &event, MainMenu menu);

  bool playScene(GameScene &scene);
  GameScene *scene() const { return _scene; }  // the one being played, or null

  GameplayState &gameState() { return _gameState; }
  const GameplayState &gameState() const { return _gameState; }
  KestravelFont &font() { return _font; }
  KestravelCursor &cursor() { return _cursor; }
  TextTranslation &textTranslation() { return _translation; }
  const KestravelGameStrings &gameStrings() const { return _gameStrings; }
  MusicPlayer &introMusic() { return _introMusic; }
  MusicPlayer &gameplayMusic() { return _gameplayMusic; }

  // Edition
  Common::Language getLanguage() const { return _description.language; }
  Common::Platform getPlatform() const { return _description.platform; }
  bool isDemo() const { return _description.flags & kDemoFlag; }
  bool isFirstEdition() const;
  bool hasSpeechData() const;

  // Settings
  bool restoredContentEnabled() const;
  bool subtitlesEnabled() const { return _gameState.flag(kTextMode) != kSpeechOnly; }
  void syncSoundSettings() override;
  void syncSoundSettingsFromGameState();
  bool setSubtitleLanguage(const Common::String &code);  // empty: the untranslated text
  void cycleSubtitleLanguage();
  Common::String nextSubtitleLanguageName() const;

  // Saved games. A loaded game stays pending until the running scene has unwound; the main loop puts it in place.
  bool canSave() const { return _canSave; }  // in an input that allows it, and over the options menu
  void setCanSave(bool allowed) { _canSave = allowed; }
  bool canSaveGameStateCurrently() const override;
  bool canLoadGameStateCurrently() const override { return _gameState.mainFlowState != 0; }
  Common::Error saveGameStream(Common::WriteStream &stream) override;
  Common::Error loadGameStream(Common::SeekableReadStream &stream) override;
  void captureLastGameplayThumbnail();  // which saved games show, until it is dropped, in place of the screen
  void dropLastGameplayThumbnail() { _lastGameplayThumbnail.free(); }
  bool copyLastGameplayThumbnail(Graphics::Surface &thumb) const;

  bool isSceneRestartRequested() const { return _pendingState != nullptr; }
  bool shouldUnwind() const { return shouldQuit() || isSceneRestartRequested(); }
  void requestSceneRestart();  // from a pending copy of the state as it is now
  void adoptPendingState();
  GameplayState &upcomingGameState() { return _pendingState ? *_pendingState : _gameState; }

  // Requests that outlive a scene
  void requestDebugSceneSolve(uint16 state) { _debugSceneSolveRequest = state; }
  bool consumeDebugSceneSolveRequest(uint16 state);
  uint8 &unsavedMemory(uint16 scene) { return _unsavedMemories[scene]; }  // the scene's own, 0 in a new engine

  // The host's hotspot display
  void drawSceneHotspots(const GameplayLoopDelegate *scene);  // null clears the markers
  void getHotspotPositions(Common::Array<Graphics::HotspotInfo> &positions) override;
  bool hideCursorForHotspots() const override { return false; }
  std::unique_ptr<Graphics::HotspotRenderer> createHotspotRenderer() override;

private:
  void loadTranslation();
  const TextTranslation::Language *nextSubtitleLanguage() const;
  InputResult takeInput(Common::Event &event, MainMenu menu);

  bool startNewGame();
  bool playFirstStoryState(int bootParam);
  Common::Error runMainFlow();
  bool runTravelScreen();

  ADGameDescription _description;
  TextTranslation _translation;
  KestravelGameStrings _gameStrings;
  KestravelFont _font;
  KestravelCursor _cursor;
  MusicPlayer _introMusic, _gameplayMusic;

  GameplayState _gameState;
  std::unique_ptr<GameplayState> _pendingState;
  Graphics::ManagedSurface _lastGameplayThumbnail;
  GameScene *_scene = nullptr;
  const GameplayLoopDelegate *_hotspotScene = nullptr;
  bool _canSave = false;
  uint16 _debugSceneSolveRequest = 0;
  std::map<uint16, uint8> _unsavedMemories;
};

}  // namespace Kestravel
