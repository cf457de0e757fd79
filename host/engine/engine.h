// The base of a game's engine: play time, saved games, menus and the hotspot display.
#pragma once

#include "host/engine/saved_games.h"
#include "host/system/osystem.h"

class AdvancedMetaEngine;

enum EngineFeature {
  kSubtitleOptions = 0,
  kSupportsReturnToLauncher = 1,
  kSupportsLoadingDuringPlay = 2,
  kSupportsSavingDuringPlay = 3,
};

// Stops the play time; the pause ends with the last token.
class [[nodiscard]] PauseToken {
public:
  explicit PauseToken(Engine &engine);
  PauseToken(PauseToken &&other);
  ~PauseToken();

private:
  Engine *_engine;
};

// The system's running engine from construction to destruction.
class Engine {
public:
  explicit Engine(OSystem &system);
  Engine(const Engine &) = delete;
  virtual ~Engine();

  virtual void initializePath(const Common::FSNode &gamePath);  // puts the game folder on the search path
  virtual Common::Error run() = 0;
  virtual bool hasFeature(EngineFeature) const { return false; }
  virtual void syncSoundSettings();  // mixer volumes and mutes from the settings

  virtual bool canLoadGameStateCurrently() const { return false; }
  virtual bool canSaveGameStateCurrently() const { return false; }
  virtual Common::Error loadGameStream(Common::SeekableReadStream &stream);
  virtual Common::Error saveGameStream(Common::WriteStream &stream);

  virtual void getHotspotPositions(Common::Array<Graphics::HotspotInfo> &) {}
  virtual bool hideCursorForHotspots() const { return true; }
  virtual std::unique_ptr<Graphics::HotspotRenderer> createHotspotRenderer() { return nullptr; }

  static bool shouldQuit();
  static void quitGame();
  OSystem &system() const { return _system; }

  uint32 getTotalPlayTime() const;  // ms; stands still during a pause
  PauseToken pauseEngine() { return PauseToken(*this); }
  bool isPaused() const { return _pauses > 0; }

  // What a game saved now would tell. The clock above never jumps.
  void setSavedPlayTime(uint32 ms) { _earlierPlayTime = ms - getTotalPlayTime(); }

  Common::Error loadGameState(int slot);
  Common::Error saveGameState(int slot, const Common::String &description);

  // What an error or a signal would cost the player: the game as it was before he last did something. The host holds it
  // whenever the game can be saved then.
  void holdGame();
  void dropHeldGame() { _heldGame.reset(); }
  bool hasHeldGame() const { return _heldGame.has_value(); }
  Common::String rescueGame();  // what the player should know; a game that cannot be saved stays held
  void keepGame();              // when the program is ended from outside: as it is now, or as it last could be saved

  // These pause the game while they ask. True: a game was loaded or saved.
  bool openMainMenuDialog();
  bool loadGameDialog();
  bool saveGameDialog();
  bool confirmQuit();  // asks only while there is a game to lose
  void openConsole();
  void setDebugger(std::unique_ptr<GUI::Debugger> debugger) { _debugger = std::move(debugger); }
  GUI::Debugger *getDebugger() const { return _debugger.get(); }
  std::span<const GUI::ExtraGuiOption> getExtraGuiOptions() const;

  // The player's key turns the display on and off; the game calls drawHotspots() with every frame it presents.
  void drawHotspots();
  void clearHotspots();  // at once; the next drawHotspots() looks afresh
  void showHotspots(bool shown);
  bool hotspotsShown() const { return _hotspotsShown; }

private:
  friend PauseToken;
  friend class GameRunner;

  Common::Error captureGame(SavedGames::Game &game);
  bool carryOut(const GUI::Answer &answer);
  bool askForSlot(bool saving);

  OSystem &_system;
  const AdvancedMetaEngine *_metaEngine = nullptr;
  std::unique_ptr<GUI::Debugger> _debugger;
  uint32 _playTimeOrigin, _pausedAt = 0, _earlierPlayTime = 0;
  int _pauses = 0;
  std::optional<SavedGames::Game> _heldGame;
  bool _hotspotsShown = false;
  std::optional<uint32> _markersSteadyAt;  // when a search for hotspots last found nothing new
};
