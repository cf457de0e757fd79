// Writes made-up data files of both games, with labelled pictures, for people to play on.
#include <cstdlib>

#include "host/system/virtual_system.h"
#include "tests/support/sample_first_demo.h"
#include "tests/support/sample_second_game.h"

int main(int argc, char **argv) try {
  if (argc != 2) {
    std::fputs("Usage: sample-data FOLDER\n", stderr);
    return EXIT_FAILURE;
  }
  const VirtualSystem system;  // the builders make each scene once, to read its tables
  const Common::FSNode folder = argv[1];
  constexpr auto kLook = SampleGame::Look::kLabelled;
  SampleGame::first(kLook)->writeTo(folder / "kestravel");
  const std::shared_ptr<SampleGame> demo = SampleGame::first(kLook);
  reduceToFirstDemo(*demo, {.language = Common::Language::kSpanish, .platform = Common::Platform::kWindows});
  demo->writeTo(folder / "kestravel-demo");
  SampleGame::second(kLook)->writeTo(folder / "velmora");
  sampleSecondGame(Kestravel::Velmora::VelmoraGameType::kShackDemo, kLook)->writeTo(folder / "velmora-demo");
  return EXIT_SUCCESS;
} catch (const std::exception &failure) {
  std::fprintf(stderr, "%s\n", failure.what());
  return EXIT_FAILURE;
}
