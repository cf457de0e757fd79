#include "host/engine/meta_engine.h"

#include "host/system/host_script.h"

namespace {

bool fits(const DetectionRule &rule, const Common::Archive &folder) {
  const auto exists = [&](const Common::Path &name) { return folder.hasFile(name); };
  if (!std::ranges::all_of(rule.present, exists) || std::ranges::any_of(rule.absent, exists)) return false;
  if (rule.sized.empty()) return true;
  const auto file = folder.open(rule.sized);
  return file && std::ranges::count(rule.sizes, file->size());
}

bool isDosProgram(const Common::Path &name, const Common::Archive &folder) {
  const auto file = folder.open(name);
  return file && !Common::WindowsExecutable().load(file->readAll());
}

void tell(OSystem &system, const Common::String &text) {
  std::fprintf(stderr, "%s\n", text.c_str());
  system.dialogs().message(text);
}

}  // namespace

Common::KeymapArray AdvancedMetaEngine::initKeymaps(const Common::String &) const { return {}; }

std::optional<ADGameDescription> detectGame(std::span<const DetectionRule> rules, const Common::Archive &folder) {
  for (const DetectionRule &rule : rules) {
    if (!fits(rule, folder)) continue;
    ADGameDescription game = rule.game;
    if (isDosProgram(rule.program, folder)) game.platform = Common::Platform::kDOS;
    return game;
  }
  return std::nullopt;
}

GameRunner::GameRunner(OSystem &system, AdvancedMetaEngine &metaEngine, const ADGameDescription &game,
                       const Common::FSNode &folder)
    : _game(game) {
  const Common::String target = game.gameId, edition = metaEngine.getEdition(game);
  system.config().setForThisRun("edition", edition);
  system.config().setForThisRun("title", metaEngine.getTitle(target));
  _settingsFile = system.userFolder() / (edition + ".ini");
  _settingsRead = system.config().load(_settingsFile);
  metaEngine.registerDefaultSettings(target);
  system.getEventManager().setKeymaps(metaEngine.initKeymaps(target));

  _engine = metaEngine.createInstance(system, _game);
  _engine->_metaEngine = &metaEngine;
  _engine->initializePath(folder);
}

Common::Error GameRunner::run() {
  OSystem &system = _engine->system();
  if (!_settingsRead) {
    tell(system, Common::format("Cannot read the settings in %s: %s\n"
                                "The file is left as it is, and what you set now is not kept.",
                                _settingsFile.c_str(), Common::whyUnreadable(_settingsFile).c_str()));
  }
  const Common::Error result = runEngine();
  if (result.code != Common::Error::kNoError) rescueGameAfter(result);
  if (const Common::Error problem = system.config().flushToDisk(); problem.code != Common::Error::kNoError)
    tell(system, "What you have set is not kept.\n" + problem.message);
  return result;
}

void GameRunner::rescueGameAfter(const Common::Error &failure) {
  OSystem &system = _engine->system();
  system.getMixer().pauseAll(true);
  const Common::String cause =
      system.withCause(failure.message.empty() ? "The game's data files cannot be read" : failure.message);
  while (true) {
    const Common::String text = cause + _engine->rescueGame();
    if (!_engine->hasHeldGame()) return tell(system, text);
    std::fprintf(stderr, "%s\n", text.c_str());
    if (!system.dialogs().confirm("Try again", text, true)) return _engine->dropHeldGame();
  }
}

Common::Error GameRunner::runEngine() try { return _engine->run(); } catch (const HostTimeout &) {
  throw;  // the script has failed, not the game
} catch (const Common::FatalError &fatal) {
  return {Common::Error::kReadingFailed, fatal.what()};
} catch (const std::exception &failure) {
  return {Common::Error::kReadingFailed, Common::format("The game cannot go on: %s", failure.what())};
}
