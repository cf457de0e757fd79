// The second game's RESOURCE.000: what does not belong to one room.
#pragma once

#include "resources/chunk_archive.h"
#include "velmora/media/pictures.h"

namespace Kestravel::Velmora {

// Where things lie in the archive.
namespace resident {
inline constexpr char kFile[] = "RESOURCE.000";
inline constexpr uint32 kEntries = 500;
inline constexpr uint32 kCreditsStrip = 152, kCreditsPicture = 160;
inline constexpr uint32 kActorActions = 200;  // + action
inline constexpr uint32 kActorModels = 400;   // + model
inline constexpr uint32 kFootsteps = 420;     // + (surface - 1) x 2 + variant
inline constexpr uint32 kPointerClick = 434;
inline constexpr uint32 kItemIcons = 440;  // + chapter; frame = icon
inline constexpr uint32 kPointers = 447;   // frame = action cursor
inline constexpr uint32 kPanel = 448;
}  // namespace resident

class VelmoraResidentArchive {
public:
  bool open();
  bool isOpen() const { return _archive.isOpen(); }
  // False, without a warning, when the entry is absent or the archive is not open.
  bool read(uint32 entry, Common::Array<uint8> &data) const;
  VelmoraPicture readPicture(uint32 entry) const;  // null unless it has the viewport's size

private:
  ChunkArchive _archive;
};

}  // namespace Kestravel::Velmora
