// The jail. A search turns up the aid for the safe and half of Didir's gift, each once it is needed.
#include "velmora/chapter4/jail.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

struct Scene6210 final : Jail {
  using Jail::Jail;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(6210, {
      .leave = leavesTo(Place::kBackDoorRoomFromJail),
      .search = runs(&Scene6210::search),
      .toRightSpot = Walk::kStraight,
    });
    room.ambience = {.mode = Ambience::kLoop, .cue = kJailMusic, .volume = 191};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    Jail::runCustomEntrySequence();
    // Being in the jail implies a known and open back door; room 6200 then draws it open and skips
    // its remark.
    town.backDoorNoticed = town.backDoorOpen = 1;
  }

  void search() {
    look(kSearching, town.backRoomSearched);
    then([this] { play(kSearchClip, {{0, kReachingIn}}); });
    // Holds the reach for sixteen steps while the two sounds start at positions 0 and 8.
    then([this] { play(kSearchClip, {times(16, {kReachingIn})}).sound(0, 60).sound(8, 61, 204); });
    then([this] { endSearch(); });
  }

  void endSearch() {
    // Each find waits until it is needed: the half, for one, until the gift state that room 6090
    // changes is not zero.
    const bool aid = town.item7Findable && !town.item7Found, half = town.didirItemState && !town.item8Found;
    if (aid) find(kDialAid, town.item7Found, 3);
    // Queued, so that when both turn up in one search the second follows the first one's line.
    if (half) then([this] { find(kOtherHalfOfDidirsGift, town.item8Found, 4); });
    if (aid || half) return;
    findNothing();
    // Only when neither find turned up does the clip run on past the reach, behind whatever
    // findNothing has queued.
    then([this] { play(kSearchClip, {{kReachingIn, 27}}); });
  }

  void find(uint8 item, uint8 &found, uint8 line) {
    take(item, found);
    say(kSearching, line);
  }

  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    Jail::customizeHotspot(spot, item);
    if (spot.id == kHidingPlace && !item && town.backRoomSearched) spot.useVariant = "searched";
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6210{Scene6210::describe(), &createVelmoraRoom<Scene6210>, {}};

}  // namespace Kestravel::Velmora
