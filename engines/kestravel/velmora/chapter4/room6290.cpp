// Joshua's place. He mends his device with strap and wrench; Kevin's part starts it, and he offers his keyboard.
#include "velmora/chapter4/joshuas_device.h"
#include "velmora/chapter4/joshuas_place.h"
#include "velmora/chapter4/keyboard.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

// clang-format off
enum Spot : uint8 {
    // The values are hotspot ids. applyCustomHotspotState() turns 12 into 7 or 8 and 14 into 4 or
    // 11, as the two shared areas have no hotspot entry of their own.
    kWayBehind = 1, kWayToMap = 2, kKeyboardSpot = 3, kSwitchSpot = 4, kDeviceSpot = 5, kFindsSpot = 6,
    kBehindJoshua = 7, kJoshuaSpot = 8, kStrapSpot = 9, kWrenchSpot = 10, kMachine = 11, kStrapsPlace = 13,
    kJoshuaOrBehind = 12, kSwitchOrMachine = 14,  // these two only in the mask
};
constexpr uint8 kKnownMachineName = 14;
enum Cue : uint16 {
    kUsingDevice = 8, kSearching = 10, kTryingStrap = 19, kGreeting = 20, kGivingWrench = 20, kGivingStrap = 21,
    kWrongPart = 24, kAsks = 80, kAnswers = 90,
};
// clang-format on
enum Patch : uint16 { kStrapLying = 13, kWrenchLying = 14 };
// Used for the strap and the wrench alike; 0 means not handed over yet. The order counts, since
// drawing the device tests for kBuiltIn or more. Only the strap goes on to kReported.
enum Repair : uint8 { kHandedOver = 1, kBuiltIn = 2, kReported = 3 };
constexpr uint16 kPartNotReadyCue = 19;  // static
constexpr uint8 kZoneBehind = 3;

constexpr Clip kReachingForFinds{24, 34};  // chunk, frames
constexpr Common::Point kEastEdge{1739, 442}, kWestEdge{0, 537}, kOnDevice{1068, 422};

const Ambience kDeviceRuns{.mode = Ambience::kLoop,
                           .cue = 19,
                           .restart = true,
                           .effects = {{.cue = 78, .volume = 178, .channel = 1, .source = {1081, 200}}}};

// Carries the story at Joshua's place through several visits. Strap and wrench are handed over;
// leaving for the map with both given turns them into built-in parts, and the next arrival reports
// the repair. A finished device part then starts the device, which opens the keyboard to the
// player. Progress lives in town, while _joshua, _device and _keyboard look after what is on the
// screen. Once the melody is accepted, Joshua is no longer drawn and the way behind opens.
struct Scene6290 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describeJoshuasPlace(6290, kEastEdge);
    room.hotspots = {
      {.id = kWayBehind, .walk = kWestEdge, .facing = kDownLeft, .lookAt = {-100, 537}, .cursor = kExitDownLeft,
       .look = says(1), .use = {kWalk, leavesTo(Place::kBehindKeyboard)}},
      {.id = kWayToMap, .walk = kEastEdge, .facing = kDownRight, .lookAt = {1839, 442}, .cursor = kExitUpRight,
       .look = says(2), .use = {kWalk, runs(&Scene6290::leaveForMap)}},
      {.id = kKeyboardSpot, .walk = kBeforeJoshua, .facing = kUpLeft, .lookAt = {479, 468},
       .look = says(3), .use = {kWalkAndFace, runs(&Scene6290::askForKeyboard)}},
      {.id = kSwitchSpot, .walk = JoshuasDevice::kAtSwitch, .facing = kUpLeft, .lookAt = {612, 506},
       .look = says(5), .use = runs(&Scene6290::trySwitch)},
      {.id = kDeviceSpot, .walk = JoshuasDevice::kBeforeIt, .facing = kUp, .lookAt = kOnDevice,
       .look = runs(&Scene6290::lookAtDevice), .use = runs(&Scene6290::tryDevice)},
      {.id = kFindsSpot, .walk = {1396, 293}, .facing = kDownRight, .lookAt = {1485, 336},
       .look = says(9), .use = runs(&Scene6290::searchForFinds)},
      {.id = kBehindJoshua, .facing = kUpLeft, .lookAt = {201, 442},
       .look = runs(&Scene6290::lookBehindJoshua), .use = says(12)},
      {.id = kJoshuaSpot, .walk = kBeforeJoshua, .facing = kUpLeft, .lookAt = {293, 508}, .cursor = kTalkCursor,
       .look = saysOneOf(13, {0, 2}), .use = {kWalkAndFace, runs(&Scene6290::addressJoshua)}},
      {.id = kStrapSpot, .facing = kUpLeft, .lookAt = kOnDevice,
       .look = runs(&Scene6290::lookAtStrap), .use = says(15)},
      {.id = kWrenchSpot, .facing = kUpLeft, .lookAt = {1095, 395},
       .look = says(16), .use = says(15)},
      {.id = kMachine, .lookAt = {547, 500},
       .look = runs(&Scene6290::lookAtMachine), .use = says(18)},
      {.id = kStrapsPlace, .facing = kUpLeft, .lookAt = {669, 500},
       .look = says(26), .use = says(27)},
    };
    room.itemUses = {
      {.items = {kWrench}, .on = kDeviceSpot, .use = says(28)},
      {.items = {kWrench}, .on = kJoshuaSpot, .use = {kWalkAndFace, runs(&Scene6290::giveWrench)}},
      {.items = {kStrap}, .on = kDeviceSpot, .use = runs(&Scene6290::tryStrap)},
      {.items = {kStrap}, .on = kStrapsPlace, .use = runs(&Scene6290::tryStrap)},
      {.items = {kStrap}, .on = kJoshuaSpot, .use = {kWalkAndFace, runs(&Scene6290::giveStrap)}},
      {.items = {kDevicePartFitting}, .on = kDeviceSpot, .use = says(kWrongPart)},
      {.items = {kDevicePartFitting, kDevicePart}, .on = kJoshuaSpot, .use = says(23)},
      {.items = {kDevicePart}, .on = kDeviceSpot, .use = {kWalkAndFace, runs(&Scene6290::tryPart)}},
      {.items = {kSecondDevicePart}, .on = kDeviceSpot, .use = runs(&Scene6290::trySecondPart)},
      {.items = {kThirdDevicePart}, .on = kStrapsPlace, .use = runs(&Scene6290::tryThirdPart)},
    };
    // Goes in front of the heights from describeJoshuasPlace() and covers only x up to 1712 and y
    // up to 355, which takes in {1396, 293}, where the finds are reached. The foreground added
    // below has the same limit of y 355.
    room.heights.insert(room.heights.begin(),
                        {.perY = 1.75757575f, .base = -259.69696f, .where = {.maxX = 1712, .maxY = 355}});
    room.foregrounds.push_back({.chunk = 11, .where = {.maxY = 355}});
    room.clips = {Joshua::kClip, Joshua::kMakingRoom, Joshua::kReturning, Joshua::kToDevice, Joshua::kFromDevice,
                  kReachingForFinds};
    room.ambience = {.mode = Ambience::kLoop, .cue = kDeviceRuns.cue, .restart = true};
    JoshuasDevice::addTo(room);
    Keyboard::addTo(room);
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Coming in from the town has a Place of its own; other arrivals, such as the one from the
    // small room behind, start at the west edge. Flags then choose what follows: the introduction
    // first of all, later the missing wrench or the finished repair.
    enteredAs() == Place::kJoshuasPlaceFromTown ? walkTo(kArrivalAtJoshuas, kDownLeft) : comeFromBehind();
    if (!town.joshuaIntroduced) return meetJoshua();
    if (_strap == kHandedOver && !town.item11Discussed) hearOfMissingWrench();
    if (_strap == kBuiltIn) hearOfRepair();
  }

  void comeFromBehind() {
    placeActor(kWestEdge);
    walkTo(kBeforeJoshua, kUpLeft);
    if (town.melodyAccepted) say(kArriving, 31);
  }

  void goToJoshua(uint8 line) {
    then([this, line] { say(kArriving, line); });
    then([this] { walkTo(kBeforeJoshua, kUpLeft, Walk::kLoaded); });
  }

  void meetJoshua() {
    goToJoshua(0);
    then([this] { say(kArriving, 1); });
    then([this] { play(Joshua::kClip, {Joshua::kLongGesture, {Joshua::kResting, Joshua::kTurned}}).showActor(); });
    then([this] {
      // Joshua takes his place in the pose kTurned, where the clip has just ended, so that drawing
      // him there goes on without a jump.
      _joshua.takePlace(Joshua::kTurned);
      talk(kArriving, {4, 5}, kJoshua);
    });
    then([this] { play(Joshua::kClip, {Joshua::kShortGesture}).showActor(); });
    then([this] {
      talk(kArriving, {6, 18}, kJoshua);
      town.joshuaIntroduced = 1;
      questionJoshua();
    });
  }

  void greetJoshua() {
    _joshua.turnToPlayer();
    talk(kGreeting, {0, 1}, kPlayer);
  }

  void addressJoshua() {
    if (_strap == kHandedOver && (!town.item11Discussed || _wrench)) return say(22, 0);
    if (_strap == kHandedOver && _inventory.contains(kWrench)) return giveWrench();
    greetJoshua();
    questionJoshua();
  }

  void questionJoshua() {
    constexpr uint8 kPlans = 10, kDetails = 20;
    const bool wasAway = town.joshuaRoomLeftToMap;
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = 0, .answer = 0, .once = true},
      {.line = 1, .answer = 1, .once = true},
      {.line = wasAway ? 16 : 15, .answer = 15, .once = true, .move = Move::kDeeper},
      {.line = 6, .answer = 6, .once = true, .offered = !town.joshuaAnswer6Heard,
       .effect = [this] { say(kAnswers, 7, kJoshua); town.joshuaAnswer6Heard = 1; }},
      {.line = 7, .answer = 7, .once = true, .offered = town.joshuaAnswer6Heard != 0},
      {.line = 8, .answer = 8, .once = true, .move = Move::kEnd, .offered = _device.runs(),
       .effect = [this] { afterConversation([this] { _keyboard.letPlayerPlay(); }); }},
      {.line = 9, .answer = 9, .move = Move::kEnd},

      {.page = kPlans, .line = 2, .answer = 2, .once = true, .offered = !town.joshuaAnswer2Heard,
       .effect = [this] { town.joshuaAnswer2Heard = 1; }},
      {.page = kPlans, .line = 3, .answer = 3, .once = true, .offered = town.joshuaAnswer2Heard != 0},
      {.page = kPlans, .line = 4, .answer = 4, .once = true, .move = Move::kDeeper, .offered = !town.joshuaAnswer4Heard,
       .effect = [this] { town.joshuaAnswer4Heard = 1; }},
      {.page = kPlans, .line = 5, .answer = 5, .once = true, .move = Move::kDeeper,
       .offered = town.joshuaAnswer4Heard != 0},
      {.page = kPlans, .line = 17, .answer = 17, .move = Move::kBack},

      {.page = kDetails, .line = 10, .answer = 10, .once = true, .offered = !town.joshuaAnswer10Heard,
       .effect = [this] { town.joshuaAnswer10Heard = 1; choice(kDetails, 11).offered = true; }},
      {.page = kDetails, .line = 11, .answer = 11, .once = true, .offered = town.joshuaAnswer10Heard != 0,
       .effect = [this] { _strapWanted = 1; updateMaps(); }},
      {.page = kDetails, .line = 12, .answer = 12, .once = true},
      {.page = kDetails, .line = 13, .answer = 13, .once = true},
      {.page = kDetails, .line = 14, .answer = 14, .move = Move::kBack},
    });
    // clang-format on
    afterConversation([this] { _joshua.turnAway(); });
  }

  void tryStrap() {
    if (!_strapWanted) return say(kTryingStrap, 0);
    if (_inventory.town().item11State != kStrapReady)
      return refuseStrap(std::exchange(town.item11TriedAtDevice, 1) ? 2 : 1);
    say(kTryingStrap, 3);
    then([this] { tellViewer(kTryingStrap, 4); });
  }

  void refuseStrap(uint8 line) {
    say(kTryingStrap, line);
    _inventory.town().item11State = kStrapRefused;
  }

  void giveStrap() {
    if (!_strapWanted) return sayStock(kNoReason);
    if (_inventory.town().item11State != kStrapReady) return refuseStrap(2);
    greetJoshua();
    talk(kGivingStrap, {0, 6}, kPlayer);
    leaveAtDevice(kStrap, _strap);
    then([this] { say(kGivingStrap, 7); });
  }

  void hearOfMissingWrench() {
    goToJoshua(19);
    then([this] {
      greetJoshua();
      town.item11Discussed = 1;
      talk(kArriving, {20, 22}, kPlayer);
    });
    then([this] { tellViewer(kArriving, 23); });
    then([this] {
      face(kUpLeft);
      talk(kArriving, {24, 25}, kPlayer);
    });
    then([this] { _joshua.turnAway(); });
  }

  void giveWrench() {
    putItemAway();
    _joshua.turnToPlayer();
    talk(kGivingWrench, {0, 4}, kPlayer);
    leaveAtDevice(kWrench, _wrench);
    then([this] { say(kGivingWrench, 5); });
  }

  // Queues Joshua's turning away and the walk to the device, then the handover itself. state is
  // captured by reference and set in a later step, so it has to outlive this call, as _strap and
  // _wrench do by referring to town.
  void leaveAtDevice(uint8 item, uint8 &state) {
    then([this] {
      _joshua.turnAway();
      walkTo(JoshuasDevice::kBeforeIt, kUpLeft, Walk::kLoaded);
    });
    then([this, item, &state] {
      _inventory.remove(item);
      state = kHandedOver;
      // Has to follow the new state, from which the patch of the lying item and its hotspot are
      // chosen.
      rebuild();
      walkTo({512, 568}, kDownLeft, Walk::kLoaded);
    });
  }

  void leaveForMap() {
    // The repair takes effect at the moment of leaving, and only with both things handed over. A
    // strap given alone stays kHandedOver, and the next arrival brings the talk about the missing
    // wrench if it has not been held yet.
    if (_strap == kHandedOver && _wrench == kHandedOver) _strap = _wrench = kBuiltIn;
    town.joshuaRoomLeftToMap = 1;
    _audio.playMusic(anyTownTune(_random), true);
    leaveRoom(Place::kTownMap);
  }

  void hearOfRepair() {
    goToJoshua(26);
    then([this] {
      greetJoshua();
      _strap = kReported;
      town.joshuaWorkDone = 1;
      talk(kArriving, {27, 30}, kPlayer);
    });
    then([this] { _joshua.turnAway(); });
  }

  void askForKeyboard() {
    if (!_device.runs()) return say(4, 1);
    _joshua.turnToPlayer();
    say(4, 0);
    exchange(kAsks, 8);
    then([this] { _keyboard.letPlayerPlay(); });
  }

  void searchForFinds() {
    if (!town.melodyAccepted) return say(kSearching, 0);
    say(kSearching, _findsTaken ? 4 : 1);
    play(kReachingForFinds).sound(11, 39, 204);
    then([this] {
      hold(kReachingForFinds, 33);
      // Ends this step alone when the finds were taken before; the way back, frames 33 to 0, is
      // queued separately and still runs. Setting the flag in the same call keeps the two items
      // from being added twice.
      if (std::exchange(_findsTaken, 1)) return say(kSearching, 5);
      _inventory.add(kFirstFindAtJoshuas);
      _inventory.add(kSecondFindAtJoshuas);
      monologue(kSearching, {2, 3});
    });
    then([this] { play(kReachingForFinds, {{33, 0}}).sound(11, 40, 204); });
  }

  // A raw or merely worked part brings a remark, and so does trying again once the device runs.
  // Otherwise fitting the part comes first, then the greeting together with the start, and last
  // the keyboard, in that order.
  void tryPart() {
    const uint8 part = _inventory.town().item24Worked;
    if (part == kPartRaw) return sayStatic(kPartNotReadyCue, 1);
    if (part == kPartWorked) return say(JoshuasDevice::kStarting, 0);
    if (town.deviceRunning) return say(JoshuasDevice::kStarting, town.melodyAccepted ? 3 : 1);
    _device.fitPart();
    then([this] {
      greetJoshua();
      _device.start();
    });
    then([this] { _keyboard.letPlayerPlay(); });
  }

  void trySecondPart() { tryWrongPart(_inventory.town().item25State); }
  void tryThirdPart() { tryWrongPart(_inventory.town().item26State); }
  void tryWrongPart(bool ready) { ready ? say(kWrongPart, 0) : sayStatic(kPartNotReadyCue, 0); }

  void trySwitch() { say(6, _device.runs() ? 0 : 1); }
  // The accepted melody is tested first, as it outranks a running device; before either,
  // joshuaWorkDone itself serves as the line, 0 or 1.
  void lookAtDevice() { say(7, town.melodyAccepted ? 2 : _device.runs() ? 3 : town.joshuaWorkDone); }
  void lookBehindJoshua() { say(11, town.melodyReviewed); }
  void lookAtStrap() { say(14, town.item11Discussed && !_inventory.contains(kWrench) && !_wrench ? 1 : 0); }
  void lookAtMachine() { say(17, town.melodyAccepted ? 3 : _device.runs() ? 2 : town.joshuaAnswer4Heard); }

  void tryDevice() {
    if (!town.melodyAccepted) return say(kUsingDevice, _device.runs() ? 4 : town.joshuaWorkDone);
    say(kUsingDevice, 2);
    then([this] { tellViewer(kUsingDevice, 3); });
  }

  bool joshuaAnimated() const {
    return playing(Joshua::kClip) || playing(Joshua::kToDevice) || playing(Joshua::kFromDevice) ||
           playing(Joshua::kMakingRoom);
  }

  void click(Common::Point point, VelmoraVerb verb, uint8 item) override {
    _keyboard.inUse() ? _keyboard.click(point) : VelmoraRoomScene::click(point, verb, item);
  }
  bool canSave() const override { return !_keyboard.inUse() && VelmoraRoomScene::canSave(); }
  Common::U32String hotspotName(uint8 id) const override {
    return _keyboard.inUse() ? actionCaption(id, VelmoraVerb::kUse, 0) : VelmoraRoomScene::hotspotName(id);
  }
  Common::U32String actionCaption(uint8 hotspot, VelmoraVerb verb, uint8 item) const override {
    if (!_keyboard.inUse()) return VelmoraRoomScene::actionCaption(hotspot, verb, item);
    return _strings.sceneActionCaption(descriptor().number, hotspot, 0, false, {});
  }

  // The keyboard brings its own mask, so the ids in it mean keys; applyCustomHotspotState()
  // switches to mapKeys() by the same test, and the two must change together.
  uint16 maskChunk() const override { return _keyboard.inUse() ? Keyboard::kMask : descriptor().mask; }
  void applyCustomBackgroundPatches() override {
    if (_strap == kHandedOver) applyPatch(kStrapLying);
    if (_wrench == kHandedOver) applyPatch(kWrenchLying);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (_keyboard.inUse()) return _keyboard.mapKeys(map);
    if (town.melodyAccepted) {
      map.hotspot(kJoshuaSpot, kNoHotspot);
    } else {
      map.blockZones({kZoneBehind});
      map.hotspot(kWayBehind, kNoHotspot);
      map.hotspot(kSwitchSpot, kMachine);
    }
    map.hotspot(kJoshuaOrBehind, town.melodyAccepted ? kBehindJoshua : kJoshuaSpot);
    // Area 14 turns into the switch as soon as the device runs, while area 4 still answers as the
    // machine until the melody is accepted. Before the device runs, both answer as 11.
    map.hotspot(kSwitchOrMachine, _device.runs() ? kSwitchSpot : kMachine);
    if (!town.deviceRunning) map.hotspot(kKeyboardSpot, kMachine);
    if (!_strapWanted) map.hotspot(kStrapsPlace, kMachine);
    if (_strap != kHandedOver) map.hotspot(kStrapSpot, kDeviceSpot);
    if (_wrench != kHandedOver) map.hotspot(kWrenchSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id == kMachine && town.joshuaAnswer4Heard) spot.name = kKnownMachineName;
    // What follows concerns use without an item; with one in play, approach and variant stay as
    // described.
    if (item) return;
    if (spot.id == kDeviceSpot && _device.runs()) spot.useVariant = "running";
    if (!town.melodyAccepted) return;
    if (spot.id == kKeyboardSpot) spot.use.approach = kTurn;
    if (spot.id == kFindsSpot) spot.use.approach = kWalkAndFace;
    if (spot.id == kSwitchSpot) spot.useVariant = "raised";
  }
  const Ambience &ambience() const override {
    // Static because a reference to it is returned. The melody is tested ahead of the running
    // device, so it decides the music once accepted.
    static const Ambience kJoshuaGone{.mode = Ambience::kLoop, .cue = Keyboard::kMusicAfterMelody, .restart = true};
    return town.melodyAccepted ? kJoshuaGone : _device.runs() ? kDeviceRuns : descriptor().ambience;
  }

  void advanceCustomGameplayLoop(uint32) override {
    const bool atHisPlace = !town.melodyAccepted && _joshua.whereabouts == Joshua::kAtHisPlace;
    if (atHisPlace && !joshuaAnimated() && !drawingRoomAnimation()) _joshua.update(now(), _random);
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return;
    // While a clip that moves Joshua is being drawn, he is left out here, or he would appear
    // twice. Device and keyboard are drawn after him, and so over him.
    if (!town.melodyAccepted && !(joshuaAnimated() && drawingRoomAnimation())) drawJoshua(surface);
    _device.draw(surface, _strap >= kBuiltIn);
    if (_keyboard.inUse()) _keyboard.draw(surface);
  }
  void drawJoshua(DrawTarget surface) const {
    if (_joshua.whereabouts == Joshua::kAtDevice) drawClip(surface, Joshua::kToDevice, Joshua::kToDevice.frames - 1);
    if (_joshua.whereabouts == Joshua::kAtHisPlace)
      drawClip(surface, Joshua::kClip, _joshua.frame(speaker() == kJoshua, speechFrame()));
  }

  // Declared first because _device and _keyboard are constructed with it, and members are
  // initialized in the order of their declaration.
  Joshua _joshua;
  JoshuasDevice _device{*this, _joshua};
  Keyboard _keyboard{*this, _joshua};
  uint8 &_strap = town.item11WithJoshua, &_wrench = town.item10WithJoshua;
  uint8 &_strapWanted = town.joshuaAnswer11Heard, &_findsTaken = town.hotspot6ItemsTaken;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6290{
    Scene6290::describe(), &createVelmoraRoom<Scene6290>, {Place::kJoshuasPlaceFromTown}};

}  // namespace Kestravel::Velmora
