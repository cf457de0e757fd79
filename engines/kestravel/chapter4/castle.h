// What the rooms of the castle have in common: the ways between them, and the sounds of the night.
#pragma once

#include "core/engine.h"
#include "core/story_stages.h"
#include "scene/scene_tables.h"

namespace Kestravel {

// A state is a room and the way into it.
enum : uint16 {
  kHeckersRoomFromOutside = 4010,
  kHeckersRoomFromBridge = 4011,
  kHeckersRoomFromBelow = 4012,
  kGrateCellFromHeckersRoom = 4020,
  kGrateCellFromDungeon = 4021,
  kDungeonFromAbove = 4030,
  kDungeonFromStairway = 4031,
  kStairwayFromDungeon = 4040,
  kStairwayFromLedge = 4041,
  kLedge = 4050,
  kLedgeCutaway = 4051,
  kCardRoomFromLedge = 4060,
  kCardRoomFromCorridor = 4061,
  kTrophyRoom = 4070,
  kDarirorodsRoom = 4080,
  kCoffinChamber = 4090,
  kCoffinChamberAfterCutaway = 4091,
  kCorridorFromBridge = 4100,
  kCorridorFromCardRoom = 4101,
  kCorridorFromDarirorodsRoom = 4102,
  kCorridorFromCoffinChamber = 4103,
  kCorridorFromTrophyRoom = 4104,
  kBridgeFromCorridor = 4110,
  kBridgeFromHeckersRoom = 4111,
};

// kMagnetStage: the magnet, which is there once the bridge is open.
enum : uint8 { kNoMagnet, kMagnetThere, kMagnetNoticed, kMagnetTaken };

enum : uint8 { kStaked, kAwake, kAsleep };  // kDarirorod

inline bool isSpanishDemo(const KestravelEngine &engine) {
  return engine.isDemo() && engine.getLanguage() == Common::Language::kSpanish;
}

inline constexpr uint8 kHeavyDoorShutsSound = 5;

// One sound that never ends, and now and then another.
constexpr AmbientSound nightBed(uint8 channel, uint8 volume) {
  return {.channel = channel, .firstSample = 11, .samples = 3, .volume = volume};
}
constexpr AmbientSound nightNoises(uint8 channel, uint8 volume, uint8 rareVolume, uint8 samples = 8, uint8 oneIn = 25) {
  return {channel, 15, samples, volume, oneIn, 14, rareVolume};
}

}  // namespace Kestravel
