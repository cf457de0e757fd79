// The map of the desert. Four of its six places get a name and a drawing once the player has been there.
#include "velmora/chapter3/desert_room.h"

namespace Kestravel::Velmora {
namespace {

enum Spot : uint8 { kToSite = 1, kToShack = 2, kToHangar = 3, kToGreasing = 4, kToAnts = 5, kToZive = 6 };
// Applied after the place drawings, whatever has been visited.
constexpr uint16 kTopPatch = 7;

struct Scene5010 final : DesertRoom {
  using DesertRoom::DesertRoom;

  // One row ties a site's saved flag to its spot, name and patch. The two methods that read the
  // table need no change when a row is added.
  struct Discovery {
    Site site;
    Spot spot;
    uint8 name;
    uint16 patch;
  };

  // clang-format off
  static constexpr Discovery kDiscoveries[] = {
    {.site = Site::kDesertSite,   .spot = kToSite,     .name = 7,  .patch = 3},
    {.site = Site::kHangar,       .spot = kToHangar,   .name = 8,  .patch = 4},
    {.site = Site::kGreasingSite, .spot = kToGreasing, .name = 9,  .patch = 5},
    {.site = Site::kAnts,         .spot = kToAnts,     .name = 10, .patch = 6},
  };

  static VelmoraRoom describe() {
    return {
      .number = 5010,
      .entry = {512, 500},
      .hotspots = {
        {.id = kToSite,     .cursor = kExitUpLeft,    .use = leavesTo(Place::kDesertSite)},
        {.id = kToShack,    .cursor = kExitUpLeft,    .use = leavesTo(Place::kOutsideShack)},
        {.id = kToHangar,   .cursor = kExitUpRight,   .use = leavesTo(Place::kHangar)},
        {.id = kToGreasing, .cursor = kExitDownLeft,  .use = leavesTo(Place::kGreasingSite)},
        {.id = kToAnts,     .cursor = kExitUpRight,   .use = leavesTo(Place::kAnts)},
        {.id = kToZive,     .cursor = kExitDownRight, .use = leavesTo(Place::kZivesPlace)},
      },
      .actor = ActorKind::kNone,
      .floorClicks = false,
      .loops = {{9, 48}, {11, 186}, {14, 307}, {10, 700}, {12, 31}, {15, 1052}},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override { visit(Site::kMap); }

  // Goes through the table in order, then adds the patch that doesn't depend on a visit. With just
  // the hangar and the ants visited, it applies 4, 6 and 7.
  void applyCustomBackgroundPatches() override {
    for (const Discovery &place : kDiscoveries)
      if (visited(place.site)) applyPatch(place.patch);
    applyPatch(kTopPatch);
  }
  // Spots that match no visited row keep the name they came with. That holds for the shack and
  // Zive's place at any time, since neither is in the table; the ants' spot 5 gets name 10 once
  // visited.
  void customizeHotspot(HotspotView &spot, uint8) const override {
    for (const Discovery &place : kDiscoveries)
      if (spot.id == place.spot && visited(place.site)) spot.name = place.name;
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom5010{Scene5010::describe(), &createVelmoraRoom<Scene5010>, {}};

}  // namespace Kestravel::Velmora
