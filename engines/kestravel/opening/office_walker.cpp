/*
 * Loads a visitor's sprite and moves him along a straight line by elapsed time. load reads the
 * pixel runs and then the descriptors that index them; advance turns milliseconds into walking
 * steps; position and cel are both derived from _walked, so picture and place stay in step.
 */
#include "opening/office_walker.h"

#include "host/common/log.h"
#include "resources/chunk_archive.h"

namespace Kestravel {

static bool readActorChunk(const char *archive, const char *kind, unsigned chunk, Common::Array<byte> &bytes) {
  const auto stream = createResourceChunkReadStream(archive, chunk);
  if (!stream) {
    warning("Failed to open %s actor %s chunk %u", archive, kind, chunk);
    return false;
  }
  bytes = stream->readAll();
  // A short read leaves partial data in `bytes`, so callers must heed the answer.
  if (std::ssize(bytes) == stream->size()) return true;
  warning("Failed to read %s actor %s chunk %u", archive, kind, chunk);
  return false;
}

bool OfficeWalker::load(const char *archive) {
  constexpr size_t kRunLimit = 160'000, kRecordSize = ActorSpriteDescriptor::kBodyRecordSize;

  if (!readActorChunk(archive, "run", _way.runChunk, _runs)) return false;
  if (_runs.size() > kRunLimit) {
    warning("%s actor run chunk %u is too large", archive, _way.runChunk);
    return false;
  }

  Common::Array<byte> records;
  if (!readActorChunk(archive, "descriptor", _way.descriptorChunk, records)) return false;
  if (records.size() % kRecordSize != 0) {
    warning("%s actor descriptor chunk %u has an invalid size", archive, _way.descriptorChunk);
    return false;
  }
  // One cel for standing, at index 0, plus twelve for walking.
  if (records.size() / kRecordSize > kWalkCels + 1) {
    warning("%s actor descriptor chunk %u has too many descriptors", archive, _way.descriptorChunk);
    return false;
  }
  _cels = readBodyDescriptors(records);
  debugC(1, kDebugResources, "Loaded %s actor chunks %u/%u", archive, _way.runChunk, _way.descriptorChunk);
  return true;
}

bool OfficeWalker::advance(uint32 ms) {
  const int before = _walked;
  // Capped at the length of the way: with 1000 ms, step 16 gives 960 and step 17 gives 1000. After
  // that nothing changes and the answer is false.
  _walked = std::min<int>(_way.millis, _walked + _steps.consumeFrames(ms) * kStepMillis);
  return _walked != before;
}

Common::Point OfficeWalker::position() const {
  const Common::Point way = _way.to - _way.from;
  // Multiplies before dividing, since the fraction alone would round to 0 until the end. `millis`
  // must not be 0.
  return _way.from + Common::Point(way.x * _walked / _way.millis, way.y * _walked / _way.millis);
}

void OfficeWalker::draw(Canvas canvas, std::span<const byte> shadows) const {
  // Skips a cel that the file did not supply.
  if (cel() < _cels.size())
    drawActorSpriteFrame(_runs, _cels[cel()], {.position = position(), .shadows = shadows}, canvas);
}

}  // namespace Kestravel
