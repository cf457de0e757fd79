// The town's main street, with ways to six places and a strap. The first visit is a meeting that ends at the hotel.
#include "velmora/inventory/town_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

// clang-format off
enum Action : uint16 {
    kToMap = 302, kToSaloonStreet = 304, kToHotel = 306, kToBackDoorRoom = 308, kToUpperStreet = 312,
    kToBoilerStreet = 314, kLookAtStrap = 315, kUseStrap = 316, kFreeStrap = 317, kToMapUphill = 319,
};
constexpr Clip kStranger{7, 170}, kPlayerMeeting{8, 45}, kMeetingExtra{9, 60}, kFreeingStrap{10, 22};
constexpr uint16 kFromBackDoorRoom = 6223;
constexpr uint8 kStrapSpot = 8;
constexpr Common::Point kHotelDoor{125, 441};

const VelmoraRoom kRoom{
    .number = 6220,
    .entry = {188, 599},
    .hotspots = {
        {1, {188, 599}, 5, 301, kToMap, 0, 3, {188, 599}, 7},
        {2, {778, 512}, 3, 303, kToSaloonStreet, 0, 1, {778, 512}, 6},
        {3, kHotelDoor, 7, 305, kToHotel, 0, 1, {79, 399}, 4},
        {4, {388, 284}, 7, 307, kToBackDoorRoom, 0, 1, {388, 284}, 4},
        {5, {574, 242}, 7, 309, 310, 0, 1, {526, 216}, 4},
        {6, {647, 198}, 0, 311, kToUpperStreet, 0, 3, {646, 195}, 4},
        {7, {722, 192}, 0, 313, kToBoilerStreet, 0, 1, {722, 192}, 5},
        {kStrapSpot, {293, 350}, 7, kLookAtStrap, kUseStrap, 1, 0, {285, 340}},
        {9, {722, 192}, 0, 318, kToMapUphill, 0, 3, {722, 192}, 5},
    },
    .lines = {{301, 1, 0}, {303, 2, 0}, {305, 3, 0}, {307, 4, 0}, {309, 5, 0}, {310, 6, 0}, {311, 7, 0}, {313, 8, 0},
              {318, 1, 1}},
    .itemUses = {{TownItem::kStrapTool, kStrapSpot, kFreeStrap, 1}},
    .lights = {{100, 100, 100}, {95, 90, 70}, {75, 70, 50}, {55, 50, 30}},
    .heights = {{0.19483568f, -11.706573f}},
    .depth = {263, 195, 490, 396, 227, 247, 599, 322, 599},
    .clips = {kStranger, kPlayerMeeting, kMeetingExtra, kFreeingStrap},
};

constexpr Entrance kEntrances[] = {
    {{188, 599}, {275, 530}, 1},  // from the map
    {{778, 512}, {686, 474}, 7},  // from the saloon street
    {{147, 460}, {209, 527}, 3},  // from the hotel
    {{420, 297}, {470, 330}, 3},  // from the room with the back door
    {{647, 197}, {652, 209}, 3},  // from the upper street
    {{718, 194}, {718, 194}, 5},  // from the boiler street
};

const Ambience kNewTune{.mode = Ambience::kLoop, .cue = 12, .cues = 5, .restart = true};
// clang-format on

struct Scene6220 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  void runCustomEntrySequence() override {
    walkIn(kEntrances[enteredAs() - kRoom.number]);
    if (!town.streetEncounterSeen) meetStranger();
  }

  const Ambience &ambience() const override {
    return entering() && enteredAs() == kFromBackDoorRoom ? kNewTune : kRoom.ambience;
  }

  void applyCustomHotspotState(RoomMap &map) override { map.keepZones(2, 4); }

  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id != kStrapSpot) return;
    const bool noticed = town.strapState == kExamined;
    if (!noticed) spot.useApproach = 0;
    if (noticed && !item) spot.useApproach = 1;
    if (noticed && (!item || item == TownItem::kStrapTool)) spot.lookVariant = spot.useVariant = "strap";
  }

  bool dispatchCustomSceneAction(uint16 action) override {
    switch (action) {
    case kToMap:
    case kToMapUphill: leaveRoom(6350); break;
    case kToSaloonStreet: leaveRoom(6180); break;
    case kToHotel: leaveRoom(6370); break;
    case kToBackDoorRoom: leaveRoom(6200); break;
    case kToUpperStreet: leaveRoom(6190); break;
    case kToBoilerStreet: leaveRoom(6260); break;
    case kUseStrap: say(10, town.strapState == kExamined ? 0 : 1); break;
    case kFreeStrap: town.strapState == kExamined ? freeStrap() : sayStatic(25, 0); break;
    case kLookAtStrap:
      say(9, town.strapState);
      if (town.strapState == kUntouched) town.strapState = kExamined;
      break;
    default: return false;
    }
    return true;
  }

  void meetStranger() {
    then([this] { say(0, 0); });
    then([this] {
      play(kStranger, {{0, 112}})
          .over(kMeetingExtra, {{59, 59, 45}, {0, 59}})
          .over(kPlayerMeeting, {{0, 0, 45}, {0, 33}})
          .sound(45, 11)
          .at(79, [this] { say(0, 1); })
          .speech(DuringSpeech::kRuns);
    });
    then([this] {
      hold(kStranger, 113).lips(12, 1).over(kMeetingExtra, {{59}}).over(kPlayerMeeting, {{33}});
      talk(0, 2, 4, 1);
    });
    then([this] { play(kStranger, {{125, 169}}).over(kMeetingExtra, {{59}}).over(kPlayerMeeting, {{33, 44}}); });
    then([this] {
      town.streetEncounterSeen = 1;
      walkTo(kHotelDoor, 7, Walk::kStraight);
      execute(kToHotel);
    });
  }

  void freeStrap() {
    say(11, 0);
    then([this] { play(kFreeingStrap, {{0}, {0, 21}, {20, 0}}).sound(22, 17); });
    then([this] {
      _inventory.select(0);
      take(TownItem::kStrap, town.strapState, kTaken);
      say(11, 1);
    });
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6220{kRoom, &createVelmoraRoom<Scene6220>, {6221, 6222, 6223, 6224, 6225}};

}  // namespace Kestravel::Velmora
