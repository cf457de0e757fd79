#include "graphics/actor_runs.h"

#include "graphics/palette.h"
#include "host/common/stream.h"

namespace Kestravel {
namespace {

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
      const int x = _left + _data.u8(), y = _top + _data.u8(), length = _data.u8();
      const byte *pixels = kind == RunKind::kImage ? _data.bytes(length).data() : nullptr;
      if (!_data.ok()) return;
      visit(PixelRun{x, y, length, pixels});
    }
  }

private:
  Common::ByteReader _data;
  int _left, _top;
};

// Hands `draw` the stretches of a run that nothing in the room hides.
template <typename Draw>
void forEachUnhidden(const PixelRun &run, const ActorDepthTest *depth, Draw draw) {
  if (!depth) return draw(run);
  const Graphics::Surface &map = depth->map();
  if (run.y < 0 || run.y >= map.h) return;

  const byte *row = map.getBasePtr(0, run.y);
  const int end = std::min(run.x + run.length, map.w);
  for (int x = std::max(run.x, 0); x < end; ++x) {
    const int start = x;
    while (x < end && depth->isBehindActor(row[x])) ++x;
    if (x > start) draw(PixelRun{start, run.y, x - start, run.pixels ? run.pixels + (start - run.x) : nullptr});
  }
}

void drawShadow(FrameRuns runs, const ActorSpriteDescriptor &frame, const ActorPlacement &placement, Canvas &canvas) {
  const byte *darker = placement.shadows.data();
  const auto darken = [&](const PixelRun &run) {
    const Canvas::Visible part = canvas.claim(run.x, run.y, run.length);
    for (int i = 0; i < part.length; ++i) part.target[i] = darker[part.target[i]];
  };
  runs.read(RunKind::kImage, frame.imageRunCount, [](const PixelRun &) {});
  runs.read(RunKind::kShadow, frame.shadowRunCount, [&](const PixelRun &run) {
    if (run.y > placement.minRow) forEachUnhidden(run, placement.depth, darken);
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

DrawnActor drawActorSpriteFrame(std::span<const byte> runs, const ActorSpriteDescriptor &frame,
                                const ActorPlacement &placement, Canvas canvas) {
  int lastRow = placement.minRow;
  if (canvas.pixelSize() != 1) return {{}, lastRow};

  FrameRuns frameRuns(runs, frame, placement.position);
  if (frame.shadowRunCount && placement.shadows.size() >= kPaletteColours)
    drawShadow(frameRuns, frame, placement, canvas);

  const auto copy = [&](const PixelRun &run) { canvas.copy(run); };
  frameRuns.read(RunKind::kImage, frame.imageRunCount, [&](const PixelRun &run) {
    lastRow = run.y;
    if (run.y > placement.minRow) forEachUnhidden(run, placement.depth, copy);
  });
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
