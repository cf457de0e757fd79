// One frame of a second-game room with five animations, the actor and the interface, in copies of the picture.
#include "tests/benchmarks/baseline.h"
#include "tests/support/room_bench.h"
#include "tests/support/velmora_formats.h"
#include "velmora/interface/ui.h"

namespace Kestravel::Velmora {
namespace {

constexpr Clip kDidir{6, 113};  // of room 6090

struct BusyRoom : OpenRoom {
  using OpenRoom::OpenRoom;

  void drawCustomComposite(Graphics::Surface &surface, bool front) override {
    // Five copies, 200 pixels apart, in the pass behind the actor only. Each is one frame ahead of
    // its left neighbour and moves on every 80 ms: at 1000 ms the sums are 12 to 16.
    for (int i = 0; i < 5 && !front; ++i) drawClip(surface, kDidir, (now() / 80 + i) % kDidir.frames, {i * 200, 0});
  }
};

Bytes figureOfManyFrames() {
  Frames pictures(8, {160, 300, Graphics::PixelFormat::createFormatRGB565()});
  for (Graphics::ManagedSurface &picture : pictures) picture.fillRect(picture.bounds(), 0x1234);
  Common::Array<int> order;
  // Eight pictures serve the whole clip in turn: frame 9 shows picture 1 again.
  for (int frame = 0; frame < kDidir.frames; ++frame) order.push_back(frame % 8);
  return spanAnimation(pictures, order, {20, 200});
}

// The actor is about 440 pixels high. Walking, he changes his picture every 60 ms.
void roomFrame(benchmark::State &state, bool walking) {
  RoomBench bench(VelmoraGameType::kFull, SampleGame::Look::kLabelled);
  // This must come before the room is entered, so that the room finds the made-up figure under the
  // clip's number.
  bench.data->setChunk("RESOURCE.F09", kDidir.chunk, figureOfManyFrames());
  bench.state.items = {1, 2, 3, 4, 5};
  bench.enter(6090, &createVelmoraRoom<BusyRoom>);
  auto &room = static_cast<BusyRoom &>(bench.scene());
  VelmoraUI ui(bench.inventory, bench.strings, bench.audio);
  ui.handleEvent({.type = Common::EventType::kMouseMove, .mouse = {220, 200}}, room);
  Graphics::ManagedSurface screen(kVelmoraScreenWidth, kVelmoraScreenHeight, room.screen().format);

  uint32 now = bench.system.millis();
  // A pixel of RGB565 takes two bytes.
  measureAgainstMemcpy(state, kVelmoraViewport.width() * kVelmoraViewport.height() * 2, [&] {
    // Whenever he arrives, he is sent to the other side, so that he walks throughout the
    // measurement.
    if (walking && room.idle()) room.walkTo(room.actor().x > 500 ? Common::Point(200, 560) : Common::Point(800, 599));
    // Each pass moves the time on by one frame, however long it really took, so the animations run
    // alike on slow and fast machines.
    room.update(now += kVelmoraFrameTime, 0, false);
    room.draw();
    screen.copyFrom(room.screen(), 0, 0, screen.bounds());
    ui.update(now, room);
    // The interface is drawn over the copy of the room, so it has to come last.
    ui.draw(screen, room);
  });
}

BENCHMARK_CAPTURE(roomFrame, standing, false);
BENCHMARK_CAPTURE(roomFrame, walking, true);

}  // namespace
}  // namespace Kestravel::Velmora
