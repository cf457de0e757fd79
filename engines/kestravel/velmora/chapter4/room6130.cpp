// The street before Didir's place; he can be seen from here. The first visit leads straight on to him.
#include "velmora/inventory/town_items.h"
#include "velmora/scene/props.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

// clang-format off
enum Action : uint16 {
    kLookToMap = 301, kToMap = 302, kToDidir = 304, kUseScenery = 306, kLookAtPart = 307, kTakePart = 308,
};
constexpr uint8 kPart = 4;  // the hotspot
constexpr Clip kDidir{6, 106};
constexpr uint16 kFromDidir = 6131;
constexpr Common::Point kWayToDidir{402, 374};

const VelmoraRoom kRoom{
    .number = 6130,
    .entry = {268, 450},
    .hotspots = {
        {1, {0, 599}, 5, kLookToMap, kToMap, 0, 3, {-100, 599}, 7},
        {2, kWayToDidir, 1, 303, kToDidir, 0, 3, {637, 237}, 5},
        {3, {491, 495}, 3, 305, kUseScenery, 0, 0, {715, 540}},
        {kPart, {486, 519}, 3, kLookAtPart, kTakePart, 1, 1, {527, 550}},
        {5, {}, 0, 309, 310, 0, 0, {323, 544}},
    },
    .lines = {{303, 2, 0}, {305, 3, 0}, {309, 7, 0}, {310, 8, 0}},
    .lights = {{100, 100, 100}, {100, 95, 90}, {80, 75, 70}},
    .heights = {{1.02767f, -160.573f}},
    .depth = {480, 599},
    .clips = {kDidir},
};
// clang-format on

struct Scene6130 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  void runCustomEntrySequence() override {
    if (enteredAs() == kFromDidir) return placeActor({401, 375}, 5);
    face(1);
    if (town.didirMet) return;
    say(0, 0);
    then([this] { walkTo(kWayToDidir, 1); });
    then([this] {
      town.didirMet = 1;
      leaveRoom(6090);
    });
  }

  void advanceCustomGameplayLoop(uint32) override { _didir.update(now(), _random, _audio); }

  void applyCustomBackgroundPatches() override {
    if (town.item29State == kTaken) applyPatch(4);
    if (town.item31State == kTaken) applyPatch(5);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (town.item29State == kTaken) map.hotspot(kPart, 0);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    if (spot.id == kPart && town.item29State) spot.lookApproach = 0;
  }

  void drawCustomComposite(Graphics::Surface &surface, bool front) override {
    if (!front) drawClip(surface, kDidir, _didir.frame(speaker() != 0, speechFrame()));
  }

  bool dispatchCustomSceneAction(uint16 action) override {
    switch (action) {
    case kLookToMap: say(1, town.streetEncounterSeen); break;
    case kToMap: leaveRoom(6350); break;
    case kToDidir: leaveRoom(6090); break;
    case kUseScenery: say(4, random(1)); break;
    case kLookAtPart: look(5, town.item29State); break;
    case kTakePart:
      if (!town.item29State) execute(kLookAtPart);
      say(6, 0);
      then([this] {
        take(TownItem::kUnfinishedPart, town.item29State, kTaken);
        say(6, 1);
      });
      break;
    default: return false;
    }
    return true;
  }

  DidirAnimation _didir{false, Chapter::kTown};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6130{kRoom, &createVelmoraRoom<Scene6130>, {kFromDidir}};

}  // namespace Kestravel::Velmora
