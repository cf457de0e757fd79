/*
 * Answers questions about a room's constant descriptor: some values are derived from the room
 * number, and lookups scan the lists in order, so the first match wins and nullptr means no match.
 */
#include "velmora/scene/room.h"

#include <algorithm>

namespace Kestravel::Velmora {

bool Area::contains(Common::Point point) const { return nearest(point) == point; }

Common::Point Area::nearest(Common::Point point) const {
  return {std::clamp(point.x, minX, maxX), std::clamp(point.y, minY, maxY)};
}

Common::String VelmoraRoom::archiveName() const {
  // Without an override, room 2345 gives 2345 % 1000 / 10 = 34, so neighbours that differ in the
  // last digit share an archive.
  return Common::format("RESOURCE.%c%02u", velmoraLetterOf(number), archive ? archive : number % 1000 / 10u);
}

uint16 VelmoraRoom::chunkCount() const { return chunks ? chunks : 40; }

uint16 VelmoraRoom::textStage() const {
  if (texts) return texts;
  // The finale shares its texts with the same places of the town.
  return (velmoraChapterOf(number) == Chapter::kFinale ? number - 2000 : number) / 10;
}

uint16 VelmoraRoom::actorModel() const {
  if (actor == ActorKind::kShack) return 0;
  return 2 * velmoraChapterOf(number) - (actor == ActorKind::kFirst ? 1 : 0);
}

Area VelmoraRoom::bounds() const { return {0, int16(size.x - 1), 0, int16(size.y - 1)}; }

const VelmoraHotspot *VelmoraRoom::findHotspot(uint8 id) const {
  for (const VelmoraHotspot &spot : hotspots)
    if (spot.id == id) return &spot;
  return nullptr;
}

const ItemUse *VelmoraRoom::findItemUse(uint8 item, uint8 hotspot) const {
  // A row listing kAnyItem fits whatever item is asked for, so rows for particular items must
  // stand before it.
  const auto fits = [item](uint8 listed) { return listed == item || listed == kAnyItem; };
  for (const ItemUse &use : itemUses)
    if (use.on == hotspot && std::ranges::any_of(use.items, fits)) return &use;
  return nullptr;
}

}  // namespace Kestravel::Velmora
