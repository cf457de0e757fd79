// What a plug-in tells the host about its games, and how the host finds and runs one.
#pragma once

#include "host/engine/engine.h"

struct ADGameDescription {
  const char *gameId, *extra;
  Common::Language language;
  Common::Platform platform;
  uint32 flags;
};
inline constexpr uint32 kDemoFlag = 1u << 30;

struct DetectionRule {
  ADGameDescription game;
  Common::Array<Common::Path> present, absent = {};
  Common::Path sized = {};  // not empty: this file has one of `sizes`
  Common::Array<int64> sizes = {};
  Common::Path program = {};  // not empty: when this file exists but is no Windows program, the platform is DOS
};

class AdvancedMetaEngine {
public:
  virtual ~AdvancedMetaEngine() = default;
  virtual const char *getName() const = 0;
  virtual std::span<const DetectionRule> getDetectionRules() const = 0;
  virtual std::unique_ptr<Engine> createInstance(OSystem &system, const ADGameDescription &game) const = 0;

  // Names the saved games and the settings, so that each edition has its own.
  virtual Common::String getEdition(const ADGameDescription &game) const { return game.gameId; }

  // The target is the game id.
  virtual const char *getTitle(const Common::String & /*target*/) const { return getName(); }
  virtual void registerDefaultSettings(const Common::String & /*target*/) const {}
  virtual Common::KeymapArray initKeymaps(const Common::String &target) const;
  virtual std::span<const GUI::ExtraGuiOption> getAdvancedExtraGuiOptions() const { return {}; }
  virtual bool getSavegameThumbnail(Graphics::Surface &thumb) const { return Graphics::createThumbnail(thumb); }
};

// The first rule that fits the files of one folder.
std::optional<ADGameDescription> detectGame(std::span<const DetectionRule> rules, const Common::Archive &folder);

// Sets a game up and runs it, for the program and for tests.
class GameRunner {
public:
  GameRunner(OSystem &system, AdvancedMetaEngine &metaEngine, const ADGameDescription &game,
             const Common::FSNode &folder = {});

  Engine &getEngine() { return *_engine; }
  Common::Error run();  // an exception becomes code 11 with its message; the player is told of every error

private:
  Common::Error runEngine();
  void rescueGameAfter(const Common::Error &failure);

  ADGameDescription _game;  // the engine may keep a reference
  Common::FSNode _settingsFile;
  bool _settingsRead = false;
  std::unique_ptr<Engine> _engine;
};
