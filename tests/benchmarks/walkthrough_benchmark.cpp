// A new game up to chapter 1 on the labelled sample data, with every line heard out.
// `timesRealTime` is the game's time over the processor's, and must be at least 1,000.
#include <benchmark/benchmark.h>

#include <ctime>

#include "tests/support/walkthrough.h"

namespace Kestravel {
namespace {

void walkthrough(benchmark::State &state) {
  double gameSeconds = 0, processorSeconds = 0;
  for (auto _ : state) {
    state.PauseTiming();
    FirstGame game(FirstGame::kEnglish, SampleGame::Look::kLabelled);
    game.data().buildAll();
    const Walkthrough chapter7("chapter7");
    state.ResumeTiming();

    const std::clock_t start = std::clock();
    Walkthrough::play(game, {chapter7});
    processorSeconds += double(std::clock() - start) / CLOCKS_PER_SEC;
    gameSeconds += game.system().millis() / 1000.0;
  }
  state.counters["gameSeconds"] = {gameSeconds, benchmark::Counter::kAvgIterations};
  state.counters["timesRealTime"] = gameSeconds / processorSeconds;
}

BENCHMARK(walkthrough)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
}  // namespace Kestravel
