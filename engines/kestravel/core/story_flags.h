// The names, kinds and ranges of the bytes in which the story keeps its progress.
#pragma once

#include "host/common/types.h"

namespace Kestravel {

enum FlagKind : uint8 { kBool, kByte, kWord };

enum StoryFlag : uint16 {
  kNoFlag = 0,
#define X(name, number, ...) name = number,
#include "core/story_flags.def"
#undef X
};

struct StoryFlagSpec {
  StoryFlag flag;
  FlagKind kind = kBool;  // how a saved game stores it
  uint8 reset = 0;
  uint8 largest = 255, otherwise = 0;  // a larger loaded value becomes `otherwise`
};

inline constexpr StoryFlagSpec kStoryFlags[] = {
#define X(name, number, ...) {name __VA_OPT__(, ) __VA_ARGS__},
#include "core/story_flags.def"
#undef X
};

struct StoryArray {  // bytes, or little-endian 16-bit values
  uint16 first, count;
  FlagKind kind;
};
inline constexpr StoryArray kMoney{12, 1, kWord};
inline constexpr StoryArray kTravelSlots{18, 8, kByte};
inline constexpr StoryArray kGlobePresses{41, 8, kByte};
inline constexpr StoryArray kMuralTiles{156, 49, kByte};
inline constexpr StoryArray kMummyChoicesUsed{228, 1, kWord};
inline constexpr StoryArray kMineDestinations{314, 9, kWord};
inline constexpr StoryArray kMineVisits{332, 1, kWord};

inline constexpr unsigned kStoryByteCount = 411;

struct StoryRange {
  uint16 first, last;
};
// In the order of a saved game.
inline constexpr StoryRange kSavedStoryBytes[] = {{2, 3},   {6, 10},    {12, 15},   {28, 106},
                                                  {18, 27}, {107, 331}, {334, 410}, {16, 17}};

}  // namespace Kestravel
