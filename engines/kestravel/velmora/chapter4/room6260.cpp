// The street above the boiler room. Its tank is filled by the bucket; the blast uncovers the key of the back door.
#include "velmora/chapter4/boiler_street.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace Boiler;
using namespace TownItem;

// Runs the street over the boiler room: climbing down and up, filling the tank by bucket, the
// blast and the key it uncovers. runCustomEntrySequence() sorts the ways in; the one for the blast
// shows it and passes on kBoilerRoomFromBlast as the next place. _stage refers to
// town.steamBlastStage, which holds both the progress of the blast and what has become of the key,
// so showBlast(), lookAtKey() and takeKey() work on one value.
enum Cue : uint16 { kPouring = 12, kTryingPart = 13 };
enum Sound : uint16 { kDownSound = 20, kWaterSound = 21, kUpSound = 22, kSteamSound = 56, kBlastSound = 57 };
constexpr Clip kPouringClip{10, 43};  // chunk, frames

struct Scene6260 final : BoilerStreet {
  using BoilerStreet::BoilerStreet;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(6260, {
      .lookToStreet = says(1),
      .toStreet = leavesTo(Place::kMainStreetFromBoiler),
      .goDown = runs(&Scene6260::goDown),
      .lookAtFind = runs(&Scene6260::lookAtKey),
      .takeFind = runs(&Scene6260::takeKey),
      .lookToMap = runs(&Scene6260::lookToMap),
      .toMap = leavesTo(Place::kTownMap),
    });
    room.itemUses = {
      {.items = {kBucket}, .on = kTankSpot, .use = {kWalkAndFace, runs(&Scene6260::pourWater)}},
      {.items = {kDevicePart}, .on = kTankSpot, .use = runs(&Scene6260::tryDevicePart)},
    };
    room.clips.push_back(kPouringClip);
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    if (enteredAs() == Place::kBoilerStreetFromBelow) return climbUp(kUpSound);
    if (enteredAs() == Place::kBoilerStreetForBlast)
      return showBlast(kSteamSound, kBlastSound, _stage, Place::kBoilerRoomFromBlast);
    const bool fromMap = enteredAs() == Place::kBoilerStreetFromMap;
    standAtWayIn(fromMap);
    if (town.street6260Introduced) return;
    say(kArriving, 0);
    // fromMap is copied into the step, as the step can run after this method has returned. It
    // picks the walk that suits the side the player came in by.
    then([this, fromMap] { fromMap ? walkTo({524, 475}, kUpLeft) : walkTo({222, 435}, kUpRight); });
    then([this] {
      say(kArriving, 1);
      town.street6260Introduced = 1;
    });
  }

  void lookToMap() { say(16, town.tallViewChosen); }

  void goDown() {
    if (!town.boilerRoomVisited) say(3, 0);
    climbDown(kDownSound, Place::kBoilerRoom);
  }

  void pourWater() {
    // An empty bucket or a full tank ends here with a line. This check is what bounds the water
    // level, since the increment below has no limit of its own.
    switch (pouring(town, _inventory.town().item23Worked)) {
    case Pouring::kBucketEmpty: return say(kPouring, 0);
    case Pouring::kTankFull: return say(kPouring, 1);
    case Pouring::kFirstBucket: say(kPouring, 2); break;
    case Pouring::kAnotherBucket: say(kPouring, 3); break;
    }
    putItemAway();
    // Frames 0 to 37, 37 held for 42 more, 38 to 42, back from 19 to 1, then 0 ten times: 38 + 42
    // + 5 + 19 + 10 = 114 steps of 60 ms, about 6.8 seconds. The water is heard from position 37,
    // where frame 37 is first reached.
    play(kPouringClip, {{0, 37}, times(42, {37}), {38, 42}, {19, 1}, times(10, {0})})
        .ms(60)
        .sound(37, kWaterSound, 178);
    then([this] {
      ++town.boilerWaterLevel;
      _inventory.town().item23Worked = 0;
    });
  }

  void tryDevicePart() {
    const uint8 part = _inventory.town().item24Worked;
    if (part != kPartWorked) return say(kTryingPart, part == kPartFitted ? 1 : 0);
    say(kTryingPart, 2);
    then([this] { tellViewer(kTryingPart, town.boilerWaterLevel ? 4 : 3); });
  }

  void lookAtKey() {
    tellViewer(8, 0);
    if (_stage == kFindUncovered) _stage = kFindSeen;
  }

  void takeKey() {
    if (_stage == kFindUncovered) lookAtKey();
    then([this] {
      take(kBackDoorKey, _stage, kFindTaken);
      say(9, 0);
    });
  }

  uint8 blastStage() const override { return _stage; }

  uint8 &_stage = town.steamBlastStage;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6260{
    Scene6260::describe(),
    &createVelmoraRoom<Scene6260>,
    {Place::kBoilerStreetFromBelow, Place::kBoilerStreetForBlast, Place::kBoilerStreetFromMap}};

}  // namespace Kestravel::Velmora
