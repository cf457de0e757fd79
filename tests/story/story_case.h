// One row of the table that says what an action in a room of the first game does to the story.
#pragma once

#include <gtest/gtest.h>

#include "core/items.h"
#include "core/story_flags.h"

namespace Kestravel {

// {flag} is set, {flag, value} has that value; the others come from the functions below.
struct Fact {
  enum Kind : uint8 { kFlag, kItem, kMusic, kRestoredContent };

  StoryFlag flag;
  uint8 value = 1;
  Kind kind = kFlag;
  uint8 item = 0;
};
constexpr Fact with(uint8 item) { return {kNoFlag, 1, Fact::kItem, item}; }
constexpr Fact without(uint8 item) { return {kNoFlag, 0, Fact::kItem, item}; }
constexpr Fact duringMusic(uint8 cue) { return {kNoFlag, cue, Fact::kMusic}; }
constexpr Fact restoredContent(bool on) { return {kNoFlag, on, Fact::kRestoredContent}; }

constexpr uint16 kArrival = 0;  // in place of a handler: the case is about entering the room

// Every case is played twice: watched to its end, and with Escape wherever that cuts something short.
struct StoryCase {
  const char *name;
  uint16 state;
  Common::Array<Fact> given = {};  // on top of a new game
  uint16 handler = kArrival;
  Common::Array<uint8> picks = {};  // the variants of the lines chosen in menus; the next menu is cancelled
  Common::Array<Fact> then = {};    // all other flags and items stay as they were
  uint16 leadsTo = 0;               // 0: the room is not left
  const char *said = nullptr;       // "3/1" a line, "s45" a static one, "[2 3]" a menu's choices; null: anything
};

inline void PrintTo(const StoryCase &row, std::ostream *out) { *out << row.name; }

class Story : public testing::TestWithParam<StoryCase> {};

#define STORY_CASES(group, rows)                                  \
  INSTANTIATE_TEST_SUITE_P(group, Story, testing::ValuesIn(rows), \
                           [](const auto &info) { return std::to_string(info.param.state) + '_' + info.param.name; })

}  // namespace Kestravel
