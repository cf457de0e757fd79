// The town's main street, with ways to six places and a strap. The first visit is a meeting that ends at the hotel.
#include "velmora/inventory/town_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

// clang-format off
enum Spot : uint8 {
    kWayToMap = 1, kWayToSaloon = 2, kHotelDoor = 3, kWayToBackDoor = 4, kWayUp = 6, kWayToBoiler = 7, kStrapSpot = 8,
    kUpperWayToMap = 9,
};
// clang-format on
enum Cue : uint16 { kMeeting = 0, kFreeingStrap = 11 };
enum Sound : uint16 { kMeetingSound = 11, kStrapSound = 17 };
constexpr Speaker kStranger = kPartner;
constexpr Clip kStrangerClip{7, 170}, kPlayerMeeting{8, 45}, kMeetingExtra{9, 60}, kAtStrap{10, 22};  // chunk, frames
constexpr Common::Point kAtHotel{125, 441};
const Ambience kNewTune{.mode = Ambience::kLoop, .cue = 12, .cues = 5, .restart = true};

struct Scene6220 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 6220,
      .entry = {188, 599},
      .hotspots = {
        {.id = kWayToMap, .walk = {188, 599}, .facing = kDownLeft, .lookAt = {188, 599}, .cursor = kExitDownLeft,
         .look = says(1), .use = {kWalk, leavesTo(Place::kTownMap)}},
        {.id = kWayToSaloon, .walk = {778, 512}, .facing = kDownRight, .lookAt = {778, 512}, .cursor = kExitDownRight,
         .look = says(2), .use = {kWalkAndFace, leavesTo(Place::kSaloonStreet)}},
        {.id = kHotelDoor, .walk = kAtHotel, .facing = kUpLeft, .lookAt = {79, 399}, .cursor = kExitUpLeft,
         .look = says(3), .use = {kWalkAndFace, leavesTo(Place::kHotel)}},
        {.id = kWayToBackDoor, .walk = {388, 284}, .facing = kUpLeft, .lookAt = {388, 284}, .cursor = kExitUpLeft,
         .look = says(4), .use = {kWalkAndFace, leavesTo(Place::kBackDoorRoom)}},
        {.id = 5, .walk = {574, 242}, .facing = kUpLeft, .lookAt = {526, 216}, .cursor = kExitUpLeft,
         .look = says(5), .use = {kWalkAndFace, says(6)}},
        {.id = kWayUp, .walk = {647, 198}, .lookAt = {646, 195}, .cursor = kExitUpLeft,
         .look = says(7), .use = {kWalk, leavesTo(Place::kUpperStreet)}},
        {.id = kWayToBoiler, .walk = {722, 192}, .facing = kUp, .lookAt = {722, 192}, .cursor = kExitUpRight,
         .look = says(8), .use = {kWalkAndFace, leavesTo(Place::kBoilerStreet)}},
        {.id = kStrapSpot, .walk = {293, 350}, .facing = kUpLeft, .lookAt = {285, 340},
         .look = {kWalkAndFace, runs(&Scene6220::lookAtStrap)}, .use = runs(&Scene6220::tryStrap)},
        {.id = kUpperWayToMap, .walk = {722, 192}, .lookAt = {722, 192}, .cursor = kExitUpRight,
         .look = says(1, 1), .use = {kWalk, leavesTo(Place::kTownMap)}},
      },
      .itemUses = {{.items = {kStrapTool}, .on = kStrapSpot, .use = {kWalkAndFace, runs(&Scene6220::freeStrap)}}},
      .entrances = {
        {.as = Place::kMainStreet,             .from = {188, 599}, .to = {275, 530}, .facing = kUpRight},
        {.as = Place::kMainStreetFromSaloon,   .from = {778, 512}, .to = {686, 474}, .facing = kUpLeft},
        {.as = Place::kMainStreetFromHotel,    .from = {147, 460}, .to = {209, 527}, .facing = kDownRight},
        {.as = Place::kMainStreetFromBackDoor, .from = {420, 297}, .to = {470, 330}, .facing = kDownRight},
        {.as = Place::kMainStreetFromAbove,    .from = {647, 197}, .to = {652, 209}, .facing = kDownRight},
        {.as = Place::kMainStreetFromBoiler,   .from = {718, 194}, .to = {718, 194}, .facing = kDownLeft},
      },
      .lights = {{100, 100, 100}, {95, 90, 70}, {75, 70, 50}, {55, 50, 30}},
      .heights = {{.perY = 0.19483568f, .base = -11.706573f}},
      .depth = {263, 195, 490, 396, 227, 247, 599, 322, 599},
      .clips = {kStrangerClip, kPlayerMeeting, kMeetingExtra, kAtStrap},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    if (!town.streetEncounterSeen) meetStranger();
  }

  void meetStranger() {
    then([this] { say(kMeeting, 0); });
    then([this] {
      play(kStrangerClip, {{0, 111}})
          .over(kMeetingExtra, {times(45, {59}), {0, 59}})
          .over(kPlayerMeeting, {times(45, {0}), {0, 33}})
          .sound(45, kMeetingSound)
          .at(79, [this] { say(kMeeting, 1); })
          .speech(DuringSpeech::kRuns);
    });
    then([this] {
      hold(kStrangerClip, 113).lips(12, kStranger).over(kMeetingExtra, {{59}}).over(kPlayerMeeting, {{33}});
      talk(kMeeting, {2, 4}, kStranger);
    });
    then([this] { play(kStrangerClip, {{125, 169}}).over(kMeetingExtra, {{59}}).over(kPlayerMeeting, {{33, 44}}); });
    then([this] {
      town.streetEncounterSeen = 1;
      walkTo(kAtHotel, kUpLeft, Walk::kStraight);
      leaveRoom(Place::kHotel);
    });
  }

  void lookAtStrap() {
    say(9, town.strapState);
    if (town.strapState == kUntouched) town.strapState = kExamined;
  }

  void tryStrap() { say(10, town.strapState == kExamined ? 0 : 1); }

  void freeStrap() {
    if (town.strapState != kExamined) return sayStock(kNoReason);
    say(kFreeingStrap, 0);
    then([this] { play(kAtStrap, {{0}, {0, 21}, {20, 0}}).sound(22, kStrapSound); });
    then([this] {
      _inventory.select(0);
      take(kStrap, town.strapState, kTaken);
      say(kFreeingStrap, 1);
    });
  }

  void applyCustomHotspotState(RoomMap &map) override { map.keepZones(2, 4); }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id != kStrapSpot) return;
    const bool noticed = town.strapState == kExamined;
    if (!noticed) spot.use.approach = kTurn;
    if (noticed && !item) spot.use.approach = kWalkAndFace;
    if (noticed && (!item || item == kStrapTool)) spot.lookVariant = spot.useVariant = "strap";
  }
  const Ambience &ambience() const override {
    return entering() && enteredAs() == Place::kMainStreetFromBackDoor ? kNewTune : descriptor().ambience;
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6220{
    Scene6220::describe(),
    &createVelmoraRoom<Scene6220>,
    {Place::kMainStreetFromSaloon, Place::kMainStreetFromHotel, Place::kMainStreetFromBackDoor,
     Place::kMainStreetFromAbove, Place::kMainStreetFromBoiler}};

}  // namespace Kestravel::Velmora
