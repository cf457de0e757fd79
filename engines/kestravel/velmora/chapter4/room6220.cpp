// The town's main street, with ways to six places and a strap. The first visit is a meeting that ends at the hotel.
#include "velmora/chapter4/main_street.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

constexpr uint8 kUpperWayToMap = 9;
enum Cue : uint16 { kMeeting = 0, kFreeingStrap = 11 };
enum Sound : uint16 { kMeetingSound = 11, kStrapSound = 17 };
constexpr Speaker kStranger = kPartner;
constexpr Clip kStrangerClip{7, 170}, kPlayerMeeting{8, 45}, kMeetingExtra{9, 60}, kAtStrap{10, 22};  // chunk, frames
const Ambience kNewTune{.mode = Ambience::kLoop, .cue = kFirstTownTune, .cues = kTownTunes, .restart = true};

struct Scene6220 final : MainStreet {
  using MainStreet::MainStreet;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(6220, {
      .toMap = leavesTo(Place::kTownMap),
      .toSaloon = leavesTo(Place::kSaloonStreet),
      .toHotel = leavesTo(Place::kHotel),
      .toBackDoor = leavesTo(Place::kBackDoorRoom),
      .up = leavesTo(Place::kUpperStreet),
      .toBoiler = leavesTo(Place::kBoilerStreet),
      .lookAtStrap = runs(&Scene6220::lookAtStrap),
      .useStrap = runs(&Scene6220::tryStrap),
      .upperWayToMap = kUpperWayToMap,
    });
    room.itemUses = {{.items = {kStrapTool}, .on = kStrapSpot, .use = {kWalkAndFace, runs(&Scene6220::freeStrap)}}};
    room.depth = {263, 195, 490, 396, 227, 247, 599, 322, 599};
    room.clips = {kStrangerClip, kPlayerMeeting, kMeetingExtra, kAtStrap};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // The flag is set in the last step of the meeting, the one that also leaves for the hotel.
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
      // The overlays rest on their last frames, 59 and 33, while the stranger's mouth uses twelve
      // frames from 113 on; the next step therefore resumes at 125.
      hold(kStrangerClip, 113).lips(12, kStranger).over(kMeetingExtra, {{59}}).over(kPlayerMeeting, {{33}});
      talk(kMeeting, {2, 4}, kStranger);
    });
    then([this] { play(kStrangerClip, {{125, 169}}).over(kMeetingExtra, {{59}}).over(kPlayerMeeting, {{33, 44}}); });
    then([this] {
      // Room 6130 reads this flag too, to choose what is said on looking back.
      town.streetEncounterSeen = 1;
      walkTo(kAtHotel, kUpLeft, Walk::kStraight);
      leaveRoom(Place::kHotel);
    });
  }

  void lookAtStrap() { examine(9, town.strapState); }

  void tryStrap() { say(10, town.strapState == kExamined ? 0 : 1); }

  void freeStrap() {
    // The tool works only on a strap in the examined state; one not yet noticed or already taken
    // gets a stock line.
    if (town.strapState != kExamined) return sayStock(kNoReason);
    say(kFreeingStrap, 0);
    // Frame 0 comes twice at the start, so position 22 falls on frame 21, the furthest point, and
    // the sound with it; then the clip runs back from 20.
    then([this] { play(kAtStrap, {{0}, {0, 21}, {20, 0}}).sound(22, kStrapSound); });
    then([this] {
      putItemAway();
      take(kStrap, town.strapState, kTaken);
      say(kFreeingStrap, 1);
    });
  }

  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id != kStrapSpot) return;
    const bool noticed = town.strapState == kExamined;
    // Outside the examined state a use gets only a turn. Once the strap is noticed, an empty hand
    // walks up to it, and the strap variants also apply with the right tool in hand.
    if (!noticed) spot.use.approach = kTurn;
    if (noticed && !item) spot.use.approach = kWalkAndFace;
    if (noticed && (!item || item == kStrapTool)) spot.lookVariant = spot.useVariant = "strap";
  }
  const Ambience &ambience() const override {
    // Room 6200 plays its own music, so on coming from there the town's tune is started anew, but
    // only during the entry; otherwise the descriptor's ambience holds.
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
