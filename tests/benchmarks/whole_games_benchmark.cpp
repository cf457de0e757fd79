// Both games from the first picture to the last, on the labelled sample data. README.md tells what the figures mean.
#include <cxxabi.h>
#include <sys/wait.h>
#include <unistd.h>

#include "tests/benchmarks/room_log.h"
#include "tests/benchmarks/usage.h"
#include "tests/support/chapter_driver.h"
#include "tests/support/walkthrough.h"

namespace Kestravel {
namespace {

using namespace Velmora;

// Another process makes the files, so that this one's time and memory are the game's.
void playFromDisk(OSystem &system, std::shared_ptr<SampleGame> (*makeData)()) {
  // The folder is named before the fork, so both processes mean the same one. The parent opens it
  // only after the child has ended, when the files are complete.
  const Common::FSNode folder = system.userFolder() / "sample";
  const pid_t writer = fork();
  if (writer == 0) {
    makeData()->writeTo(folder);
    // `_exit` skips the exit handlers and the flushing of buffers copied from the parent, which
    // would otherwise run in both processes.
    _exit(EXIT_SUCCESS);
  }
  int status = 0;
  // Waits only if the fork worked. A status other than 0 covers a child that exits with a failure
  // as well as one killed by a signal.
  if (writer < 0 || waitpid(writer, &status, 0) != writer || status != 0)
    throw std::runtime_error("Cannot write the sample data");
  system.files().add("game data", Common::openFolder(folder));
}

// Handed over by address and called only in the child, so this process never holds the generated
// data.
std::shared_ptr<SampleGame> firstGameData() { return SampleGame::first(SampleGame::Look::kLabelled); }
std::shared_ptr<SampleGame> secondGameData() { return SampleGame::second(SampleGame::Look::kLabelled); }

// `system` refers into `game`, so it must stay declared after it. The constructor's body runs when
// both are ready, and adds the files before `play` can ask for them.
struct WholeFirstGame {
  WholeFirstGame() { playFromDisk(system, firstGameData); }
  void play() { Walkthrough::play(game, Walkthrough::wholeStory()); }

  FirstGame game;
  VirtualSystem &system = game.system();
};

struct WholeSecondGame {
  WholeSecondGame() { playFromDisk(system, secondGameData); }
  void play() {
    // An error code would otherwise pass unseen and leave figures of a game cut short.
    if (playEveryFrame(game, wholeGameSteps()).code != Common::Error::kNoError)
      throw std::runtime_error("The game has failed");
  }

  SecondGame game;
  VirtualSystem &system = game.system;
};

template <class Run>
void wholeRun(benchmark::State &state) {
  Run run;
  // The reset comes after the game is built and its files are added, so the peak of that work does
  // not count. `startMB` is read at once, as the base to compare `peakMB` with.
  resetPeakMemory();
  state.counters["startMB"] = peakMemoryBytes() / 1e6;
  const double start = processorSeconds();
  for (auto _ : state) run.play();

  const double gameSeconds = run.system.millis() / 1e3;
  // Game time over processor time: 3,600 game seconds played in 4 processor seconds give 900.
  state.counters["timesRealTime"] = gameSeconds / (processorSeconds() - start);
  state.counters["gameSeconds"] = gameSeconds;
  state.counters["framesShown"] = run.system.framesShown;
  state.counters["peakMB"] = peakMemoryBytes() / 1e6;
}

// The state word would not do: the scenes of the opening have none, and others change it before they end.
Common::String className(const std::type_info &type) {
  // The demangled text is allocated with malloc, so it must be released with `free` and not with
  // `delete`.
  const std::unique_ptr<char, decltype(&std::free)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                         std::free);
  const Common::String name = text.get();
  // Keeps what follows the last colon: `A::B` becomes `B`.
  return name.substr(name.rfind(':') + 1);
}

void passOfEachScene(benchmark::State &state) {
  WholeFirstGame run;
  RoomLog log;
  // Keeps each name after its first use, since the callback runs at every delay. The null key
  // stands for no scene and is filled in beforehand, so `className` never gets a null type.
  std::map<const std::type_info *, Common::String> names = {{nullptr, "map"}};
  run.system.onDelay = [&] {
    const GameScene *scene = run.game.engine().scene();
    const std::type_info *type = scene ? &typeid(*scene) : nullptr;
    if (!names.contains(type)) names[type] = className(*type);
    log.note(names[type]);
  };
  for (auto _ : state) run.play();
  log.report(state);
}

// The first seconds in each.
void passOfScenesOffTheWalkthrough(benchmark::State &state) {
  WholeFirstGame run;
  RoomLog log;
  uint16 scene = 0;
  // Captures `scene` by reference, so each delay is noted under the number the loop has set last.
  run.system.onDelay = [&] { log.note(std::to_string(scene)); };
  for (auto _ : state) {
    for (const uint16 next : {1020, 3040, 5020, 5080, 7080}) {
      // Set before the scene is played, or its first delays would go to the one before.
      scene = next;
      run.game.beginAs(scene < 7000 ? kOwnerDuz : kOwnerZuz);
      // The script is queued before `play`, which then runs the scene for ten seconds of waiting
      // and stops it.
      run.game.script().wait(10'000);
      run.game.stop();
      if (!run.game.play(scene)) return state.SkipWithError("A scene has failed");
    }
  }
  log.report(state);
}

void frameOfEachRoom(benchmark::State &state) {
  WholeSecondGame run;
  RoomLog log;
  run.system.onDelay = [&] {
    const bool inRoom = run.game.engine().scene() != nullptr;
    // The log uses the number in the room's table entry, and looks it up only while a scene
    // exists.
    log.note(inRoom ? std::to_string(findVelmoraRoom(run.game.room())->number) : "no room");
  };
  for (auto _ : state) run.play();
  log.report(state);
}

// The game is built once outside the measuring loop, so a second iteration would go on with a game
// already played.
void once(benchmark::internal::Benchmark *run) { run->Iterations(1)->Unit(benchmark::kSecond); }

BENCHMARK(wholeRun<WholeFirstGame>)->Apply(once);
BENCHMARK(wholeRun<WholeSecondGame>)->Apply(once);
BENCHMARK(passOfEachScene)->Apply(once);
BENCHMARK(passOfScenesOffTheWalkthrough)->Apply(once);
BENCHMARK(frameOfEachRoom)->Apply(once);

}  // namespace
}  // namespace Kestravel
