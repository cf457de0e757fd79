#include "graphics/actor_runs.h"

#include "graphics/palette.h"
#include "host/common/stream.h"

namespace Kestravel {
namespace {

constexpr size_t kRunHeadSize = 3;

enum class RunKind { kImage, kShadow };

Common::Array<ActorSpriteDescriptor> readDescriptors(std::span<const byte> records, size_t recordSize) {
  Common::Array<ActorSpriteDescriptor> descriptors(records.size() / recordSize);
  Common::ByteReader reader(records);
  for (ActorSpriteDescriptor &descriptor : descriptors) {
    Common::ByteReader record(reader.bytes(recordSize));
    descriptor.runOffset = record.u32();
    descriptor.imageRunCount = record.u32();
    if (recordSize == ActorSpriteDescriptor::kBodyRecordSize) descriptor.shadowRunCount = record.u32();
    descriptor.hotspot = {int16(record.u32()), int16(record.u32())};  // only the low halves count
  }
  return descriptors;
}

// The runs of one frame, at their places in the room.
class FrameRuns {
public:
  FrameRuns(std::span<const byte> runs, const ActorSpriteDescriptor &frame, Common::Point position)
      : _data(runs, frame.runOffset), _left(position.x - frame.hotspot.x), _top(position.y - frame.hotspot.y) {}

  template <typename Visit>
  void read(RunKind kind, uint32 count, Visit visit) {
    for (; count > 0; --count) {
      Common::ByteReader head(_data.bytes(kRunHeadSize));  // one check serves its three fields
      const int x = _left + head.u8(), y = _top + head.u8(), length = head.u8();
      const byte *pixels = kind == RunKind::kImage ? _data.bytes(length).data() : nullptr;
      if (!_data.ok()) return;
      visit(PixelRun{x, y, length, pixels});
    }
  }

private:
  Common::ByteReader _data;
  int _left, _top;
};

bool allAlike(const byte *values, size_t count) { return std::memcmp(values, values + 1, count - 1) == 0; }

// Hands `draw` the stretches of a run that nothing in the room hides.
template <typename Draw>
void forEachUnhidden(const PixelRun &run, const ActorDepthTest &depth, Draw draw) {
  const Graphics::Surface &map = depth.map();
  if (run.y < 0 || run.y >= map.h) return;

  const byte *row = map.getBasePtr(0, run.y);
  const int end = std::min(run.x + run.length, map.w);
  for (int x = std::max(run.x, 0); x < end; ++x) {
    const int start = x;
    if (depth.isBehindActor(row[x]) && allAlike(row + x, end - x)) x = end;
    while (x < end && depth.isBehindActor(row[x])) ++x;
    if (x > start) draw(PixelRun{start, run.y, x - start, run.pixels ? run.pixels + (start - run.x) : nullptr});
  }
}

// Hands `draw` what is to be seen of the next runs. Answers the row of the last one.
template <typename Draw>
int drawRuns(FrameRuns runs, RunKind kind, uint32 count, const ActorPlacement &placement, Draw draw) {
  int lastRow = placement.minRow;
  const auto readBelowLimit = [&, minRow = placement.minRow](auto visit) {
    runs.read(kind, count, [&](const PixelRun &run) {
      lastRow = run.y;
      if (run.y > minRow) visit(run);
    });
  };
  if (placement.depth)
    readBelowLimit([&](const PixelRun &run) { forEachUnhidden(run, *placement.depth, draw); });
  else
    readBelowLimit(draw);
  return lastRow;
}

void drawShadow(FrameRuns runs, const ActorSpriteDescriptor &frame, const ActorPlacement &placement, Canvas &canvas) {
  const byte *darker = placement.shadows.data();
  runs.read(RunKind::kImage, frame.imageRunCount, [](const PixelRun &) {});
  drawRuns(runs, RunKind::kShadow, frame.shadowRunCount, placement, [&](const PixelRun &run) {
    const Canvas::Visible part = canvas.claim(run.x, run.y, run.length);
    for (int i = 0; i < part.length; ++i) part.target[i] = darker[part.target[i]];
  });
}

}  // namespace

Common::Array<ActorSpriteDescriptor> readBodyDescriptors(std::span<const byte> records) {
  return readDescriptors(records, ActorSpriteDescriptor::kBodyRecordSize);
}

Common::Array<ActorSpriteDescriptor> readHeadDescriptors(std::span<const byte> records) {
  return readDescriptors(records, ActorSpriteDescriptor::kHeadRecordSize);
}

ActorDepthTest::ActorDepthTest(const Graphics::Surface &map, std::span<const byte> depthClasses,
                               std::span<const uint16> thresholds, int depth)
    : _map(map) {
  for (size_t value = 0; value < std::min(depthClasses.size(), _behindActor.size()); ++value)
    _behindActor[value] = depthClasses[value] < thresholds.size() && thresholds[depthClasses[value]] < depth;
}

// Flattened, because a call for each run would cost half as much again as drawing it.
[[gnu::flatten]] DrawnActor drawActorSpriteFrame(std::span<const byte> runs, const ActorSpriteDescriptor &frame,
                                                 const ActorPlacement &placement, Canvas canvas) {
  if (canvas.pixelSize() != 1) return {{}, placement.minRow};

  FrameRuns frameRuns(runs, frame, placement.position);
  if (frame.shadowRunCount && placement.shadows.size() >= kPaletteColours)
    drawShadow(frameRuns, frame, placement, canvas);

  const int lastRow = drawRuns(frameRuns, RunKind::kImage, frame.imageRunCount, placement,
                               [&](const PixelRun &run) { canvas.copy(run); });
  return {canvas.touched(), lastRow};
}

Common::Rect actorSpriteBounds(std::span<const byte> runs, const ActorSpriteDescriptor &frame, Common::Point position) {
  RunBounds bounds;
  const auto add = [&](const PixelRun &run) { bounds.add(run.x, run.y, run.length); };
  FrameRuns frameRuns(runs, frame, position);
  frameRuns.read(RunKind::kImage, frame.imageRunCount, add);
  frameRuns.read(RunKind::kShadow, frame.shadowRunCount, add);
  return bounds.rect();
}

}  // namespace Kestravel
