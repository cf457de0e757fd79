// The program as a user starts it, with the plug-in loaded at run time.
#include <gmock/gmock.h>
#include <sys/wait.h>

#include <cstdlib>

#include "host/system/virtual_system.h"
#include "tests/support/host_formats.h"
#include "tests/support/sample_second_game.h"
#include "tests/support/test_files.h"
#include "velmora/media/data_pack.h"

namespace {

using Common::String;
using testing::HasSubstr;

// Each test gets a fresh user folder with the sample game in it. folder is initialised from
// system, so system has to be declared first.
struct Program : testing::Test {
  struct Result {
    int exitCode;
    String output;
  };

  Program() { SampleGame::first()->writeTo(folder / "game"); }

  // Runs the real program through the shell, from within folder, so relative names in arguments
  // and output are found there. The arguments are not quoted and split at spaces. Both output
  // streams go into one file, replaced at each run.
  Result run(const String &arguments, const String &script = "") {
    writeFile(folder / "script", textBytes(script));
    const int status =
        std::system(Common::format("cd '%s' && SDL_VIDEODRIVER=none '%s' %s >output 2>&1", folder.c_str(),
                                   (OSystem::dataFolder() / "kestravel").c_str(), arguments.c_str())
                        .c_str());
    const Bytes output = readFile(folder / "output");
    return {WEXITSTATUS(status), {output.begin(), output.end()}};
  }

  VirtualSystem system;
  const Common::FSNode folder = system.userFolder();
};

TEST_F(Program, SaysWhyItCannotPlay) {
  const struct {
    const char *arguments, *script;
    int exitCode;
    const char *says;
  } cases[] = {
      {"", "", 1, "No folder is named; --help lists"},
      {"game --boot", "", 1, "--boot needs a number"},
      {"--save-slot one game", "", 1, "--save-slot needs a number, not 'one'"},
      {"--fast game", "", 1, "Unknown option --fast"},
      {"elsewhere", "", 1, "Cannot open the folder elsewhere"},
      {".", "", 1, "No game found in ."},
      {"game", "", 1, "use --headless"},
      {"--headless script game", "wait 10\ndance\n", 1, "script:2: 'dance' is no step"},
      {"--headless script --save-slot 4 game", "", 11, "no readable saved game in slot 4"},
  };
  for (const auto &c : cases) {
    const Result result = run(c.arguments, c.script);
    EXPECT_EQ(result.exitCode, c.exitCode) << c.arguments;
    EXPECT_THAT(result.output, HasSubstr(c.says));
  }
}

TEST_F(Program, NamesTheFileThatIsMissing) {
  std::filesystem::remove(folder / "game/RESOURCE.G08");
  const Result result = run("--headless script --boot 7080 game", "wait 20000\n");
  EXPECT_EQ(result.exitCode, 11);
  EXPECT_THAT(result.output, testing::ContainsRegex("Message: The game's data files cannot be read\n.*RESOURCE.G08"));
}

TEST_F(Program, TakesNoFontFromTheGamesFolder) {
  using namespace Kestravel::Velmora;
  // The game's folder gets a data pack under the program's own name, with real texts but a font
  // resized to 100,000 bytes. The run must still show its text and end with 0.
  Bytes font = readOwnDataPackMember("velmora.ttf");
  font.resize(100'000);
  const auto demo = sampleSecondGame(VelmoraGameType::kShackDemo);
  demo->set(kDataPack,
            zipFile({{"velmora.ttf", font}, {"velmora.en.texts", readOwnDataPackMember("velmora.en.texts")}}));
  demo->writeTo(folder / "demo");
  const Result result = run("--headless script demo", "key Escape\nwait 1000\nkey F1\nwait 100\n");
  EXPECT_EQ(result.exitCode, 0) << result.output;
}

TEST_F(Program, AGameSavedInOneRunGoesOnInTheNext) {
  const Result first =
      run("--headless script --user user --boot 7080 game",
          "wait 20000\nclick 320 440\nwait 5000\nconsole get 13\nkey F5\nanswer save 2 Here\nwait 100\n");
  EXPECT_EQ(first.exitCode, 0) << first.output;
  EXPECT_THAT(first.output, HasSubstr("Added inventory item 13"));

  // Shares the user folder with the first run, which saved to slot 2 after taking item 13. Being
  // told that the item is already there proves that the inventory came from the save.
  const Result second =
      run("--headless script --user user --save-slot 2 game", "wait 100\nconsole get 13\nscreenshot room.png\n");
  EXPECT_EQ(second.exitCode, 0) << second.output;
  EXPECT_THAT(second.output, HasSubstr("already has item 13"));
  EXPECT_FALSE(readFile(folder / "room.png").empty());
}

}  // namespace
