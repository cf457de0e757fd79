#include "velmora/scene/room_map.h"

namespace Kestravel::Velmora {
namespace {

constexpr int kColumnSize = VelmoraMask::kColumnSize;

}  // namespace

void RoomMap::replace(VelmoraMask::Column column, uint8 loaded, uint8 shown) {
  for (int entry = column * kColumnSize; entry < (column + 1) * kColumnSize; ++entry)
    if (_mask.table[entry] == loaded) _table[entry] = shown;
}

void RoomMap::hotspot(uint8 loaded, uint8 shown) { replace(VelmoraMask::kHotspot, loaded, shown); }

void RoomMap::blockZones(std::initializer_list<uint8> zones) {
  for (const uint8 zone : zones) replace(VelmoraMask::kWalk, zone, 0);
}

void RoomMap::keepZones(uint8 first, uint8 last) {
  for (int value = 0; value < kColumnSize; ++value)
    if (_mask.table[value] < first || _mask.table[value] > last) _table[value] = 0;
}

bool RoomMap::reset(ChunkArchive &archive, uint16 chunk, Common::Point size) {
  if (chunk != _chunk) {
    _mask = {};
    if (chunk && !loadVelmoraMask(archive, chunk, size.x, size.y, _mask)) return false;
    _chunk = chunk;
  }
  _table = _mask.table;
  return true;
}

uint8 RoomMap::hotspotAt(Common::Point point) const {
  if (!_mask.contains(point)) return 0;
  return _table[VelmoraMask::kHotspot * kColumnSize + _mask.value(point)];
}

}  // namespace Kestravel::Velmora
