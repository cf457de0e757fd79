// What the rooms behind the museum have in common: the ways between hideout, cell, gallery and lair, and their music.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

// A state is a room and the way into it.
enum : uint16 {
  kMuseumFromHideout = 6052,
  kHideoutFromMuseum = 6070,
  kHideoutFromGallery = 6071,
  kHideoutBeforeRescue = 6072,
  kHideoutAmbush = 6073,
  kHideoutAfterRescue = 6074,
  kHideoutFromCell = 6075,
  kGallery = 6080,
  kLair = 6090,
  kCell = 7100,
  kCellRescue = 7101,
  kAfterTheLair = 9150,
};

inline constexpr AmbientAudioProfile kMuseumMusic = {.firstCue = 14, .cues = 3};

}  // namespace Kestravel
