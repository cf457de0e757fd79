// Whole passes of the gameplay loop, input to screen, in a room with ten layers, the actor, a subtitle and a caption.
// The limits, in copies of one scene picture: 8 for a pass in which all moves, 1 for one in which nothing does.
#include <ctime>

#include "tests/benchmarks/baseline.h"
#include "tests/support/template_room.h"

namespace Kestravel {
namespace {

enum class Motion { kNothing, kFigures, kFiguresAndView };

void gameplayPass(benchmark::State &state, Motion motion) {
  FirstGame game;
  TemplateRoom room(game);
  std::clock_t start = 0;  // processor time: a busy machine does not count
  unsigned passes = 0;

  const auto pass = [&] {
    if (!state.KeepRunning()) return game.engine().requestSceneRestart();
    if (!room.isRealtimeSpeechActive()) room.startRealtimeSpeakerLine(TemplateRoom::kKeeper, 1);
    if (motion == Motion::kNothing) return;
    ++passes;
    for (unsigned layer = 0; layer < TemplateRoom::kLayers; ++layer) room.layers().setLayerFrame(layer, passes % 4);
    room.setActiveActorPose({int16(320 + passes % 4), 440, kRight}, 1 + passes % 12);
    if (motion == Motion::kFiguresAndView) room.view().moveTo(passes % 2);
  };

  game.untilIdle().move(220, 260).call([&] {
    for (unsigned layer = 0; layer < TemplateRoom::kLayers; ++layer) room.loopLayer(layer, false);
    room.idle(TemplateRoom::kKeeper).hold();
    room.speaker(TemplateRoom::kKeeper).frames = 1;
    room.setActiveActorPose({320, 440, kRight});
    room.onPass = pass;
    start = std::clock();
  });
  game.script().wait(UINT32_MAX);  // a game that outlives its script is stopped
  game.play(room);

  const double taken = double(std::clock() - start) / CLOCKS_PER_SEC;
  state.counters["memcpy"] = taken / double(state.iterations()) / secondsPerMemcpy(kSceneBytes);
  if (room.lastCaption.text().empty()) state.SkipWithError("There was no caption");
}

BENCHMARK_CAPTURE(gameplayPass, nothingChanges, Motion::kNothing);
BENCHMARK_CAPTURE(gameplayPass, allFiguresMove, Motion::kFigures);
BENCHMARK_CAPTURE(gameplayPass, andTheViewScrolls, Motion::kFiguresAndView);

}  // namespace
}  // namespace Kestravel
