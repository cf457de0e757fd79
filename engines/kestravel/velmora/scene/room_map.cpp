/*
 * Changes which hotspots and walk zones the values of a room's mask stand for, without touching
 * the mask. Rules compare with the loaded table and write to the working one, so they do not
 * chain: turning 3 into 4 and then 4 into 3 swaps the two. reset() restores the working table
 * before a new set of rules.
 */
#include "velmora/scene/room_map.h"

namespace Kestravel::Velmora {
namespace {

constexpr int kColumnSize = VelmoraMask::kColumnSize;

}  // namespace

void RoomMap::replace(VelmoraMask::Column column, uint8 loaded, uint8 shown) {
  for (int entry = column * kColumnSize; entry < (column + 1) * kColumnSize; ++entry)
    if (_mask->table[entry] == loaded) _table[entry] = shown;
}

// Writes nothing but zeros, so earlier replacements of the kept values survive.
void RoomMap::keep(VelmoraMask::Column column, uint8 first, uint8 last) {
  for (int entry = column * kColumnSize; entry < (column + 1) * kColumnSize; ++entry)
    if (_mask->table[entry] < first || _mask->table[entry] > last) _table[entry] = 0;
}

void RoomMap::hotspot(uint8 loaded, uint8 shown) { replace(VelmoraMask::kHotspot, loaded, shown); }

void RoomMap::hotspots(uint8 first, uint8 last, uint8 shown) {
  // The counter is an int because a uint8 could never pass a `last` of 255.
  for (int loaded = first; loaded <= last; ++loaded) hotspot(loaded, shown);
}

void RoomMap::keepHotspots(uint8 first, uint8 last) { keep(VelmoraMask::kHotspot, first, last); }

void RoomMap::blockZones(std::initializer_list<uint8> zones) {
  for (const uint8 zone : zones) replace(VelmoraMask::kWalk, zone, 0);
}

void RoomMap::keepZones(uint8 first, uint8 last) { keep(VelmoraMask::kWalk, first, last); }

bool RoomMap::reset(ChunkArchive &archive, uint16 chunk, Common::Point size) {
  // A failed load returns before anything has changed. Only the chunk number is compared, so a map
  // must stay with one archive.
  if (chunk != _chunk) {
    VelmoraMask mask;
    if (chunk && !loadVelmoraMask(archive, chunk, size.x, size.y, mask)) return false;
    // A new object, so whoever still holds the earlier shared mask keeps it intact.
    _mask = std::make_shared<VelmoraMask>(std::move(mask));
    _chunk = chunk;
  }
  _table = _mask->table;
  return true;
}

uint8 RoomMap::hotspotAt(Common::Point point) const {
  if (!_mask->contains(point)) return 0;
  return _table[VelmoraMask::kHotspot * kColumnSize + _mask->value(point)];
}

}  // namespace Kestravel::Velmora
