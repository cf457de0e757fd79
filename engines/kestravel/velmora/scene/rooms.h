// The room registry: from a room number to the room's descriptor and its class.
#pragma once

#include <array>
#include <memory>
#include <span>

#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

class VelmoraAudio;
class VelmoraInventory;
class VelmoraScene;
class VelmoraStrings;
struct VelmoraSaveState;

using VelmoraRoomFactory = std::unique_ptr<VelmoraScene> (*)(VelmoraAudio &audio, VelmoraInventory &inventory,
                                                             const VelmoraStrings &strings, VelmoraSaveState &state);

template <class Scene>
std::unique_ptr<VelmoraScene> createVelmoraRoom(VelmoraAudio &audio, VelmoraInventory &inventory,
                                                const VelmoraStrings &strings, VelmoraSaveState &state) {
  return std::make_unique<Scene>(audio, inventory, strings, state);
}

// A room's source file defines its entry, kVelmoraRoom6220, and rooms.def names it.
struct VelmoraRoomEntry {
  VelmoraRoom room;
  VelmoraRoomFactory create;
  std::array<Place::Id, 6> variants;  // further numbers under which the room is entered; 0: none
};

std::span<const VelmoraRoomEntry *const> velmoraRooms();

// By the room's number or one of its variants; null for a number that no room has.
const VelmoraRoomEntry *findVelmoraEntry(uint16 room);
const VelmoraRoom *findVelmoraRoom(uint16 room);

using VelmoraRoomFinder = const VelmoraRoomEntry *(*)(uint16 room);

}  // namespace Kestravel::Velmora
