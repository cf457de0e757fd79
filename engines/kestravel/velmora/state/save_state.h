// Everything the second game remembers, and the content of a saved game. The engine holds the one record of the game
// that runs; its rooms and the inventory refer to it.
#pragma once

#include "host/common/stream.h"
#include "velmora/state/save_fields.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {

struct VelmoraSaveState {
  static constexpr uint32 kMagic = 0x56454C4D;  // 'VELM'
  static constexpr uint32 kOldestVersion = 27, kVersion = 27;
  static constexpr uint8 kDialAtRest = 69;

  // clang-format off
#define VELMORA_MEMBER(name, highest) uint8 name = 0;
  struct Shack { VELMORA_SHACK(VELMORA_MEMBER) uint8 taken[20] = {}, examined[20] = {}; };  // by hotspot
  struct RoomState { VELMORA_ROOM_STATE(VELMORA_MEMBER) };
  struct Hospital { VELMORA_HOSPITAL(VELMORA_MEMBER) };
  struct Museum { VELMORA_MUSEUM(VELMORA_MEMBER) uint16 keypadNumber = 0; uint32 chamberTimer = 0; };
  // visited: 5010 5020 5050 5060 5070 5080 5100 5110 5160 5170
  struct Desert { uint8 visited[10] = {}; VELMORA_DESERT(VELMORA_MEMBER) };
  struct Town { VELMORA_TOWN(VELMORA_MEMBER) Town() { dialPosition = kDialAtRest; } };
  struct Hopi { VELMORA_HOPI(VELMORA_MEMBER) };
  struct Finale { VELMORA_FINALE(VELMORA_MEMBER) };
  struct HospitalItems { VELMORA_HOSPITAL_ITEMS(VELMORA_MEMBER) };
  struct MuseumItems { VELMORA_MUSEUM_ITEMS(VELMORA_MEMBER) };
  struct DesertItems { VELMORA_DESERT_ITEMS(VELMORA_MEMBER) };
  struct TownItems { VELMORA_TOWN_ITEMS(VELMORA_MEMBER) };
  struct HopiItems { VELMORA_HOPI_ITEMS(VELMORA_MEMBER) };
  struct FinaleItems { VELMORA_FINALE_ITEMS(VELMORA_MEMBER) };
#undef VELMORA_MEMBER
  // clang-format on

  uint16 room = 0;  // with its entry variant
  // Where the player is: up to date after VelmoraScene::captureState().
  int16 actorX = 0, actorY = 0;
  uint16 cameraX = 0, cameraY = 0;
  uint8 facing = kDownRight;
  Shack shack;
  uint8 upperFloor = 0;
  RoomState roomState;
  Hospital hospital;
  Museum museum;
  Desert desert;
  Town town;
  Hopi hopi;
  Finale finale;
  HospitalItems hospitalItems;
  MuseumItems museumItems;
  DesertItems desertItems;
  TownItems townItems;
  HopiItems hopiItems;
  FinaleItems finaleItems;
  Common::Array<uint8> items;  // carried, in the order taken
  uint32 randomSeed = 0;
  VelmoraGameType gameType = VelmoraGameType::kFull;

  // Reads or writes magic, version and all members. False: not a saved game of ours, cut off, or not written.
  bool sync(Common::Serializer &stream);
  // False for what cannot be mended.
  bool valid() const;
  // Brings every other value back into its bounds.
  void repair(Common::Point roomSize);
  void traceChanges(VelmoraSaveState before);
  // The chapter's record, its item record and the room state start anew.
  void clearChapter(uint8 chapter);
};

}  // namespace Kestravel::Velmora
