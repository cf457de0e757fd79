/*
 * Reads chunks from a scene's archive into numbered slots and hands them out for drawing. Loading
 * marks a slot as asked for, whether or not it succeeds, and the drawing calls use that mark to
 * tell a chunk that failed or is absent from one that nobody tried to load. Drawing calls warn of
 * misuse but still return what the slot holds.
 */
#include "scene/picture/scene_resources.h"

#include "host/common/log.h"

namespace Kestravel {

// When the source is shorter, the rest of the target keeps what it had.
void copyWhatFits(std::span<const byte> source, std::span<byte> target) {
  std::copy_n(source.begin(), std::min(source.size(), target.size()), target.begin());
}

bool SceneResources::loadChunkTable(const Common::Path &archiveName) {
  // An empty slot may now be tried again by fetchChunk(), since the new archive may have its
  // chunk.
  _asked.reset();
  if (_archive.open(archiveName)) return true;
  warning("Failed to read %s header", archiveName.c_str());
  return false;
}

bool SceneResources::validateChunkRange(unsigned first, unsigned last) const {
  for (unsigned chunk = first; chunk <= last; ++chunk) {
    if (hasChunk(chunk)) continue;
    warning("%s is missing %s chunk %u", _archive.fileName().c_str(), _label.c_str(), chunk);
    return false;
  }
  return true;
}

// A count of 4 with background chunk 9 checks 9, 1, 2 and 3; a count of 0 passes.
bool SceneResources::validateRequiredChunks(unsigned count, unsigned backgroundChunk) const {
  for (unsigned i = 0; i < count; ++i) {
    const unsigned chunk = i == 0 ? backgroundChunk : i;
    if (hasChunk(chunk)) continue;
    warning("%s is missing required %s chunk %u", _archive.fileName().c_str(), _label.c_str(), chunk);
    return false;
  }
  return true;
}

bool SceneResources::loadFixedChunk(unsigned chunk, std::span<byte> target) {
  return _archive.readFixedChunk(chunk, target, target.size(), _label);
}

bool SceneResources::loadVariableChunk(unsigned chunk, Common::Array<byte> &target) {
  return _archive.readVariableChunk(chunk, target);
}

bool SceneResources::loadArenaChunk(unsigned chunk, unsigned slot) {
  if (slot >= kSlots) {
    warning("%s chunk %u cannot be loaded into invalid %s local slot %u", _archive.fileName().c_str(), chunk,
            _label.c_str(), slot);
    return false;
  }
  // Marked before the read, so that fetchChunk() does not repeat a failed one at each call. The
  // new chunk may have another frame count, so the record of its use starts afresh.
  _asked.set(slot);
  _drawnWith[slot].reset();
  if (loadVariableChunk(chunk, _arena[slot])) return true;
  _arena[slot].clear();
  return false;
}

bool SceneResources::loadOptionalChunk(unsigned chunk) {
  if (hasChunk(chunk)) return loadArenaChunk(chunk);
  // Marking the absent chunk keeps chunkToDraw() from warning of it.
  if (chunk < kSlots) _asked.set(chunk);
  return true;
}

std::span<const byte> SceneResources::chunk(unsigned slot) const {
  return slot < kSlots ? _arena[slot] : std::span<const byte>();
}

std::span<const byte> SceneResources::fetchChunk(unsigned chunk) {
  if (chunk >= kSlots) return {};
  if (_arena[chunk].empty() && !_asked[chunk]) loadArenaChunk(chunk);
  return _arena[chunk];
}

std::span<const byte> SceneResources::blocks(unsigned slot) {
  noteUse(slot, kBlockList);
  return chunkToDraw(slot);
}

std::span<const byte> SceneResources::sprite(unsigned slot, unsigned frames, unsigned frame) {
  noteUse(slot, frames);
  return clip(slot, frames, frame);
}

// Unlike sprite(), this does not record the frame count, so one chunk may be played as clips of
// different counts without a warning.
std::span<const byte> SceneResources::clip(unsigned slot, unsigned frames, unsigned frame) {
  if (frame >= frames) _warner.warn("draws frame %u of chunk %u, which has %u", frame, slot, frames);
  return chunkToDraw(slot);
}

void SceneResources::checkPosition(unsigned slot, std::span<const uint8> map, unsigned position) const {
  if (!map.empty() && position >= map.size())
    _warner.warn("draws position %u of chunk %u, whose map has %zu", position, slot, map.size());
}

std::span<const byte> SceneResources::chunkToDraw(unsigned slot) const {
  if (slot >= kSlots || (_arena[slot].empty() && !_asked[slot]))
    _warner.warn("draws chunk %u, which is not loaded", slot);
  return chunk(slot);
}

// Each use is compared with the first since the slot was loaded, not with the latest: after 8
// frames, a use with 6 warns and 8 stays on record.
void SceneResources::noteUse(unsigned slot, unsigned frames) {
  if (slot >= kSlots) return;
  const unsigned first = _drawnWith[slot].value_or(frames);
  _drawnWith[slot] = first;
  if (first == frames) return;
  if (first == kBlockList || frames == kBlockList)
    _warner.warn("draws chunk %u as a block list and as a sprite", slot);
  else
    _warner.warn("draws chunk %u with %u frames and with %u", slot, first, frames);
}

}  // namespace Kestravel
