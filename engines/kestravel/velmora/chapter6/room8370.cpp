// The hotel in the finale, on two floors. Sushi lets the player in, who treats the jail's find and takes a key.
#include "velmora/chapter4/hotel.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/inventory/finale_items.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

// clang-format off
enum Spot : uint8 {
    // The order of the numbers counts, because applyCustomHotspotState() passes a first and a last
    // id: upstairs kStreetDoor to kKeySpot covers 1 to 6, and downstairs kUpperOfficeDoor to
    // kWayDown covers 8 to 10.
    kStreetDoor = 1, kOfficeDoor = 2, kTreatingSpot = 4, kKeySpot = 6, kKnockingSpot = 7, kUpperOfficeDoor = 8,
    kUpperObject = 9, kWayDown = 10, kLastOnGround = 11,
};
// clang-format on
enum Cue : uint16 { kAtDoor = 0, kTakingKey = 10, kTreating = 19, kWatchingCar = 30, kFetching = 31 };
enum Patch : uint16 { kUpperObjectGone = 8, kKeyGone = 9 };
constexpr Speaker kSushi = kPartner;
constexpr uint8 kKnocksToAnswer = 5;
constexpr Clip kSushiClip{4, 94}, kLongLoop{6, 97}, kTreatingClip{7, 38}, kAtWindow{10, 13};  // chunk, frames
constexpr Common::Point kFootOfStairs{775, 466}, kInHall{1150, 648}, kWindow{1165, 345};

enum SushiState : uint8 { kBusy, kPausing, kStill, kResuming };
// Rows stand in the order of SushiState and give a first frame, a last frame and weighted
// successors. From kBusy the odds are 2 to 1 for another round; kStill holds frame 93 and repeats
// at 19 to 1, so a pause lasts 20 rounds on average.
constexpr FigureState kSushiIdle[] = {
    {55, 80, {{kBusy, 2}, {kPausing, 1}}},
    {80, 93, {{kStill, 1}}},
    {93, 93, {{kStill, 19}, {kResuming, 1}}},
    {92, 80, {{kBusy, 1}}},
};

// One scene plays both floors, and the saved _upstairs flag chooses between them for hotspots,
// walking range, view offset and the player's size. Scripts queue their steps: walks, lines and
// clips take turns, and then() holds back state changes until the steps before it are over.
struct Scene8370 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describeHotel(8370);
    room.hotspots = {
      {.id = kStreetDoor, .walk = kHotelStreetDoor, .facing = kUpRight, .lookAt = {1374, 626}, .cursor = kExitUpRight,
       .look = says(1), .use = {kWalk, runs(&Scene8370::leaveForStreet)}},
      {.id = kOfficeDoor, .walk = kFootOfStairs, .lookAt = {1006, 656}, .cursor = kExitUpLeft,
       .look = says(2), .use = {kAtOnce, runs(&Scene8370::goToOffice, Place::kOffice)}},
      {.id = 3, .lookAt = {828, 695},
       .look = says(3), .use = says(4)},
      {.id = kTreatingSpot, .walk = {423, 664}, .facing = kUp, .lookAt = {424, 653},
       .look = says(5), .use = saysOneOf(6, {0, 1})},
      {.id = 5, .lookAt = {424, 653},
       .look = saysOneOf(7, {0, 1}), .use = runs(&Scene8370::tryScenery)},
      {.id = kKeySpot, .walk = {467, 678}, .facing = kUpRight, .lookAt = {504, 645},
       .look = says(9), .use = {kWalkAndFace, runs(&Scene8370::takeKey)}},
      {.id = kKnockingSpot, .walk = {757, 716}, .facing = kUp, .lookAt = {757, 716},
       .look = runs(&Scene8370::lookBeforeKnocking), .use = {kWalkAndFace, runs(&Scene8370::knock)}},
      {.id = kUpperOfficeDoor, .walk = {920, 345}, .facing = kUpLeft, .cursor = kExitUpLeft,
       .look = says(13), .use = {kWalkAndFace, leavesTo(Place::kOfficeFromUpstairs)}},
      {.id = kUpperObject, .walk = {1124, 348}, .facing = kUpRight, .lookAt = {1138, 336},
       .look = runs(&Scene8370::lookAtUpperObject), .use = {kWalkAndFace, says(15)}},
      {.id = kWayDown, .lookAt = {965, 616}, .cursor = kExitDownRight,
       .look = says(16), .use = {kAtOnce, runs(&Scene8370::goDown)}},
      {.id = kLastOnGround, .walk = {828, 710}, .facing = kUp, .lookAt = {828, 695},
       .look = {kWalkAndFace, says(17)}, .use = says(18)},
    };
    room.itemUses = {
      {.items = {kJailFind}, .on = kTreatingSpot, .use = {kWalkAndFace, runs(&Scene8370::treatFind)}},
      {.items = {kTrailerKey}, .on = kTreatingSpot, .use = says(20)},
    };
    room.heights.insert(room.heights.begin(), {.base = 175, .where = {.maxY = 623}});
    room.depth[2] = 425;
    room.loops.insert(room.loops.begin(), kLongLoop);
    room.clips = {kSushiClip, kTreatingClip, kAtWindow};
    room.ambience = {.effects = {{.cue = 39, .volume = 77, .channel = 2}}};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    switch (enteredAs()) {
    case Place::kFinaleHotelFromOffice: return comeDown({715, 437}, kRight);
    case Place::kFinaleHotelUpstairsFromOffice: return changeFloor(true, {1077, 349});
    case Place::kFinaleHotelUpstairsFromDidir: return fetchUpperObject();
    case Place::kFinaleHotelUpstairsForCar: return lookOutForCar();
    case Place::kFinaleHotelUpstairsFromCar: return hurryToSushi();
    default: return comeFromStreet();
    }
  }

  void comeFromStreet() {
    changeFloor(false, kHotelStreetDoor);
    face(kDownLeft);
    // Tested before the first visit, so waiting findings win. The office then turns the state into
    // kFindingsTold, which ends this case.
    if (finale.deskItemState == kFindingsReady) return meetSushi(2, Place::kOfficeForFindings);
    if (!finale.sushiLetIn) return meetSushi(0, Place::kOffice);
    walkTo({1250, 716}, kDownLeft, Walk::kLoaded);
  }

  // Sushi speaks the given line and the player the next one, so callers pass the first of a pair:
  // 0 and 1 on the first visit, 2 and 3 when findings wait.
  void meetSushi(uint8 line, Place::Id office) {
    _sushiAtDoor = true;
    say(kAtDoor, line, kSushi);
    walkTo({1160, 701}, kUpLeft, Walk::kLoaded);
    then([this, line] {
      say(kAtDoor, line + 1);
      // Ends at frame 55, where the kBusy row of kSushiIdle begins, so she passes into her idle
      // movement without a jump.
      play(kSushiClip, {{6, 55}}).showActor();
    });
    then([this, office] {
      _sushiAtDoor = false;
      finale.sushiLetIn = 1;
      goToOffice(office);
    });
  }

  void goToOffice(Place::Id office) {
    walkTo(kFootOfStairs, kLeft, Walk::kLoaded);
    leaveRoom(office);
  }

  void goDown() {
    walkTo({702, 340}, kDownRight, Walk::kLoaded);
    then([this] { comeDown(kFootOfStairs, kDownRight); });
  }

  void comeDown(Common::Point from, Facing facing) {
    changeFloor(false, from);
    walkTo(kInHall, facing, Walk::kLoaded);
  }

  void leaveForStreet() {
    // While the state is kJustHandedOver, the office shows the item on the desk and puts off the
    // talk about it. Going out by this door ends both.
    if (finale.item13WithSushi == kJustHandedOver) finale.item13WithSushi = kLeftWithSushi;
    leaveRoom(Place::kFinaleMainStreetFromHotel);
  }

  void tryScenery() {
    say(7, 1);
    say(8, _inventory.contains(kNeverFound) ? 1 : 0);
  }

  void takeKey() { pickUp(kTakingKey, kTrailerKey, _keyTaken); }

  void lookBeforeKnocking() { say(11, finale.knockCount ? 1 : 0); }

  void knock() {
    playSound(37);
    // The fifth knock is answered. The count then restarts at 1 and not 0, so four more knocks
    // bring the next answer, and lookBeforeKnocking() still sees that he has knocked.
    if (++finale.knockCount < kKnocksToAnswer) return;
    finale.knockCount = 1;
    say(12, random(1), kPartner);
  }

  void treatFind() {
    VelmoraSaveState::FinaleItems &items = _inventory.finale();
    if (!items.item19And20Tried) return say(kTreating, 0);
    if (items.item20Done) return say(kTreating, mediumProven(finale) ? 6 : 5);
    say(kTreating, 1);
    play(kTreatingClip);
    then([this] {
      say(kTreating, 2);
      hold(kTreatingClip, 37);
    });
    wait(3000);
    then([this] {
      say(kTreating, 3);
      play(kTreatingClip, {{37, 0}}).speech(DuringSpeech::kFrozen);
    });
    // items refers to data held by the inventory, so the capture stays good after treatFind() has
    // returned.
    then([this, &items] {
      items.item19State = kFindTreated;
      say(kTreating, 4);
    });
  }

  void lookAtUpperObject() {
    say(14, 0);
    // Moves on from kUntouched alone, so looking can't undo kTaken. fetchUpperObject() picks its
    // line by this state.
    if (_upperObject == kUntouched) _upperObject = kExamined;
  }

  void fetchUpperObject() {
    changeFloor(true, {1137, 348});
    face(kUp);
    say(kFetching, _upperObject == kUntouched ? 1 : 0);
    then([this] {
      _upperObject = kTaken;
      // Has to follow the new state, which the patch and the hotspot map read.
      rebuild();
      leaveRoom(Place::kFinaleDidirsPlaceFromHotel);
    });
  }

  void standAtWindow(uint8 line) {
    changeFloor(true, kWindow);
    face(kUpRight);
    say(kWatchingCar, line);
  }

  void lookOutForCar() {
    standAtWindow(0);
    play(kAtWindow);
    leaveRoom(Place::kFinaleMainStreetForCar);
  }

  void hurryToSushi() {
    playSound(68);
    standAtWindow(1);
    play(kAtWindow, {{12, 0}}).speech(DuringSpeech::kFrozen);
    then([this] {
      say(kWatchingCar, 2);
      walkTo({655, 238}, kUpLeft, Walk::kLoaded);
      leaveRoom(Place::kOfficeFromCar);
    });
  }

  void applyCustomBackgroundPatches() override {
    if (_upperObject == kTaken) applyPatch(kUpperObjectGone);
    if (_keyTaken) applyPatch(kKeyGone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (_upstairs) {
      map.keepZones(11, 12);
      map.hotspots(kStreetDoor, kKeySpot, kWayDown);
      map.hotspot(kLastOnGround, kWayDown);
      if (_upperObject == kTaken) map.hotspot(kUpperObject, kNoHotspot);
    } else {
      map.keepZones(2, 7);
      map.blockZones({4});
      map.hotspots(kUpperOfficeDoor, kWayDown, kNoHotspot);
      if (_keyTaken) map.hotspot(kKeySpot, kNoHotspot);
    }
  }
  bool adjustCustomWalkTargetToFloorMask(Common::Point &target) const override {
    // Bounds x by floor: upstairs a target at x 900 becomes 1077, while downstairs it stays as it
    // is.
    target = (_upstairs ? Area{.minX = 1077, .maxX = 1297} : Area{.minX = 275, .maxX = 1306}).nearest(target);
    return false;
  }
  int sceneViewportYOffset() const override { return _upstairs ? 0 : 200; }
  void setupActorDepth(std::array<int16, 9> &lines) const override {
    if (_upstairs && actor().y > 320) lines[6] = 800;
  }
  float actorHeight() const override {
    // The formulas hold for the upper floor at y up to 420. Right of x 1171 the height grows with
    // x, from about 99 to 170 at x 1297, so it joins the flat 100 used to the left of it. Up to y
    // 340 it grows as y falls: about 132 at 340 and 175 at 238.
    if (!_upstairs || actor().y > 420) return VelmoraRoomScene::actorHeight();
    if (actor().x > 1171) return 0.56f * actor().x - 556.32f;
    return actor().y <= 340 ? -0.42452830f * actor().y + 276.03775f : 100;
  }

  void advanceCustomGameplayLoop(uint32) override {
    if (!_sushiAtDoor) _sushi.update(now(), _random);
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    // While her clip plays as a room animation she is drawn already, and a second figure would
    // appear with it.
    if (front || (playing(kSushiClip) && drawingRoomAnimation())) return;
    drawClip(surface, kSushiClip, _sushiAtDoor ? mouthOf(kSushi) % kMouths : _sushi.frame());
  }

  // These are bound to saved state, so writing to them is what records the change.
  uint8 &_upstairs = _state.upperFloor, &_upperObject = finale.upperObjectState, &_keyTaken = finale.item21Taken;
  Figure _sushi{kSushiIdle};
  bool _sushiAtDoor = false;
};

}  // namespace

// Without extern, a const at namespace scope would have internal linkage and be out of reach for
// other source files. The places listed are those with a case in runCustomEntrySequence(), and the
// two lists must agree.
extern const VelmoraRoomEntry kVelmoraRoom8370{
    Scene8370::describe(),
    &createVelmoraRoom<Scene8370>,
    {Place::kFinaleHotelFromOffice, Place::kFinaleHotelUpstairsFromOffice, Place::kFinaleHotelUpstairsFromDidir,
     Place::kFinaleHotelUpstairsForCar, Place::kFinaleHotelUpstairsFromCar}};

}  // namespace Kestravel::Velmora
