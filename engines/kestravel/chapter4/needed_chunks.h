// For the castle's set pieces, which are left out as a whole where a demo's archive lacks one of their chunks.
#pragma once

#include "host/common/log.h"
#include "scene/playable_scene.h"

namespace Kestravel {

// Warns of the first one that is missing.
inline bool hasNeededChunks(PlayableScene &scene, const char *piece, std::initializer_list<unsigned> chunks) {
  for (unsigned chunk : chunks) {
    if (scene.resources().hasChunk(chunk)) continue;
    warning("%s %s is missing %s chunk %u", scene.debugName().c_str(), piece,
            sceneArchiveName(scene.config().sceneId).c_str(), chunk);
    return false;
  }
  return true;
}

}  // namespace Kestravel
