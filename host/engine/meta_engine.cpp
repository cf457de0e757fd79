#include "host/engine/meta_engine.h"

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

}  // namespace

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
  const Common::String target = game.gameId;
  system.config().setForThisRun("gameid", target);
  system.config().load(system.userFolder() / (target + ".ini"));
  metaEngine.registerDefaultSettings(target);
  system.getEventManager().setKeymaps(metaEngine.initKeymaps(target));

  _engine = metaEngine.createInstance(system, _game);
  _engine->_metaEngine = &metaEngine;
  _engine->initializePath(folder);
}

Common::Error GameRunner::run() {
  Common::Error result;
  try {
    result = _engine->run();
  } catch (const Common::FatalError &fatal) {
    result = {Common::Error::kReadingFailed, fatal.what()};
  }
  _engine->system().config().flushToDisk();
  return result;
}
