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

"--set language=en" makes verbs and menus English, whatever the language of the game.
)";

struct Options {
  Common::FSNode game, user, script;
  std::map<String, String> settings;
  Common::Language language = Common::Language::kUnset;

  void take(const String &option, const String &value);
};

int numberFor(const String &option, const String &value) {
  const int number = Common::parseInt(value).value_or(-1);
  if (number < 0) error("%s needs a number, not '%s'", option.c_str(), value.c_str());
  return number;
}

void Options::take(const String &option, const String &value) {
  if (option == "--save-slot") {
    settings["save_slot"] = std::to_string(numberFor(option, value));
  } else if (option == "--boot") {
    settings["boot_param"] = std::to_string(numberFor(option, value));
  } else if (option == "--set") {
    const size_t equals = value.find('=');
    if (equals == String::npos) error("--set needs KEY=VALUE, not '%s'", value.c_str());
    settings[value.substr(0, equals)] = value.substr(equals + 1);
  } else if (option == "--language") {
    language = Common::parseLanguage(value);
    if (language == Common::Language::kUnset) error("--language needs two letters, not '%s'", value.c_str());
  } else if (option == "--user") {
    user = value;
    if (user.empty()) error("--user needs a folder");
  } else if (option == "--headless") {
    script = value;
    if (script.empty()) error("--headless needs a script");
  } else {
    error("Unknown option %s", option.c_str());
  }
}

// None: the mistake has been told.
std::optional<Options> parseOptions(const Common::Array<String> &arguments) try {
  Options options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const String &argument = arguments[i];
    if (argument.starts_with('-'))
      options.take(argument, ++i < arguments.size() ? arguments[i] : "");
    else if (options.game.empty())
      options.game = argument;
    else
      error("Two folders are named: %s and %s", options.game.c_str(), argument.c_str());
  }
  if (options.game.empty()) error("No folder is named");
  return options;
} catch (const Common::FatalError &mistake) {
  std::fprintf(stderr, "%s; --help lists the options\n", mistake.what());
  return std::nullopt;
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
  std::error_code problem;
  const std::filesystem::directory_iterator files(options.game, problem);
  if (problem) error("Cannot open the folder %s: %s", options.game.c_str(), problem.message().c_str());

  const auto metaEngine = loadPlugin(OSystem::dataFolder() / "kestravel-plugin.so");
  auto game = detectGame(metaEngine->getDetectionRules(), *Common::openFolder(options.game));
  if (!game) error("No game found in %s", options.game.c_str());
  if (options.language != Common::Language::kUnset) game->language = options.language;

  const auto system = makeSystem(options);
  if (!options.user.empty()) system->setUserFolder(options.user);
  for (const auto &[key, value] : options.settings) system->config().setForThisRun(key, value);

  return GameRunner(*system, *metaEngine, *game, options.game).run().code;
}

}  // namespace

int main(int argc, char **argv) try {
  const Common::Array<String> arguments(argv + 1, argv + argc);
  if (std::ranges::count(arguments, "--help")) {
    std::fputs(kUsage, stdout);
    return EXIT_SUCCESS;
  }
  const auto options = parseOptions(arguments);
  return options ? play(*options) : kCannotStart;
} catch (const std::exception &failure) {
  std::fprintf(stderr, "%s\n", failure.what());
  return kCannotStart;
}
