#include "velmora/scene/rooms.h"

#include <algorithm>
#include <initializer_list>

namespace Kestravel::Velmora {

#define ROOM(number) extern const VelmoraRoomEntry kVelmoraRoom##number;
#include "velmora/scene/rooms.def"
#undef ROOM

std::span<const VelmoraRoomEntry *const> velmoraRooms() {
  static constexpr std::initializer_list<const VelmoraRoomEntry *> kRooms = {
#define ROOM(number) &kVelmoraRoom##number,
#include "velmora/scene/rooms.def"
#undef ROOM
  };
  return {kRooms.begin(), kRooms.size()};
}

const VelmoraRoomEntry *findVelmoraEntry(uint16 room) {
  if (room == 0) return nullptr;
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    if (entry->room.number == room || std::count(entry->variants.begin(), entry->variants.end(), room)) return entry;
  }
  return nullptr;
}

const VelmoraRoom *findVelmoraRoom(uint16 room) {
  const VelmoraRoomEntry *entry = findVelmoraEntry(room);
  return entry ? &entry->room : nullptr;
}

}  // namespace Kestravel::Velmora
