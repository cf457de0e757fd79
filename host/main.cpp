// The program: finds out which game lies in a folder and lets the plug-in's engine play it.
#include <cstdlib>

#include "host/common/log.h"
#include "host/common/text.h"
#include "host/engine/plugin.h"
#include "host/system/sdl_system.h"
#include "host/system/virtual_system.h"

namespace {

using Common::String;

constexpr int kCannotStart = 1;
constexpr char kUsage[] = R"(Usage: kestravel [OPTION]... FOLDER
Plays the game whose data files lie in FOLDER.

  --save-slot N      begin with the saved game in slot N
  --boot N           begin in scene or room N
  --set KEY=VALUE    a setting for this run
  --language CODE    the language of the game's files, such as es or en
  --user FOLDER      where settings and saved games lie
  --headless SCRIPT  play without window or sound, as the script says
)";

struct Options {
  Common::FSNode game, user, script;
  std::map<String, String> settings;
  Common::Language language = Common::Language::kUnset;

  bool take(const String &option, const String &value);
};

bool Options::take(const String &option, const String &value) {
  const size_t equals = value.find('=');
  // clang-format off
  if (option == "--save-slot" && Common::parseInt(value) >= 0) settings["save_slot"] = value;
  else if (option == "--boot" && Common::parseInt(value) >= 0) settings["boot_param"] = value;
  else if (option == "--set" && equals != String::npos) settings[value.substr(0, equals)] = value.substr(equals + 1);
  else if (option == "--language" && Common::parseLanguage(value) != Common::Language::kUnset) language = Common::parseLanguage(value);
  else if (option == "--user" && !value.empty()) user = value;
  else if (option == "--headless" && !value.empty()) script = value;
  else return false;
  // clang-format on
  return true;
}

std::optional<Options> parseOptions(const Common::Array<String> &arguments) {
  Options options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const String &argument = arguments[i];
    if (!argument.starts_with('-') && options.game.empty())
      options.game = argument;
    else if (++i == arguments.size() || !options.take(argument, arguments[i]))
      return std::nullopt;
  }
  return options.game.empty() ? std::nullopt : std::optional(options);
}

Common::FSNode defaultUserFolder() {
  if (const char *data = std::getenv("XDG_DATA_HOME"); data && *data) return Common::FSNode(data) / "kestravel";
  const char *home = std::getenv("HOME");
  return Common::FSNode(home ? home : ".") / ".local/share/kestravel";
}

// Tells on the terminal what a test would collect.
struct HeadlessSystem final : VirtualSystem {
  ~HeadlessSystem() override {
    std::fputs(consoleLog.c_str(), stdout);
    for (const String &text : messages) std::printf("Message: %s\n", text.c_str());
  }
  void report(const String &warning) override { OSystem::report(warning); }
};

std::unique_ptr<OSystem> makeSystem(const Options &options) {
  if (options.script.empty()) {
    auto system = std::make_unique<SdlSystem>();
    system->setUserFolder(defaultUserFolder());
    return system;
  }
  auto system = std::make_unique<HeadlessSystem>();
  system->script().load(options.script);
  system->script().quit();
  return system;
}

int play(const Options &options) {
  const auto metaEngine = loadPlugin(OSystem::dataFolder() / "kestravel-plugin.so");
  auto game = detectGame(metaEngine->getDetectionRules(), *Common::openFolder(options.game));
  if (!game) error("No game found in %s", options.game.c_str());
  if (options.language != Common::Language::kUnset) game->language = options.language;

  const auto system = makeSystem(options);
  if (!options.user.empty()) system->setUserFolder(options.user);
  for (const auto &[key, value] : options.settings) system->config().setForThisRun(key, value);

  const Common::Error result = GameRunner(*system, *metaEngine, *game, options.game).run();
  if (result.code == Common::Error::kNoError) return EXIT_SUCCESS;
  const String text = result.message.empty() ? "The game's data files cannot be read" : result.message;
  std::fprintf(stderr, "%s\n", text.c_str());
  system->dialogs().message(text);
  return result.code;
}

}  // namespace

int main(int argc, char **argv) try {
  const Common::Array<String> arguments(argv + 1, argv + argc);
  if (const auto options = parseOptions(arguments)) return play(*options);
  const bool asked = std::ranges::count(arguments, "--help") > 0;
  std::fputs(kUsage, asked ? stdout : stderr);
  return asked ? EXIT_SUCCESS : kCannotStart;
} catch (const std::exception &failure) {
  std::fprintf(stderr, "%s\n", failure.what());
  return kCannotStart;
}
