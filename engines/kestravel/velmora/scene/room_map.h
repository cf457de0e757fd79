// Where one can walk and click in a room right now.
#pragma once

#include <initializer_list>
#include <string_view>

#include "velmora/media/pictures.h"
#include "velmora/scene/room.h"
#include "velmora/scene/walk.h"

namespace Kestravel::Velmora {

// The room's mask with a working copy of its table. Changes always work from the table as loaded.
class RoomMap {
public:
  // Places stored as `loaded` answer as `shown`, which may be kNoHotspot.
  void hotspot(uint8 loaded, uint8 shown);
  void hotspots(uint8 first, uint8 last, uint8 shown);
  // All others are none.
  void keepHotspots(uint8 first, uint8 last);
  void blockZones(std::initializer_list<uint8> zones);
  // Every other walk zone is blocked.
  void keepZones(uint8 first, uint8 last);

  // Drops all changes. Chunk 0: the room has no mask.
  bool reset(ChunkArchive &archive, uint16 chunk, Common::Point size);
  uint8 hotspotAt(Common::Point point) const;
  const VelmoraMask &mask() const { return *_mask; }
  const std::shared_ptr<const VelmoraMask> &sharedMask() const { return _mask; }
  VelmoraWalkMap walkMap() const { return {*_mask, _table}; }
  VelmoraWalkMap loadedWalkMap() const { return {*_mask, _mask->table}; }
  bool operator==(const RoomMap &) const = default;

private:
  void replace(VelmoraMask::Column column, uint8 loaded, uint8 shown);
  void keep(VelmoraMask::Column column, uint8 first, uint8 last);

  std::shared_ptr<const VelmoraMask> _mask = std::make_shared<VelmoraMask>();
  uint16 _chunk = 0;
  std::array<uint8, 1536> _table{};
};

// One hotspot as it is right now. With an item, `use` is that of that item.
struct HotspotView : VelmoraHotspot {
  uint8 name;                                          // number of its name text, at first the id
  uint8 itemName = 0;                                  // or an item, named as in the inventory
  std::string_view interfaceName = {};                 // or an interface text
  std::string_view lookVariant = {}, useVariant = {};  // caption variants
};

}  // namespace Kestravel::Velmora
