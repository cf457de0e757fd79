// What all of the second game shares: editions, verbs, facings, speakers, chapters, the screen and the keys.
#pragma once

#include <array>

#include "host/common/types.h"
#include "velmora/state/places.h"

namespace Kestravel::Velmora {

enum class VelmoraGameType : uint8 { kShackDemo = 0, kMuseumDemo = 1, kFull = 2 };
enum class VelmoraVerb : uint8 { kUse = 0, kLook = 1 };

// kDown looks at the viewer.
enum Facing : uint8 { kUp, kUpRight, kRight, kDownRight, kDown, kDownLeft, kLeft, kUpLeft, kKeepFacing = 255 };
enum Speaker : uint8 { kPlayer, kPartner, kSecondPartner, kThirdPartner };
enum Cursor : uint8 { kArrow, kTalkCursor = 3, kExitUpLeft, kExitUpRight, kExitDownRight, kExitDownLeft };

// Static cues, with three lines each. With kTakingCue he also agrees to combine two items.
inline constexpr uint16 kRefusalCue = 1, kShrugCue = 14, kTakingCue = 18;

enum VelmoraAction {
  kCancelAction = 1,
  kSkipLineAction,
  kGameMenuAction,
  kInventoryAction,
  kScrollLeftAction,
  kScrollRightAction,
};

inline constexpr int kVelmoraScreenWidth = 1024, kVelmoraScreenHeight = 768;
inline constexpr Common::Rect kVelmoraViewport{0, 84, 1024, 684};  // where the screen shows the room
inline constexpr uint32 kVelmoraFrameTime = 16;                    // ms

struct VelmoraChapter {
  uint16 startRoom;
  uint8 items;  // the highest item number
};

namespace Chapter {
enum : uint8 { kHospital = 1, kMuseum, kDesert, kTown, kHopi, kFinale };
}

inline constexpr uint8 kVelmoraLastChapter = Chapter::kFinale;
inline constexpr std::array<VelmoraChapter, kVelmoraLastChapter + 1> kVelmoraChapters{{
    {},
    {Place::kWard, 19},
    {Place::kHallForChapterStart, 19},
    {Place::kShack, 26},
    {Place::kTownMap, 32},
    {Place::kAboveVillage, 16},
    {Place::kDoritasHouse, 21},
}};

inline constexpr uint16 kVelmoraShack = Place::kShack;  // all there is of the shack demo
inline constexpr uint16 kVelmoraMuseumDemoStart = Place::kDivorsRoom;

// 0 for a number that belongs to no chapter.
constexpr uint8 velmoraChapterOf(uint16 room) {
  constexpr uint8 kByThousand[] = {0, 0, 1, 0, 2, 3, 4, 5, 6, 6};
  return room < 10000 ? kByThousand[room / 1000] : 0;
}

// The letter in the names of a room's archive and films: F for 6220.
constexpr char velmoraLetterOf(uint16 room) { return char('A' + room / 1000 - 1); }

constexpr bool velmoraEditionHasRoom(VelmoraGameType type, uint16 room) {
  if (type == VelmoraGameType::kShackDemo) return room == kVelmoraShack;
  if (type == VelmoraGameType::kMuseumDemo) return room >= 4000 && room <= 4999;
  return room >= 2000 && room <= 9999;
}

}  // namespace Kestravel::Velmora
