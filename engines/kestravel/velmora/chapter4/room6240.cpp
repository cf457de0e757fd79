// The saloon, with a pot. A search of its corner finds the tool for the strap, and later half of Didir's gift.
#include "velmora/chapter4/saloon.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

// Runs the saloon scene on top of Saloon: an entry walk, a pot to pick up and a corner that can be
// looked at or searched. The corner's progress lives in town.searchState and goes from untouched
// to examined to taken; lookAtCorner() and searchCorner() both bring it to examined, and rummage()
// then hands out the tool. A second find in the same corner depends on Didir's state instead and
// has its own flag.
constexpr uint8 kPotSpot = 3, kKnownCornerName = 10;
constexpr uint16 kTakingPot = 4, kSearchSound = 15;

struct Scene6240 final : Saloon {
  using Saloon::Saloon;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(6240, {
      .street = Place::kSaloonStreetFromSaloon,
      .fromWorkshop = Place::kSaloonFromWorkshop,
      .lookAtPassage = says(2),
      .usePassage = runs(&Saloon::goThroughPassage, Place::kWorkshop, 80),
      .lookAtCorner = runs(&Scene6240::lookAtCorner),
      .searchCorner = runs(&Scene6240::searchCorner),
      .triedItems = {16, kDevicePart},
    });
    room.hotspots.push_back({.id = kPotSpot, .walk = {504, 452}, .facing = kUpRight, .lookAt = {567, 418},
                             .look = {kWalkAndFace, says(3)}, .use = {kWalkAndFace, runs(&Scene6240::takePot)}});
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    if (enteredAs() == Place::kSaloonFromWorkshop) return;
    if (town.room6240IntroSeen) return walkTo(kInside, kUpRight);
    walkTo(kInside, kDownRight);
    then([this] {
      town.room6240IntroSeen = 1;
      say(kArriving, 0);
    });
  }

  void takePot() { pickUp(kTakingPot, kPot, town.item21Taken); }

  void lookAtCorner() {
    if (_corner != kUntouched) return say(kAboutCorner, 3);
    say(kAboutCorner, 0);
    goIntoCorner();
    then([this] { say(kAboutCorner, 1); });
    then([this] { comeOutOfCorner(); });
    then([this] {
      say(kAboutCorner, 2);
      _corner = kExamined;
    });
  }

  void searchCorner() {
    if (_corner == kUntouched) say(kAboutCorner, 0);
    goIntoCorner();
    // The early return ends just this step; rummaging and coming out still follow. An untouched
    // corner is set to examined here, before rummage() looks at it, so a first search can already
    // yield the tool.
    then([this] {
      if (_corner != kUntouched) return;
      monologue(kAboutCorner, {1, 2});
      _corner = kExamined;
    });
    then([this] { rummage(); });
    then([this] { comeOutOfCorner(); });
  }

  void rummage() {
    playSound(kSearchSound);
    const bool tool = _corner == kExamined, gift = town.didirItemState == kGiftWanted && !town.item27Taken;
    if (tool) find(kStrapTool, 0, _corner, kTaken);
    if (gift) find(kHalfOfDidirsGift, 2, town.item27Taken, 1);
    if (!tool && !gift) say(kSearching, 4);
  }

  void find(uint8 item, uint8 firstLine, uint8 &state, uint8 value) {
    then([=, this] { say(kSearching, firstLine); });
    // state is captured by reference, unlike the rest, because take() has to change the caller's
    // variable. The step can run after find() has returned, so state must refer to lasting storage
    // such as town, not to a local.
    then([=, this, &state] {
      take(item, state, value);
      say(kSearching, firstLine + 1);
    });
  }

  void applyCustomBackgroundPatches() override {
    if (town.item21Taken) applyPatch(kPotGonePatch);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    Saloon::applyCustomHotspotState(map);
    if (town.item21Taken) map.hotspot(kPotSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    Saloon::customizeHotspot(spot, item);
    if (spot.id == kCornerSpot && _corner != kUntouched) spot.name = kKnownCornerName;
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front) drawClip(surface, kBackdrop, 0);
  }

  uint8 &_corner = town.searchState;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6240{
    Scene6240::describe(), &createVelmoraRoom<Scene6240>, {Place::kSaloonFromWorkshop}};

}  // namespace Kestravel::Velmora
