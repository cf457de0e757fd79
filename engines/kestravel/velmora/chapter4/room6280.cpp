// The small room behind the musical keyboard. The accepted melody opens the place of Kevin's gift.
#include "velmora/inventory/town_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

// clang-format off
enum Action : uint16 { kLeave = 302, kTake = 304 };

const VelmoraRoom kRoom{
    .number = 6280,
    .entry = {1023, 500},
    .hotspots = {
        {1, {1023, 500}, 3, 301, kLeave, 0, 3, {1023, 0}, 5},
        {2, {662, 546}, 7, 303, kTake, 0, 1, {597, 512}},           // the gift
        {3, {662, 546}, 7, 305, 306, 0, 0, {597, 512}},             // the place it came from
    },
    .lines = {{301, 1, 0}, {303, 2, 0}, {305, 4, 0}, {306, 5, 0}, {307, 6, 0}},
    .itemUses = {{TownItem::kGiftForKevin, 3, 307, 0}},
    .lights = {{100, 100, 100}, {90, 80, 80}},
    .heights = {{0.47738692f, 169.04523f}},
    .walkArea = {.minX = 662},
    .ambience = {.mode = Ambience::kLoop, .cue = 30, .restart = true, .effects = {{38, 128, 1, true}}},
};
// clang-format on

struct Scene6280 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  void runCustomEntrySequence() override {
    walkTo({850, 504}, 5, Walk::kStraight);
    if (town.room6280IntroSeen) return;
    then([this] { say(0, 0); });
    then([this] {
      face(kFacingPlayer);
      say(0, 1);
      town.room6280IntroSeen = 1;
    });
  }

  void applyCustomBackgroundPatches() override {
    if (town.melodyAccepted) applyPatch(town.item13Taken ? 5 : 4);
  }

  void applyCustomHotspotState(RoomMap &map) override {
    const bool open = town.melodyAccepted;
    const bool taken = town.item13Taken;
    map.hotspot(2, open && !taken ? 2 : 0);
    map.hotspot(3, open ? 3 : 0);
    map.hotspot(4, !open ? 0 : taken ? 3 : 2);
  }

  bool dispatchCustomSceneAction(uint16 action) override {
    switch (action) {
    case kLeave: leaveRoom(6290); return true;
    case kTake:
      say(3, 0);
      then([this] {
        _audio.playMusicEffect(39, 255, 0);
        face(kFacingPlayer);
        take(TownItem::kGiftForKevin, town.item13Taken);
        say(3, 1);
      });
      return true;
    }
    return false;
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6280{kRoom, &createVelmoraRoom<Scene6280>, {}};

}  // namespace Kestravel::Velmora
