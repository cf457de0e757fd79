#include "scene/picture/scene_resources.h"

#include "host/common/log.h"

namespace Kestravel {

void copyWhatFits(std::span<const byte> source, std::span<byte> target) {
  std::copy_n(source.begin(), std::min(source.size(), target.size()), target.begin());
}

bool SceneResources::loadChunkTable(const Common::Path &archiveName) {
  _fetched.reset();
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
  if (loadVariableChunk(chunk, _arena[slot])) return true;
  _arena[slot].clear();
  return false;
}

std::span<const byte> SceneResources::chunk(unsigned slot) const {
  return slot < kSlots ? _arena[slot] : std::span<const byte>();
}

std::span<const byte> SceneResources::fetchChunk(unsigned chunk) {
  if (chunk >= kSlots) return {};
  if (_arena[chunk].empty() && !_fetched[chunk]) loadArenaChunk(chunk);
  _fetched.set(chunk);
  return _arena[chunk];
}

}  // namespace Kestravel
