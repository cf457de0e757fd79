// Writes made-up data files of both games, with labelled pictures, for people to play on.
#include <cstdlib>

#include "host/system/virtual_system.h"
#include "tests/support/sample_first_demo.h"
#include "tests/support/sample_second_game.h"

namespace {

using Kestravel::Velmora::VelmoraGameType;
constexpr auto kLook = SampleGame::Look::kLabelled;
constexpr char kUsage[] = "Usage: sample-data FOLDER [kestravel|kestravel-demo|velmora|velmora-demo]\n";

std::shared_ptr<SampleGame> spanishDemo() {
  const std::shared_ptr<SampleGame> demo = SampleGame::first(kLook);
  reduceToFirstDemo(*demo, {.language = Common::Language::kSpanish, .platform = Common::Platform::kWindows});
  return demo;
}

constexpr struct {
  std::string_view name;
  std::shared_ptr<SampleGame> (*make)();
} kSamples[] = {
    {"kestravel", [] { return SampleGame::first(kLook); }},
    {"kestravel-demo", spanishDemo},
    {"velmora", [] { return SampleGame::second(kLook); }},
    {"velmora-demo", [] { return sampleSecondGame(VelmoraGameType::kShackDemo, kLook); }},
};

}  // namespace

int main(int argc, char **argv) try {
  const Common::Array<Common::String> arguments(argv + 1, argv + argc);
  if (std::ranges::count(arguments, "--help")) {
    std::fputs(kUsage, stdout);
    return EXIT_SUCCESS;
  }

  const Common::String folder = arguments.empty() ? "" : arguments[0];
  const VirtualSystem system;  // the builders make each scene once, to read its tables
  bool written = false;
  for (const auto &[name, make] : kSamples) {
    const bool wanted = arguments.size() == 1 || (arguments.size() == 2 && arguments[1] == name);
    if (!wanted || folder.empty() || folder.starts_with('-')) continue;
    make()->writeTo(Common::FSNode(folder) / name);
    written = true;
  }
  if (!written) std::fputs(kUsage, stderr);
  return written ? EXIT_SUCCESS : EXIT_FAILURE;
} catch (const std::exception &failure) {
  std::fprintf(stderr, "%s\n", failure.what());
  return EXIT_FAILURE;
}
