// The full-screen picture in which Duz exchanges Darirorod's wide coffin for Dracula's. He can begin in either room.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

struct CoffinInsert {
  uint8 actorChunk;                // he takes hold of the coffin
  std::array<uint8, 4> lettingGo;  // frames of that chunk
  uint8 firstClip, secondClip;
  uint16 pauseBefore, pauseBetween;
  uint8 pictureChunk, paletteChunk;
};

bool runCoffinInsertSequence(PlayableScene &scene, const CoffinInsert &insert);  // false: its data are missing

}  // namespace Kestravel
