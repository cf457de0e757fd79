// The small room behind the musical keyboard. The accepted melody opens the place of Kevin's gift.
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

// Runs the small room where an accepted melody lays Kevin's gift open. The entry walk and a
// one-time introduction come first; takeGift() later gives the item and sets _giftTaken, a
// reference to town.item13Taken. Patch and hotspot map are both chosen from town.melodyAccepted
// and _giftTaken, so they agree on one of three conditions: closed, open with the gift, or open
// and empty.
enum Spot : uint8 { kWayOut = 1, kGiftSpot = 2, kGiftsPlace = 3, kGiftOrItsPlace = 4 };  // the last only in the mask
enum Cue : uint16 { kTakingGift = 3 };
enum Patch : uint16 { kOpenWithGift = 4, kOpenAndEmpty = 5 };
constexpr Common::Point kAtGift{662, 546}, kOnGift{597, 512};

struct Scene6280 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // The walk area starts at x 662, exactly where kAtGift lies, so the two have to move together.
    return {
      .number = 6280,
      .entry = {1023, 500},
      .hotspots = {
        {.id = kWayOut, .walk = {1023, 500}, .facing = kDownRight, .lookAt = {1023, 0}, .cursor = kExitUpRight,
         .look = says(1), .use = {kWalk, leavesTo(Place::kJoshuasPlace)}},
        {.id = kGiftSpot, .walk = kAtGift, .facing = kUpLeft, .lookAt = kOnGift,
         .look = says(2), .use = {kWalkAndFace, runs(&Scene6280::takeGift)}},
        {.id = kGiftsPlace, .walk = kAtGift, .facing = kUpLeft, .lookAt = kOnGift,
         .look = says(4), .use = says(5)},
      },
      .itemUses = {{.items = {kGiftForKevin}, .on = kGiftsPlace, .use = says(6)}},
      .lights = {{100, 100, 100}, {90, 80, 80}},
      .heights = {{.perY = 0.47738692f, .base = 169.04523f}},
      .walkArea = {.minX = 662},
      .ambience = {.mode = Ambience::kLoop, .cue = 30, .restart = true,
                   .effects = {{.cue = 38, .volume = 128, .channel = 1, .music = true}}},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    walkTo({850, 504}, kDownLeft, Walk::kStraight);
    if (town.room6280IntroSeen) return;
    then([this] { say(kArriving, 0); });
    then([this] {
      tellViewer(kArriving, 1);
      town.room6280IntroSeen = 1;
    });
  }

  void takeGift() {
    say(kTakingGift, 0);
    then([this] {
      _audio.playMusicEffect(kFindTune, 255, 0);
      face(kDown);
      take(kGiftForKevin, _giftTaken);
      say(kTakingGift, 1);
    });
  }

  void applyCustomBackgroundPatches() override {
    if (town.melodyAccepted) applyPatch(_giftTaken ? kOpenAndEmpty : kOpenWithGift);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    // Clears the ids from 2 to 4 as a range, so the three gift values of Spot must stay next to
    // each other.
    if (!town.melodyAccepted) return map.hotspots(kGiftSpot, kGiftOrItsPlace, kNoHotspot);
    if (_giftTaken) map.hotspot(kGiftSpot, kNoHotspot);
    // The shared area 4 answers as the gift until it is taken and as its place afterwards, when id
    // 2 has been dropped.
    map.hotspot(kGiftOrItsPlace, _giftTaken ? kGiftsPlace : kGiftSpot);
  }

  uint8 &_giftTaken = town.item13Taken;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6280{Scene6280::describe(), &createVelmoraRoom<Scene6280>, {}};

}  // namespace Kestravel::Velmora
