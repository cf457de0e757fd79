// A whole frame of the second game, from input to the host's screen: five animations, the actor and the interface.
#include "tests/benchmarks/baseline.h"
#include "tests/support/sample_art.h"
#include "tests/support/second_game.h"
#include "tests/support/velmora_formats.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint16 kRoom = 6280, kFirstChunk = 30, kAnimations = 5, kFrames = 8;
// 1024 by 600 pixels at two bytes each make 1,228,800 bytes, the size handed to each measurement
// here.
constexpr size_t kPictureBytes = 1024 * 600 * 2;

struct LivelyRoom final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // Chunks 30 to 34 are drawn only when `front` is false, so a call for the front adds no second
  // copy of the figures.
  void drawCustomComposite(DrawTarget surface, bool front) override {
    for (uint16 chunk = kFirstChunk; chunk < kFirstChunk + kAnimations && !front; ++chunk) {
      drawLoop(surface, {chunk, kFrames});
    }
  }
  void pace() {
    // A walk under way is left alone. Once it ends, an actor at x 200 is sent to 850 and one at
    // 850 back to 200, so repeated calls keep him moving.
    if (!walking()) walkTo({actor().x < 512 ? 850 : 200, 500});
  }
};

const VelmoraRoomEntry *findLivelyRoom(uint16) {
  // The asked number is ignored: whichever room is looked up, the answer is the entry of room 6280
  // with its creator replaced. Being static, the entry outlives the call, as the returned pointer
  // needs.
  static const VelmoraRoomEntry kEntry{*findVelmoraRoom(kRoom), &createVelmoraRoom<LivelyRoom>, {}};
  return &kEntry;
}

// Someone 300 pixels high, who walks on the spot.
Bytes bystander(int x) {
  Frames frames(kFrames, {160, 301, Graphics::PixelFormat::createFormatRGB565()});
  // The stride grows before it is used, so the eight frames get -75, -50 and so on up to 100.
  for (int stride = -100; Graphics::ManagedSurface & frame : frames) {
    SampleArt::Canvas(frame).body({80, 300}, 300, 135, stride += 25);
    SampleArt::Canvas(frame).head({80, 300}, 300, 135);
  }
  return stripSprite(frames, {x, 120});
}

void velmoraRoomFrame(benchmark::State &state, bool walking, Common::Point pointer) {
  SecondGame game(VelmoraGameType::kFull, SampleGame::Look::kLabelled, &findLivelyRoom);
  // The chunks must be in the data before the room starts and draws them. The figures are placed
  // 200 pixels apart, at x 20, 220, 420, 620 and 820.
  for (int i = 0; i < kAnimations; ++i) game.data->setChunk("RESOURCE.F28", kFirstChunk + i, bystander(20 + 200 * i));
  game.start(kRoom);
  auto &room = static_cast<LivelyRoom &>(game.scene());
  room.pace();
  game.settle();
  game.move(pointer);
  measureAgainstMemcpy(state, kPictureBytes, [&] {
    // Without this call in the timed part the actor would arrive and the rest of the frames would
    // measure him standing.
    if (walking) room.pace();
    game.frame();
  });
}

void velmoraStillFrame(benchmark::State &state) {
  SecondGame game(VelmoraGameType::kFull, SampleGame::Look::kLabelled);
  game.start(kRoom);
  game.settle();
  // Taken after the game has settled, so that changes of the picture during the start are not
  // counted.
  const uint32 version = game.system.pictureVersion();
  measureAgainstMemcpy(state, kPictureBytes, [&] { game.frame(); });
  state.counters["uploads"] = {double(game.system.pictureVersion() - version), benchmark::Counter::kAvgIterations};
}

void velmoraRoomOffTheWalkthrough(benchmark::State &state) {
  SecondGame game(VelmoraGameType::kFull, SampleGame::Look::kLabelled);
  game.data->buildAll();
  game.start(state.range());
  measureAgainstMemcpy(state, kPictureBytes, [&] { game.frame(); });
  // Frames of another room would spoil the figure, so a run that ended elsewhere is reported as an
  // error.
  if (game.room() != state.range()) state.SkipWithError("The room has been left");
}

// The virtual system ends a game that is left alone for half an hour.
constexpr int kFramesPlayed = 10'000;

BENCHMARK(velmoraStillFrame)->Iterations(kFramesPlayed);
BENCHMARK(velmoraRoomOffTheWalkthrough)->Arg(6030)->Arg(8190)->Arg(8226)->Arg(8290)->Iterations(200);
// The two caption runs share the pointer and differ only in the walking, so the gap between them
// is what the walk costs.
BENCHMARK_CAPTURE(velmoraRoomFrame, standingWithCaption, false, {30, 200})->Iterations(kFramesPlayed);
BENCHMARK_CAPTURE(velmoraRoomFrame, walkingWithCaption, true, {30, 200})->Iterations(kFramesPlayed);
BENCHMARK_CAPTURE(velmoraRoomFrame, walkingWithInventory, true, {90, 40})->Iterations(kFramesPlayed);

}  // namespace
}  // namespace Kestravel::Velmora
