// One row of the table that says what an action in a scene of the first game does to the story.
#pragma once

#include <optional>

#include "scene/scene_tables.h"
#include "tests/story/story_facts.h"

namespace Kestravel {

constexpr uint16 kArrival = 0;  // in place of a handler: the case is about entering the scene

struct SpotItem {
  uint8 spot, item;  // the sample room's box `spot` stands for this item of the room; 0: for nothing
};

// Every case is played twice: watched to its end, and with Escape wherever that cuts something short.
struct StoryCase {
  const char *name;
  uint16 state;
  Edition edition = Edition::kFull;
  Common::Array<Fact> given = {};  // on top of a new game; the entry runs with them

  uint16 handler = kArrival;
  uint8 clicked = 0, used = 0;              // the room's item and the inventory item of the click
  std::optional<SceneActorPose> from = {};  // where the actor stands for it; otherwise where he has arrived
  Common::Array<uint8> picks = {};          // the variants of the lines chosen in menus; the next menu is cancelled

  Common::Array<Fact> then = {};  // all else stays as it was
  Common::Array<SpotItem> spots = {};
  std::optional<SceneActorPose> pose = {};
  uint16 leadsTo = 0;  // 0: the room is not left
  // "3/1" a line, "s45/1" a static one, "3/*" and "s45" any of their variants, "[2 3]" a menu's choices; null: anything
  const char *said = nullptr;
};

bool registerStoryCases(const char *suite, std::span<const StoryCase> rows, const char *file, int line);

#define STORY_CASES(suite, rows) \
  [[maybe_unused]] const bool rows##Registered = registerStoryCases(#suite, rows, __FILE__, __LINE__)

}  // namespace Kestravel
