// What one scene of the first sample game needs beyond what its tables tell. Each has a file in sample_scenes/:
//
//   const Registered<SampleScene> kYard({.scene = 5010, .paint = paintSwitchPanel});
#pragma once

#include "core/story_flags.h"
#include "graphics/indexed_surface.h"
#include "interface/verbs.h"
#include "tests/support/registered.h"
#include "tests/support/sample_game.h"

struct SampleScene {
  struct FixedHandler {
    uint8 spot;
    Kestravel::Verb verb;
    uint16 handler;
  };

  uint16 scene;                                                           // of the archive: 9100, not 9101
  void (*paint)(SampleGame::Chunks &chunks, SampleGame::Look) = nullptr;  // adds or replaces chunks, last of all
  Common::Array<FixedHandler> handlers = {};                              // in place of those that are dealt out
  Common::Array<uint8> movingSpots = {};                 // high numbers that the room's look takes away or exchanges
  Kestravel::StoryFlag opensSpots = Kestravel::kNoFlag;  // whose values take spots away and bring them back
  const char *caption = "The story goes on";             // of a cutscene
  int captionX = Kestravel::kScreenWidth / 2;            // where the view is when its picture comes
};
